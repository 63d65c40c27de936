/*
 * Supplies the presentation controller and both animations of an overflow, and links them to the
 * cell it came from. The page is remembered when the presentation controller is asked for;
 * together with the selected index path it leads to the cell, which gives each animation its
 * rectangle. The cell is hidden when the opening starts and shown again when the closing finishes,
 * so it isn't seen twice.
 */
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowTransitioning.h"

#include "CorvinaStoreUI/Controls/Overflow/BouncyRectAnimations.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowPresentationController.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Controllers/UICollectionViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

using Phase = AnimationTaskTransitionPhase;

Ref<UIPresentationController> ModelViewOverflowTransitioning::presentationControllerForPresented(
    Ref<UIViewController> presented, Ref<UIViewController> presenting, Ref<UIViewController> source) {
  // A source of another kind leaves the remembered page as it was.
  if (const auto page = as<UICollectionViewController>(source)) presentingViewController_ = page;
  return make<ModelViewOverflowPresentationController>(presented, presenting);
}

Ref<UIViewControllerAnimatedTransitioning> ModelViewOverflowTransitioning::animationControllerForPresented(
    Ref<UIViewController>, Ref<UIViewController>, Ref<UIViewController>) {
  const auto animation = make<BouncyFromRectAnimation>(selectedCellFrame());
  animation->addTask([self = strong(this)] { self->setSelectedCellHidden(true); }, Phase::start);
  return animation;
}

Ref<UIViewControllerAnimatedTransitioning> ModelViewOverflowTransitioning::animationControllerForDismissed(
    Ref<UIViewController> dismissed) {
  const auto animation = make<BouncyToRectAnimation>(selectedCellFrame());
  // Runs within the closing animation, so collapsing the model view and undoing a pull are part of
  // the same motion. Another kind of presentation controller is passed over.
  const auto collapse = [dismissed] {
    const auto controller = as<ModelViewOverflowPresentationController>(dismissed->presentationController());
    if (!controller) return;
    controller->notifyDismissalDelegate();
    controller->resetInteractiveDismissal();
  };
  animation->addTask(collapse, Phase::during);
  animation->addTask([self = strong(this)] { self->setSelectedCellHidden(false); }, Phase::finish);
  return animation;
}

// Looked up anew each time, as a collection view reuses its cells and has none for an item out of
// sight. Null then makes the animations fade.
Ref<UICollectionViewCell> ModelViewOverflowTransitioning::selectedCell() const {
  const auto page = presentingViewController_.lock();
  const auto collection = page ? page->collectionView() : nullptr;
  return collection && selectedIndexPath_ ? collection->cellForItem(*selectedIndexPath_) : nullptr;
}

std::optional<CGRect> ModelViewOverflowTransitioning::selectedCellFrame() const {
  const auto cell = selectedCell();
  // Converting to no view gives window coordinates.
  return cell ? std::optional(cell->convertTo(cell->bounds(), nullptr)) : std::nullopt;
}

void ModelViewOverflowTransitioning::setSelectedCellHidden(bool isHidden) const {
  if (const auto cell = selectedCell()) cell->setHidden(isHidden);
}

}
