#pragma once

#include <optional>

#include "CorvinaStoreUI/Text/ButtonWithTouchInsets.h"

namespace CorvinaKit {

class CAGradientLayer;

namespace CorvinaStoreUI {

// Stands over the end of a text, which fades out beside it: the fade lies outside the bounds, so nothing may clip
// there.
class FadeInDynamicTypeButton : public ButtonWithTouchInsets {
 public:
  enum class FadeInPosition { left, right };
  void init(const FontUseCase& useCase, Ref<UIColor> backgroundColor);
  const Ref<CAGradientLayer>& fadeLayer() const { return fadeLayer_; }
  FadeInPosition fadeInPosition() const { return fadeInPosition_; }
  virtual void setFadeInPosition(FadeInPosition position);

  void setBackgroundColor(Ref<UIColor> color) override;
  void layoutSubviews() override;

 protected:
  virtual void updateFadeColors();

 private:
  static constexpr CGFloat maximumFadeWidth = 100;

  Ref<CAGradientLayer> fadeLayer_{};
  FadeInPosition fadeInPosition_ = FadeInPosition::left;
};

}

}
