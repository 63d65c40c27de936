/*
 * Sets up a label whose font comes from a use case, and switches an underline on and off by giving
 * a label new attributed text.
 */
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void DynamicTypeLabel::init(const FontUseCase& useCase, int numberOfLines, std::optional<NSLineBreakMode> mode) {
  init();
  setNumberOfLines(numberOfLines);
  setLineBreakMode(
      mode.value_or(numberOfLines == 0 ? NSLineBreakMode::byWordWrapping : NSLineBreakMode::byTruncatingTail));
  setFontUseCase(useCase);
}

void DynamicTypeLabel::setNumberOfLines(int number) { UILabel::setNumberOfLines(number); }
void DynamicTypeLabel::setLineBreakMode(NSLineBreakMode mode) { UILabel::setLineBreakMode(mode); }

void setUnderlined(UILabel& label, bool isUnderlined) {
  const auto text = label.text();
  if (!text) return;
  const auto color = isUnderlined ? label.textColor() : UIColor::clear();
  // Built from the plain text, so just these two attributes are handed over. The style is the same
  // either way and only the color changes.
  label.setAttributedText(make<NSAttributedString>(
      *text,
      TextAttributes{{NSAttributedStringKey::underlineStyle, 1}, {NSAttributedStringKey::underlineColor, color}}));
}

}
