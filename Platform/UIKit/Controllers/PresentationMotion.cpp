/*
 * Moves a presented view in from below the container's lower edge, or fades it in, and runs the
 * same change backwards on leaving.
 */
#include "Platform/UIKit/Controllers/PresentationMotion.h"

namespace CorvinaKit {

void PresentationMotion::init(bool fades, bool isOpening) {
  fades_ = fades;
  isOpening_ = isOpening;
}
void PresentationMotion::reset(UIView& view) {
  view.setTransform({});
  view.setAlpha(1);
}
void PresentationMotion::takeAway(UIView& view, const UIView& container) const {
  if (fades_) return view.setAlpha(0);
  // The shift counts from the untransformed place: at 144 after a pull of 100, top is 44, and a
  // shift of 800 takes it to the edge of a container 844 high.
  const auto top = view.convertTo(view.bounds(), &container).minY() - view.transform().ty;  // it may have been pulled
  view.setTransform(CGAffineTransform::translation(0, container.bounds().maxY() - top));
}
double PresentationMotion::transitionDuration(const UIViewControllerContextTransitioning*) {
  return fades_ ? 0.2 : 0.35;
}

void PresentationMotion::animateTransition(Ref<UIViewControllerContextTransitioning> context) {
  auto container = context->containerView();
  auto view = context->view(isOpening_ ? UITransitionContextKey::to : UITransitionContextKey::from);
  // The away state is set first, so the animation has somewhere to start from.
  if (isOpening_) UIView::performWithoutAnimation([&] { takeAway(*view, *container); });
  UIView::animate(
      transitionDuration(nullptr), [&] { isOpening_ ? reset(*view) : takeAway(*view, *container); },
      [context](bool) { context->completeTransition(true); });
}

}
