// A line of text with a small chevron, which leads somewhere.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/UIKit/Controls/UIControl.h"

namespace CorvinaKit {

class UIImageView;
class UIStackView;

namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

class DynamicTypeLabel;

class ChevronButton : public UIControl {
 public:
  using UIControl::init;
  void init(CGRect frame) override;
  std::optional<std::string> title() const;
  void setTitle(std::optional<std::string> title);
  const std::optional<FontUseCase>& fontUseCase() const;
  void setFontUseCase(std::optional<FontUseCase> useCase);
  bool usesTopBottomMargin() const { return usesTopBottomMargin_; }  // true: 6 above and below, to be hit more easily
  void setUsesTopBottomMargin(bool uses);
  void setAdjustsFontSizeToFitWidth(bool adjusts);
  void setAction(const Ref<Action>& action);  // with its title; null leaves neither action, title nor chevron

  void setTintColor(Ref<UIColor> color) override;  // the text's, too
  void setHighlighted(bool isHighlighted) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  Ref<UIView> viewForFirstBaselineLayout() override, viewForLastBaselineLayout() override;
  std::optional<std::string> accessibilityLabel() const override { return title(); }

 private:
  void makeChevron();

  Ref<DynamicTypeLabel> titleLabel_{};
  Ref<UIStackView> stackView_{};
  Ref<UIImageView> imageView_{};
  bool usesTopBottomMargin_ = true;
};

}

}
