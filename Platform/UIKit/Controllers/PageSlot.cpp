/*
 * Holds one child page of a container and swaps it through a TransitionRun. A call of show
 * finishes the running change, makes the new page current at once and leaves insertion, removal
 * and completion to the closures of a plan; load puts a page in without a run. Both rely on insert
 * to fit the page to the slot.
 */
#include "Platform/UIKit/Controllers/PageSlot.h"

#include <utility>

#include "Platform/UIKit/Controllers/TransitionRun.h"

namespace CorvinaKit {

void PageSlot::init(UIViewController& owner) {
  auto view = owner.view();
  UIView::init(view->bounds());
  owner_ = weak(&owner);
  setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  setClipsToBounds(true);
  view->addSubview(strong<UIView>(this));
}

Ref<UIViewController> PageSlot::page() const { return page_; }

bool PageSlot::isOnScreen() const {
  auto owner = owner_.lock();
  return owner && (owner->appearState() == UIAppearState::appeared || owner->appearState() == UIAppearState::appearing);
}

void PageSlot::show(const Ref<UIViewController>& page) { show(page, {}); }

void PageSlot::show(const Ref<UIViewController>& page, Change change) {
  finishNow();
  // Off screen the new page becomes null, so the old one leaves and nothing comes in until load
  // brings a page.
  auto old = std::exchange(page_, isOnScreen() ? page : nullptr);
  TransitionRun::Plan plan;
  plan.leaving = old;
  plan.coming = page_;
  plan.isAnimated = change.isAnimated && isOnScreen();
  plan.animator = std::move(change.animator);
  plan.parts = [=, this] {
    return UIViewControllerContextTransitioning::Parts{.containerView = strong<UIView>(this),
                                                       .from = old,
                                                       .to = page_,
                                                       .fromView = old ? old->view() : nullptr,
                                                       .toView = page_ ? page_->view() : nullptr,
                                                       .finalFrame = bounds()};
  };
  if (auto owner = owner_.lock()) plan.within = {owner};
  plan.willStart = [=, this, isBelow = change.isBelow] {
    if (page_) insert(page_, isBelow);
  };
  plan.tidyUp = [=, this](bool) {
    // Showing the same page again must not remove its view, which is still the one to be seen.
    if (old && old != page_) {
      old->view()->removeFromSuperview();
      old->view()->setTransform({});
    }
    if (page_) insert(page_, false);
  };
  plan.completion = [completion = std::move(change.completion)](bool) {
    if (completion) completion();
  };
  // The local reference keeps this run alive if a callback during start shows another page and so
  // replaces transition_.
  auto run = transition_ = make<TransitionRun>(std::move(plan));
  run->start();
}

void PageSlot::load(const Ref<UIViewController>& page) {
  // Loading the page already held does nothing, so its move is not announced twice.
  if (page_ == page) return;
  page_ = page;
  if (!page) return;
  page->beginContainerMove();
  insert(page, false);
  page->endContainerMove();
}

void PageSlot::insert(const Ref<UIViewController>& page, bool isBelow) {
  performWithoutAnimation([&] {
    auto view = page->view();
    view->setTransform({});
    view->setFrame(bounds());
    // A view already in the slot keeps its place among the others; only its transform and frame
    // are renewed.
    if (view->superview().get() != this) insertSubviewAt(view, isBelow ? 0 : static_cast<int>(subviews().size()));
  });
}

bool PageSlot::isStarting() const { return transition_ && transition_->isStarting(); }
void PageSlot::finishNow() {
  if (auto running = transition_) running->finishNow();
}

void PageSlot::layoutSubviews() {
  if (page_ && page_->view()->bounds().size != bounds().size) page_->view()->setFrame(bounds());
  UIView::layoutSubviews();
}

}
