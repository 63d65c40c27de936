// Pulls down what is presented to close it, when the list under the finger is at its top.
#pragma once

#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

namespace CorvinaKit {

class UIPresentationController;
class UIViewController;

bool mustStay(UIViewController& presented);  // it says so, or a page that it shows

class SheetPull : public UIPanGestureRecognizer, public UIGestureRecognizerDelegate {
 public:
  // What must stay gives way only a little. A shadow beside the view comes along.
  void init(Weak<UIPresentationController> presentation, Weak<UIView> shadow = {});
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;
  bool canBePrevented(UIGestureRecognizer& by) override;  // not by a list that would only bounce

 private:
  bool isWanted(const UIPanGestureRecognizer& finger) const;
  void pulled();
  void moveBy(CGFloat way);

  Weak<UIPresentationController> presentation_{};
  Weak<UIView> shadow_{};
};

}
