// Says which filter of a page is on, and opens the menu of all. It is selected while that isn't the usual one.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit {

class UIHoverGestureRecognizer;

namespace CorvinaStoreUI {

class FilterButton : public UIButton {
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

}
