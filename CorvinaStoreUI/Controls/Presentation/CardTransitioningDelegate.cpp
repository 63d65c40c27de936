/*
 * Supplies what a card needs to come and go: a presentation controller that places and dims, and
 * an animator that fades the card. Both are made anew for each request from a configuration that
 * stays the same, so a single delegate can serve many cards. The provider relies on this and hands
 * out one shared delegate for each kind of card.
 */
#include "CorvinaStoreUI/Controls/Presentation/CardTransitioningDelegate.h"

#include "CorvinaStoreUI/Controls/Presentation/CardPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

class CardAnimator : public Object, public UIViewControllerAnimatedTransitioning {  // the background fades by itself
 public:
  void init(bool isPresenting) { isPresenting_ = isPresenting; }
  double transitionDuration(const UIViewControllerContextTransitioning*) override {
    return isPresenting_ ? 0.25 : 0.15;
  }
  void animateTransition(Ref<UIViewControllerContextTransitioning> context) override {
    // The card is the controller being shown when it opens and the one being left when it closes.
    const auto controller =
        context->viewController(isPresenting_ ? UITransitionContextKey::to : UITransitionContextKey::from);
    // Even with nothing to fade, the transition has to be completed, or it would never end.
    if (!controller) return context->completeTransition(!context->transitionWasCancelled());
    const auto view = controller->view();
    // Set outside the animation, so that the fade has 0 to start from. A closing card starts from
    // the alpha it has.
    if (isPresenting_) view->setAlpha(0);
    UIView::animate(
        transitionDuration(context.get()), [view, alpha = isPresenting_ ? 1 : 0] { view->setAlpha(alpha); },
        [context](bool) { context->completeTransition(!context->transitionWasCancelled()); });
  }

 private:
  bool isPresenting_ = false;
};

}

Ref<UIPresentationController> CardTransitioningDelegate::presentationControllerForPresented(
    Ref<UIViewController> presented, Ref<UIViewController> presenting, Ref<UIViewController> source) {
  // The source goes along besides the presenting controller, because the dimmed area may be that
  // of the controller which asked.
  return make<CardPresentationController>(presented, presenting, source, configuration_);
}

Ref<UIViewControllerAnimatedTransitioning> CardTransitioningDelegate::animationControllerForPresented(
    Ref<UIViewController>, Ref<UIViewController>, Ref<UIViewController>) {
  return make<CardAnimator>(true);
}

Ref<UIViewControllerAnimatedTransitioning> CardTransitioningDelegate::animationControllerForDismissed(
    Ref<UIViewController>) {
  return make<CardAnimator>(false);
}

Ref<CardTransitioningDelegate> TransitioningDelegateProvider::delegateForContext(FlowPresentationContext context) {
  using Card = CardConfiguration;
  // Made at the first call and never destroyed, so that none of them is torn down at exit while
  // something still uses it.
  static const auto& modalCard =
      *new auto(make<CardTransitioningDelegate>(Card{.dimmingArea = Card::Window{}, .isModal = true}));
  static const auto& card = *new auto(make<CardTransitioningDelegate>());
  // The sheet hangs from the top edge, so only its lower corners are rounded.
  static const auto& sheet = *new auto(
      make<CardTransitioningDelegate>(Card{.dimmingArea = Card::Window{},
                                           .isModal = true,
                                           .initialSize = {540, 580},
                                           .position = Card::Position::top,
                                           .cornerMask = UIRectCorner::bottomLeft | UIRectCorner::bottomRight}));
  switch (context) {
    case FlowPresentationContext::presentModalCard:
      return modalCard;
    case FlowPresentationContext::presentCard:
      return card;
    case FlowPresentationContext::presentSheet:
      return sheet;
    default:
      // Other contexts, such as push, show no card and get no delegate.
      return nullptr;
  }
}

}
