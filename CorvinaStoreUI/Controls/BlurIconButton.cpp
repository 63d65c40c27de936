/*
 * Shows an icon on a round background, blurred at rest and tinted under the pointer, and runs one
 * handler when tapped. layoutSubviews takes the margins off the fitted size to get the disc, and
 * pointInside relies on that result to decide which touches count. Taps and accessibility
 * activation both end in accessibilityActivate.
 */
#include "CorvinaStoreUI/Controls/BlurIconButton.h"

#include <algorithm>

#include "CorvinaStoreUI/Primitives/GestureRecognizerHandler.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

void BlurIconButton::init(Ref<UIImage> image, std::optional<CGSize> imageSize) {
  background_ = make<UIView>();
  blurView_ = make<UIVisualEffectView>(UIBlurEffect::withRadius(5));
  imageView_ = make<UIImageView>();
  imageView_->setTintColor(UIColor::white());
  // A given size wins over the image's own; with neither, the size is zero.
  imageSize_ = imageSize ? *imageSize : image ? image->size() : CGSize();
  UIView::init({{}, imageSize_});
  setPreservesSuperviewLayoutMargins(false);
  setInsetsLayoutMarginsFromSafeArea(false);
  setLayoutMargins({});

  // The corner radius can only cut the blur and the icon to a circle if their parent clips.
  background_->setClipsToBounds(true);
  addSubview(background_);
  background_->addSubview(blurView_);
  background_->addSubview(imageView_);
  setImage(std::move(image));
  installHoverGestureRecognizer();
  // Sets the resting look, as neither the background color nor the blur's visibility was chosen
  // above.
  setHovering(false);
  const auto tap = make<UITapGestureRecognizer>();
  // The button holds the recognizer, so a strong reference back to it would keep both alive.
  addHandler(*tap, weakly(this, [](BlurIconButton& button) { button.accessibilityActivate(); }));
  addGestureRecognizer(tap);
}

void BlurIconButton::setImage(Ref<UIImage> image) {
  image_ = std::move(image);
  imageView_->setImage(image_);
}

void BlurIconButton::setHovering(bool isHovering) {
  HoverableView::setHovering(isHovering);
  blurView_->setHidden(isHovering);
  background_->setBackgroundColor(isHovering ? Theme::appTintColor() : UIColor::white(1, 0.2));
}

void BlurIconButton::layoutMarginsDidChange() {
  UIView::layoutMarginsDidChange();
  setNeedsLayout();
}

CGSize BlurIconButton::sizeThatFits(CGSize size) const {
  const auto margins = layoutMargins();
  return {std::min(imageSize_.width + margins.left + margins.right, size.width),
          std::min(imageSize_.height + margins.top + margins.bottom, size.height)};
}

void BlurIconButton::layoutSubviews() {
  UIView::layoutSubviews();
  const auto margins = layoutMargins();
  const auto size = sizeThatFits(bounds().size);
  // A frame smaller than the margins would give a negative length: 10 - 8 - 8 = -6 is raised to 0.
  const CGRect disc{0, 0, std::max(size.width - margins.left - margins.right, 0.0),
                    std::max(size.height - margins.top - margins.bottom, 0.0)};
  background_->setBounds(disc);
  background_->setCenter({bounds().midX(), bounds().midY()});
  blurView_->setFrame(disc);
  imageView_->setFrame(disc);
  // Half the shorter side makes a circle of a square: 30 by 30 gets a radius of 15.
  background_->setCornerRadius(std::min(disc.width(), disc.height()) / 2);
}

bool BlurIconButton::pointInside(CGPoint point, UIEvent* event) const {
  // With margins the disc is smaller than the bounds, and the whole rectangle takes touches.
  // Without them the two coincide, and the corners around the circle are left out.
  if (background_->frame() != bounds()) return UIView::pointInside(point, event);
  return CGPath::roundedRect(bounds(), background_->cornerRadius(), CGCornerCurve::circular).contains(point);
}

bool BlurIconButton::accessibilityActivate() {
  // Runs a copy, so a handler that replaces itself doesn't destroy the function being called.
  if (const auto handler = handler_) handler(*this);
  return true;
}

}
