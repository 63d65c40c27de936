#pragma once

#include <optional>

#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit::CorvinaStoreUI {

// A text button whose title follows the system's text size by a font use case, whatever text size its own traits name.
class DynamicTypeButton : public UIButton {
 public:
  using UIButton::init;
  void init(CGRect frame) override;
  void init(const FontUseCase& useCase);
  const std::optional<FontUseCase>& fontUseCase() const { return fontUseCase_; }
  virtual void setFontUseCase(std::optional<FontUseCase> useCase);  // none keeps the font
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void applyFontUseCase();

  std::optional<FontUseCase> fontUseCase_{};
};

}
