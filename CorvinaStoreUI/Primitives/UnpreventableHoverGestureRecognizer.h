// Follows the pointer also during taps and scrolling.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

class UnpreventableHoverGestureRecognizer : public UIHoverGestureRecognizer {
 public:
  bool canPrevent(UIGestureRecognizer&) override { return false; }
  bool canBePrevented(UIGestureRecognizer&) override { return false; }
};

}
