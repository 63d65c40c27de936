/*
 * Carries one change of screen from the first announcement to the last. start tells the
 * controllers, asks the plan for the views and hands a context to the interaction, else to the
 * animator, else completes at once. The context reports to complete, which leads to end, either
 * directly or, if start is still running, as its last step. end then keeps or takes back the
 * change and closes the appearance calls that start opened.
 */
#include "Platform/UIKit/Controllers/TransitionRun.h"

#include <utility>

namespace CorvinaKit {

void TransitionRun::init(Plan plan) {
  // Kept apart from the plan, because end empties plan_ and tell still needs it afterwards.
  isAnimated_ = plan.isAnimated;
  plan_ = std::move(plan);
}

void TransitionRun::tell(const Ref<UIViewController>& controller, bool appears) const {
  if (controller) controller->beginAppearanceTransition(appears, isAnimated_);
}

// Where it stands now is no part of any animation.
void TransitionRun::layOut(const Ref<UIViewController>& controller) {
  if (!controller || !controller->isViewLoaded() || !controller->view()->window()) return;
  UIView::performWithoutAnimation([&] { controller->view()->layoutIfNeeded(); });
}

void TransitionRun::start() {
  // A callback may let go of the last reference to this run; self keeps it alive until the method
  // returns.
  auto self = strong(this);
  isStarting_ = true;
  coordinator_ = make<UIViewControllerTransitionCoordinator>();
  for (auto& each : plan_.within)
    if (auto controller = each.lock()) controller->beginTransition(coordinator_);
  for (auto& controller : {plan_.leaving, plan_.coming})
    if (controller) controller->beginContainerMove();
  if (plan_.willStart) plan_.willStart();
  tell(plan_.leaving, false);
  tell(plan_.coming, true);
  layOut(plan_.coming);

  auto animator = plan_.isAnimated && plan_.animator ? plan_.animator() : nullptr;
  // The function is taken out of the plan, so what it captured is released as soon as the parts
  // are known.
  auto context = make<UIViewControllerContextTransitioning>(std::exchange(plan_.parts, {})(),
                                                            weakly(this, &TransitionRun::complete));
  context_ = context;
  auto duration = animator ? animator->transitionDuration(context.get()) : 0;
  if (plan_.interaction) {
    plan_.interaction->startInteractiveTransition(context);
  } else if (animator) {
    animator->animateTransition(context);
  } else {
    context->completeTransition(true);
  }
  coordinator_->start(duration);
  isStarting_ = false;
  // A report that came during start was only noted, so that the coordinator has started before end
  // ends it.
  if (isComplete_) end();
}

void TransitionRun::finishNow() {
  if (isComplete_) return;
  if (auto context = context_.lock()) return context->completeTransition(true);
  complete(true);  // its animator has forgotten it
}

void TransitionRun::complete(bool finished) {
  isComplete_ = true;
  isFinished_ = finished || !plan_.canBeCancelled;
  if (!isStarting_) end();
}

void TransitionRun::end() {
  auto self = strong(this);
  auto plan = std::exchange(plan_, {});
  std::vector<Ref<UIViewController>> within;  // stay until all is told, whatever a callback lets go of
  for (auto& each : plan.within)
    if (auto controller = each.lock()) within.push_back(std::move(controller));
  // A cancelled change turns round: coming, which heard that it will appear, now hears that it
  // will disappear, and leaving hears the opposite once the views are back.
  if (!isFinished_) tell(plan.coming, false);
  UIView::performWithoutAnimation([&] {
    if (plan.tidyUp) plan.tidyUp(isFinished_);
  });
  coordinator_->end();
  for (auto& controller : within) controller->endTransition(*coordinator_);
  for (auto& controller : {plan.leaving, plan.coming})
    if (controller) controller->endContainerMove();

  if (!isFinished_) tell(plan.leaving, true);
  layOut(isFinished_ ? plan.coming : plan.leaving);
  for (auto& controller : {plan.leaving, plan.coming})
    if (controller) controller->endAppearanceTransition();
  for (auto& controller : within) controller->setNeedsStatusBarAppearanceUpdate();
  if (plan.completion) plan.completion(isFinished_);
}

}
