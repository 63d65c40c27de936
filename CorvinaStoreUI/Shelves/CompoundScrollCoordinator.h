#pragma once

#include <functional>
#include <vector>

#include "CorvinaStoreUI/Shelves/ScrollCoordinatorProtocol.h"

namespace CorvinaKit::CorvinaStoreUI {

// Passes everything on to its children, in their order. One that a child adds meanwhile hears of the next event, one
// that it removes still of this.
class CompoundScrollCoordinator : public Object, public ScrollCoordinatorProtocol {
 public:
  const std::vector<Ref<ScrollCoordinatorProtocol>>& children() const { return children_; }
  void add(Ref<ScrollCoordinatorProtocol> child);  // not twice
  void removeAll(const std::function<bool(const ScrollCoordinatorProtocol&)>& where);

  void scrollViewWillBeginDecelerating(UIScrollView& scrollView) override;
  void scrollViewDidEndDecelerating(UIScrollView& scrollView) override;
  void scrollViewDidScroll(UIScrollView& scrollView) override;
  void scrollViewDidEndDragging(UIScrollView& scrollView, bool willDecelerate) override;
  void scrollViewWillBeginDragging(UIScrollView& scrollView) override;
  void scrollViewWillEndDragging(UIScrollView& scrollView, CGPoint velocity, CGPoint& targetContentOffset) override;
  void contentDidAppear(UIScrollView& scrollView) override;
  void updateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>& items, CGPoint contentOffset,
                          const NSCollectionLayoutEnvironment& environment) override;

 private:
  template <class Event> void forEach(const Event& event) const;

  std::vector<Ref<ScrollCoordinatorProtocol>> children_;
};

}
