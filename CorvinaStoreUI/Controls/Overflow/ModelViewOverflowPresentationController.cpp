/*
 * Shows the presented view inside a panel with a shadow view of its own, above an overlay that
 * covers the container. The presentation callbacks build this up, fade it in, fade it out and tidy
 * it away, whether an opening is called off or a closing completes. Between those two, each layout
 * pass measures the content again and moves the panel. The pan of the content's scroll view is
 * shared: at the top of the content it can turn into a pull on the panel, which either ends in the
 * same dismissal as a tap on the overlay or springs back. Once a dismissal has begun, layout and
 * pan both stand still.
 */
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowPresentationController.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowViewController.h"
#include "CorvinaStoreUI/Primitives/PageTraitEnvironment.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Primitives/ViewHelpers.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

using Flexible = UIView::AutoresizingMask;
constexpr CACornerMask topCorners = UIRectCorner::topLeft | UIRectCorner::topRight;

// On a Mac the overlay is plain black at 45 percent; elsewhere it blurs what lies below. It is
// chosen once, so later trait changes keep the same kind.
static Ref<UIView> makeOverlayView(const UITraitCollection& traits) {
  if (!isMac(traits)) return make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::regular));
  const auto view = make<UIView>();
  view->setBackgroundColor(UIColor::white(0, 0.45));
  return view;
}

// The overlay has to be made before the base class is initialized, because that call moves the
// presented controller away and its traits could no longer be read from the argument.
void ModelViewOverflowPresentationController::init(Ref<UIViewController> presented, Ref<UIViewController> presenting) {
  overlayView_ = makeOverlayView(presented->traitCollection());
  shadowView_ = make<UIView>();
  presentedContainerView_ = make<UIView>();
  UIPresentationController::init(std::move(presented), std::move(presenting));
  overlayView_->addGestureRecognizer(
      make<UITapGestureRecognizer>(TargetAction(this, &ModelViewOverflowPresentationController::dismissPresented)));
  const auto& shadow = Shadow::large();
  applyShadow(*shadowView_, shadow.color, shadow.blurRadius, shadow.offset);
  shadowView_->setBackgroundColor(UIColor::systemBackground());
  // The shadow view gets its frame only once, when the presentation begins. From then on this mask
  // lets it follow each size of the panel, also during animations.
  shadowView_->setAutoresizingMask(Flexible::flexibleWidth | Flexible::flexibleHeight);
  presentedContainerView_->addSubview(shadowView_);
}

bool ModelViewOverflowPresentationController::isRegular() const {
  return traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::regular;
}

// The panel

CGRect ModelViewOverflowPresentationController::frameOfPresentedViewInContainerView() {
  // Short content is centred at its own height, taller content runs from the top inset to the
  // bottom edge. In an area of 1000 by 800 with a width of 600, content 300 high gives x 200, y
  // 250 and height 300, while content 3000 high gives y 44 and height 756.
  const auto container = containerView();
  const auto presenting = presentingViewController();
  if (!container || !presenting) return {};
  // A compact width leaves no room beside a panel, so it covers all of the presenting view and
  // nothing is measured.
  if (!isRegular()) return presenting->view()->bounds();
  const auto area = container->bounds();
  const auto width = std::min(presentedArticleWidth(*presenting), area.width());
  if (const auto overflow = as<ModelViewOverflowViewController>(presentedViewController())) {
    const auto measured = overflow->measuredSize({width, area.height()});
    if (measured.height < area.height())
      return {area.midX() - measured.width / 2, std::floor(area.midY() - measured.height / 2), width, measured.height};
  }
  return {area.midX() - width / 2, area.minY() + topInset, width, area.height() - topInset};
}

void ModelViewOverflowPresentationController::containerViewWillLayoutSubviews() {
  const auto container = containerView();
  if (!container || isDismissing_) return;  // the content reports its size once more while the panel shrinks away
  overlayView_->setFrame(container->bounds());
  presentedContainerView_->setFrame(frameOfPresentedViewInContainerView());
}

// Content and shadow view get the same corners, or the shadow view's background would show behind
// the rounded content. Without a presented controller only the shadow view is changed.
void ModelViewOverflowPresentationController::roundPanel(CGFloat radius, std::uint32_t corners) {
  const auto presented = presentedViewController();
  for (const auto& part : {presented ? presented->view() : nullptr, shadowView_}) {
    if (!part) continue;
    part->setCornerRadius(radius, CGCornerCurve::continuous);
    part->layer()->setMaskedCorners(corners);
  }
}

void ModelViewOverflowPresentationController::presentationTransitionWillBegin() {
  const auto container = containerView();
  const auto presented = presentedViewController();
  if (!container || !presented) return;
  overlayView_->setFrame(container->bounds());
  overlayView_->setAlpha(0);
  container->addSubview(overlayView_);
  const auto view = presented->view();
  view->setClipsToBounds(true);
  view->setAutoresizingMask(Flexible::flexibleWidth | Flexible::flexibleHeight);
  // Both fill the panel as it is now; their masks keep them filling it when layout or an animation
  // resizes it.
  for (const auto& part : {shadowView_, view}) part->setFrame(presentedContainerView_->bounds());
  roundPanel(cornerRadius, topCorners);
  presentedContainerView_->addSubview(view);
  observeDismissalScrollView(presented->contentScrollView());
  // In a compact width the panel starts with round top corners and loses them on its way to full
  // size. The controller is held weakly, so a running transition doesn't keep it alive.
  animateAlongsideTransition(weakly(this, [](ModelViewOverflowPresentationController& self) {
    self.overlayView_->setAlpha(1);
    if (!self.isRegular()) self.roundPanel(0, topCorners);
  }));
}

void ModelViewOverflowPresentationController::presentationTransitionDidEnd(bool completed) {
  if (!completed) tidyUp();
}

void ModelViewOverflowPresentationController::dismissalTransitionWillBegin() {
  // Set before the animation starts, so that neither a layout pass nor a further pan moves the
  // panel while it is on its way out.
  isDismissing_ = true;
  animateAlongsideTransition(weakly(this, [](ModelViewOverflowPresentationController& self) {
    self.overlayView_->setAlpha(0);
    self.shadowView_->setAlpha(0);
    // The bottom corners are rounded too, as a shrinking panel lifts off the bottom edge.
    self.roundPanel(cornerRadius, UIRectCorner::allCorners);
    if (const auto presented = self.presentedViewController()) presented->setNeedsStatusBarAppearanceUpdate();
  }));
}

void ModelViewOverflowPresentationController::dismissalTransitionDidEnd(bool completed) {
  // A dismissal that was called off clears the flag again, which lets layout and pulling go on.
  isDismissing_ = completed;
  if (completed) tidyUp();
}

void ModelViewOverflowPresentationController::tidyUp() {  // the controller may be shown again elsewhere
  observeDismissalScrollView(nullptr);
  overlayView_->removeFromSuperview();
  roundPanel(0, UIRectCorner::allCorners);
  const auto presented = presentedViewController();
  // Asking a controller for its view would load it, so one that never loaded its view is left
  // alone. Observer and overlay are gone by then in either case.
  if (!presented || !presented->isViewLoaded()) return;
  presented->view()->setClipsToBounds(false);
  presented->view()->setTransform({});
}

void ModelViewOverflowPresentationController::willTransition(const UITraitCollection& traits,
                                                             UIViewControllerTransitionCoordinator& coordinator) {
  UIPresentationController::willTransition(traits, coordinator);
  // Taken from the traits to come and not from isRegular(), which reads the current ones and may
  // still answer for the old width.
  const bool willBeRegular = traits.horizontalSizeClass == UIUserInterfaceSizeClass::regular;
  coordinator.animate(weakly(this, [willBeRegular](ModelViewOverflowPresentationController& self) {
    const auto container = self.containerView();
    if (!container) return;
    self.roundPanel(willBeRegular ? cornerRadius : 0, topCorners);
    self.overlayView_->setFrame(container->bounds());
  }));
}

// Closing

void ModelViewOverflowPresentationController::dismissPresented() {
  if (const auto presented = presentedViewController()) presented->dismiss(true);
}

void ModelViewOverflowPresentationController::notifyDismissalDelegate() {
  if (const auto delegate = as<ModelViewOverflowDismissalDelegate>(presentedViewController()))
    delegate->overflowWillDismiss();
}

void ModelViewOverflowPresentationController::resetInteractiveDismissal() {
  // The arrow reaches the pull's own reset, not that of the optional: the panel's parts go back,
  // but the pull still counts as running and the content stays pinned.
  if (interactiveDismissal_) interactiveDismissal_->reset();
}

// The old scroll view is released first, so there is at most one at a time; null just stops
// observing.
void ModelViewOverflowPresentationController::observeDismissalScrollView(const Ref<UIScrollView>& scrollView) {
  if (const auto old = dismissalScrollView_.lock()) {
    old->panGestureRecognizer()->removeTarget(this);
    old->removeScrollObserver(*this);
  }
  dismissalScrollView_ = scrollView;
  if (!scrollView) return;
  scrollView->panGestureRecognizer()->addTarget({this, &ModelViewOverflowPresentationController::scrollPanDidChange});
  scrollView->addScrollObserver(weak(this));
}

// The top is the negative inset: with 20 points of inset the offset becomes -20, without any it
// becomes 0. The horizontal offset is kept.
static void pinToTop(UIScrollView& scrollView) {
  scrollView.setContentOffset({scrollView.contentOffset().x, -scrollView.adjustedContentInset().top});
}

void ModelViewOverflowPresentationController::observeScrollViewDidScroll(UIScrollView& scrollView) {
  if (interactiveDismissal_) pinToTop(scrollView);  // the panel follows the finger instead
}

// Whether a gesture pulls or scrolls is settled at its start. It must begin downwards, in a
// regular width, with the content at its top; one that begins further down only scrolls, even if
// it reaches the top later.
void ModelViewOverflowPresentationController::scrollPanDidChange(UIPanGestureRecognizer* pan) {
  const auto scrollView = dismissalScrollView_.lock();
  if (!scrollView || !pan || isDismissing_) return;
  if (interactiveDismissal_) return followPullDown(*pan, *scrollView);
  const bool goesDown = pan->velocity(nullptr).y > 0;  // upwards it scrolls
  if (pan->state() != UIGestureRecognizer::State::began || !goesDown || !isRegular() || !isScrolledToTop(*scrollView))
    return;
  pinToTop(*scrollView);
  interactiveDismissal_ = {{presentedViewController()->view(), shadowView_}, 0.07};
}

void ModelViewOverflowPresentationController::followPullDown(UIPanGestureRecognizer& pan, UIScrollView& scrollView) {
  using State = UIGestureRecognizer::State;
  // A pull is complete after 14 percent of the panel's height. For a panel 300 high that is 42
  // points: 21 points give a progress of 0.5, and 42 or more give 1. A panel without height stays
  // at 0 and so is never closed by a pull.
  const auto distance = 0.14 * presentedContainerView_->bounds().height();
  const auto pulled = std::clamp<CGFloat>(pan.translation(nullptr).y, 0, distance);
  const auto progress = distance > 0 ? pulled / distance : 0;
  if (pan.state() == State::began) return;
  if (pan.state() == State::changed) return interactiveDismissal_->update(progress);
  pinToTop(scrollView);  // which also ends its own way back
  // The comparison with 1 is exact because the clamp makes a full pull equal to the distance. A
  // cancelled gesture doesn't close, however far it went.
  if (pan.state() == State::ended && progress == 1) return dismissPresented();  // whose animation moves it back
  UIView::animate(0.15, [&] { interactiveDismissal_->reset(); });
  // Cleared only after the reset, which needs the pull to put its parts back; from here on the
  // content scrolls freely again.
  interactiveDismissal_ = {};
}

}
