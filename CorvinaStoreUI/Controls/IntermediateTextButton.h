// A text button whose title makes way for a spinner while its action runs.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/IntermediateButton.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit::CorvinaStoreUI {

class IntermediateTextButton : public UIButton, public IntermediateButton {
 public:
  Ref<UIButton> contentButton() override { return strong(this); }
  // True: rows align the button by its lower edge, not by its text.
  bool usesBoundsForBaselineGuide() const { return usesBoundsForBaselineGuide_; }
  void setUsesBoundsForBaselineGuide(bool uses);
  CGFloat firstBaselineFromTop() const override, lastBaselineFromBottom() const override;

 private:
  bool usesBoundsForBaselineGuide_ = false;
};

}
