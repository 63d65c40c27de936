// A finger that goes down where there is nothing to scroll back to: it takes hold of the sheet itself.
#pragma once

#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"

class SheetPull : public UIPanGestureRecognizer, public UIGestureRecognizerDelegate {
 public:
  void init(TargetAction action);
  bool gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) override;
  bool canBePrevented(UIGestureRecognizer& by) override;  // not by a list that would only bounce

 private:
  bool isWanted(const UIPanGestureRecognizer& finger) const;
};
