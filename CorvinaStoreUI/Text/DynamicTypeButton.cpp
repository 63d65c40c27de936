/*
 * Keeps the title's font in step with a font use case by fetching it anew whenever the use case is
 * set or the traits change. The button's traits only trigger this; they are not passed on.
 */
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"

#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

void DynamicTypeButton::init(CGRect frame) {
  UIButton::init(frame);
  setButtonType(ButtonType::system);  // its title fades while it is pressed
}
void DynamicTypeButton::init(const FontUseCase& useCase) {
  UIButton::init();
  // Set directly, since `setFontUseCase` is virtual and an override would run in the middle of
  // initialisation.
  fontUseCase_ = useCase;
  applyFontUseCase();
}

void DynamicTypeButton::setFontUseCase(std::optional<FontUseCase> useCase) {
  fontUseCase_ = std::move(useCase);
  applyFontUseCase();
}

void DynamicTypeButton::applyFontUseCase() {
  if (fontUseCase_) titleLabel()->setFont(fontUseCase_->font());
}

void DynamicTypeButton::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIButton::traitCollectionDidChange(previous);
  applyFontUseCase();
}

}
