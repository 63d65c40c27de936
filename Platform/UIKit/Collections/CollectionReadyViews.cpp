/*
 * Holds views that aren't displayed but may be needed soon: some made ahead of scrolling, some
 * kept after they were seen. A layout pass of the collection view calls makeAhead(), which first
 * clears out old views and then makes new ones for the scroll direction or, at rest, for what lies
 * below. take() hands a view over and gives up holding it; those that are too old or too far away
 * go to the reuse pool.
 */
#include "Platform/UIKit/Collections/CollectionReadyViews.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionReusableView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Layers/CAAnimation.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat nextScreens = 1600, farthestAhead = 800;
}

CollectionReadyViews::CollectionReadyViews(UICollectionView& page, ReusePool& pool, Maker maker)
    : page_(page), pool_(pool), maker_(std::move(maker)) {}

// To make all views of a shelf takes longer than a frame. While someone scrolls there, each frame makes one of those
// that he reaches within half a second, and the separators before it.
void CollectionReadyViews::makeAhead(const Pass& after) {
  constexpr CGFloat longestStep = 400, frames = 30;
  const auto& [visible, scrolled, hasNewLayout, hasMadeViews] = after;
  recycleUnwanted(visible);
  if (hasNewLayout) lookedUntil_ = 0;
  // The index counts within the places of one visible area, so it is worthless once that has
  // moved.
  if (hasNewLayout || scrolled != 0) lookedAt_ = 0;
  const bool hasTime = !hasNewLayout && !hasMadeViews;
  // The request is used up even if this pass has no time for it; the next line can then ask again.
  if (std::exchange(looksAhead_, false) && scrolled == 0 && hasTime) return lookAhead(visible);
  if (lookedUntil_ < visible.maxY() + nextScreens) lookAheadSoon();
  if (scrolled == 0 || std::abs(scrolled) > longestStep || !hasTime) return;
  // At 20 points a frame the reach is 600; at 30 it would be 900 and is limited to 800. Jumps of
  // more than 400 are left out above, as they say little about where the next frame will be.
  const auto reach = std::min(std::abs(scrolled) * frames, farthestAhead);
  const CGRect next(visible.minX(), scrolled > 0 ? visible.maxY() : visible.minY() - reach, visible.width(), reach);
  for (const auto& place : page_.collectionViewLayout()->visibleElements(next))
    if (make(place) && !place.hangsOnItem) return;
}

// While the page rests, the next two screens are made once, a view in a pass. So their pictures are there when someone
// begins to scroll.
void CollectionReadyViews::lookAhead(const CGRect& visible) {
  // Continues where the last search ended: if 800 is the lower edge and 1200 has been reached,
  // 1200 to 2400 remains.
  const auto start = std::max(visible.maxY(), lookedUntil_), end = visible.maxY() + nextScreens;
  if (start >= end || !page_.window()) return;
  const auto places =
      page_.collectionViewLayout()->visibleElements({visible.minX(), start, visible.width(), end - start});
  while (lookedAt_ < places.size()) {
    // Counted on before making, so a place for which no view comes isn't tried again in the next
    // pass.
    const auto& place = places[lookedAt_++];
    if (make(place) && !place.hangsOnItem) return lookAheadSoon();
  }
  // Set once all places are done; until then the same area is asked for again and lookedAt_ tells
  // how far it got.
  lookedUntil_ = end;
  lookedAt_ = 0;
}

void CollectionReadyViews::lookAheadSoon() {
  constexpr double pause = 0.05;
  const auto ask = [this](UICollectionView& page) {
    willLookAhead_ = false;
    looksAhead_ = true;
    page.setNeedsLayout();
  };
  // At most one request waits at a time, however many passes ask for it.
  if (!std::exchange(willLookAhead_, true)) RunLoop::main().perform(weakly(&page_, ask), pause);
}

bool CollectionReadyViews::make(const Attributes& place) {
  // False means that nothing was made, so the loops above go on to the next place within the same
  // pass.
  if (find(place) != ready_.end()) return false;
  const auto view = maker_(place);
  if (view) add(view, false);
  return view != nullptr;
}

void CollectionReadyViews::keep(const View& view) { add(view, true); }
// What is out of sight changes without a word, so it isn't kept for long.
void CollectionReadyViews::add(const View& view, bool hasBeenSeen) {
  constexpr double longest = 1;
  ready_.push_back({view, hasBeenSeen, CACurrentMediaTime() + longest});
}

std::vector<CollectionReadyViews::Ready>::iterator CollectionReadyViews::find(const Attributes& place) {
  return std::ranges::find_if(ready_,
                              [&](const Ready& each) { return each.view->layoutAttributes().isSameElement(place); });
}

CollectionReadyViews::View CollectionReadyViews::take(const Attributes& place) {
  const auto found = find(place);
  if (found == ready_.end()) return nullptr;
  // Copied, because erase() would leave a reference to the entry dangling.
  const auto [view, hasBeenSeen, until] = *found;
  ready_.erase(found);
  if (until >= CACurrentMediaTime()) return view;
  // A view past its time is given back, and the caller gets none, just as if it had never been
  // ready.
  pool_.put(view);
  return nullptr;
}

void CollectionReadyViews::recycleOldest(const ReusePool::Name& name) {
  // New entries are appended, so the first match is the oldest. Views made ahead are spared, as
  // they haven't been seen yet.
  const auto found = std::ranges::find_if(
      ready_, [&](const Ready& each) { return each.hasBeenSeen && ReusePool::nameOf(*each.view) == name; });
  if (found == ready_.end()) return;
  pool_.put(found->view);
  ready_.erase(found);
}

void CollectionReadyViews::recycleAll() {
  // The list is emptied before the views go to the pool, so none is in both.
  for (const auto& each : std::exchange(ready_, {})) pool_.put(each.view);
}

void CollectionReadyViews::recycleUnwanted(const CGRect& visible) {
  const auto now = CACurrentMediaTime();
  // The negative inset widens the area by 1600 on both sides: 1000 to 1800 becomes -600 to 3400.
  const auto wanted = visible.insetBy(0, -2 * farthestAhead);
  std::erase_if(ready_, [&](const Ready& each) {
    const auto& place = each.view->layoutAttributes().frame;
    const bool isFar = place.maxY() < wanted.minY() || place.minY() > wanted.maxY();
    const bool isUnwanted = isFar || each.until < now;
    if (isUnwanted) pool_.put(each.view);
    return isUnwanted;
  });
}

}
