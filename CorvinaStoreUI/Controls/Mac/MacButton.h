// The push button of layouts for the Mac, in fixed sizes.
#pragma once

#include <cstdint>
#include <variant>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/IntermediateTextButton.h"

namespace CorvinaKit::CorvinaStoreUI {

// Style, glyph and fill are stored together and change together: setGlyph and setFill pass the two
// other stored values on to setStyle, so a change of one of them takes the same path as a change
// of all three. The size offered by a parent has no influence, because sizeThatFits drops its
// argument and answers with intrinsicContentSize.
class MacButton : public IntermediateTextButton {
 public:
  enum class Style : std::uint8_t { tall, standard, rounded, round, text, textButton, sheet };
  enum class Fill : std::uint8_t { keyColor, lightKeyColor, clear };
  enum class Symbol : std::uint8_t { none, play, pause, plus, action, checkmark, download };
  using Glyph = std::variant<Symbol, Ref<UIImage>>;

  void init(Style style, Glyph glyph, Fill fill);
  Style style() const { return style_; }
  void setStyle(Style style, Glyph glyph, Fill fill);
  const Glyph& glyph() const { return glyph_; }
  void setGlyph(Glyph glyph) { setStyle(style_, std::move(glyph), fill_); }
  Fill fill() const { return fill_; }
  void setFill(Fill fill) { setStyle(style_, glyph_, fill); }
  bool accessibilityButtonIsTextStyle() const { return style_ == Style::text; }

  void setHighlighted(bool isHighlighted) override;
  void setEnabled(bool isEnabled) override;
  // The order is top, left, bottom, right. A bottom inset of -1 makes the alignment rectangle
  // reach one point below the bounds; round has 0 and aligns by its exact bounds.
  UIEdgeInsets alignmentRectInsets() const override { return {0, 0, style_ == Style::round ? 0.0 : -1.0, 0}; }
  CGSize intrinsicContentSize() const override;
  CGSize sizeThatFits(CGSize) const override { return intrinsicContentSize(); }
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void updateAppearance();
  void updateFont();
  void updateInsets();
  void updateBackground();
  void updateColors();
  CGFloat scaled(CGFloat length) const;  // by the text size

  Style style_ = Style::standard;
  Glyph glyph_{};
  Fill fill_ = Fill::keyColor;
};

}
