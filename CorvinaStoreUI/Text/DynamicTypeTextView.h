#pragma once

#include <optional>
#include <string>

#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/LabelTextView.h"
#include "Platform/UIKit/Controls/UITextView.h"

namespace CorvinaStoreUI {

// Follows the text size by a font use case, until it is given a font.
class DynamicTypeTextView : public UITextView, public DynamicLabelTextView {
 public:
  using UITextView::init;
  void init(const FontUseCase& useCase);
  const std::optional<FontUseCase>& fontUseCase() const { return fontUseCase_; }
  void setFontUseCase(std::optional<FontUseCase> useCase) override;  // none keeps the font
  void setFont(Ref<UIFont> font) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  std::optional<std::string> text() const override { return UITextView::text(); }
  void setText(std::optional<std::string> text) override;
  void setAttributedText(Ref<NSAttributedString> text) override;
  void setTextColor(Ref<UIColor> color) override;
  void setNumberOfLines(int number) override;  // of the text container, as the next
  void setLineBreakMode(NSLineBreakMode mode) override;

 private:
  std::optional<FontUseCase> fontUseCase_{};
};

}
