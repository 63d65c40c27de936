#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit {

class CAGradientLayer;

namespace CorvinaStoreUI {

// A blur that fades in from its top, over the same distance however high it is.
class FadedBlurView : public UIVisualEffectView {
 public:
  // The opacity of each colour is that of the blur at its point, counted from the top. Below the last it is whole.
  void init(CGFloat blurRadius, std::vector<Ref<UIColor>> colors, std::vector<CGFloat> maskGradientInPoints);
  void layoutSubviews() override;

 private:
  Ref<CAGradientLayer> maskLayer_{};
  std::vector<CGFloat> maskGradientInPoints_{};
};

}

}
