/*
 * Works out where a presented view lies in its container and which traits hold there. The view
 * controllers and the presentation are reached through references that must be locked first, so
 * each may be gone, and the getters then give null, an empty rectangle or a fallback. The pair of
 * controllers comes from init; attaching a presentation later puts its presenter in place of the
 * first one. The methods with empty bodies mark steps of a transition at which nothing happens by
 * default.
 */
#include "Platform/UIKit/Controllers/UIPresentationController.h"

#include <utility>

#include "Platform/UIKit/Controllers/Presentation.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit {

void UIPresentationController::init(Ref<UIViewController> presented, Ref<UIViewController> presenting) {
  presented_ = presented;
  presenting_ = presenting;
}
// The presentation must not be null, because its presenter is read at once.
void UIPresentationController::setPresentation(const Ref<Presentation>& presentation) {
  presentation_ = presentation;
  presenting_ = presentation->presenter();
}
Ref<UIViewController> UIPresentationController::presentedViewController() const { return presented_.lock(); }
Ref<UIViewController> UIPresentationController::presentingViewController() const { return presenting_.lock(); }
Ref<UIView> UIPresentationController::containerView() const {
  auto presentation = presentation_.lock();
  return presentation ? presentation->containerView() : nullptr;
}
// The container's traits come first, then the presenter's; with neither, the current ones serve.
UITraitCollection UIPresentationController::traitCollection() const {
  if (auto container = containerView()) return container->traitCollection();
  auto presenting = presentingViewController();
  return presenting ? presenting->traitCollection() : UITraitCollection::current();
}

Ref<UIView> UIPresentationController::presentedView() {
  auto presented = presentedViewController();
  return presented ? presented->view() : nullptr;
}
CGRect UIPresentationController::frameOfPresentedViewInContainerView() {
  auto container = containerView();
  return container ? container->bounds() : CGRect();
}
void UIPresentationController::containerViewWillLayoutSubviews() {
  auto presentation = presentation_.lock();
  // A layout pass during closing would put the view back at its resting place.
  if (!presentation || presentation->isClosing()) return;
  auto view = presentedView();
  const bool isHeld = view && view->transform() != CGAffineTransform();  // by a finger
  // A view that has moved to another parent, or that carries a transform, keeps its frame.
  if (view && view->superview() == containerView() && !isHeld) view->setFrame(frameOfPresentedViewInContainerView());
}
void UIPresentationController::presentationTransitionWillBegin() {}
void UIPresentationController::presentationTransitionDidEnd(bool) {}
void UIPresentationController::dismissalTransitionWillBegin() {}
void UIPresentationController::dismissalTransitionDidEnd(bool) {}
void UIPresentationController::preferredContentSizeDidChange(UIViewController&) {
  // Marking the container is enough: the frame is worked out again in its next layout pass.
  if (auto container = containerView()) container->setNeedsLayout();
}
void UIPresentationController::willTransition(const UITraitCollection&, UIViewControllerTransitionCoordinator&) {}

void UIPresentationController::escapeKeyPressed() {}
void UIPresentationController::animateAlongsideTransition(Block changes) {
  auto presented = presentedViewController();
  auto coordinator = presented ? presented->transitionCoordinator() : nullptr;
  // Without a coordinator the changes run right here, so a caller needn't ask whether a transition
  // is under way.
  if (coordinator) return coordinator->animate(std::move(changes));
  changes();
}
bool UIPresentationController::containerPassesTouches() const { return containerPassesTouches_; }
void UIPresentationController::setContainerPassesTouches(bool passes) { containerPassesTouches_ = passes; }

}
