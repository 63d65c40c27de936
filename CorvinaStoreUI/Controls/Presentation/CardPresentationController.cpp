/*
 * Lays a card over a dimmed area and clears everything away afterwards. The dimming view holds the
 * shadow, the closing strip and the card, from back to front, so that moving or fading it takes
 * them all along. The card's frame is worked out from the dimming view's size, which therefore has
 * to be set first. The views are put together when the presentation begins and taken apart by
 * removeChrome(), after a presentation that was broken off or a dismissal that was completed.
 */
#include "CorvinaStoreUI/Controls/Presentation/CardPresentationController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/Shadow.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/SheetPull.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {

void CardRim::init(CGFloat cornerRadius) {
  // Made before UIView::init(), so that layoutSubviews() finds it however early it is called.
  innerRim_ = make<CALayer>();
  UIView::init();
  // Half a point, rounded up to whole pixels: 0.5 at a scale of 2, a full point at a scale of 1.
  rimWidth_ = roundedToScaleOf(0.5, *this, FloatingPointRoundingRule::up);
  const auto draw = [&](CALayer& layer, CGFloat width, const Ref<UIColor>& color) {
    layer.setBorderWidth(width);
    layer.setBorderColor(color);
    layer.setCornerRadius(cornerRadius);
    layer.setCornerCurve(CGCornerCurve::continuous);
  };
  draw(*innerRim_, 1, Theme::cardRimLightBorderColor());
  draw(*layer(), rimWidth_, Theme::cardRimDarkBorderColor());
  layer()->addSublayer(innerRim_);
  // The rim covers the whole card as its topmost view and would otherwise take the touches meant
  // for the content.
  setUserInteractionEnabled(false);
}

void CardRim::layoutSubviews() {
  UIView::layoutSubviews();
  // Inset by the dark rim's width, so that the bright line runs inside it and not over it.
  innerRim_->setFrame(bounds().insetBy(rimWidth_, rimWidth_));
}

void CardPresentationController::init(Ref<UIViewController> presented, Ref<UIViewController> presenting,
                                      Weak<UIViewController> source, CardConfiguration configuration) {
  source_ = std::move(source);
  configuration_ = configuration;
  dimmingView_ = make<UIView>();
  dismissButton_ = make<UIButton>();
  shadowView_ = make<ShadowView>();
  rim_ = make<CardRim>(cornerRadius);
  UIPresentationController::init(std::move(presented), std::move(presenting));
}

UITraitCollection CardPresentationController::traitCollection() const {
  auto traits = UIPresentationController::traitCollection();
  traits.horizontalSizeClass = UIUserInterfaceSizeClass::compact;
  return traits;
}

CGRect CardPresentationController::frameOfPresentedViewInContainerView() {
  const auto presented = presentedViewController();
  const auto preferred = presented ? presented->preferredContentSize() : CGSize();
  // The dimmed area may be just a part of the container. The frame returned is in the dimming
  // view's coordinates.
  const auto area = dimmingView_->frame().size;
  const bool isTop = configuration_.position == CardConfiguration::Position::top;
  // Only a modal card may choose its width; a preferred size of 0 means no wish. With an initial
  // size of 550 by 450, a card that prefers 300 by 200 becomes 550 by 200, or 300 by 200 if modal.
  const auto wantedWidth =
      configuration_.isModal && preferred.width > 0 ? preferred.width : configuration_.initialSize.width;
  const auto wantedHeight = preferred.height > 0 ? preferred.height : configuration_.initialSize.height;
  // The free room is the value and the wanted size its upper limit, so a small area shrinks the
  // card. Where the margins leave less than nothing, as with 120 - 160, the result is 0. The
  // wanted size must not be negative, since clamp needs its limits in order.
  const auto width = std::clamp<CGFloat>(area.width - 2 * sideMargin, 0, wantedWidth);
  const auto height = std::clamp<CGFloat>(area.height - (isTop ? 0 : 2 * verticalMargin), 0, wantedHeight);
  // The offset comes after the clamping, so it can push the card into the margins. integral()
  // rounds outwards: an area 1001 wide puts a card of 550 at 225.5 to 775.5, which becomes 225 to
  // 776.
  return CGRect((area.width - width) / 2 + configuration_.offset.width,
                (isTop ? 0 : (area.height - height) / 2) + configuration_.offset.height, width, height)
      .integral();
}

void CardPresentationController::placeCard() {
  const auto presented = presentedView();
  // A change of size or a layout may arrive before the card has been put into the dimming view,
  // and its frame is left alone until then.
  if (!presented || presented->superview() != dimmingView_) return;
  presented->setFrame(frameOfPresentedViewInContainerView());
  shadowView_->setFrame(presented->frame());
}

void CardPresentationController::preferredContentSizeDidChange(UIViewController& child) {
  UIPresentationController::preferredContentSizeDidChange(child);
  placeCard();
}

void CardPresentationController::containerViewWillLayoutSubviews() {
  UIPresentationController::containerViewWillLayoutSubviews();
  // This has to come before placeCard(), which measures the card against the dimming view's new
  // size.
  if (dimmingView_->superview()) dimmingView_->setFrame(dimmedRect());  // a page beside a sidebar has moved, too
  placeCard();
}

CGRect CardPresentationController::dimmedRect() const {
  const auto container = containerView();
  return match(
      configuration_.dimmingArea, [](const CGRect& rect) { return rect; },
      [&](const CardConfiguration::Window&) { return container->bounds(); },
      [&](const CardConfiguration::PresentingController&) {
        // Asks for the view only if it is loaded, because view() would load it. A source that is
        // gone, or whose view is in no window, leaves the whole container dimmed.
        const auto source = source_.lock();
        const auto view = source && source->isViewLoaded() ? source->view() : nullptr;
        return view && view->window() ? container->convertFrom(view->bounds(), view.get()) : container->bounds();
      });
}

void CardPresentationController::presentationTransitionWillBegin() {
  UIPresentationController::presentationTransitionWillBegin();
  const auto container = containerView(), card = presentedView();
  if (!container || !card) return;
  if (!configuration_.isModal) {
    const auto tap = make<UITapGestureRecognizer>(TargetAction(this, &CardPresentationController::dismissCard));
    // The delegate keeps taps on the card itself from closing it. It is weak because this
    // controller owns the dimming view, which in turn holds the recognizer.
    tap->setDelegate(weak(this));
    dimmingView_->addGestureRecognizer(tap);
    dismissButton_->addTarget({this, &CardPresentationController::dismissCard}, UIControl::Event::touchUpInside);
    dismissButton_->setAccessibilityLabel(localizedString("AX_CLOSE_BUTTON"));
    if (!CorvinaUI::isMac(traitCollection())) {
      pull_ = make<SheetPull>(weak(this), weak<UIView>(shadowView_.get()));
      card->addGestureRecognizer(pull_);
    }
  }
  // Behind a modal card the strip has no action, so it isn't offered to assistive technology
  // either.
  dismissButton_->setAccessibilityElement(!configuration_.isModal);
  dimmingView_->setBackgroundColor(UIColor::white(0, 0.45));
  dimmingView_->setFrame(dimmedRect());
  using Flexible = UIView::AutoresizingMask;
  dimmingView_->setAutoresizingMask(Flexible::flexibleWidth | Flexible::flexibleHeight);
  dimmingView_->setAlpha(0);
  container->addSubview(dimmingView_);

  const auto area = dimmingView_->bounds().size;
  // The top tenth of the area, 80 points of 800. The card is added later and lies above the strip
  // wherever the two overlap.
  dismissButton_->setFrame({0, 0, area.width, area.height / 10});
  dismissButton_->setAutoresizingMask(Flexible::flexibleWidth | Flexible::flexibleHeight |
                                      Flexible::flexibleBottomMargin);
  // The shadow needs a view of its own, since the card clips to its bounds and would cut it off.
  shadowView_->setShadow(Shadow{UIColor::white(0, 0.24), 20, {0, 2}});
  dimmingView_->addSubview(shadowView_);
  dimmingView_->addSubview(dismissButton_);

  card->setClipsToBounds(true);
  card->setCornerRadius(cornerRadius, CGCornerCurve::continuous);
  card->layer()->setMaskedCorners(configuration_.cornerMask);
  dimmingView_->addSubview(card);
  placeCard();
  // Only now does the card have its size; from here on the autoresizing mask keeps the rim in step
  // with it.
  rim_->setFrame(card->bounds());
  rim_->setAutoresizingMask(Flexible::flexibleWidth | Flexible::flexibleHeight);
  card->addSubview(rim_);
  animateAlongsideTransition([dimming = dimmingView_] { dimming->setAlpha(1); });
}

void CardPresentationController::removeChrome() {  // the controller may be shown again elsewhere
  // The rim sits on the card, not on the dimming view, so it has to be taken off by itself or it
  // would stay there.
  rim_->removeFromSuperview();
  dimmingView_->removeFromSuperview();
  // A modal card has no pull and is done here; otherwise the pull knows the card it was added to.
  const auto card = pull_ ? pull_->view() : nullptr;
  if (!card) return;
  card->removeGestureRecognizer(pull_);
  // A pull may have left the card shifted, and it would open there the next time.
  card->setTransform({});
}

void CardPresentationController::presentationTransitionDidEnd(bool completed) {
  UIPresentationController::presentationTransitionDidEnd(completed);
  // After a completed presentation the views stay until the dismissal has ended.
  if (!completed) removeChrome();
}

void CardPresentationController::dismissalTransitionWillBegin() {
  UIPresentationController::dismissalTransitionWillBegin();
  animateAlongsideTransition([dimming = dimmingView_] { dimming->setAlpha(0); });
}

void CardPresentationController::dismissalTransitionDidEnd(bool completed) {
  UIPresentationController::dismissalTransitionDidEnd(completed);
  if (completed) removeChrome();
}

void CardPresentationController::dismissCard() {
  if (const auto presented = presentedViewController()) presented->dismiss(true);
}

void CardPresentationController::escapeKeyPressed() {
  if (!configuration_.isModal) dismissCard();
}
bool CardPresentationController::gestureRecognizerShouldBegin(UIGestureRecognizer& recognizer) {
  const auto card = presentedView();
  // Both are in the dimming view's coordinates. With a card from 225 to 775, a tap at 100 begins
  // and one at 500 doesn't.
  return !card || !card->frame().contains(recognizer.location(dimmingView_.get()));
}

}
