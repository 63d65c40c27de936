// One of the things that follow the scrolling of a page, each by itself: impressions, the next page, the uber header.
#pragma once

#include <functional>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIScrollView;
struct NSCollectionLayoutEnvironment;
struct NSCollectionLayoutVisibleItem;

namespace CorvinaStoreUI {

class ScrollCoordinatorProtocol {  // every member does nothing unless overridden
 public:
  virtual ~ScrollCoordinatorProtocol() = default;
  virtual void scrollViewWillBeginDecelerating(UIScrollView&) {}
  virtual void scrollViewDidEndDecelerating(UIScrollView&) {}
  virtual void scrollViewDidScroll(UIScrollView&) {}
  virtual void scrollViewDidEndDragging(UIScrollView&, bool /*willDecelerate*/) {}
  virtual void scrollViewWillBeginDragging(UIScrollView&) {}
  virtual void scrollViewWillEndDragging(UIScrollView&, CGPoint /*velocity*/, CGPoint& /*targetContentOffset*/) {}
  virtual void contentDidAppear(UIScrollView&) {}  // a cell came into sight, perhaps without any scrolling
  virtual void updateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>&, CGPoint /*contentOffset*/,
                                  const NSCollectionLayoutEnvironment&) {}  // of a shelf that scrolls sideways
};

class ScrollCoordinating {  // has a list of them, called in its order
 public:
  virtual ~ScrollCoordinating() = default;
  virtual void add(Ref<ScrollCoordinatorProtocol> scrollCoordinator) = 0;  // not twice
  virtual void remove(const Ref<ScrollCoordinatorProtocol>& scrollCoordinator) = 0;
  template <class T> void removeAll() {  // of this type, subclasses too
    removeAll([](const ScrollCoordinatorProtocol& coordinator) { return dynamic_cast<const T*>(&coordinator); });
  }
  virtual void addDefaultScrollCoordinators() = 0;

 protected:
  virtual void removeAll(const std::function<bool(const ScrollCoordinatorProtocol&)>& where) = 0;
};

}

}
