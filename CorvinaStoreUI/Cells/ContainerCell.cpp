/*
 * Passes context menu state and preview margins between a cell and its embedded view, if that view
 * is a ContextMenuPreviewView.
 */
#include "CorvinaStoreUI/Cells/ContainerCell.h"

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

void ContainerCell::setSeparatorHidden(bool isHidden) {
  if (const auto line = separator()) line->setAlpha(isHidden ? 0 : 1);
}

void ContainerCell::setInContextMenu(bool isIn) {
  if (const auto preview = as<ContextMenuPreviewView>(embeddedView())) preview->setInContextMenu(isIn);
}

std::optional<UIEdgeInsets> ContainerCell::previewMargins() const {
  const auto preview = as<ContextMenuPreviewView>(embeddedView());
  const auto margins = preview ? preview->previewMargins() : UIEdgeInsets();
  // Zero margins give way to the cell's own insets; an empty optional is passed on.
  return margins == UIEdgeInsets() ? previewInsets() : margins;
}

}
