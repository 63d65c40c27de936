/*
 * Keeps one styled value for a text that was set plain or attributed, and lays it out on demand.
 * The setters replace that value and tell whether it changed, addLook restyles it afterwards, and
 * each layout hands the present value, font and alignment to a layout manager just before asking
 * it for lines.
 */
#include "Platform/UIKit/Controls/TextContent.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/Rounding.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

TextContent::TextContent()
    : font(UIFont::systemFont(17)), shown_(make<NSLayoutManager>()), measured_(make<NSLayoutManager>()) {}

std::optional<std::string> TextContent::text() const { return isSet_ ? std::optional(value_.string()) : std::nullopt; }

bool TextContent::setText(std::optional<std::string> text) {
  // Going from attributed to plain counts as a change even with the same characters. A plain text
  // set again keeps value_, along with what addLook has put on it.
  bool changes = attributedText_ || isSet_ != text.has_value() || value_.string() != text.value_or("");
  isSet_ = text.has_value();
  attributedText_ = nullptr;
  if (changes) value_ = std::move(text).value_or("");
  return changes;
}

bool TextContent::setAttributedText(Ref<NSAttributedString> text) {
  if (!text) return setText(std::nullopt);
  bool changes = !isSet_ || value_ != text->value();
  isSet_ = true;
  value_ = text->value();
  attributedText_ = std::move(text);
  return changes;
}

void TextContent::addLook(const std::function<void(AttributedString&)>& change) {
  // Starts from the text as it was set, so a second look replaces the first.
  value_ = attributedText_ ? attributedText_->value() : AttributedString(value_.string());
  change(value_);
}

Ref<TextLayout> TextContent::layout(NSLayoutManager& manager, const NSTextContainer& container,
                                    const UIView& view) const {
  manager.text = value_;
  manager.container = container;
  manager.defaults.font = font;
  manager.defaults.alignment = alignment;
  manager.defaults.layoutDirection = view.effectiveUserInterfaceLayoutDirection();
  return manager.layout();
}

Ref<TextLayout> TextContent::layout(const NSTextContainer& container, const UIView& view,
                                    CGFloat minimumScaleFactor) const {
  shown_->defaults.minimumScaleFactor = minimumScaleFactor;
  return layout(*shown_, container, view);
}

TextContent::Fitting TextContent::fitting(const NSTextContainer& container, const UIView& view) const {
  auto layout = this->layout(*measured_, container, view);
  const auto& lines = layout->lines();
  if (lines.empty()) return {{}, font->ascender(), -font->descender()};

  auto scale = view.traitCollection().displayScale;
  auto roundUp = [&](CGFloat value) {
    return roundedToScale(value, scale > 0 ? scale : 1, FloatingPointRoundingRule::up);
  };
  // Three lines of a 20 high font whose layout is 54 high give 60; the 6 left over are halved, and
  // both baselines count the 3.
  auto height = roundUp(std::max(layout->size().height, lines.size() * font->lineHeight()));
  auto top = (height - layout->size().height) / 2;
  return {{roundUp(layout->size().width), height}, top + lines.front().baseline, height - top - lines.back().baseline};
}

}
