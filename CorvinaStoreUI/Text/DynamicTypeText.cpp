/*
 * Keeps a control's font in step with an optional use case. Setting the use case or a change of
 * traits resolves it to a font again, while setting a font directly clears it, so later changes
 * find nothing to apply.
 */
#include "CorvinaStoreUI/Text/DynamicTypeText.h"

#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/DynamicTypeTextView.h"
#include "CorvinaStoreUI/Text/TextFonts.h"

namespace CorvinaKit::CorvinaStoreUI {

template <class View> void DynamicTypeText<View>::setFontUseCase(std::optional<FontUseCase> useCase) {
  fontUseCase_ = std::move(useCase);
  applyFontUseCase();
}

template <class View> void DynamicTypeText<View>::applyFontUseCase() {
  // Resolved with the view's own traits. With no use case the font is left untouched.
  if (fontUseCase_) applyFont<View>(*this, fontUseCase_->font(this->traitCollection()));
}

template <class View> void DynamicTypeText<View>::setFont(Ref<UIFont> font) {
  applyFont<View>(*this, std::move(font));
  fontUseCase_.reset();
}

template <class View>
void DynamicTypeText<View>::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  View::traitCollectionDidChange(previous);
  applyFontUseCase();
}

template <class View> void DynamicTypeText<View>::setText(std::optional<std::string> text) {
  // Named with its class, as a plain call would come back to this override.
  View::setText(std::move(text));
}
template <class View> void DynamicTypeText<View>::setAttributedText(Ref<NSAttributedString> text) {
  View::setAttributedText(std::move(text));
}
template <class View> void DynamicTypeText<View>::setTextColor(Ref<UIColor> color) {
  View::setTextColor(std::move(color));
}

// The members are defined in this file, so a further kind of view needs its own line here to link.
template class DynamicTypeText<UILabel>;
template class DynamicTypeText<UITextView>;

}
