// The built-in animator of containers: one page moves in while the other moves out.
#pragma once

#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit {

class PageSlide : public Object, public UIViewControllerAnimatedTransitioning {
 public:
  // Where the new page comes from and the old one goes, in widths towards the trailing edge.
  void init(CGFloat from, CGFloat to, double duration);
  double transitionDuration(const UIViewControllerContextTransitioning* context) override;
  void animateTransition(Ref<UIViewControllerContextTransitioning> context) override;

 private:
  CGFloat from_ = 0, to_ = 0;
  double duration_ = 0;
};

}
