// The built-in animator of presentations: the view comes up from the bottom or fades in, and leaves the same way.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit {

class PresentationMotion : public Object, public UIViewControllerAnimatedTransitioning {
 public:
  void init(bool fades, bool isOpening);
  static void reset(UIView& view);  // undoes what leaving has done to it
  double transitionDuration(const UIViewControllerContextTransitioning* context) override;
  void animateTransition(Ref<UIViewControllerContextTransitioning> context) override;

 private:
  void takeAway(UIView& view, const UIView& container) const;
  bool fades_ = false, isOpening_ = false;
};

}
