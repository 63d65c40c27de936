// The "more" at the end of a cut text. It lies on the last line, which fades out beside it.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/DynamicTypeButton.h"

class CAGradientLayer;

namespace CorvinaStoreUI {

class FadeInDynamicTypeButton : public DynamicTypeButton {
 public:
  enum class FadeInPosition { left, right };  // of the fade, seen from the button
  void init(FontUseCase fontUseCase, Ref<UIColor> backgroundColor);
  FadeInPosition fadeInPosition() const { return fadeInPosition_; }
  void setFadeInPosition(FadeInPosition position);
  void setBackgroundColor(Ref<UIColor> color) override;  // that of the fade, too
  void layoutSubviews() override;

 private:
  void updateFadeColors();

  Ref<CAGradientLayer> fadeLayer_{};  // outside the bounds: nothing around it may clip
  Ref<UIColor> fadeColor_{};
  FadeInPosition fadeInPosition_ = FadeInPosition::left;
};

}
