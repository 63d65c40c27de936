// Takes a page away with the finger, from the edge where lines begin, to the one before it. Let go too early, it comes
// back, and nobody has been told anything.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

namespace CorvinaKit {

class UINavigationBar;
class UINavigationController;
class UIViewController;

class BackSwipe : public UIScreenEdgePanGestureRecognizer, public UIGestureRecognizerDelegate {
 public:
  static constexpr CGFloat shareOfLowerPage = 0.3;  // gives way a little while the upper one moves over it
  void init(Weak<UINavigationController> navigationController);
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;

 private:
  void panned();
  void begin(const UINavigationController& stack);
  CGFloat distanceOut() const;  // of the page, to the left negative
  void follow(CGFloat share);  // of that way
  void letGo(UINavigationController& stack);

  Weak<UINavigationController> navigationController_{};
  Ref<UIView> page_{}, pageBefore_{};  // the one that moves, and a picture of what it uncovers
  Ref<UINavigationBar> bar_{};
  double opacity_ = 0, opacityBefore_ = 0;  // of the bar's background over them
};

}
