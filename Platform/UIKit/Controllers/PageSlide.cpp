/*
 * Slides pages sideways by animating their transforms, then reports the transition as completed.
 * Either view may be missing, and then only the other moves.
 */
#include "Platform/UIKit/Controllers/PageSlide.h"

namespace CorvinaKit {

void PageSlide::init(CGFloat from, CGFloat to, double duration) {
  from_ = from;
  to_ = to;
  duration_ = duration;
}
double PageSlide::transitionDuration(const UIViewControllerContextTransitioning*) { return duration_; }

void PageSlide::animateTransition(Ref<UIViewControllerContextTransitioning> context) {
  auto container = context->containerView();
  auto leaving = context->view(UITransitionContextKey::from), coming = context->view(UITransitionContextKey::to);
  bool isMirrored = container->isRightToLeft();
  // A share of 1 is one width towards the trailing edge: 390 in a container of 390 points, or -390
  // right to left.
  auto width = container->bounds().width() * (isMirrored ? -1 : 1);
  // Set without animation, so the page jumps to its start instead of gliding there.
  if (coming)
    UIView::performWithoutAnimation([&] { coming->setTransform(CGAffineTransform::translation(from_ * width, 0)); });
  UIView::animate(
      duration_,
      [&] {
        if (coming) coming->setTransform({});
        if (leaving) leaving->setTransform(CGAffineTransform::translation(to_ * width, 0));
      },
      [context](bool) { context->completeTransition(true); });
}

}
