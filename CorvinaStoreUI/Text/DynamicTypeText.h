#pragma once

#include <optional>
#include <string>

#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/LabelTextView.h"

namespace CorvinaKit::CorvinaStoreUI {

// A UILabel or UITextView that follows the text size by a font use case, until it is given a font.
template <class View> class DynamicTypeText : public View, public DynamicLabelTextView {
 public:
  using View::init;
  const std::optional<FontUseCase>& fontUseCase() const { return fontUseCase_; }
  void setFontUseCase(std::optional<FontUseCase> useCase) override;  // none keeps the font
  void setFont(Ref<UIFont> font) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  std::optional<std::string> text() const override { return View::text(); }
  void setText(std::optional<std::string> text) override;
  void setAttributedText(Ref<NSAttributedString> text) override;
  void setTextColor(Ref<UIColor> color) override;

 private:
  void applyFontUseCase();

  std::optional<FontUseCase> fontUseCase_{};
};

}
