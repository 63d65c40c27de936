// A text button whose title follows the text size of the system.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaStoreUI {

class DynamicTypeButton : public UIButton {
 public:
  using UIButton::init;
  void init(FontUseCase fontUseCase);
  const std::optional<FontUseCase>& fontUseCase() const { return fontUseCase_; }  // none: the title's font stays
  void setFontUseCase(std::optional<FontUseCase> fontUseCase);  // replaces a font that was given to the title label
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void applyFont();

  std::optional<FontUseCase> fontUseCase_{};
};

}
