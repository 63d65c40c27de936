// What fingers and pointers do to a collection view, and the menus that they open.

#include "Platform/UIKit/Collections/CollectionRowPan.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

// Climbs the superviews, so that a label inside a cell leads to the item of that cell. A cell for
// which indexPath finds nothing does not end the climb, which goes on outwards; reaching the
// collection view itself, or starting from null, gives nullopt.
std::optional<IndexPath> UICollectionView::itemOfCellAround(UIView* view) const {
  for (auto above = view ? strong(view) : nullptr; above && above.get() != this; above = above->superview())
    if (auto cell = as<UICollectionViewCell>(above))
      if (auto path = indexPath(*cell)) return path;
  return std::nullopt;
}
std::optional<IndexPath> UICollectionView::itemHit(CGPoint at) const {
  return itemOfCellAround(const_cast<UICollectionView&>(*this).hitTest(at, nullptr).get());
}

// Takes the same press and release as a finger, but without touches; a press that is refused is
// not released.
void UICollectionView::tapItem(const IndexPath& indexPath) {
  if (selection_.press(indexPath)) selection_.release(true);
}

void UICollectionView::touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesBegan(touches, event);
  // While the row pan only wants to close, the touch is used up by that and no item is pressed.
  // touchesEnded still calls release(true) later, so release has to bear being called without a
  // press.
  if (rowPan_->onlyCloses()) return closeSwipeActions();
  auto path = touches.empty() ? std::nullopt : itemOfCellAround(touches.front()->view().get());
  if (!path) return;
  // Measured with nullptr here and in touchesMoved, so that both points are in the same
  // coordinates and content that scrolls beneath the finger does not count as movement.
  pressedAt_ = touches.front()->location(nullptr);
  selection_.press(*path);
}
// A finger that goes elsewhere chooses nothing, also where there is nothing to scroll or pull.
void UICollectionView::touchesMoved(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesMoved(touches, event);
  // The distance is taken from where the press began, not from the previous event, so that many
  // small moves add up.
  if (UITapGestureRecognizer::hasMoved(pressedAt_, touches.front()->location(nullptr))) selection_.release(false);
}
void UICollectionView::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesEnded(touches, event);
  selection_.release(true);
}
void UICollectionView::touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  UIScrollView::touchesCancelled(touches, event);
  selection_.release(false);
}

// Rows that are pulled aside or taken elsewhere.

bool UICollectionView::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  if (&recognizer == rowPan_.get()) return rowPan_->isWanted();
  bool isScroll = &recognizer == panGestureRecognizer().get();
  // The pan that scrolls gives way when rowPan_ claims the movement through isMove. Recognizers
  // other than these two pans go by the rule of UIScrollView alone.
  return !(isScroll && rowPan_->isMove(recognizer)) && UIScrollView::gestureRecognizerShouldBegin(recognizer);
}
bool UICollectionView::revealSwipeActions(const IndexPath& indexPath, bool leading) {
  return rowPan_->revealActions(indexPath, leading);
}
void UICollectionView::closeSwipeActions() { rowPan_->close(); }
bool UICollectionView::beginMove(const IndexPath& indexPath) { return rowPan_->beginMove(indexPath); }
void UICollectionView::continueMove(CGPoint to) { rowPan_->continueMove(to); }
void UICollectionView::endMove() { rowPan_->endMove(); }

// Context menus.

UICollectionView::Menu UICollectionView::contextMenuInteraction(UIContextMenuInteraction&, CGPoint at) {
  auto receiver = collectionDelegate();
  auto path = itemHit(at);
  // Without a delegate, or with no cell under the point, the configuration is null. The delegate
  // gets the very point at which the path was looked up.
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

}
