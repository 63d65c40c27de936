// Taps, selection, editing, and scrolling to an item.
#include <algorithm>
#include <utility>

#include "Platform/UIKit/Collections/CollectionStripView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controls/UITouch.h"

bool UICollectionView::allowsMultipleSelection() const { return allowsMultipleSelection_; }
void UICollectionView::setAllowsMultipleSelection(bool allows) { allowsMultipleSelection_ = allows; }
bool UICollectionView::allowsMultipleSelectionDuringEditing() const { return allowsMultipleSelectionDuringEditing_; }
void UICollectionView::setAllowsMultipleSelectionDuringEditing(bool allows) {
  allowsMultipleSelectionDuringEditing_ = allows;
}
// One of two flags counts, depending on the mode. Selecting in code and by a finger both ask here,
// so they agree on it.
bool UICollectionView::selectsSeveral() const {
  return isEditing_ ? allowsMultipleSelectionDuringEditing_ : allowsMultipleSelection_;
}

bool UICollectionView::isEditing() const { return isEditing_; }
void UICollectionView::setEditing(bool isEditing) {
  // Without this, setting the same mode again would clear the selection.
  if (isEditing == isEditing_) return;
  // The flag changes inside the block, together with the cells and the selection, so they stay in
  // step however long the block has to wait.
  whenNoPassRuns([this, isEditing] {
    closeSwipeActions();
    isEditing_ = isEditing;
    deselectAllItems(false);
    for (auto& cell : visibleCells()) cell->setEditing(isEditing);
    // A cell may need another height in the other mode, so the measured ones are put in doubt
    // before the layout.
    layout_->doubtHeights();
    setNeedsLayout();
  });
}

// In code: no delegate messages.

std::vector<IndexPath> UICollectionView::indexPathsForSelectedItems() const {
  std::vector<IndexPath> paths;
  // The set may still hold items beyond the present end of their section. They are passed over
  // here, not removed.
  for (auto& path : selected_)
    if (path.item() < numberOfItems(path.section())) paths.push_back(path);
  return paths;
}

// `selected_` is what counts; a cell is told only if there is one for the path at the moment.
void UICollectionView::setSelected(const IndexPath& indexPath, bool isSelected) {
  if (isSelected) {
    selected_.insert(indexPath);
  } else {
    selected_.erase(IndexPath(indexPath));
  }
  if (auto cell = cellForItem(indexPath)) cell->setSelected(isSelected);
}

void UICollectionView::selectItem(const IndexPath& indexPath, bool animated, ScrollPosition position) {
  if (indexPath.item() >= numberOfItems(indexPath.section())) return;
  if (!selectsSeveral()) {
    // Goes through a copy, because `setSelected` erases from `selected_` and would invalidate the
    // iterator and the path in hand.
    for (auto& other : std::set(selected_))
      if (other != indexPath) setSelected(other, false);
  }
  setSelected(indexPath, true);
  if (position != ScrollPosition::none) scrollSideways(indexPath, position, animated);
}
void UICollectionView::deselectItem(const IndexPath& indexPath, bool) { setSelected(indexPath, false); }
void UICollectionView::deselectAllItems(bool) {
  for (auto& path : std::set(selected_)) setSelected(path, false);
}

// By a finger.

void UICollectionView::tapItem(const IndexPath& indexPath) {
  // Takes the same way as a touch, with the same questions to the delegate. If the press is
  // refused, nothing is released.
  if (pressItem(indexPath)) releaseItem(true);
}

bool UICollectionView::pressItem(const IndexPath& indexPath) {
  if (indexPath.item() >= numberOfItems(indexPath.section())) return false;
  if (isEditing_ && !allowsMultipleSelectionDuringEditing_) return false;
  auto receiver = collectionDelegate();
  if (receiver && !receiver->shouldHighlightItemAt(*this, indexPath)) return false;
  pressed_ = indexPath;
  if (auto cell = cellForItem(indexPath)) cell->setHighlighted(true);
  return true;
}

void UICollectionView::releaseItem(bool isTap) {
  // Taken out before any delegate is called, so a release that comes from within one of its
  // messages finds nothing pressed.
  auto path = std::exchange(pressed_, std::nullopt);
  if (!path) return;
  auto receiver = collectionDelegate();
  bool isMac = traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
  // On a Mac, a tap outside editing replaces the selection even where several items are allowed.
  // With items 0 and 2 selected, a tap on 1 leaves 1 there, and 0, 1 and 2 elsewhere.
  bool keepsOthers = selectsSeveral() && (isEditing_ || !isMac);
  bool deselects = isTap && keepsOthers && selected_.contains(*path);
  // The delegate is asked only if the tap would select. Where others aren't kept, tapping the
  // selected item selects it again and sends the message again.
  bool selects = isTap && !deselects && (!receiver || receiver->shouldSelectItemAt(*this, *path));
  if (auto cell = cellForItem(*path)) cell->setHighlighted(false);
  if (deselects) {
    setSelected(*path, false);
    if (receiver) receiver->didDeselectItemAt(*this, *path);
  }
  if (!selects) return;
  if (!keepsOthers) {
    for (auto& other : std::set(selected_)) {
      if (other == *path) continue;
      setSelected(other, false);
      if (receiver) receiver->didDeselectItemAt(*this, other);
    }
  }
  setSelected(*path, true);
  if (receiver) receiver->didSelectItemAt(*this, *path);
}

std::optional<IndexPath> UICollectionView::itemOfCellAround(UIView* view) const {
  // Goes up from the view that was hit to this one. A cell without a path here, such as one of a
  // list inside a row, doesn't end the search.
  for (auto above = view ? strong(view) : nullptr; above && above.get() != this; above = above->superview())
    if (auto cell = as<UICollectionViewCell>(above))
      if (auto path = indexPath(*cell)) return path;
  return std::nullopt;
}

void UICollectionView::touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesBegan(touches, event);
  // With a row open, a touch just closes it. Nothing gets pressed, so the end of that touch
  // selects nothing.
  if (openRow_) return closeSwipeActions();
  auto path = touches.empty() ? std::nullopt : itemOfCellAround(touches.front()->view().get());
  if (path) pressItem(*path);
}
void UICollectionView::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesEnded(touches, event);
  releaseItem(true);
}
void UICollectionView::touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesCancelled(touches, event);
  // Takes the highlight away and leaves the selection as it is.
  releaseItem(false);
}

// Scrolling.

void UICollectionView::scrollToItem(const IndexPath& indexPath, ScrollPosition position, bool animated) {
  if (indexPath.item() >= numberOfItems(indexPath.section())) return;
  // The frames below have to be up to date, but a layout can't be started from within one.
  if (!isPassing_ && !isLayingOut()) layoutIfNeeded();
  constexpr int attempts = 4;  // heights on the way may turn out different from their estimates
  for (int i = 0; i < attempts; i++) {
    auto attributes = layout_->layoutAttributesForItem(indexPath);
    if (!attributes) return;
    auto inset = adjustedContentInset();
    auto offset = contentOffset();
    auto top = attributes->frame.minY() - inset.top;
    auto bottom = attributes->frame.maxY() + inset.bottom - bounds().height();
    auto lowest = contentSize().height + inset.bottom - bounds().height();
    // The least movement that shows the item. With a height of 500 and insets of 40 and 30, an
    // item from 1000 to 1100 has a `bottom` of 630 and a `top` of 960: from 0 it goes to 630, from
    // 2000 to 960, and 700 stays. If the item is too high, `top` wins. The outer maximum comes
    // last, so a short page rests at its upper end.
    auto target = std::max(std::min({std::max(offset.y, bottom), top, lowest}), -inset.top);
    if (target == offset.y) break;
    setContentOffset({offset.x, target}, animated);
    // When animated, the offset isn't there yet, so another round would have nothing new to
    // measure.
    if (animated || isPassing_ || isLayingOut()) break;
    layoutIfNeeded();
  }
  scrollSideways(indexPath, position, animated);
}

void UICollectionView::scrollSideways(const IndexPath& indexPath, ScrollPosition position, bool animated) {
  auto section = indexPath.section();
  auto strip = layout_->strip(section);
  auto item = layout_->layoutAttributesForItem(indexPath), first = layout_->layoutAttributesForItem({0, section});
  // A section that doesn't scroll sideways has no strip, and there is nothing to do.
  if (!strip || !item || !first) return;
  auto width = strip->frame.width(), end = strip->contentWidth - width, target = strip->offset.x;
  switch (position) {
    case ScrollPosition::left:
      // Measured from the first item, so the inset before it is kept: items at 20 and 320 give
      // 300. From right to left the first item is at the right, where the offset is `end`.
      target =
          isRightToLeft() ? end + item->frame.maxX() - first->frame.maxX() : item->frame.minX() - first->frame.minX();
      break;
    case ScrollPosition::centeredHorizontally:
      target = item->frame.midX() - width / 2;
      break;
    case ScrollPosition::none:
      target = std::min(std::max(target, item->frame.maxX() - width), item->frame.minX());
      break;
  }
  // `end` is negative if the content is narrower than the strip, and `clamp` needs its bounds in
  // order.
  CGPoint offset{std::clamp(target, 0.0, std::max(end, 0.0)), 0};
  auto view = std::ranges::find(strips_, section, &CollectionStripView::section);
  if (view != strips_.end()) return (*view)->setContentOffset(offset, animated);
  // With no view for the strip, the layout is given the offset directly, without animation.
  layout_->stripDidScroll(section, offset);
  setNeedsLayout();
}
