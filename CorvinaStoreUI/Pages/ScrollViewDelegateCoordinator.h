/*
 * Passes the delegate calls of a scroll view on to the coordinators gathered in its
 * CompoundScrollCoordinator base. It adds no state and no decisions of its own.
 */
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/CompoundScrollCoordinator.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {

// For a scroll view that isn't a page of shelves: as its delegate, lets any number of coordinators follow it.
class ScrollViewDelegateCoordinator : public CompoundScrollCoordinator, public virtual UIScrollViewDelegate {
 public:
  // The base has to be named in these calls; without it, the override would call itself without
  // end.
  void scrollViewDidScroll(UIScrollView& view) override { CompoundScrollCoordinator::scrollViewDidScroll(view); }
  void scrollViewWillBeginDragging(UIScrollView& view) override {
    CompoundScrollCoordinator::scrollViewWillBeginDragging(view);
  }
  // targetContentOffset refers to the caller's own value and is handed on as such, without a copy
  // made here, because UIKit reads the place to stop at from it afterwards.
  void scrollViewWillEndDragging(UIScrollView& view, CGPoint velocity, CGPoint& targetContentOffset) override {
    CompoundScrollCoordinator::scrollViewWillEndDragging(view, velocity, targetContentOffset);
  }
  void scrollViewDidEndDragging(UIScrollView& view, bool willDecelerate) override {
    CompoundScrollCoordinator::scrollViewDidEndDragging(view, willDecelerate);
  }
  void scrollViewWillBeginDecelerating(UIScrollView& view) override {
    CompoundScrollCoordinator::scrollViewWillBeginDecelerating(view);
  }
  void scrollViewDidEndDecelerating(UIScrollView& view) override {
    CompoundScrollCoordinator::scrollViewDidEndDecelerating(view);
  }
};

}
