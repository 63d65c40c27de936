/*
 * Holds what the two sides of a controller transition share. The context hands out the views and
 * controllers taking part and reports the end through a callback given to init(), while the
 * coordinator collects closures to run with the transition and after it. The coordinator's start()
 * is meant to come before end(), and closures added in between are still served. The transitioning
 * delegate's methods answer null unless overridden.
 */
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

#include <utility>

namespace CorvinaKit {

void UIViewControllerContextTransitioning::init(Parts parts, std::function<void(bool finished)> onComplete) {
  parts_ = std::move(parts);
  onComplete_ = std::move(onComplete);
}
Ref<UIView> UIViewControllerContextTransitioning::containerView() const { return parts_.containerView; }
// Any key other than from is answered with the incoming side.
Ref<UIViewController> UIViewControllerContextTransitioning::viewController(UITransitionContextKey key) const {
  return key == UITransitionContextKey::from ? parts_.from : parts_.to;
}
Ref<UIView> UIViewControllerContextTransitioning::view(UITransitionContextKey key) const {
  return key == UITransitionContextKey::from ? parts_.fromView : parts_.toView;
}
// Compares by identity: only the incoming controller has a final frame here, and asking for
// another gives none.
std::optional<CGRect> UIViewControllerContextTransitioning::finalFrame(const UIViewController& of) const {
  return &of == parts_.to.get() ? std::optional(parts_.finalFrame) : std::nullopt;
}
bool UIViewControllerContextTransitioning::transitionWasCancelled() const { return parts_.wasCancelled; }
// Reports the end once: the callback is taken out before it runs, so a second call does nothing.
// The local reference keeps this object alive if the callback drops the last other one. The parts
// are emptied first too, so the queries no longer give views or controllers during the callback.
void UIViewControllerContextTransitioning::completeTransition(bool finished) {
  auto self = strong(this);
  auto parts = std::exchange(parts_, {});
  if (auto onComplete = std::exchange(onComplete_, nullptr)) onComplete(finished);
}

// A closure that comes after the start has missed the shared animation block and runs at once. A
// completion is kept for end() either way.
void UIViewControllerTransitionCoordinator::animate(Block alongside, Block completion) {
  if (completion) completions_.push_back(std::move(completion));
  if (!alongside) return;
  if (hasStarted_) return alongside();
  alongside_.push_back(std::move(alongside));
}
void UIViewControllerTransitionCoordinator::start(double duration) {
  // Set before the closures run, so that one added by another closure runs directly instead of
  // landing in a list that was already taken.
  hasStarted_ = true;
  auto run = [closures = std::exchange(alongside_, {})] {
    for (auto& closure : closures) closure();
  };
  if (duration > 0) {
    UIView::animate(duration, run);
  } else {
    // With no duration the changes have to take effect immediately, even if the caller is inside
    // an animation.
    UIView::performWithoutAnimation(run);
  }
}
void UIViewControllerTransitionCoordinator::end() {
  // Loops over a list of its own, so a completion may add another without disturbing the loop; the
  // new one waits for the next end().
  for (auto& completion : std::exchange(completions_, {})) completion();
}

Ref<UIPresentationController> UIViewControllerTransitioningDelegate::presentationControllerForPresented(
    Ref<UIViewController>, Ref<UIViewController>, Ref<UIViewController>) {
  return nullptr;
}
Ref<UIViewControllerAnimatedTransitioning> UIViewControllerTransitioningDelegate::animationControllerForPresented(
    Ref<UIViewController>, Ref<UIViewController>, Ref<UIViewController>) {
  return nullptr;
}
Ref<UIViewControllerAnimatedTransitioning> UIViewControllerTransitioningDelegate::animationControllerForDismissed(
    Ref<UIViewController>) {
  return nullptr;
}
Ref<UIViewControllerInteractiveTransitioning>
UIViewControllerTransitioningDelegate::interactionControllerForPresentation(
    Ref<UIViewControllerAnimatedTransitioning>) {
  return nullptr;
}
Ref<UIViewControllerInteractiveTransitioning> UIViewControllerTransitioningDelegate::interactionControllerForDismissal(
    Ref<UIViewControllerAnimatedTransitioning>) {
  return nullptr;
}

}
