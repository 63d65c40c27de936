#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

#include "CorvinaStoreUI/Text/TextFonts.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaStoreUI {

void DynamicTypeLabel::init(const FontUseCase& useCase, int numberOfLines, std::optional<NSLineBreakMode> mode) {
  init();
  setNumberOfLines(numberOfLines);
  setLineBreakMode(
      mode.value_or(numberOfLines == 0 ? NSLineBreakMode::byWordWrapping : NSLineBreakMode::byTruncatingTail));
  setFontUseCase(useCase);
}

void DynamicTypeLabel::setFontUseCase(std::optional<FontUseCase> useCase) {
  fontUseCase_ = std::move(useCase);
  applyFontUseCase();
}

void DynamicTypeLabel::applyFontUseCase() {
  if (fontUseCase_) applyFont<UILabel>(*this, fontUseCase_->font(traitCollection()));
}

void DynamicTypeLabel::setFont(Ref<UIFont> font) {
  applyFont<UILabel>(*this, std::move(font));
  fontUseCase_.reset();
}

void DynamicTypeLabel::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UILabel::traitCollectionDidChange(previous);
  applyFontUseCase();
}

void DynamicTypeLabel::setText(std::optional<std::string> text) { UILabel::setText(std::move(text)); }
void DynamicTypeLabel::setAttributedText(Ref<NSAttributedString> text) { UILabel::setAttributedText(std::move(text)); }
void DynamicTypeLabel::setTextColor(Ref<UIColor> color) { UILabel::setTextColor(std::move(color)); }
void DynamicTypeLabel::setNumberOfLines(int number) { UILabel::setNumberOfLines(number); }
void DynamicTypeLabel::setLineBreakMode(NSLineBreakMode mode) { UILabel::setLineBreakMode(mode); }

void setUnderlined(UILabel& label, bool isUnderlined) {
  const auto text = label.text();
  if (!text) return;
  const auto color = isUnderlined ? label.textColor() : UIColor::clear();
  label.setAttributedText(make<NSAttributedString>(
      *text,
      TextAttributes{{NSAttributedStringKey::underlineStyle, 1}, {NSAttributedStringKey::underlineColor, color}}));
}

}
