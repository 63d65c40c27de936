// The cell that hosts a declarative shelf cell.
#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class ShelvesViewVellumHelperCell : public UICollectionViewCell, public InteractionContextViewProviding {
 public:
  static const UIConfigurationStateCustomKey cellSizeKey;  // under this key the content finds the size of the cell
  CGSize cellSize() const { return cellSize_; }
  InteractionContext::View interactionContextView() const override { return interactionContextView_; }
  void setInteractionContextView(InteractionContext::View view) { interactionContextView_ = view; }

  void applyLayoutAttributes(const UICollectionViewLayoutAttributes& attributes) override;
  UICellConfigurationState configurationState() const override;

 private:
  CGSize cellSize_{10, 10};
  InteractionContext::View interactionContextView_ = InteractionContext::View::other;
};

}
