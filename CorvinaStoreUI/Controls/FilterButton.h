#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIButton.h"

class UIHoverGestureRecognizer;

namespace CorvinaStoreUI {

class FilterButton
    : public UIButton {  // says which filter is on, and opens the menu of all; selected: it isn't the usual
 public:
  static Configuration defaultConfiguration();
  using UIButton::init;
  void init(CGRect frame) override;
  void updateConfiguration() override;

 private:
  void didHover(UIHoverGestureRecognizer* recognizer);

  bool isHovering_ = false;
};

}
