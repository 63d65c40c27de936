/*
 * Fades the pages of a navigation stack into each other and tells a handler before a page is
 * shown.
 */
#include "CorvinaStoreUI/Navigation/RootNavigationControllerDelegate.h"

#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

void CrossFadeAnimator::animateTransition(Ref<UIViewControllerContextTransitioning> context) {
  const auto from = context->view(UITransitionContextKey::from), to = context->view(UITransitionContextKey::to);
  // UIKit keeps the transition open until completeTransition is called, so this is needed even
  // with nothing to animate.
  if (!from || !to) return context->completeTransition(true);
  to->setAlpha(0);
  context->containerView()->addSubview(from);
  context->containerView()->addSubview(to);
  // The new page lies on top and turns opaque over the old one. A cancelled transition reports
  // false, which tells UIKit that the old page stays.
  UIView::animate(
      transitionDuration(context.get()), [to] { to->setAlpha(1); },
      [context](bool) { context->completeTransition(!context->transitionWasCancelled()); });
}

void RootNavigationControllerDelegate::navigationControllerWillShow(UINavigationController& stack, UIViewController&,
                                                                    bool animated) {
  // Calls a copy, so the handler may replace itself while it runs.
  if (const auto handler = stackUpdateHandler_) handler(stack, animated);
}

Ref<UIViewControllerAnimatedTransitioning> RootNavigationControllerDelegate::navigationControllerAnimationControllerFor(
    UINavigationController&, UINavigationControllerOperation, Ref<UIViewController>, Ref<UIViewController>) {
  return make<CrossFadeAnimator>();
}

}
