/*
 * Shows a text and lays a button behind each visible piece that carries a mark. setAttributedText
 * collects the marked runs and only asks for layout; layoutSubviews then reads the laid-out lines,
 * reuses old buttons by position, drops the surplus and connects their style handlers. On the Mac
 * a button's style goes back into the text as a foreground colour. Mark ranges count in the text
 * they came with, so text and marks have to be replaced together.
 */
#include "CorvinaStoreUI/Text/MarkedLabel.h"

#include <algorithm>
#include <cmath>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/MarkButton.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using TextKey = NSAttributedStringKey;

// Trims by code points but answers in UTF-16 units, which NSRange counts: {10, 5} over "line "
// becomes {10, 4}. A piece of nothing but whitespace gets length 0.
NSRange withoutTrailingWhitespace(NSRange range, const AttributedString& text) {
  const auto characters = codePoints(text.substring(range).string());
  const auto last = std::find_if_not(characters.rbegin(), characters.rend(), isWhitespace);
  return {range.location, utf16Length(utf8({characters.begin(), last.base()}))};
}

// With equal bottoms, a frame from 40 to 80 is covered by one from 10 to 60, but one from 60 to 80
// is not, as touching edges do not count.
bool isCovered(const CGRect& rect, const CGRect& last) {  // by a button before it on the same line
  return std::abs(rect.maxY() - last.maxY()) < 3 && rect.minX() < last.maxX() && last.minX() < rect.maxX();
}

}

void MarkedLabel::init(const FontUseCase& useCase, int numberOfLines, NSLineBreakMode lineBreakMode) {
  textView_ = make<DynamicTypeTextView>(useCase);
  textView_->setSelectable(false);
  textView_->setEditable(false);
  textView_->setScrollEnabled(false);
  textView_->setUserInteractionEnabled(false);  // what lies below it gets the touches
  textView_->setBackgroundColor(UIColor::clear());
  textView_->setLineBreakMode(lineBreakMode);
  textView_->setNumberOfLines(numberOfLines);
  UIView::init();
  addSubview(textView_);
}

Ref<DynamicLabelTextView> MarkedLabel::dynamicLabelTextView() const { return textView_; }

void MarkedLabel::setTextColor(Ref<UIColor> color) { labelTextColor_ = std::move(color); }

void MarkedLabel::setText(std::optional<std::string> text) {
  textView_->setText(std::move(text));
  setMarks({});
}

void MarkedLabel::setAttributedText(Ref<NSAttributedString> text) {
  std::vector<Mark> marks;
  if (text) {
    auto shown = text->value();
    if (labelTextColor_) {
      for (const auto& run : text->value().runs(TextKey::foregroundColor, shown.fullRange()))
        if (!run.value) shown.addAttribute(TextKey::foregroundColor, labelTextColor_, run.range);
    }
    // Runs after the label colour was filled in, so marks end up in UIColor::label() even where
    // the text names another colour. Both loops read the original text and write to the copy.
    for (const auto& run : text->value().runs(markedAttribute, shown.fullRange())) {
      const auto* attributes = run.value ? run.value->as<MarkAttributes>() : nullptr;
      if (!attributes) continue;
      marks.push_back({run.range, *attributes});
      shown.addAttribute(TextKey::foregroundColor, UIColor::label(), run.range);
    }
    text = make<NSAttributedString>(std::move(shown));
  }
  textView_->setAttributedText(std::move(text));
  setMarks(std::move(marks));
}

void MarkedLabel::setMarks(std::vector<Mark> marks) {
  marks_ = std::move(marks);
  for (const auto& button : markButtons_) button->setStyleDidChange({});  // until it has its place in the new text
  setNeedsLayout();
}

void MarkedLabel::setActive(bool active) {
  active_ = active;
  for (const auto& button : markButtons_) button->setLabelActive(active);
}

bool MarkedLabel::isInteractive(const MarkAttributes& attributes) const {
  return !markInteractionValidation_ || markInteractionValidation_(attributes);
}

// Takes effect at once on the buttons in place, without a layout; those placed later are asked
// about in placeButtons.
void MarkedLabel::setMarkInteractionValidation(MarkValidation validation) {
  markInteractionValidation_ = std::move(validation);
  for (const auto& button : markButtons_) button->setUserInteractionEnabled(isInteractive(button->mark().attributes));
}

CGSize MarkedLabel::sizeThatFits(CGSize size) const { return textView_->sizeThatFits(size); }

void MarkedLabel::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
  setNeedsLayout();  // another font or line limit moves the marks
}

void MarkedLabel::layoutSubviews() {
  UIView::layoutSubviews();
  textView_->setFrame(bounds());
  const auto layout = textView_->textLayout();  // the text may be replaced while buttons change their look
  std::vector<Ref<MarkButton>> placed;
  for (const auto& mark : marks_) placeButtons(mark, *layout, placed);
  // With three buttons before and two pieces now, index 2 is the one that goes.
  for (auto left = placed.size(); left < markButtons_.size(); ++left) {
    markButtons_[left]->setStyleDidChange({});  // a touch may still hold it
    markButtons_[left]->removeFromSuperview();
  }
  markButtons_ = std::move(placed);
  for (const auto& button : markButtons_) {
    button->setStyleDidChange(weakly(this, &MarkedLabel::markButtonStyleDidChange));
    // A reused button whose style stays the same would not report it, yet a new text still lacks
    // its colour, so each is applied by hand.
    markButtonStyleDidChange(*button);
  }
}

// A mark that wraps gets a button for each line it touches. Pieces outside the line's used area or
// the bounds get none, which covers text cut off at the bottom.
void MarkedLabel::placeButtons(const Mark& mark, const TextLayout& layout, std::vector<Ref<MarkButton>>& placed) {
  const auto text = textView_->attributedText();
  if (!text) return;
  for (const auto& line : layout.lines()) {
    const auto piece = mark.charRange.intersection(line.range);
    if (piece.length == 0) continue;
    for (const auto& rect : layout.enclosingRects(withoutTrailingWhitespace(piece, text->value()))) {
      const auto shown = rect.intersection(line.usedRect).intersection(bounds());
      if (shown.isEmpty()) continue;
      // One point wider on both sides, then out to whole points: 10.4 to 49.6 becomes 9 to 51.
      const auto frame = shown.insetBy(-1, 0).integral();
      if (!placed.empty() && isCovered(frame, placed.back()->frame())) continue;

      // The number placed so far, over all marks, is the index of the next old button to reuse.
      const auto button = placed.size() < markButtons_.size() ? markButtons_[placed.size()] : makeButton(mark);
      button->setFrame(frame);
      // Index 0 puts it behind the text view, which lets touches through.
      if (!button->superview()) insertSubviewAt(button, 0);
      // Comes before the interaction change, which may call the style handler: that one colours
      // the range found here. The range is this line's piece, so hovering one line of a wrapped
      // mark leaves the others as they are.
      button->setMark({piece, mark.attributes});
      button->setUserInteractionEnabled(isInteractive(mark.attributes));
      placed.push_back(button);
    }
  }
}

Ref<MarkButton> MarkedLabel::makeButton(const Mark& mark) {
  const auto button = make<MarkButton>(mark);
  button->setLabelActive(active_);
  button->addTarget({this, &MarkedLabel::buttonTriggered}, UIControl::Event::touchUpInside);
  return button;
}

void MarkedLabel::markButtonStyleDidChange(MarkButton& button) {
  const auto text = textView_->attributedText();
  if (!isMac() || !text) return;  // elsewhere the text is always readable on the tint
  using Style = MarkButton::Style;
  const bool isOnTint = button.style() == Style::hovered || button.style() == Style::touchDown;
  const auto color = isOnTint ? UIColor::white() : UIColor::label();
  auto changed = text->value();
  changed.addAttribute(TextKey::foregroundColor, color, button.mark().charRange);
  // An equal text is not set again, so a layout that changes no colour leaves the text view alone.
  if (changed != text->value()) textView_->setAttributedText(make<NSAttributedString>(std::move(changed)));
}

void MarkedLabel::buttonTriggered(MarkButton* button) {
  const auto attributes = button->mark().attributes;  // the handler may show another text
  // Calls a copy, so the handler may replace itself through setMarkTriggered while it runs.
  if (const auto handler = markTriggered_) handler(*button, attributes);
}

bool MarkedLabel::timestampMarkHandler(const MarkAttributes& attributes, const std::optional<OrrinId>& episode) {
  const auto timestamp = attributes.find("timestamp");
  return episode && !episode->isEmpty() && timestamp != attributes.end() && parseDouble(timestamp->second);
}

}
