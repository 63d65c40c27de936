/*
 * Makes the left and right page buttons and keeps their look, labels and frames in step with what
 * the owner sets. A tap runs scroll(), which hands the direction to the scroll handle while that
 * direction is available. init has to come first, since the labels, the directions and the layout
 * all use the buttons made there. New insets only mark the layout as stale, and layoutSubviews
 * turns them into frames.
 */
#include "CorvinaStoreUI/Shelves/PageButtonsControl.h"

#include <utility>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {

using Direction = HorizontalScrollDirection;

void PageButtonsControl::init(CGRect frame) {
  UIControl::init(frame);
  leftButton_ = makeButton(Direction::left);
  rightButton_ = makeButton(Direction::right);
  labelButtons();
}

Ref<UIButton> PageButtonsControl::makeButton(Direction direction) {
  const bool isLeft = direction == Direction::left;
  const auto button = make<UIButton>();
  button->setImage(UIImage::named(isLeft ? "PaginationArrowLeft" : "PaginationArrowRight"), State::normal);
  button->setTintColor(Theme::pageButtonTintColor());
  button->setAccessibilityIdentifier(isLeft ? "UIA.Corvina.Shelf.leftButton" : "UIA.Corvina.Shelf.rightButton");
  // The control owns the button and the button keeps its action, so a strong reference back to the
  // control would be a cycle.
  button->addAction(
      make<UIAction>("", nullptr,
                     weakly(this, [direction](PageButtonsControl& control, UIAction&) { control.scroll(direction); })),
      Event::touchUpInside);
  addSubview(button);
  return button;
}

// Only the spoken labels swap: in a right-to-left layout the left button says "next", yet it still
// scrolls left.
void PageButtonsControl::labelButtons() {  // by what comes first in reading
  const bool isMirrored = isRightToLeft();
  const auto previous = localizedString("AX_PREV_PAGE_BUTTON"), next = localizedString("AX_NEXT_PAGE_BUTTON");
  leftButton_->setAccessibilityLabel(isMirrored ? next : previous);
  rightButton_->setAccessibilityLabel(isMirrored ? previous : next);
}

// The layout direction is one of the traits, so the labels may have to swap.
void PageButtonsControl::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIControl::traitCollectionDidChange(previous);
  labelButtons();
}

void PageButtonsControl::setButtonInsets(UIEdgeInsets insets) {
  if (insets == buttonInsets_) return;
  buttonInsets_ = insets;
  setNeedsLayout();
}

// With {right}, both buttons show but the left one is faint and ignores the pointer; with an empty
// set both are hidden.
void PageButtonsControl::setAvailableScrollDirections(std::set<Direction> directions) {
  availableScrollDirections_ = std::move(directions);
  for (const auto& [button, direction] : {std::pair(leftButton_, Direction::left), {rightButton_, Direction::right}}) {
    const bool isAvailable = availableScrollDirections_.contains(direction);
    button->setTintColor(isAvailable ? UIColor::label() : Theme::pageButtonTintColor());
    button->setPointerInteractionEnabled(isAvailable);
    button->setHidden(availableScrollDirections_.empty());  // all of the shelf is in sight
  }
}

// A faint button still sends its taps, so the direction is checked here. The handle is copied
// first, so that it outlives a call that replaces it.
void PageButtonsControl::scroll(Direction direction) {
  const auto handle = scrollHandle_;
  if (handle && availableScrollDirections_.contains(direction)) handle(direction);
}

// Touches between the buttons fall through to what lies beneath.
Ref<UIView> PageButtonsControl::hitTest(CGPoint point, UIEvent* event) {
  auto hit = UIControl::hitTest(point, event);
  return hit.get() == this ? nullptr : hit;
}

void PageButtonsControl::layoutSubviews() {
  UIControl::layoutSubviews();
  for (const auto& button : {leftButton_, rightButton_})
    button->setContentEdgeInsets({buttonInsets_.top, 0, buttonInsets_.bottom, 0});
  leftButton_->setFrame({0, 0, buttonInsets_.left, bounds().height()});
  // In bounds 1000 wide with a right inset of 40, the button starts at 960.
  rightButton_->setFrame({bounds().width() - buttonInsets_.right, 0, buttonInsets_.right, bounds().height()});
}

}
