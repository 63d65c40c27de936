// A text button in the tint colour on a plain rounded fill.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/IntermediateButton.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaStoreUI {

class RoundHeaderButton : public UIButton, public IntermediateButton {
 public:
  using UIButton::init;
  void init(CGRect frame) override;
  Ref<UIButton> contentButton() override { return strong(this); }
  // True: a row aligns it by its lower edge instead of the text.
  bool usesBoundsForBaselineGuide() const { return usesBoundsForBaselineGuide_; }
  void setUsesBoundsForBaselineGuide(bool uses);
  CGFloat firstBaselineFromTop() const override, lastBaselineFromBottom() const override;

 private:
  bool usesBoundsForBaselineGuide_ = true;
};

}
