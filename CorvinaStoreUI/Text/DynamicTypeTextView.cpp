#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"

#include "CorvinaStoreUI/Text/TextFonts.h"

namespace CorvinaStoreUI {

void DynamicTypeTextView::init(const FontUseCase& useCase) {
  init();
  setFontUseCase(useCase);
}

void DynamicTypeTextView::setFontUseCase(std::optional<FontUseCase> useCase) {
  fontUseCase_ = std::move(useCase);
  if (fontUseCase_) applyFont<UITextView>(*this, fontUseCase_->font(traitCollection()));
}

void DynamicTypeTextView::setFont(Ref<UIFont> font) {
  applyFont<UITextView>(*this, std::move(font));
  fontUseCase_.reset();
}

void DynamicTypeTextView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UITextView::traitCollectionDidChange(previous);
  if (fontUseCase_) applyFont<UITextView>(*this, fontUseCase_->font(traitCollection()));
}

void DynamicTypeTextView::setText(std::optional<std::string> text) { UITextView::setText(std::move(text)); }
void DynamicTypeTextView::setAttributedText(Ref<NSAttributedString> text) {
  UITextView::setAttributedText(std::move(text));
}
void DynamicTypeTextView::setTextColor(Ref<UIColor> color) { UITextView::setTextColor(std::move(color)); }

void DynamicTypeTextView::setNumberOfLines(int number) {
  auto container = textContainer();
  container.maximumNumberOfLines = number;
  setTextContainer(container);
}

void DynamicTypeTextView::setLineBreakMode(NSLineBreakMode mode) {
  auto container = textContainer();
  container.lineBreakMode = mode;
  setTextContainer(container);
}

}
