#include "CorvinaStoreUI/Headers/UberNavigationTitleView.h"

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"

namespace CorvinaStoreUI {

void UberNavigationTitleView::init(CGRect frame) {
  UINavigationBarTitleView::init(frame);
  setHidesStandardTitle(true);
  customBackButton_ =
      make<GlyphButton>(CGRect{}, Glyph::HeaderButtons::back, Glyph::Color(), GlyphButtonStyle::blurryBackground);
  customBackButton_->setAccessibilityIdentifier("corvina.backButton");
  customBackButton_->setTintColor(UIColor::white());
  setAction(*customBackButton_, make<NavigateBackAction>(), false);
  addSubview(customBackButton_);
  setCustomBackButtonVisible(false, false);
}

void UberNavigationTitleView::setCustomBackButtonVisible(bool isVisible, bool animated) {
  isCustomBackButtonVisible_ = isVisible;
  const auto change = weakly(this, [isVisible](UberNavigationTitleView& self) {
    constexpr CGFloat distance = 20;  // towards the edge where it came from
    self.setBackButtonAlpha(isVisible ? 0 : 1);
    self.customBackButton_->setAlpha(isVisible ? 1 : 0);
    const auto shift = isVisible ? 0 : self.isRightToLeft() ? distance : -distance;
    self.customBackButton_->setTransform(CGAffineTransform::translation(shift, 0));
  });
  if (!animated) return change();
  make<UIViewPropertyAnimator>(isVisible ? 0.35 : 0.2, UIViewAnimationCurve::easeOut, change)->startAnimation();
}

void UberNavigationTitleView::layoutSubviews() {
  UINavigationBarTitleView::layoutSubviews();
  constexpr auto size = GlyphButton::navBarSize;
  const auto margin = layoutMargins().left;
  const auto back = backButtonRect().value_or(CGRect{});
  const auto x = isRightToLeft() ? back.maxX() - size.width - 2 * margin : back.minX() + 2 * margin;
  customBackButton_->setCenter({x + size.width / 2, bounds().height() / 2});
  customBackButton_->setBounds({{}, size});
}

void UberNavigationTitleView::contentDidChange() {
  UINavigationBarTitleView::contentDidChange();
  setNeedsLayout();
}

}
