// Shows where the keyboard's focus is: above everything, and never in the way. It has the colour of texts, as the tint
// marks what is chosen, and an edge in that of the background, so that it stands out from any picture.
#pragma once

#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

struct AccessibleElement;

class FocusRing : public UIWindow {
 public:
  using UIWindow::init;
  void init(CGRect frame) override;
  bool canBecomeKeyWindow() const override { return false; }
  void surround(const AccessibleElement& element);  // as far as it is in sight

 private:
  Ref<UIView> edge_{}, line_{};
};

}
