/*
 * Runs the life of a platter in a window of its own. present opens the window without animation,
 * viewDidAppear fades the platter in, and fadeOut shrinks and hides it before it dismisses the
 * controller. Subclasses join in through setShown, called inside both fades and once before them,
 * and through didFadeIn. isFadingOut_ is set once and not cleared, so a controller serves one
 * showing.
 */
#include "CorvinaStoreUI/Controls/Presentation/HUDController.h"

#include <utility>

#include "Platform/Foundation/Timer.h"
#include "Platform/Media/MPModalPresentationWindow.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIViewAnimation.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

static constexpr double fadeDuration = 0.2;
static constexpr auto fadeOptions = UIViewAnimationOptions::curveEaseOut | UIViewAnimationOptions::allowUserInteraction;
static constexpr CGFloat hiddenScale = 0.88;

void HUDController::init() {
  platter_ = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::hud));
  platter_->setClipsToBounds(true);
  platter_->setCornerRadius(9, CGCornerCurve::continuous);
  UIViewController::init();
  setModalPresentationStyle(UIModalPresentationStyle::overCurrentContext);
}

void HUDController::present() {
  // A hide that came before the showing has set the flag, so no window opens.
  if (isFadingOut_) return;
  const auto window = make<MPModalPresentationWindow>(CGRect());
  window->setUserInteractionEnabled(false);
  if (const auto main = UIApplication::shared()->delegateWindow()) window->setWindowScene(main->windowScene());
  window->present(strong(this), false);  // it fades in by itself
}

void HUDController::viewDidLoad() {
  UIViewController::viewDidLoad();
  if (const auto controller = presentationController()) controller->setContainerPassesTouches(true);
  view()->setUserInteractionEnabled(false);
  view()->addSubview(platter_);
  platter_->setTransform(CGAffineTransform::scale(hiddenScale, hiddenScale));
  setShown(false);
}

void HUDController::viewDidAppear(bool animated) {
  UIViewController::viewDidAppear(animated);
  // Without this, the fade in would bring back a platter already told to go.
  if (isFadingOut_) return;
  UIView::animate(
      fadeDuration, 0, fadeOptions,
      [&] {
        platter_->setTransform({});
        setShown(true);
      },
      weakly(this, &HUDController::didFadeIn));
}

void HUDController::setShown(bool isShown) { platter_->setAlpha(isShown ? 1 : 0); }
void HUDController::didFadeIn() {}

void HUDController::hideAfter(double delay) {
  // Else the earlier timer would still end the showing at its own time.
  if (timer_) timer_->invalidate();
  if (delay <= 0) return fadeOut();
  timer_ = Timer::scheduled(delay, false, weakly(this, &HUDController::fadeOut));
}

void HUDController::fadeOut() {
  // The flag is set even while no view is loaded, because present reads it. Later calls stop here,
  // so the controller is dismissed once.
  if (std::exchange(isFadingOut_, true) || !isViewLoaded()) return;
  UIView::animate(
      fadeDuration, 0, fadeOptions,
      [&] {
        // Scales the whole view, so what a subclass lays beside the platter shrinks with it.
        view()->setTransform(CGAffineTransform::scale(hiddenScale, hiddenScale));
        setShown(false);
      },
      weakly(this, [](HUDController& hud) { hud.dismiss(false); }));
}

}
