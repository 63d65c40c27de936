/*
 * Keeps the title's font in step with the text size by asking the stored use case for a fresh font
 * when traits change, except on the Mac.
 */
#include "CorvinaStoreUI/Controls/DynamicTypeButton.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaStoreUI {

void DynamicTypeButton::init(FontUseCase fontUseCase) {
  // Has to come first, as applyFont reaches for the title label.
  UIButton::init();
  fontUseCase_ = std::move(fontUseCase);
  applyFont();
}

void DynamicTypeButton::setFontUseCase(std::optional<FontUseCase> fontUseCase) {
  fontUseCase_ = std::move(fontUseCase);
  applyFont();
}

void DynamicTypeButton::applyFont() {
  if (fontUseCase_) titleLabel()->setFont(fontUseCase_->font());
}

void DynamicTypeButton::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIButton::traitCollectionDidChange(previous);
  if (!isMac(traitCollection())) applyFont();
}

}
