/*
 * Sets up a button's single centred line and the gap beside its picture, and mirrors that gap when
 * the reading direction changes.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButtonLayout.h"

#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

static void placeImage(UIButton& button) {
  // The inset is given as trailing and resolved to a physical side: 12 on the right when reading
  // left to right, on the left otherwise.
  button.setImageEdgeInsets(resolved({.trailing = 12}, button.effectiveUserInterfaceLayoutDirection()));
}

void layOutHeaderButton(UIButton& button, UIEdgeInsets contentInsets) {
  button.setContentHorizontalAlignment(UIControl::ContentHorizontalAlignment::center);
  button.titleLabel()->setNumberOfLines(1);
  button.titleLabel()->setLineBreakMode(NSLineBreakMode::byTruncatingTail);
  button.setContentEdgeInsets(contentInsets);
  button.imageView()->setContentMode(UIView::ContentMode::center);
  placeImage(button);
}

void updateHeaderButtonLayout(UIButton& button, const std::optional<UITraitCollection>& previous) {
  // Without previous traits there is nothing to compare, and the first placement stands.
  if (previous && previous->layoutDirection != button.traitCollection().layoutDirection) placeImage(button);
}

}
