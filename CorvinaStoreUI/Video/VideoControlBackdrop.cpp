/*
 * Stacks a blur with raised saturation, a black and a white tint, and on top contentView_, where
 * users of the backdrop put their glyphs. The background is built at the first layout, and each
 * layout fits all layers to the bounds.
 */
#include "CorvinaStoreUI/Video/VideoControlBackdrop.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

void VideoControlBackdrop::init(CGRect frame) {
  UIView::init(frame);
  contentView_ = make<UIView>(frame);
  setClipsToBounds(true);
  addSubview(contentView_);
}

void VideoControlBackdrop::installBackground() {
  if (primaryBackgroundView_) return;
  constexpr CGFloat blurRadius = 17.5, saturation = 1.8, darkness = 0.55, brightness = 0.14;
  // 17.5 points are 35 whole pixels at scale 2 but 52.5 at scale 3, hence the rounding.
  const auto radius = roundToViewScale(blurRadius, *this);
  primaryBackgroundView_ = make<UIVisualEffectView>(
      UIVisualEffect::combining({UIBlurEffect::withRadius(radius), UIColorEffect::saturating(saturation)}));
  primaryBackgroundView_->setUserInteractionEnabled(false);
  // Black goes below white. A white backdrop darkens to 0.45, then lightens to 0.45 × 0.86 + 0.14
  // ≈ 0.53; a black one ends at 0.14.
  for (const auto& color :
       {UIColor::black()->withAlphaComponent(darkness), UIColor::white()->withAlphaComponent(brightness)}) {
    const auto tint = make<UIView>(bounds());
    tint->setUserInteractionEnabled(false);
    applyLook(*tint, color, 1, CAFilter::normal);
    primaryBackgroundView_->contentView()->addSubview(tint);
  }
  insertSubviewAt(primaryBackgroundView_, 0);
}

void VideoControlBackdrop::layoutSubviews() {
  UIView::layoutSubviews();
  installBackground();
  primaryBackgroundView_->setFrame(bounds());
  const auto tints = primaryBackgroundView_->contentView();
  for (const auto& tint : tints->subviews()) tint->setFrame(tints->bounds());
  contentView_->setFrame(bounds());
}

void roundVideoPanel(UIView& panel, CGFloat height) {
  // A height of 47 gives 16, one of 25 gives 8, and so does exactly 40.
  panel.setCornerRadius(height > 40 ? 16 : 8, CGCornerCurve::continuous);
}

void applyVideoGlow(UIView& view, CGFloat alpha) {
  applyLook(view, UIColor::white()->withAlphaComponent(alpha), 1, CAFilter::plusLighter);
}

}
