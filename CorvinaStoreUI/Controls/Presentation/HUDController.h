// A message on a platter over everything else, in a window of its own that touches pass through. It fades in, and takes
// itself away when its time has come.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

class Timer;
class UIVisualEffectView;

namespace CorvinaStoreUI {

class HUDController : public UIViewController {
 public:
  void init();
  using UIViewController::present;
  void present();  // once
  void viewDidLoad() override;
  void viewDidAppear(bool animated) override;

 protected:
  const Ref<UIVisualEffectView>& platter() const { return platter_; }
  void hideAfter(double delay);  // counted anew by each call
  virtual void setShown(bool isShown);  // inside the fade
  virtual void didFadeIn();  // nothing

 private:
  void fadeOut();

  Ref<UIVisualEffectView> platter_;
  Ref<Timer> timer_;
  bool isFadingOut_ = false;
};

}

}
