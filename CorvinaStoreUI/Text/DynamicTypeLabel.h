#pragma once

#include <optional>
#include <string>

#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/LabelTextView.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaStoreUI {

// Follows the text size by a font use case, until it is given a font.
class DynamicTypeLabel : public UILabel, public DynamicLabelTextView {
 public:
  using UILabel::init;
  // Without a mode: words wrap when there is no limit of lines (0), else the end is cut.
  void init(const FontUseCase& useCase, int numberOfLines, std::optional<NSLineBreakMode> lineBreakMode = {});
  const std::optional<FontUseCase>& fontUseCase() const { return fontUseCase_; }
  void setFontUseCase(std::optional<FontUseCase> useCase) override;  // none keeps the font
  void setFont(Ref<UIFont> font) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  std::optional<std::string> text() const override { return UILabel::text(); }
  void setText(std::optional<std::string> text) override;
  void setAttributedText(Ref<NSAttributedString> text) override;
  void setTextColor(Ref<UIColor> color) override;
  void setNumberOfLines(int number) override;
  void setLineBreakMode(NSLineBreakMode mode) override;

 private:
  void applyFontUseCase();

  std::optional<FontUseCase> fontUseCase_{};
};

// Underlines texts that are links while the pointer is over them. Without the underline a clear one keeps its room, so
// that nothing moves.
void setUnderlined(UILabel& label, bool isUnderlined);

}
