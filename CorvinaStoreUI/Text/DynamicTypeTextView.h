// A text view whose font follows what the text is for and the text size.
#pragma once

#include <optional>
#include <string>
#include <utility>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Text/LabelTextView.h"
#include "Platform/UIKit/Controls/UITextView.h"

namespace CorvinaStoreUI {

class DynamicTypeTextView : public UITextView, public DynamicLabelTextView {
 public:
  using UITextView::init;
  void init(FontUseCase fontUseCase);
  const std::optional<FontUseCase>& fontUseCase() const { return fontUseCase_; }
  // Also of an attributed text, where only bold stays.
  void setFontUseCase(std::optional<FontUseCase> fontUseCase) override;  // none: the font stays as it is from now on
  void setFont(Ref<UIFont> font) override;  // ends the use case
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  std::optional<std::string> text() const override { return UITextView::text(); }
  void setText(std::optional<std::string> text) override { UITextView::setText(std::move(text)); }
  void setAttributedText(Ref<NSAttributedString> text) override { UITextView::setAttributedText(std::move(text)); }
  void setTextColor(Ref<UIColor> color) override { UITextView::setTextColor(std::move(color)); }
  void setNumberOfLines(int count) override;
  void setLineBreakMode(NSLineBreakMode mode) override;

 private:
  void applyFont(const Ref<UIFont>& font);

  std::optional<FontUseCase> fontUseCase_{};
};

}
