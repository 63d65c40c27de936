#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButtonLayout.h"

#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaStoreUI {

void layOutHeaderButton(UIButton& button, UIEdgeInsets contentInsets) {
  button.setContentHorizontalAlignment(UIControl::ContentHorizontalAlignment::center);
  button.titleLabel()->setNumberOfLines(1);
  button.titleLabel()->setLineBreakMode(NSLineBreakMode::byTruncatingTail);
  button.setContentEdgeInsets(contentInsets);
  button.setImageEdgeInsets(resolved({.trailing = 12}, button.effectiveUserInterfaceLayoutDirection()));
  button.imageView()->setContentMode(UIView::ContentMode::center);
}

}
