// Pulls a sheet down to close it, when the list under the finger is at its top.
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
