// Presenting and dismissing. A window has one chain of presentations; each container takes part as a whole.
#include <utility>

#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Controllers/Presentation.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

namespace {
// Climbs parent() until a controller has none, so a page inside a stack inside tabs gives the
// tabs. The argument must not be null, as it is dereferenced at once.
Ref<UIViewController> outermost(Ref<UIViewController> controller) {
  while (auto container = controller->parent()) controller = container;
  return controller;
}
}

// Works in a fixed order: ignore null, step out of what is closing, wait for a closing that is in
// the way, refuse what is taken, then open. A null or refused request drops its completion without
// running it.
void UIViewController::present(Ref<UIViewController> controller, bool isAnimated, Block completion) {
  if (!controller) return;
  auto source = strong(this), presenter = outermost(source);
  // A presenter that is itself being closed can't carry anything new, so the request passes to the
  // controller beneath it. The loop reads presentedBy_ afresh because that one may be closing too:
  // if A shows B, B shows C and both close, a request from C ends at A.
  for (auto own = presenter->presentedBy_.lock(); own && own->isClosing(); own = presenter->presentedBy_.lock())
    source = presenter = own->presenter();
  // Either the presenter's old presentation or the one still holding the controller may be on its
  // way out. The whole call is then repeated after that transition, so every check runs again on
  // the state of that time.
  for (auto& other : {presenter->presentation_, controller->presentedBy_.lock()})
    if (other && other->isClosing())
      return other->afterTransition([=] { source->present(controller, isAnimated, completion); });

  // Only presentations that stay get this far. The last test also catches a child that tries to
  // present its own outermost container.
  if (presenter->presentation_ || !controller->presentedBy_.expired() || controller->parent() ||
      controller == presenter) {
    Logger().error("%{public}@ can't present %{public}@: one of them is taken", description(),
                   controller->description());
    return;
  }
  // The presentation joins whole containers, but open() also gets source, the controller that
  // asked, which may be a child deep inside presenter.
  make<Presentation>(controller, presenter)->open(source, isAnimated, std::move(completion));
}

// Looks for something to close in two passes, each from this controller up through its parents.
// What they present comes first, and only without that the presentation they are in. If A shows B
// and B shows C, dismissing B closes C; once C is gone, the same call closes B.
void UIViewController::dismiss(bool isAnimated, Block completion) {
  Ref<Presentation> closing;
  for (auto each = strong(this); each && !closing; each = each->parent()) closing = each->presentation_;
  for (auto each = strong(this); each && !closing; each = each->parent()) closing = each->presentedBy_.lock();
  if (closing) return closing->close(isAnimated, std::move(completion));
  // With nothing to close the completion still runs, at once, so callers can rely on it to go on.
  if (completion) completion();
}

// Pushes if this controller is a stack or is in one, else presents. Both are animated, and the
// second argument is not used.
void UIViewController::show(Ref<UIViewController> controller, Any) {
  auto stack = as<UINavigationController>(strong(this));
  if (!stack) stack = navigationController();
  stack ? stack->pushViewController(std::move(controller), true) : present(std::move(controller), true);
}

// Answers for this controller alone, without asking its parents, and is null once the presentation
// is gone.
Ref<UIViewController> UIViewController::ownPresenter() const {
  auto presentation = presentedBy_.lock();
  return presentation ? presentation->presenter() : nullptr;
}
// present() works with the outermost container, so a child has to ask upwards to learn what covers
// it.
Ref<UIViewController> UIViewController::presentedViewController() const {
  if (presentation_) return presentation_->presented();
  auto container = parent();
  return container ? container->presentedViewController() : nullptr;
}
Ref<UIViewController> UIViewController::presentingViewController() const {
  if (auto presenter = ownPresenter()) return presenter;
  auto container = parent();
  return container ? container->presentingViewController() : nullptr;
}
// The controller of a running presentation wins over the popover controller prepared before
// presenting; the container is asked last.
Ref<UIPresentationController> UIViewController::presentationController() const {
  if (auto presentation = presentedBy_.lock()) return presentation->controller();
  if (popoverPresentationController_) return popoverPresentationController_;
  auto container = parent();
  return container ? container->presentationController() : nullptr;
}
// Made at the first request and then kept, so what a caller sets on it before presenting is still
// there afterwards. Under another style nothing is made.
Ref<UIPopoverPresentationController> UIViewController::popoverPresentationController() {
  if (!popoverPresentationController_ && modalPresentationStyle_ == UIModalPresentationStyle::popover)
    popoverPresentationController_ = make<UIPopoverPresentationController>(strong(this), nullptr);
  return popoverPresentationController_;
}

UIModalPresentationStyle UIViewController::modalPresentationStyle() const { return modalPresentationStyle_; }
void UIViewController::setModalPresentationStyle(UIModalPresentationStyle style) {
  modalPresentationStyle_ = style;
  // Leaving the popover style drops the prepared controller with its settings; going back to
  // popover makes a new one.
  if (style != UIModalPresentationStyle::popover) popoverPresentationController_ = nullptr;
}
Ref<UIViewControllerTransitioningDelegate> UIViewController::transitioningDelegate() const {
  return transitioningDelegate_.lock();
}
// Held weakly: the caller has to keep the delegate alive, or transitioningDelegate() gives null.
void UIViewController::setTransitioningDelegate(Weak<UIViewControllerTransitioningDelegate> delegate) {
  transitioningDelegate_ = std::move(delegate);
}

}
