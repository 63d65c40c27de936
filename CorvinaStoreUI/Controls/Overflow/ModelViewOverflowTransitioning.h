// Opens overflows out of the cell that they belong to, if it is known and in sight, and closes them into it.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit {

class UICollectionViewCell;
class UICollectionViewController;

namespace CorvinaStoreUI {

// The same object has to serve the opening and the closing of an overflow: the page it remembers
// at the first is searched for the cell at the second.
class ModelViewOverflowTransitioning : public Object, public UIViewControllerTransitioningDelegate {
 public:
  const std::optional<IndexPath>& selectedIndexPath() const { return selectedIndexPath_; }
  // To be set before presenting, since the opening reads it for its rectangle. Without a path the
  // overflow fades in and out at its place.
  void setSelectedIndexPath(std::optional<IndexPath> indexPath) { selectedIndexPath_ = std::move(indexPath); }

  Ref<UIPresentationController> presentationControllerForPresented(Ref<UIViewController> presented,
                                                                   Ref<UIViewController> presenting,
                                                                   Ref<UIViewController> source) override;
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForPresented(Ref<UIViewController> presented,
                                                                             Ref<UIViewController> presenting,
                                                                             Ref<UIViewController> source) override;
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForDismissed(Ref<UIViewController> dismissed) override;

 private:
  Ref<UICollectionViewCell> selectedCell() const;
  std::optional<CGRect> selectedCellFrame() const;
  // Does nothing if the cell can't be found at that moment.
  void setSelectedCellHidden(bool isHidden) const;

  // Weak, so that a page can go while this object lives on; the closing then finds no cell and
  // fades.
  Weak<UICollectionViewController> presentingViewController_{};
  // Stays set after closing, so the next overflow uses the same cell unless another path is given.
  std::optional<IndexPath> selectedIndexPath_{};
};

}

}
