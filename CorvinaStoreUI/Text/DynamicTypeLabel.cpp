#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"

#include <utility>

namespace CorvinaStoreUI {

void DynamicTypeLabel::init(FontUseCase fontUseCase, int numberOfLines, std::optional<NSLineBreakMode> lineBreakMode) {
  UILabel::init();
  setNumberOfLines(numberOfLines);
  setLineBreakMode(
      lineBreakMode.value_or(numberOfLines == 0 ? NSLineBreakMode::byWordWrapping : NSLineBreakMode::byTruncatingTail));
  setFontUseCase(std::move(fontUseCase));
}

void DynamicTypeLabel::setFontUseCase(std::optional<FontUseCase> fontUseCase) {
  fontUseCase_ = std::move(fontUseCase);
  applyFont();
}

void DynamicTypeLabel::applyFont() {
  if (fontUseCase_) UILabel::setFont(fontUseCase_->font(traitCollection()));
}

void DynamicTypeLabel::setFont(Ref<UIFont> font) {
  UILabel::setFont(std::move(font));
  fontUseCase_ = std::nullopt;
}

void DynamicTypeLabel::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UILabel::traitCollectionDidChange(previous);
  applyFont();
}

}
