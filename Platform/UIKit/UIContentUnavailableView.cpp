/*
 * Stacks a title, a message and a button in the middle of the view. The setters hand their values
 * to the subviews, which store them, and then call contentDidChange(), which hides what has
 * nothing to show and asks for layout. Both sizeThatFits() and layoutSubviews() take their
 * measures from column(), so the size reported and the actual layout agree.
 */
#include "Platform/UIKit/UIContentUnavailableView.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat messageGap = 8, buttonGap = 20, unlimited = 1e6;

void setStyle(UILabel& label, UIFontTextStyle style) {
  label.setFont(UIFont::preferredFont(style));
  label.setAdjustsFontForContentSizeCategory(true);
  label.setTextAlignment(NSTextAlignment::center);
  // Zero means as many lines as the text needs.
  label.setNumberOfLines(0);
}

Ref<UILabel> secondaryLabel(UIFontTextStyle style) {
  auto label = make<UILabel>();
  setStyle(*label, style);
  label->setTextColor(UIColor::secondaryLabel());
  return label;
}
}

void UIContentUnavailableView::init(CGRect frame) {
  UIView::init(frame);
  title_ = secondaryLabel(UIFontTextStyle::title2);
  message_ = secondaryLabel(UIFontTextStyle::subheadline);
  button_ = UIButton::buttonWithType(UIButton::ButtonType::system);
  setStyle(*button_->titleLabel(), UIFontTextStyle::subheadline);
  button_->addTarget({this, &UIContentUnavailableView::pressed}, UIControl::Event::primaryActionTriggered);
  addSubview(title_);
  addSubview(message_);
  addSubview(button_);
  // Only after all three subviews exist, since it reads the message and the button's title.
  contentDidChange();
}
void UIContentUnavailableView::init(CGRect frame, std::string title, int) {
  init(frame);
  setTitle(std::move(title));
}

std::string UIContentUnavailableView::title() const { return title_->text().value_or(""); }
void UIContentUnavailableView::setTitle(std::string title) {
  title_->setText(std::move(title));
  contentDidChange();
}
std::optional<std::string> UIContentUnavailableView::message() const { return message_->text(); }
void UIContentUnavailableView::setMessage(std::optional<std::string> message) {
  message_->setText(std::move(message));
  contentDidChange();
}
std::optional<std::string> UIContentUnavailableView::buttonTitle() const {
  return button_->title(UIControl::State::normal);
}
void UIContentUnavailableView::setButtonTitle(std::optional<std::string> title) {
  button_->setTitle(std::move(title), UIControl::State::normal);
  contentDidChange();
}
Block UIContentUnavailableView::buttonAction() const { return buttonAction_; }
void UIContentUnavailableView::setButtonAction(Block action) {
  buttonAction_ = std::move(action);
  contentDidChange();
}
void UIContentUnavailableView::pressed() {
  // Runs a copy, so the action may replace or clear buttonAction_ while it runs.
  if (auto action = buttonAction_) action();
}

void UIContentUnavailableView::contentDidChange() {
  message_->setHidden(message().value_or("").empty());
  // Shown only with both a title and an action; the setters may be called in either order, as each
  // one checks again.
  button_->setHidden(buttonTitle().value_or("").empty() || !buttonAction_);
  setNeedsLayout();
}

std::vector<UIContentUnavailableView::Part> UIContentUnavailableView::column(CGFloat width) const {
  auto margins = layoutMargins();
  // What the margins leave, but no wider than is readable in the title's font, and never negative
  // in a view narrower than its margins.
  width = std::clamp<CGFloat>(width - margins.left - margins.right, 0, title_->font()->readableWidth());
  std::vector<Part> parts;
  auto add = [&](const Ref<UIView>& view, CGFloat gap) {
    // A hidden part takes up neither height nor gap.
    if (view->isHidden()) return;
    auto size = view->sizeThatFits({width, unlimited});
    // A view may ask for more than the column's width; it is cut to it. The first part has no gap
    // above it.
    parts.push_back({view, {std::min(size.width, width), size.height}, parts.empty() ? 0 : gap});
  };
  add(title_, 0);
  add(message_, messageGap);
  add(button_, buttonGap);
  return parts;
}

CGSize UIContentUnavailableView::sizeThatFits(CGSize size) const {
  CGSize fitting;
  // The widest part sets the width, and heights and gaps add up: parts 28, 40 and 30 high give 28
  // + 8 + 40 + 20 + 30 = 126. Margins are not added back.
  for (auto& part : column(size.width))
    fitting = {std::max(fitting.width, part.size.width), fitting.height + part.gap + part.size.height};
  return fitting;
}

void UIContentUnavailableView::layoutSubviews() {
  UIView::layoutSubviews();
  auto box = bounds();
  // Half the column lies above the middle: 126 in a box 300 high starts 87 below its top. In a box
  // 100 high it starts 13 above the top and sticks out equally at both ends.
  auto y = box.midY() - sizeThatFits(box.size).height / 2;
  for (auto& [view, size, gap] : column(box.width())) {
    y += gap;
    // Only the position set is rounded, while y goes on unrounded, so that rounding errors don't
    // add up from part to part.
    view->setFrame({{roundToViewScale(box.midX() - size.width / 2, *this), roundToViewScale(y, *this)}, size});
    y += size.height;
  }
}

}
