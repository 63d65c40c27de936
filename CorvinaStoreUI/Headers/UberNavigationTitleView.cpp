/*
 * Lays a back button of its own over the place of the bar's and crossfades between the two. The
 * flag isCustomBackButtonVisible_ decides which one shows: setCustomBackButtonVisible changes it,
 * and showBackButton turns it into alphas and a shift, at once or inside an animation. Layout
 * follows the rectangle of the bar's button.
 */
#include "CorvinaStoreUI/Headers/UberNavigationTitleView.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"

namespace CorvinaKit::CorvinaStoreUI {

void UberNavigationTitleView::init(CGRect frame) {
  UINavigationBarTitleView::init(frame);
  setHidesStandardTitle(true);
  customBackButton_ =
      make<GlyphButton>(CGRect{}, Glyph::HeaderButtons::back, Glyph::Color(), GlyphButtonStyle::blurryBackground);
  customBackButton_->setAccessibilityIdentifier("corvina.backButton");
  customBackButton_->setAccessibilityLabel(systemText("Back"));
  customBackButton_->setTintColor(UIColor::white());
  customBackButton_->setHasFingerReach(true);
  setAction(*customBackButton_, make<NavigateBackAction>(), false);
  addSubview(customBackButton_);
  // The flag starts as false, so this hides the new button and leaves the bar's own showing.
  showBackButton();
}

void UberNavigationTitleView::setCustomBackButtonVisible(bool isVisible, bool animated) {
  // Stores the new value and compares the old one with it, so a repeated call starts no second
  // animation.
  if (std::exchange(isCustomBackButtonVisible_, isVisible) == isVisible) return;  // as at most steps of a scroll
  if (!animated) return showBackButton();
  // The flag already holds its new value, so the block sets the final state. Appearing takes 0.35
  // seconds, going 0.2.
  make<UIViewPropertyAnimator>(isVisible ? 0.35 : 0.2, UIViewAnimationCurve::easeOut,
                               weakly(this, &UberNavigationTitleView::showBackButton))
      ->startAnimation();
}

void UberNavigationTitleView::showBackButton() {
  constexpr CGFloat distance = 20;  // towards the edge where it came from
  const auto isCustom = isCustomBackButtonVisible_;
  setBackButtonAlpha(isCustom ? 0 : 1);
  customBackButton_->setAlpha(isCustom ? 1 : 0);
  // Hidden, the button rests 20 points to the left, or to the right in a right-to-left layout;
  // shown, it has no shift.
  customBackButton_->setTransform(CGAffineTransform::translation(isCustom          ? 0
                                                                 : isRightToLeft() ? distance
                                                                                   : -distance,
                                                                 0));
}

void UberNavigationTitleView::layoutSubviews() {
  UINavigationBarTitleView::layoutSubviews();
  constexpr auto size = GlyphButton::navBarSize;
  const auto back = backButtonRect().value_or(CGRect{});
  // Aligns with the leading edge: in right-to-left, a rectangle that ends at 100 puts the button's
  // left side at 100 minus its width.
  const auto x = isRightToLeft() ? back.maxX() - size.width : back.minX();
  customBackButton_->setHidden(!backButtonRect());  // the first page of a stack
  // Centre and bounds are set instead of the frame, which is not reliable while showBackButton's
  // shift is in place.
  customBackButton_->setCenter({x + size.width / 2, bounds().height() / 2});
  customBackButton_->setBounds({{}, size});
}

void UberNavigationTitleView::contentDidChange() {
  UINavigationBarTitleView::contentDidChange();
  // New content can move the bar's back button, whose rectangle is read in layoutSubviews.
  setNeedsLayout();
}

}
