/*
 * Each event method wraps its call in a lambda and gives it to forEach, which runs it over the
 * children. They are used without a null check, so null must not be added.
 */
#include "CorvinaStoreUI/Shelves/CompoundScrollCoordinator.h"

#include <algorithm>
#include <utility>

namespace CorvinaKit::CorvinaStoreUI {

void CompoundScrollCoordinator::add(Ref<ScrollCoordinatorProtocol> child) {
  // A child that is already there keeps its place, and with it its turn.
  if (std::ranges::find(children_, child) == children_.end()) children_.push_back(std::move(child));
}

// The predicate runs while the list is being filtered, so it must not add or remove children
// itself.
void CompoundScrollCoordinator::removeAll(const std::function<bool(const ScrollCoordinatorProtocol&)>& where) {
  std::erase_if(children_, [&](const Ref<ScrollCoordinatorProtocol>& child) { return where(*child); });
}

template <class Event> void CompoundScrollCoordinator::forEach(const Event& event) const {
  // The loop walks a copy, as a child may change children_ during the event and so invalidate its
  // iterators. The copy also holds references, which keep a removed child alive until the event is
  // over.
  for (const auto& child : std::vector(children_)) event(*child);
}

void CompoundScrollCoordinator::scrollViewWillBeginDecelerating(UIScrollView& scrollView) {
  forEach([&](ScrollCoordinatorProtocol& child) { child.scrollViewWillBeginDecelerating(scrollView); });
}

void CompoundScrollCoordinator::scrollViewDidEndDecelerating(UIScrollView& scrollView) {
  forEach([&](ScrollCoordinatorProtocol& child) { child.scrollViewDidEndDecelerating(scrollView); });
}

void CompoundScrollCoordinator::scrollViewDidScroll(UIScrollView& scrollView) {
  forEach([&](ScrollCoordinatorProtocol& child) { child.scrollViewDidScroll(scrollView); });
}

void CompoundScrollCoordinator::scrollViewDidEndDragging(UIScrollView& scrollView, bool willDecelerate) {
  forEach([&](ScrollCoordinatorProtocol& child) { child.scrollViewDidEndDragging(scrollView, willDecelerate); });
}

void CompoundScrollCoordinator::scrollViewWillBeginDragging(UIScrollView& scrollView) {
  forEach([&](ScrollCoordinatorProtocol& child) { child.scrollViewWillBeginDragging(scrollView); });
}

void CompoundScrollCoordinator::scrollViewWillEndDragging(UIScrollView& scrollView, CGPoint velocity,
                                                          CGPoint& targetContentOffset) {
  // The children share one targetContentOffset by reference: a later child sees what an earlier
  // one wrote there, and the last to write decides where scrolling ends.
  forEach([&](ScrollCoordinatorProtocol& child) {
    child.scrollViewWillEndDragging(scrollView, velocity, targetContentOffset);
  });
}

void CompoundScrollCoordinator::contentDidAppear(UIScrollView& scrollView) {
  forEach([&](ScrollCoordinatorProtocol& child) { child.contentDidAppear(scrollView); });
}

void CompoundScrollCoordinator::updateVisibleItems(const std::vector<NSCollectionLayoutVisibleItem>& items,
                                                   CGPoint contentOffset,
                                                   const NSCollectionLayoutEnvironment& environment) {
  forEach([&](ScrollCoordinatorProtocol& child) { child.updateVisibleItems(items, contentOffset, environment); });
}

}
