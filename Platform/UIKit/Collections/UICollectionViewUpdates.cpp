// New data: what is still there keeps its view, height, selection and sideways position under its new index path.
#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/UIKit/Collections/CollectionPart.h"
#include "Platform/UIKit/Collections/CollectionRowPan.h"
#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"

namespace CorvinaKit {

void UICollectionView::reloadData() {
  whenNoPassRuns([this] {
    // After a full reload an index path may mean another item, so the selection is forgotten
    // first; reloadSections leaves it as it is.
    selection_.forget();
    reload([](auto&) { return true; });
  });
}
void UICollectionView::reloadSections(const IndexSet& sections) {
  whenNoPassRuns([this, sections] { reload([&](auto& path) { return sections.contains(path.section()); }); });
}

// Splits what is shown in two: elements that are concerned go to ending_, the others stay in
// displayed_ in their order. Counts, anchor and layout are given up for both, since a reloaded
// section can shift what comes after it.
void UICollectionView::reload(const std::function<bool(const IndexPath&)>& isConcerned) {
  ready_.recycleAll();
  closeSwipeActions();
  rememberReading();  // other views may show it, as after the window's size
  counts_.reset();
  std::vector<Shown> kept;
  for (auto& shown : std::exchange(displayed_, {}))
    (isConcerned(shown.attributes.indexPath) ? ending_ : kept).push_back(shown);
  displayed_ = std::move(kept);
  anchor_.reset();
  layout_->doubtHeights();
  layout_->invalidateLayout();
}

void UICollectionView::performUpdate(std::function<UICollectionViewUpdate()> change, Block completion) {
  whenNoPassRuns([this, change = std::move(change), completion = std::move(completion)] {
    // Has to come before change(), which brings the new data: afterwards the old places could no
    // longer be asked for.
    auto nearby = elementsNearby();
    apply(change(), std::move(nearby), completion);
  });
}

std::vector<UICollectionViewLayoutAttributes> UICollectionView::elementsNearby() const {
  if (!window() || !areAnimationsEnabled() || !layout_->isValid()) return {};
  // Widened by one bounds on every side: a visible 300 by 500 at y 1000 is searched from y 500 to
  // 2000, so that elements which the update brings into sight can have an old place to come from.
  return layout_->visibleElements(visibleRect().insetBy(-bounds().width(), -bounds().height()));
}

// Cards that scroll sideways move so, too; a shelf that comes into sight as a whole appears at its new place.
std::optional<CGPoint> UICollectionView::placeBeforeUpdate(const Attributes& element) const {
  const auto before =
      std::ranges::find_if(cameFrom_, [&](const Attributes& each) { return each.isSameElement(element); });
  if (before == cameFrom_.end()) return std::nullopt;
  const auto isShelf = layout_->strip(element.indexPath.section()).has_value();
  if (isShelf && !element.scrollsSideways) return std::nullopt;
  const CGPoint place{before->frame.minX(), isShelf ? element.frame.minY() : before->frame.minY() + followed_};
  const auto& end = element.frame.origin;
  // Less than a point in both directions does not count as a move: from (0, 100) to (0, 100.5)
  // gives nullopt, to (0, 101) gives the old place.
  const bool isElsewhere = std::abs(place.x - end.x) >= 1 || std::abs(place.y - end.y) >= 1;
  return isElsewhere ? std::optional(place) : std::nullopt;
}

// When apply asks, displayed_ has the new paths but still the old order, so rows 0, 1, 2 that
// became 0, 2, 1 give false. Headers and the like are left out.
bool UICollectionView::hasKeptOrder() const {
  std::vector<IndexPath> cells;
  for (auto& shown : displayed_)
    if (shown.attributes.representedElementCategory == Attributes::Category::cell)
      cells.push_back(shown.attributes.indexPath);
  return std::ranges::is_sorted(cells);
}

void UICollectionView::apply(const UICollectionViewUpdate& update, std::vector<Attributes> nearby, Block completion) {
  ready_.recycleAll();
  counts_.reset();
  // Gives nullopt for what is removed, for reloaded items, and for items beyond the count, such as
  // item 3 of a section that now shows 3. counts_ is reset before this, as the count must be that
  // of the new data.
  auto newPath = [&](const Attributes& old) -> std::optional<IndexPath> {
    if (old.belongsToItem() && update.reloaded.contains(old.indexPath)) return std::nullopt;
    auto path = update.newPath(old);
    bool isHidden =
        path && old.belongsToItem() && path->item() >= numberOfItems(path->section());  // in closed outlines
    return isHidden ? std::nullopt : path;
  };
  std::vector<Shown> kept;
  for (auto& shown : std::exchange(displayed_, {})) {
    if (auto path = newPath(shown.attributes)) {
      shown.attributes.indexPath = *path;
      if (shown.view) shown.view->setNeedsLayout();  // what is below the row may have been opened or closed
      kept.push_back(shown);
    } else {
      const bool isOpen = shown.view && rowPan_->isOpen(*shown.view);
      if (isOpen && update.newIndexPath(shown.attributes.indexPath)) closeSwipeActions();  // its item stays
      shown.isGone = true;
      ending_.push_back(shown);
    }
  }
  displayed_ = std::move(kept);
  cameFrom_.clear();
  for (auto& element : nearby) {
    auto path = newPath(element);
    if (!path) continue;
    element.indexPath = *std::move(path);
    cameFrom_.push_back(std::move(element));
  }
  reading_.reset();
  anchor_ = hasKeptOrder() ? anchorOfReader(topOfReader()) : std::nullopt;  // else someone is sorting what he sees
  selection_.follow(update);
  // parts_ holds weak references: parts that still live follow the update, dead ones are erased in
  // the same pass.
  std::erase_if(parts_, [&](auto& each) {
    const auto part = each.lock();
    if (part) part->follow(update);
    return !part;
  });
  // A strip whose section is gone is set to NSNotFound, and the check keeps later updates from
  // translating that value.
  for (auto& strip : strips_)
    if (strip->section() != NSNotFound) strip->setSection(update.newSection(strip->section()).value_or(NSNotFound));
  layout_->follow(update);
  // Without a window no layout is forced here, so the completion is called at once instead of
  // waiting in completions_.
  if (!window()) {
    if (completion) completion();
    return;
  }
  if (completion) completions_.push_back(std::move(completion));
  animatesUpdate_ = update.animated && areAnimationsEnabled();
  if (!isLayingOut()) layoutIfNeeded();
}

}
