// What belongs to a row besides selecting it: its context menu, swipe actions, and moving it elsewhere.
#include <cmath>
#include <limits>
#include <utility>

#include "Platform/UIKit/Collections/RowActionsView.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

// Context menus.

UICollectionView::Menu UICollectionView::contextMenuInteraction(UIContextMenuInteraction&, CGPoint at) {
  // A point that hits no item, such as a header or empty space, gives no path and so no menu; the
  // delegate isn't asked then.
  auto receiver = collectionDelegate();
  auto path = itemOfCellAround(hitTest(at, nullptr).get());
  return receiver && path ? receiver->contextMenuConfigurationForItemAt(*this, *path, at) : nullptr;
}
Ref<UITargetedPreview> UICollectionView::previewForHighlightingMenu(UIContextMenuInteraction&, const Menu& menu) {
  auto receiver = collectionDelegate();
  return receiver ? receiver->previewForHighlightingContextMenu(*this, menu) : nullptr;
}
Ref<UITargetedPreview> UICollectionView::previewForDismissingMenu(UIContextMenuInteraction&, const Menu& menu) {
  auto receiver = collectionDelegate();
  return receiver ? receiver->previewForDismissingContextMenu(*this, menu) : nullptr;
}
void UICollectionView::willPerformPreviewAction(UIContextMenuInteraction&, const Menu& menu,
                                                const Ref<UIContextMenuInteractionCommitAnimating>& animator) {
  if (auto receiver = collectionDelegate()) receiver->willPerformPreviewActionForMenu(*this, menu, animator);
}
void UICollectionView::willEnd(UIContextMenuInteraction&, const Menu& menu,
                               const Ref<UIContextMenuInteractionAnimating>& animator) {
  if (auto receiver = collectionDelegate()) receiver->willEndContextMenuInteraction(*this, menu, animator);
}

// Pulling a row aside, or with a pointer elsewhere.

bool UICollectionView::movesWithPointer(const IndexPath& indexPath) const {
  auto source = dataSource();
  return traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac && source &&
         source->canMoveItemAt(indexPath);
}

// Decides between two pans over the same rows: the row's own and the one that scrolls. Both
// answers use the same isMove, so an upward or downward drag on a movable row starts the row pan
// and keeps the page still. Any other recognizer is left to the scroll view.
bool UICollectionView::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  bool isRowPan = &recognizer == rowPan_.get();
  if (!isRowPan && &recognizer != panGestureRecognizer().get())
    return UIScrollView::gestureRecognizerShouldBegin(recognizer);
  // Read from the row pan even when the scrolling pan asks, so both are judged by the same
  // movement.
  auto velocity = rowPan_->velocity(nullptr);
  bool isSideways = std::abs(velocity.x) > std::abs(velocity.y);
  auto path = itemOfCellAround(hitTest(recognizer.location(this), nullptr).get());
  bool isMove = path && !isSideways && movesWithPointer(*path);
  if (!isRowPan) return !isMove && UIScrollView::gestureRecognizerShouldBegin(recognizer);
  if (!path || !isSideways) return isMove;
  // Moving right uncovers the left edge, which is the leading one unless the layout runs right to
  // left. With x = 200 that is leading from left to right, but true != true gives trailing from
  // right to left.
  auto actions = layout_->swipeActions(*path, (velocity.x > 0) != isRightToLeft());
  // While a row is open, a sideways pan may begin on a row without actions too, since panRow uses
  // it to close the open one.
  return openRow_ || (actions && !actions->actions.empty());
}

// What the pan does is settled once, when it begins. If beginMove sets movedRow_, the following
// events go to the first branch until endMove clears it. A swipe needs only the first event: the
// actions open or close at once and don't follow the finger.
void UICollectionView::panRow(UIPanGestureRecognizer* pan) {
  using State = UIGestureRecognizer::State;
  if (movedRow_) {
    if (pan->state() == State::changed) continueMove(pan->location(this));
    if (pan->state() == State::ended || pan->state() == State::cancelled) endMove();
    return;
  }
  if (pan->state() != State::began) return;
  auto path = itemOfCellAround(hitTest(pan->location(this), nullptr).get());
  if (!path) return;
  auto velocity = pan->velocity(nullptr);
  // Equal speeds count as a move, just as gestureRecognizerShouldBegin treats them as not
  // sideways.
  if (std::abs(velocity.x) <= std::abs(velocity.y)) {
    beginMove(*path);
  } else if (openRow_) {
    closeSwipeActions();
  } else {
    revealSwipeActions(*path, (velocity.x > 0) != isRightToLeft());
  }
}

// Swipe actions.

bool UICollectionView::revealSwipeActions(const IndexPath& indexPath, bool leading) {
  // One row is open at a time. This has to come before openRow_ and rowActions_ are overwritten,
  // or the old row would stay pulled aside. It also happens if the new row turns out to have no
  // actions.
  closeSwipeActions();
  auto configuration = layout_->swipeActions(indexPath, leading);
  auto cell = cellForItem(indexPath);
  if (!configuration || configuration->actions.empty() || !cell) return false;
  openRow_ = cell;
  rowActions_ =
      make<RowActionsView>(*configuration, weakly(this, [](UICollectionView& self) { self.closeSwipeActions(); }));
  insertSubviewBelow(rowActions_, *cell);
  auto row = cell->frame();
  auto length = std::min(rowActions_->lengthFitting(), row.width());
  bool isAtLeft = leading != isRightToLeft();
  // The actions start just outside the row, then both are shifted by the same length. For a row
  // from 0 to 320 with trailing actions 80 wide, read left to right, they start at 320; after the
  // shift by -80 the row ends at 240, where they begin.
  rowActions_->setFrame({isAtLeft ? row.minX() - length : row.maxX(), row.minY(), length, row.height()});
  pullAside(isAtLeft ? length : -length);
  return true;
}

void UICollectionView::closeSwipeActions() {
  // Needed because pullAside uses both views without checking them.
  if (!openRow_) return;
  // Runs before the members are cleared, since it reads them. Its completion keeps its own
  // reference to the actions, which are taken out of the page only when the row is back.
  pullAside(0);
  openRow_ = nullptr;
  rowActions_ = nullptr;
}

void UICollectionView::pullAside(CGFloat by) {
  animate(
      0.3,
      [&] {
        for (auto& view : std::initializer_list<Ref<UIView>>{openRow_, rowActions_})
          view->setTransform(CGAffineTransform::translation(by, 0));
      },
      [by, actions = rowActions_](bool) {
        if (by == 0) actions->removeFromSuperview();
      });
}

// Moves. The row follows the pointer, the others stay.

bool UICollectionView::beginMove(const IndexPath& indexPath) {
  auto source = dataSource();
  auto cell = cellForItem(indexPath);
  // A refused start leaves everything as it was, including an open row, because swipe actions are
  // closed only after this check.
  if (movedRow_ || !cell || !source || !source->canMoveItemAt(indexPath)) return false;
  closeSwipeActions();
  movedRow_ = cell;
  // If the pointer never moves on, the drop point lies in the row's own place, and dropTarget
  // answers that row.
  dropPoint_ = cell->center();
  bringSubviewToFront(*cell);
  return true;
}

void UICollectionView::continueMove(CGPoint to) {
  if (!movedRow_) return;
  dropPoint_ = to;
  movedRow_->setCenter({movedRow_->center().x, to.y});
}

void UICollectionView::endMove() {
  // Cleared first, so the delegate and the data source, called below, already find no move in
  // progress and may start another.
  auto cell = std::exchange(movedRow_, nullptr);
  // Looked up now and not remembered from beginMove, since the row's path may have changed during
  // the drag.
  auto from = cell ? indexPath(*cell) : std::nullopt;
  if (!from) return;  // it has gone meanwhile
  auto target = dropTarget(*from).value_or(*from);
  if (auto receiver = collectionDelegate()) target = receiver->targetIndexPathForMove(*this, *from, target);
  // Checked after the delegate has answered, because it may name any path. The row must stay in
  // its section: of 5 items, 4 is the last valid target and 5 is refused.
  bool isElsewhere = target != *from && target.section() == from->section() && target.item() >= 0 &&
                     target.item() < numberOfItems(target.section());
  auto source = dataSource();
  if (isElsewhere && source) source->moveItem(*from, target);
  // Runs with or without a move, so a row that was dropped on its own place or refused slides
  // back.
  animate(0.3, [&] { cell->setFrame(cell->layoutAttributes().frame); });
}

// The displayed item whose place is nearest to the pointer.
std::optional<IndexPath> UICollectionView::dropTarget(const IndexPath& from) const {
  std::optional<IndexPath> nearest;
  auto least = std::numeric_limits<CGFloat>::max();
  for (auto& [attributes, view, isDisplayed, isWanted] : displayed_) {
    if (!isDisplayed || attributes.representedElementCategory != Attributes::Category::cell) continue;
    auto& frame = attributes.frame;
    // Zero within the row, otherwise the gap to its nearer edge. For a row from 100 to 144, a
    // pointer at 160 gives max(-60, 16, 0) = 16, and one at 120 gives 0. The frame is the
    // layout's, so the dragged row still counts at its old place.
    auto distance = std::max({frame.minY() - dropPoint_.y, dropPoint_.y - frame.maxY(), 0.0});
    // On a shared edge both neighbours are at distance 0; the dragged row's own place wins such a
    // tie, so it doesn't move without need.
    bool isNearer = distance < least || (distance == least && attributes.indexPath == from);
    if (!isNearer) continue;
    nearest = attributes.indexPath;
    least = distance;
  }
  return nearest;
}
