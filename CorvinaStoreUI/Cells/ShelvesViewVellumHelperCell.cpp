/*
 * Hands the size of the cell on to its hosted content: the layout attributes bring it, a change
 * asks for a new configuration, and the configuration state carries it under cellSizeKey.
 */
#include "CorvinaStoreUI/Cells/ShelvesViewVellumHelperCell.h"

#include <utility>

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

const UIConfigurationStateCustomKey ShelvesViewVellumHelperCell::cellSizeKey{"com.corvina.cellSize"};

void ShelvesViewVellumHelperCell::applyLayoutAttributes(const UICollectionViewLayoutAttributes& attributes) {
  UICollectionViewCell::applyLayoutAttributes(attributes);
  // std::exchange stores the new size and yields the old one, so an unchanged size asks for
  // nothing.
  if (std::exchange(cellSize_, attributes.frame.size) != attributes.frame.size)
    UIView::performWithoutAnimation([&] { setNeedsUpdateConfiguration(); });
}

UICellConfigurationState ShelvesViewVellumHelperCell::configurationState() const {
  auto state = UICollectionViewCell::configurationState();
  state.setValue(cellSizeKey, cellSize_);
  return state;
}

}
