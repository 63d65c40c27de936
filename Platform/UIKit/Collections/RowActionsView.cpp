/*
 * Turns swipe actions into a row of equal buttons, added in the order of the configuration. The
 * owner can ask for the fitting length and choose the frame; layout then shares out whatever width
 * the view has.
 */
#include "Platform/UIKit/Collections/RowActionsView.h"

#include <algorithm>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit {

void RowActionsView::init(const UISwipeActionsConfiguration& configuration, const std::string& row,
                          std::function<void(const UIContextualAction&)> choose) {
  UIView::init(CGRect());
  setClipsToBounds(true);
  for (auto& action : configuration.actions) {
    bool isDestructive = action.style == UIContextualAction::Style::destructive;
    auto look = UIButton::Configuration::plain();
    look.title = action.title;
    look.baseForegroundColor = UIColor::white();
    // The handler holds its own copies of the action and the callback, so it does not depend on
    // the configuration passed in.
    auto button = make<UIButton>(look, make<UIAction>(action.title, [=](UIAction&) { choose(action); }));
    button->setBackgroundColor(isDestructive ? UIColor::systemRed() : UIColor::systemMidGray());
    button->setAccessibilityHint(row);  // several may have a "Delete"
    addSubview(button);
  }
}

// Buttons that want 50 and 90 count as 74 + 90 = 164.
CGFloat RowActionsView::lengthFitting() const {
  constexpr CGFloat least = 74;
  CGFloat length = 0;
  for (auto& button : subviews()) length += std::max(least, button->sizeThatFits({}).width);
  return length;
}

void RowActionsView::layoutSubviews() {
  auto buttons = subviews();
  // The lower limit of 1 avoids a division by zero without buttons.
  auto width = bounds().width() / std::max<std::size_t>(buttons.size(), 1);
  for (std::size_t i = 0; i < buttons.size(); i++)
    buttons[i]->setFrame(leadingRect({i * width, 0, width, bounds().height()}, *this));
}

}
