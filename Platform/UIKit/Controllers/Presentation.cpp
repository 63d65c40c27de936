/*
 * Shows one controller over another and takes it away again, moving through the states opening,
 * open, closing and closed. Both open and close fill a plan and pass it to run, which starts a
 * TransitionRun with it; that reports back through willOpen or willClose, tidyUp for the views and
 * didEnd for the state. A cancelled opening ends closed, a cancelled closing ends open. A close
 * that comes during a transition waits in a list, which didEnd works off.
 */
#include "Platform/UIKit/Controllers/Presentation.h"

#include <utility>

#include "Platform/UIKit/Controllers/PresentationMotion.h"
#include "Platform/UIKit/Controllers/SheetPresentationController.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
class ContainerView : public UIView {
 public:
  void init(CGRect frame, const Ref<UIPresentationController>& controller, Weak<Presentation> presentation) {
    UIView::init(frame);
    setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
    controller_ = controller;
    presentation_ = std::move(presentation);
  }
  void layoutSubviews() override {
    if (auto controller = controller_.lock()) controller->containerViewWillLayoutSubviews();
    UIView::layoutSubviews();
  }
  CGRect drawnArea() const override { return {}; }
  // An empty spot of the container lets the touch through if the controller wants that. While
  // closing, a hit on the leaving page becomes one on the container, so the page gets no more
  // touches and they do not fall to what lies behind.
  Ref<UIView> hitTest(CGPoint point, UIEvent* event) override {
    auto hit = UIView::hitTest(point, event);
    auto controller = controller_.lock();
    if (hit.get() == this && controller && controller->containerPassesTouches()) return nullptr;
    auto presentation = presentation_.lock();
    return hit && presentation && presentation->isClosing() ? strong<UIView>(this) : hit;
  }

 private:
  Weak<UIPresentationController> controller_{};
  Weak<Presentation> presentation_{};
};

// A presenter whose view is not loaded or not in a window falls back to the key window; open also
// copes with null.
Ref<UIWindow> windowFor(UIViewController& presenter) {
  auto window = presenter.isViewLoaded() ? presenter.view()->window() : nullptr;
  return window ? window : UIApplication::shared()->keyWindow();
}

bool isIn(const UIViewController& controller, Ref<UIResponder> responder) {
  while (responder && responder.get() != &controller) responder = responder->next();
  return responder != nullptr;
}
}

// Goes down through nested containers: tabs lead to a stack, the stack to its top page. A
// container without a page is itself the answer.
Ref<UIViewController> pageShownBy(const Ref<UIViewController>& container) {
  auto stack = as<UINavigationController>(container);
  auto tabs = as<UITabBarController>(container);
  auto page = stack ? stack->topViewController() : tabs ? tabs->selectedViewController() : nullptr;
  return page ? pageShownBy(page) : container;
}

void Presentation::init(Ref<UIViewController> presented, const Ref<UIViewController>& presenter) {
  presented_ = std::move(presented);
  presenter_ = presenter;
}
// After a full close didEnd has cleared container_, so this matters only when the object goes away
// earlier.
Presentation::~Presentation() {
  if (container_) container_->removeFromSuperview();
}
const Ref<UIViewController>& Presentation::presented() const { return presented_; }
Ref<UIViewController> Presentation::presenter() const { return presenter_.lock(); }
const Ref<UIPresentationController>& Presentation::controller() const { return controller_; }
const Ref<UIView>& Presentation::containerView() const { return container_; }
bool Presentation::isClosing() const { return state_ == State::closing; }
bool Presentation::fillsContainer() const {
  if (!container_ || !presented_->isViewLoaded()) return false;
  auto view = presented_->view();
  auto covered = view->convertTo(view->bounds(), container_.get());
  // The overlap equals the bounds only if the page covers all of them: a page that starts 50 down
  // in a container 700 high overlaps 650 of it and gives false.
  return covered.intersection(container_->bounds()) == container_->bounds();
}

void Presentation::open(const Ref<UIViewController>& source, bool isAnimated, Block completion) {
  auto self = strong(this);
  auto presenter = presenter_.lock();
  controller_ = makeController(source);
  controller_->setPresentation(self);
  presenter->presentation_ = self;
  presented_->presentedBy_ = self;
  auto window = windowFor(*presenter);
  container_ = make<ContainerView>(window ? window->bounds() : UIScreen::main()->bounds(), controller_, self);
  if (window) window->addSubview(container_);
  presented_->loadViewIfNeeded();
  pageShownBy(presented_)->loadViewIfNeeded();  // it may set its size there

  Animator animator;
  TransitionRun::Plan plan;
  if (auto delegate = isAnimated ? presented_->transitioningDelegate() : nullptr) {
    animator = delegate->animationControllerForPresented(presented_, presenter, source);
    if (animator) plan.interaction = delegate->interactionControllerForPresentation(animator);
  }
  plan.coming = presented_;
  plan.isAnimated = isAnimated;
  // Without an animator from the delegate, willOpen adds the view; with one, that is left to the
  // animator, as is usual in UIKit.
  plan.willStart = weakly(this, [addsView = !animator](Presentation& self) { self.willOpen(addsView); });
  plan.parts = weakly(this, [presenter](Presentation& self) {
    return UIViewControllerContextTransitioning::Parts{
        .containerView = self.container_,
        .from = presenter,
        .to = self.presented_,
        .toView = self.controller_->presentedView(),
        .finalFrame = self.controller_->frameOfPresentedViewInContainerView()};
  });
  run(std::move(plan), animator, std::move(completion));
}

// A custom style whose delegate makes nothing, or a popover without a controller of its own, falls
// through to the standard one.
Ref<UIPresentationController> Presentation::makeController(const Ref<UIViewController>& source) const {
  using enum UIModalPresentationStyle;
  auto presenter = presenter_.lock();
  auto style = presented_->modalPresentationStyle();
  if (auto delegate = style == custom ? presented_->transitioningDelegate() : nullptr)
    if (auto made = delegate->presentationControllerForPresented(presented_, presenter, source)) return made;
  if (style == popover)
    if (auto own = presented_->popoverPresentationController()) return own;
  if (style == pageSheet || style == formSheet || style == automatic)
    return make<SheetPresentationController>(presented_, presenter);
  return make<StandardPresentationController>(presented_, presenter);
}

void Presentation::willOpen(bool addsView) {
  hasBegun_ = true;
  controller_->performAsCurrent([&] { controller_->presentationTransitionWillBegin(); });
  if (!controller_->containerPassesTouches()) MenuPresenter::shared().close();  // that it would cover
  auto view = controller_->presentedView();
  UIView::performWithoutAnimation([&] {
    // The controller may have put the view into one of its own when told to begin; then the view
    // keeps the frame and place it got there.
    if (!view->superview() || view->superview() == container_)
      view->setFrame(controller_->frameOfPresentedViewInContainerView());
    if (addsView && !container_->contains(*view)) container_->addSubview(view);
  });
}

void Presentation::close(bool isAnimated, Block completion) {
  auto self = strong(this);
  // Closing without animation first ends a running opening. If that is still starting,
  // finishTransition does nothing and the request waits like others.
  if (!isAnimated && state_ == State::opening) finishTransition();
  if (state_ == State::closed) {
    if (completion) completion();
    return;
  }
  auto again = [=, this] { close(isAnimated, completion); };
  if (state_ != State::open) return afterTransition(again);
  // What the page itself presents goes first, without animation, and so on upwards: with A showing
  // B showing C, closing B first closes C. If C cannot close yet, this close waits for its
  // transition.
  if (auto above = presented_->presentation_) {
    above->finishTransition();
    above->close(false, {});
    if (above->state_ != State::closed)
      return above->afterTransition(weakly(this, [=](Presentation& self) { self.close(isAnimated, completion); }));
    // Callbacks run while the page above closed may have changed the state here.
    if (state_ != State::open) return again();
  }

  // Set before the delegate is asked, so that a second close from there waits instead of starting
  // another run.
  state_ = State::closing;
  auto presenter = presenter_.lock();
  Animator animator;
  TransitionRun::Plan plan;
  if (auto delegate = isAnimated ? presented_->transitioningDelegate() : nullptr) {
    animator = delegate->animationControllerForDismissed(presented_);
    if (animator) plan.interaction = delegate->interactionControllerForDismissal(animator);
  }
  plan.leaving = presented_;
  plan.isAnimated = isAnimated;
  plan.willStart = weakly(this, &Presentation::willClose);
  plan.parts = weakly(this, [presenter](Presentation& self) {
    return UIViewControllerContextTransitioning::Parts{
        .containerView = self.container_,
        .from = self.presented_,
        .to = presenter,
        .fromView = self.controller_->presentedView(),
        .finalFrame = presenter && presenter->isViewLoaded() ? presenter->view()->frame() : CGRect()};
  });
  run(std::move(plan), animator, std::move(completion));
}

void Presentation::willClose() {
  takeFocus();
  controller_->performAsCurrent([&] { controller_->dismissalTransitionWillBegin(); });
}

void Presentation::run(TransitionRun::Plan plan, const Animator& animator, Block completion) {
  bool isOpening = state_ == State::opening;
  auto standard = as<StandardPresentationController>(controller_);
  bool fades = standard && standard->look().fades;
  plan.within = {presented_};
  if (!controller_->containerPassesTouches()) plan.within.push_back(presenter_);  // else the pages behind it go on
  plan.canBeCancelled = true;
  plan.animator = [=]() -> Animator { return animator ? animator : make<PresentationMotion>(fades, isOpening); };
  plan.tidyUp = weakly(this, &Presentation::tidyUp);
  plan.completion =
      weakly(this, [completion](Presentation& self, bool isFinished) { self.didEnd(isFinished, completion); });
  // As didEnd clears run_, possibly before start has returned, a local reference keeps the run
  // alive.
  auto run = run_ = make<TransitionRun>(std::move(plan));
  run->start();
}

void Presentation::tidyUp(bool isFinished) {
  bool isOpening = state_ == State::opening;
  // True for an opening that was cancelled and a closing that finished, the two ends where the
  // page goes away.
  if (isOpening != isFinished) {
    auto view = controller_->presentedView();
    view->removeFromSuperview();
    PresentationMotion::reset(*view);
    container_->removeFromSuperview();
  }
  controller_->performAsCurrent([&] {
    isOpening ? controller_->presentationTransitionDidEnd(isFinished)
              : controller_->dismissalTransitionDidEnd(isFinished);
  });
  // The closing was called off, so the page gets back the focus that willClose took.
  if (!isOpening && !isFinished) giveFocusBack();
}

void Presentation::didEnd(bool isFinished, const Block& completion) {
  // Clearing the presenter's presentation_ may drop the last reference to this object, which the
  // lines after it still use.
  auto self = strong(this);
  run_ = nullptr;
  // An opening that finished compares true with true and is open; cancelled, it is closed. A
  // closing that finished compares false with true and is closed; cancelled, it is open.
  state_ = (state_ == State::opening) == isFinished ? State::open : State::closed;
  auto presenter = presenter_.lock();
  if (state_ == State::closed) {
    container_ = nullptr;
    if (presenter) presenter->presentation_ = nullptr;
    presented_->presentedBy_.reset();
    presented_->popoverPresentationController_ = nullptr;
  }
  if (presenter) presenter->setNeedsStatusBarAppearanceUpdate();
  if (isFinished && completion) completion();
  // The list is emptied first, because a repeated close may have to wait again and would otherwise
  // add to the vector being walked. The blocks run after a cancelled transition too, unlike the
  // completion.
  for (auto& block : std::exchange(waiting_, {})) block();
}

void Presentation::finishTransition() {
  if (auto run = run_; run && !run->isStarting()) run->finishNow();
}
void Presentation::afterTransition(Block block) { waiting_.push_back(std::move(block)); }
void Presentation::preferredContentSizeDidChange(UIViewController& child) {
  if (hasBegun_) controller_->preferredContentSizeDidChange(child);
}

// Remembers the first responder only if it belongs to the presented page. One that refuses to
// resign loses the focus all the same.
void Presentation::takeFocus() {
  auto responder = UIResponder::firstResponder();
  if (!responder || !isIn(*presented_, responder)) return;
  focus_ = responder;
  if (!responder->resignFirstResponder()) UIResponder::dropFirstResponder();
}
void Presentation::giveFocusBack() {
  if (auto responder = focus_.lock()) responder->becomeFirstResponder();
}

}
