#include "CorvinaStoreUI/Text/MarkedLabel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Cells/HoverableView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaStoreUI {

using Key = NSAttributedStringKey;

class MarkedLabel::MarkButton : public UIControl, public HoverableView {  // behind the part on one line
 public:
  enum class Style { none, interactive, labelActive, hovered, touchDown };
  using UIControl::init;
  void init(CGRect frame) override {
    UIControl::init(frame);
    installHoverGestureRecognizer();
    setBackgroundColor(UIColor::clear());
    setCornerRadius(3, CGCornerCurve::continuous);
    setClipsToBounds(true);
  }

  Mark mark{};
  std::function<void(const MarkButton&)> styleDidChange{};
  void setLabelActive(bool isActive) {
    isLabelActive_ = isActive;
    updateAppearance();
  }

  void setHighlighted(bool isHighlighted) override {
    UIControl::setHighlighted(isHighlighted);
    updateAppearance();
  }
  void setUserInteractionEnabled(bool isEnabled) override {
    UIControl::setUserInteractionEnabled(isEnabled);
    updateAppearance();
  }
  bool isHovering() const override { return isHovering_; }
  void setHovering(bool isHovering) override {
    isHovering_ = isHovering;
    updateAppearance();
  }
  bool animateHoverChanges() const override { return false; }
  Ref<UIColor> textColor() const {  // on the Mac
    return style_ == Style::hovered || style_ == Style::touchDown ? UIColor::white() : UIColor::label();
  }

 private:
  Style presentStyle() const {
    if (!isUserInteractionEnabled()) return Style::none;
    if (isHighlighted()) return Style::touchDown;
    if (isHovering()) return Style::hovered;
    return isLabelActive_ ? Style::labelActive : Style::interactive;
  }

  Ref<UIColor> color() const {
    const auto tint = Theme::appTintColor();
    if (style_ == Style::none) return UIColor::clear();
    if (!isMac()) return tint->withAlphaComponent(style_ == Style::touchDown ? 0.5 : 0.15);
    if (style_ == Style::interactive) return UIColor::clear();
    if (style_ == Style::labelActive) return tint->withAlphaComponent(0.2);
    return style_ == Style::hovered ? tint : tint->blended(UIColor::black()->withAlphaComponent(0.3));
  }

  void updateAppearance() {
    if (std::exchange(style_, presentStyle()) == style_) return;
    setBackgroundColor(color());
    if (styleDidChange) styleDidChange(*this);
  }

  Style style_ = Style::none;
  bool isLabelActive_ = false, isHovering_ = false;
};

static NSRange intersection(NSRange a, NSRange b) {
  const auto start = std::max(a.location, b.location);
  return {start, std::max<NSInteger>(std::min(a.end(), b.end()) - start, 0)};
}

static NSRange trimmingTrailingWhitespace(NSRange range, const std::string& text) {
  const auto characters = codePoints(substring(text, range));
  const auto last = std::find_if_not(characters.rbegin(), characters.rend(), isWhitespace);
  range.length -= last - characters.rbegin();  // each white space is one unit
  return range;
}

void MarkedLabel::init(const FontUseCase& fontUseCase, int numberOfLines, NSLineBreakMode lineBreakMode) {
  textView_ = make<DynamicTypeTextView>(fontUseCase);
  textView_->setSelectable(false);
  textView_->setEditable(false);
  textView_->setScrollEnabled(false);
  textView_->setUserInteractionEnabled(false);  // touches reach the buttons below
  textView_->setBackgroundColor(UIColor::clear());
  textView_->setLineBreakMode(lineBreakMode);
  textView_->setNumberOfLines(numberOfLines);
  UIView::init();
  addSubview(textView_);
}

// Text

Ref<DynamicLabelTextView> MarkedLabel::dynamicLabelTextView() const { return textView_; }

void MarkedLabel::setText(std::optional<std::string> text) {
  marks_.clear();
  textView_->setText(std::move(text));
  setNeedsLayout();
}

void MarkedLabel::setAttributedText(Ref<NSAttributedString> text) {
  marks_.clear();
  if (text) {
    auto shown = text->value();
    if (textColor_)
      for (const auto& run : shown.runs(Key::foregroundColor, shown.fullRange()))
        if (!run.value) shown.addAttribute(Key::foregroundColor, textColor_, run.range);
    for (const auto& run : shown.runs(markedAttribute, shown.fullRange())) {
      const auto* attributes = run.value ? run.value->as<MarkAttributes>() : nullptr;
      if (!attributes) continue;
      marks_.push_back({run.range, *attributes});
      shown.addAttribute(Key::foregroundColor, UIColor::label(), run.range);
    }
    text = make<NSAttributedString>(std::move(shown));
  }
  textView_->setAttributedText(std::move(text));
  setNeedsLayout();
}

void MarkedLabel::setTextColor(Ref<UIColor> color) { textColor_ = std::move(color); }

// Marks

bool MarkedLabel::canBeTapped(const Mark& mark) const { return !validation_ || validation_(mark.attributes); }

void MarkedLabel::setMarkInteractionValidation(MarkValidation validation) {
  validation_ = std::move(validation);
  for (const auto& button : buttons_) button->setUserInteractionEnabled(canBeTapped(button->mark));
}

void MarkedLabel::setMarkTriggered(MarkHandler handler) { handler_ = std::move(handler); }

void MarkedLabel::setActive(bool isActive) {
  isActive_ = isActive;
  for (const auto& button : buttons_) button->setLabelActive(isActive);
}

void MarkedLabel::buttonTriggered(MarkButton* button) {
  const auto mark = button->mark;  // the handler may set another text
  if (const auto handler = handler_) handler(*button, mark.attributes);
}

void MarkedLabel::updateTextColor(const MarkButton& button) {
  const auto text = textView_->attributedText();
  if (!isMac() || !text) return;
  auto changed = text->value();
  changed.addAttribute(Key::foregroundColor, button.textColor(), button.mark.range);
  if (changed != text->value()) textView_->setAttributedText(make<NSAttributedString>(std::move(changed)));
}

bool MarkedLabel::timestampMarkHandler(const MarkAttributes& mark, const std::optional<OrrinId>& episode) {
  const auto timestamp = mark.find("timestamp");
  return episode && !episode->isEmpty() && timestamp != mark.end() && parseDouble(timestamp->second);
}

// Layout

Ref<MarkedLabel::MarkButton> MarkedLabel::makeButton() {
  const auto button = make<MarkButton>();
  button->setLabelActive(isActive_);
  button->addTarget({this, &MarkedLabel::buttonTriggered}, UIControl::Event::touchUpInside);
  button->styleDidChange = weakly(this, &MarkedLabel::updateTextColor);
  insertSubviewAt(button, 0);
  return button;
}

void MarkedLabel::layoutSubviews() {
  UIView::layoutSubviews();
  textView_->setFrame(bounds());

  const auto layout = textView_->textLayout();  // new colours replace the text view's own
  const auto text = textView_->text().value_or("");
  std::size_t count = 0;
  const auto place = [&](const Mark& mark, CGRect shown) {
    if (shown.isEmpty()) return;
    const auto frame = shown.insetBy(-1, 0).integral();
    if (count > 0) {
      const auto last = buttons_[count - 1]->frame();
      const bool isOnSameLine = std::abs(last.maxY() - frame.maxY()) < 3;
      if (isOnSameLine && frame.minX() < last.maxX() && last.minX() < frame.maxX()) return;
    }
    if (count == buttons_.size()) buttons_.push_back(makeButton());
    const auto button = buttons_[count++];
    button->setFrame(frame);
    button->mark = mark;
    button->setUserInteractionEnabled(canBeTapped(mark));
  };
  for (const auto& mark : marks_) {
    for (const auto& line : layout->lines()) {
      const auto range = intersection(mark.range, line.range);
      if (range.length == 0) continue;
      for (const auto& rect : layout->enclosingRects(trimmingTrailingWhitespace(range, text)))
        place({range, mark.attributes}, rect.intersection(line.usedRect));
    }
  }
  for (auto i = count; i < buttons_.size(); i++) buttons_[i]->removeFromSuperview();
  buttons_.resize(count);
  for (const auto& button : buttons_) updateTextColor(*button);
}

void MarkedLabel::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
  setNeedsLayout();  // the text, its font or its lines have changed
}

CGSize MarkedLabel::sizeThatFits(CGSize size) const { return textView_->sizeThatFits(size); }

}
