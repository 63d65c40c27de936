// A text button on a blurred platter, for headers drawn over artwork.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/Bars/VisualEffectContainer.h"
#include "CorvinaStoreUI/Controls/IntermediateButton.h"
#include "CorvinaStoreUI/Text/DynamicTypeButton.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "Platform/UIKit/UIVisualEffect.h"

namespace CorvinaKit::CorvinaStoreUI {

// Taken by init and kept; there is just a const getter for it afterwards.
struct VEVButtonStyle {  // VEVButtonContainer::Style
  FontUseCase fontUseCase = IdiomSpecificFontUseCase::headerButton();
  std::optional<Glyph> glyph{};
  // None leaves the choice to IntermediateButton. The spinner is square and takes the width alone,
  // so 20 by 30 would give 20 by 20.
  std::optional<CGSize> spinnerSize{};
  // The radius is then half the height; otherwise it is 12, or 4 on the Mac.
  bool rounded = false;  // a capsule
  UIEdgeInsets buttonInset{0, 16, 0, 16};
  UIBlurEffectStyle blurStyle = UIBlurEffectStyle::systemThickMaterial;
};

// The view side holds the button and its platter, the IntermediateButton side the action and the
// spinner. The overrides below join them.
class VEVButtonContainer : public VisualEffectContainerView<DynamicTypeButton>, public IntermediateButton {
 public:
  using Style = VEVButtonStyle;
  // Needed before setAction or setProgressVisible, which reach for the button made here.
  void init(Style style);
  const Style& style() const { return style_; }
  Ref<UIButton> contentButton() override { return content(); }
  Ref<UIView> progressContainerView() override;
  CGSize spinnerSize() override;
  void setContentHidden(bool isHidden) override;
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
  void layoutSubviews() override;

 private:
  Style style_{};
};

}
