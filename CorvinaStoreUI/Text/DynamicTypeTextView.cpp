#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"

#include <utility>

#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/CorvinaUI/Layout.h"

namespace CorvinaStoreUI {

void DynamicTypeTextView::init(FontUseCase fontUseCase) {
  UITextView::init();
  setFontUseCase(std::move(fontUseCase));
}

void DynamicTypeTextView::setFontUseCase(std::optional<FontUseCase> fontUseCase) {
  fontUseCase_ = std::move(fontUseCase);
  if (fontUseCase_) applyFont(fontUseCase_->font(traitCollection()));
}

void DynamicTypeTextView::applyFont(const Ref<UIFont>& font) {
  UITextView::setFont(font);
  if (const auto text = attributedText()) {
    const auto changed = LanguageAwareString{text->value()}.withAttributes({{NSAttributedStringKey::font, font}});
    UITextView::setAttributedText(make<NSAttributedString>(changed.text));
  }
}

void DynamicTypeTextView::setFont(Ref<UIFont> font) {
  UITextView::setFont(std::move(font));
  fontUseCase_ = std::nullopt;
}

void DynamicTypeTextView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UITextView::traitCollectionDidChange(previous);
  if (!fontUseCase_ || isMac(traitCollection())) return;
  if (const auto font = fontUseCase_->font(traitCollection()); font != this->font()) applyFont(font);
}

void DynamicTypeTextView::setNumberOfLines(int count) {
  auto container = textContainer();
  container.maximumNumberOfLines = count;
  setTextContainer(container);
}

void DynamicTypeTextView::setLineBreakMode(NSLineBreakMode mode) {
  auto container = textContainer();
  container.lineBreakMode = mode;
  setTextContainer(container);
}

}
