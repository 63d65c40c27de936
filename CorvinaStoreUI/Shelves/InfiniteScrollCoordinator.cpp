/*
 * Measures on each scroll event how much content is left below the window and asks the weakly held
 * presenter for more. It also keeps blocks until a deceleration ends.
 */
#include "CorvinaStoreUI/Shelves/InfiniteScrollCoordinator.h"

#include <utility>

#include "AppFamily/MercatorKit/Presenters/ModernPagePresenter.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit::CorvinaStoreUI {

void InfiniteScrollCoordinator::init(Weak<PaginatedPresenter> paginatedPresenter, CGFloat distance) {
  paginatedPresenter_ = std::move(paginatedPresenter);
  distance_ = distance;
}

void InfiniteScrollCoordinator::addAfterDecelerationBlock(Block block) {
  afterDecelerationBlocks_.push_back(std::move(block));
}

void InfiniteScrollCoordinator::scrollViewWillBeginDecelerating(UIScrollView&) { isDecelerating_ = true; }

void InfiniteScrollCoordinator::scrollViewDidEndDecelerating(UIScrollView&) {
  isDecelerating_ = false;
  // The list is emptied before the blocks run, so one added meanwhile waits for the next end and
  // can't disturb this loop.
  for (const auto& block : std::exchange(afterDecelerationBlocks_, {})) block();  // which may add others
}

void InfiniteScrollCoordinator::scrollViewDidScroll(UIScrollView& scrollView) {
  const auto height = scrollView.contentSize().height;
  if (!isEnabled_ || (height <= 0 && !shouldPrepareNextPageWithoutContent_)) return;
  const auto presenter = paginatedPresenter_.lock();
  // Scroll events come in quick succession, and a load under way must not be started again.
  if (!presenter || presenter->isLoadingNextPage() || !presenter->hasNextPage()) return;
  // With 500 points of distance, content of 2000 loads with 500 left, but content of 400 waits for
  // its end.
  const auto threshold = distance_ < height ? distance_ : 0;
  const auto remaining = height - (scrollView.contentOffset().y + scrollView.frame().height());
  if (remaining <= threshold) presenter->loadNextPage();
}

void InfiniteScrollCoordinator::contentDidAppear(UIScrollView& scrollView) { scrollViewDidScroll(scrollView); }

}
