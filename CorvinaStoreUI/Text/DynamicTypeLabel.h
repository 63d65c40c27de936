// The label of the whole system: its font follows what the text is for and the text size.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/LabelTextView.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaStoreUI {

class DynamicTypeLabel : public UILabel, public DynamicLabelTextView {
 public:
  using UILabel::init;
  // Without a mode, an unlimited text wraps and any other is truncated at its end.
  void init(FontUseCase fontUseCase, int numberOfLines, std::optional<NSLineBreakMode> lineBreakMode = {});
  const std::optional<FontUseCase>& fontUseCase() const { return fontUseCase_; }
  void setFontUseCase(std::optional<FontUseCase> fontUseCase) override;  // none: the font stays as it is from now on
  void setFont(Ref<UIFont> font) override;  // ends the use case
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  std::optional<std::string> text() const override { return UILabel::text(); }
  void setText(std::optional<std::string> text) override { UILabel::setText(std::move(text)); }
  void setAttributedText(Ref<NSAttributedString> text) override { UILabel::setAttributedText(std::move(text)); }
  void setTextColor(Ref<UIColor> color) override { UILabel::setTextColor(std::move(color)); }
  void setNumberOfLines(int count) override { UILabel::setNumberOfLines(count); }
  void setLineBreakMode(NSLineBreakMode mode) override { UILabel::setLineBreakMode(mode); }

 private:
  void applyFont();

  std::optional<FontUseCase> fontUseCase_{};
};

}
