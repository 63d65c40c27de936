/*
 * Shows a centred column with an optional image, a title, a subtitle and a stack of action
 * buttons. The apply methods store the content and rebuild the buttons, and layoutSubviews then
 * places everything. height() works out the space needed from plain values alone, and sizeThatFits
 * feeds it the view's current content. Both paths share the helpers for column width, title
 * position and button size. actionButtons_ has the same order as actions_, and a tap finds its
 * action by that position.
 */
#include "CorvinaStoreUI/App/InformationView.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "CorvinaStoreUI/Controls/HeaderButton.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaStoreUI {
namespace {

constexpr CGFloat topMargin = 30, imageSide = 63, textGap = 5, buttonGap = 20,
                  unlimited = std::numeric_limits<CGFloat>::max();

// A failure on the Mac has a look of its own.
bool hasMacErrorLook(InformationView::Style style) { return style == InformationView::Style::error && isMac(); }

// Without an image the title moves up to the top margin. The 98 is topMargin + imageSide +
// textGap, 30 + 63 + 5, and must change with them; the Mac error look adds 15 more.
CGFloat topOfTitle(bool showsImage, bool isMacError) {
  if (!showsImage) return topMargin;
  return isMacError ? 113 : 98;
}

// Leaves 40 points on each side, up to a limit, and never goes below zero. In the Mac error look a
// width of 600 gives 440, 400 gives 320, and 50 gives 0 instead of -30.
CGFloat textWidth(CGFloat width, bool isMacError) {
  const auto most = isMacError ? 440 : IdiomSpecificFontUseCase::informationSubtitle().font()->readableWidth();
  return std::ceil(std::max<CGFloat>(std::min(most, width - 80), 0));
}

// The Mac push button keeps the system's look, so it returns before any styling. The other button
// lets its title wrap over any number of lines, which is why buttonSize has to measure it for a
// given width.
Ref<UIButton> makeActionButton(bool isMacError) {
  if (isMacError) return UIButton::buttonWithType(UIButton::ButtonType::macPush);
  const auto button = make<HeaderButton>(CGRect());
  button->setFontUseCase(IdiomSpecificFontUseCase::productLockupSubtitle());
  button->titleLabel()->setNumberOfLines(0);
  button->titleLabel()->setLineBreakMode(NSLineBreakMode::byWordWrapping);
  button->titleLabel()->setTextAlignment(NSTextAlignment::center);
  button->setTitleColor(Theme::secondaryTextColor(), UIControl::State::disabled);
  button->setTouchOutsideMargin({8, 8, 8, 8});
  return button;
}

// For a HeaderButton the wrapped title is measured and the title insets are added; the Mac button
// measures itself. Rounding up to whole pixels keeps the text from being cut off: at a scale of 2,
// 20.3 becomes 20.5.
CGSize buttonSize(UIButton& button, CGFloat width, bool isMacError) {
  const auto offer = CGSize{width, unlimited};
  const auto insets = button.titleEdgeInsets();
  const auto size = isMacError ? button.sizeThatFits(offer)
                               : sizeByModifying(button.titleLabel()->sizeThatFits(offer), insets.left + insets.right,
                                                 insets.top + insets.bottom);
  const auto roundedUp = [&](CGFloat length) {
    return roundedToScaleOf(length, button, FloatingPointRoundingRule::up);
  };
  return {roundedUp(size.width), roundedUp(size.height)};
}

CGFloat measuredButtonHeight(const std::string& title, CGFloat width, bool isMacError) {
  static auto& buttons = *new std::array<Ref<UIButton>, 2>;  // never shown; one for each look
  // The flag serves as the index: 0 for the usual look, 1 for the Mac error look. Each button is
  // made on first use and then reused, so its title must be set again before every measurement.
  auto& button = buttons[isMacError];
  if (!button) button = makeActionButton(isMacError);
  if (const auto headerButton = as<HeaderButton>(button))
    headerButton->setFontUseCase(IdiomSpecificFontUseCase::productLockupSubtitle());  // in the text size of now
  button->setTitle(title, UIControl::State::normal);
  return buttonSize(*button, width, isMacError).height;
}

}

void InformationView::init(CGRect) { init(Style::default_); }

void InformationView::init(Style style) {
  style_ = style;
  imageView_ = make<UIImageView>();
  imageView_->setContentMode(ContentMode::scaleAspectFit);
  imageView_->setTintColor(UIColor::secondaryLabel());
  imageView_->setPreferredSymbolConfiguration(UIImageSymbolConfiguration{.pointSize = imageSide});
  titleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::informationTitle(), 2);
  subtitleLabel_ = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::informationSubtitle(), 2);
  // The subviews are made before this call, so an override that runs during it already finds them.
  UIView::init(CGRect());
  setLayoutMargins({});
  addSubview(imageView_);
  for (const auto& label : {titleLabel_, subtitleLabel_}) {
    addSubview(label);
    label->setNumberOfLines(0);  // which leaves the line break mode of two lines
    label->setTextAlignment(NSTextAlignment::center);
  }
  setBackgroundColor(Theme::backgroundColor());
}

void InformationView::apply(const std::string& title, const std::string& subtitle, Actions actions,
                            const std::optional<std::string>& symbolName) {
  titleLabel_->setText(title);
  subtitleLabel_->setText(subtitle);
  // Stored before updateActionButtons, which reads actions_ to build the new buttons.
  actions_ = std::move(actions);
  updateActionButtons();
  imageView_->setImage(symbolName ? UIImage::systemNamed(*symbolName) : nullptr);
}

void InformationView::apply(const InformationViewCoordinator& coordinator) {
  apply(coordinator.title(), coordinator.subtitle(), coordinator.actions(), coordinator.systemImageName());
}

void InformationView::updateActionButtons() {
  // The exchange empties the list first, so the new buttons start from position 0 and match
  // actions_ again.
  for (const auto& button : std::exchange(actionButtons_, {})) {
    button->removeFromSuperview();
    button->removeTarget(this, UIControl::Event::touchUpInside);
  }
  if (!actions_) return;
  for (const auto& action : *actions_) {
    const auto button = makeActionButton(hasMacErrorLook(style_));
    button->setTitle(action->title(), UIControl::State::normal);
    button->addTarget({this, &InformationView::actionButtonTapped}, UIControl::Event::touchUpInside);
    addSubview(button);
    button->setTitleColor(tintColor(), UIControl::State::normal);
    actionButtons_.push_back(button);
  }
}

// The buttons hold the tint as a fixed title colour, so it has to be set again when the tint
// changes.
void InformationView::tintColorDidChange() {
  UIView::tintColorDidChange();
  for (const auto& button : actionButtons_) button->setTitleColor(tintColor(), UIControl::State::normal);
}

void InformationView::actionButtonTapped(UIButton* from) {
  // The action may call apply, which drops this button from the view and the list. The strong
  // reference keeps it alive until the closure has returned.
  const auto sender = strong(from);
  const auto found = std::ranges::find(actionButtons_, sender);
  // A tap from a button that has since been replaced finds no position and is ignored.
  if (found == actionButtons_.end() || !actions_) return;
  const auto action = actions_->at(std::size_t(found - actionButtons_.begin()));  // kept: it may apply others
  if (action->closure()) action->closure()(sender);
}

// Guards the places that dereference the texts: until both are set, sizing and layout are left to
// UIView.
bool InformationView::hasTexts() const { return titleLabel_->text() && subtitleLabel_->text(); }

CGFloat InformationView::height(CGFloat width, const std::string& title, const std::string& subtitle,
                                const Actions& actions, Style style, bool showImage) {
  const auto isMacError = hasMacErrorLook(style);
  const auto column = textWidth(width, isMacError);
  auto height = topOfTitle(showImage, isMacError) + textGap + 30;
  height += textHeight(title, column, IdiomSpecificFontUseCase::informationTitle().font(), 0);
  height += textHeight(subtitle, column, IdiomSpecificFontUseCase::informationSubtitle().font(), 0);
  if (!actions) return std::ceil(height);

  // With buttons, this covers the 20 that layoutSubviews leaves above the first one and adds 10 to
  // the 30 already counted below the content.
  height += 30;
  auto gap = 0.0;  // before each button but the first
  for (const auto& action : *actions) {
    if (!action->title()) continue;
    height += gap + measuredButtonHeight(*action->title(), column, isMacError);
    gap = buttonGap;
  }
  return std::ceil(height);
}

CGSize InformationView::sizeThatFits(CGSize size) const {
  if (!hasTexts()) return UIView::sizeThatFits(size);
  return {IdiomSpecificFontUseCase::productLockupSubtitle().font()->readableWidth(),
          height(size.width, *titleLabel_->text(), *subtitleLabel_->text(), actions_, style_,
                 imageView_->image() != nullptr)};
}

void InformationView::layoutSubviews() {
  UIView::layoutSubviews();
  if (!hasTexts()) return;
  const auto isMacError = hasMacErrorLook(style_);
  titleLabel_->setTextColor(isMacError ? UIColor::secondaryLabel() : Theme::primaryTextColor());
  subtitleLabel_->setTextColor(isMacError ? UIColor::secondaryLabel() : Theme::secondaryTextColor());

  const auto box = bounds();
  const auto width = textWidth(box.width(), isMacError);
  // Centres the column in the bounds: with a box 600 wide and a text width of 440 it runs from 80
  // to 520.
  const auto column = CGRect(box.midX() - std::ceil(width / 2), box.minY(), width, box.height()).integral();
  if (imageView_->image())
    imageView_->setFrame(
        CGRect(roundedToScaleOf(column.midX() - imageSide / 2, *this), topMargin, imageSide, imageSide));

  auto y = topOfTitle(imageView_->image() != nullptr, isMacError);
  for (const auto& label : {titleLabel_, subtitleLabel_}) {
    const auto height = std::ceil(textHeight(*label->text(), width, label->font(), label->numberOfLines()));
    label->setFrame(CGRect(column.minX(), y, width, height).integral());
    y += height + textGap;
  }

  // After the loop y also includes a textGap below the subtitle. Starting again from the
  // subtitle's bottom edge makes the space above the first button exactly buttonGap: if the
  // subtitle ends at 200, a button 40 high takes 220 to 260 and the next starts at 280.
  y = subtitleLabel_->frame().maxY();
  for (const auto& button : actionButtons_) {
    const auto size = buttonSize(*button, width, isMacError);
    button->setFrame(
        CGRect(column.minX() + std::ceil((width - size.width) / 2), y + buttonGap, size.width, size.height));
    y = button->frame().maxY();
  }
}

}
