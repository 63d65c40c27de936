// A text button in the tint colour on a plain rounded fill.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/IntermediateTextButton.h"

namespace CorvinaKit::CorvinaStoreUI {

class RoundHeaderButton : public IntermediateTextButton {
 public:
  using UIButton::init;
  void init(CGRect frame) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;
};

}
