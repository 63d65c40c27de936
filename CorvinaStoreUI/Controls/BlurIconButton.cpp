#include "CorvinaStoreUI/Controls/BlurIconButton.h"

#include <algorithm>
#include <utility>

#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaStoreUI {

void BlurIconButton::init(Ref<UIImage> image, std::optional<CGSize> imageSize) {
  imageSize_ = imageSize ? *imageSize : image ? image->size() : CGSize();
  UIView::init(CGRect({}, imageSize_));
  setPreservesSuperviewLayoutMargins(false);
  setInsetsLayoutMarginsFromSafeArea(false);
  setLayoutMargins({});

  background_ = make<UIView>();
  background_->setClipsToBounds(true);
  addSubview(background_);
  blurView_ = make<UIVisualEffectView>(UIBlurEffect::withRadius(5));
  background_->addSubview(blurView_);
  imageView_ = make<UIImageView>(std::move(image));
  imageView_->setTintColor(UIColor::white());
  background_->addSubview(imageView_);

  installHoverGestureRecognizer(*this);
  setHovering(false);
  addGestureRecognizer(make<UITapGestureRecognizer>(TargetAction(this, &BlurIconButton::runHandler)));
}

void BlurIconButton::setHandler(TapHandler handler) { handler_ = std::move(handler); }
void BlurIconButton::setImage(Ref<UIImage> image) { imageView_->setImage(std::move(image)); }
void BlurIconButton::setImageSize(CGSize size) {
  imageSize_ = size;
  setNeedsLayout();
}

void BlurIconButton::runHandler() {
  if (const auto handler = handler_) handler(*this);  // it may set another one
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
  const CGRect disc{0, 0, std::max(size.width - margins.left - margins.right, 0.0),
                    std::max(size.height - margins.top - margins.bottom, 0.0)};
  background_->setBounds(disc);
  background_->setCenter({bounds().midX(), bounds().midY()});
  background_->setCornerRadius(std::min(disc.width(), disc.height()) / 2);
  blurView_->setFrame(disc);
  imageView_->setFrame(disc);
}

bool BlurIconButton::pointInside(CGPoint point, UIEvent* event) const {
  if (background_->frame() != bounds()) return UIView::pointInside(point, event);
  return CGPath::roundedRect(bounds(), background_->cornerRadius(), CGCornerCurve::circular).contains(point);
}

bool BlurIconButton::accessibilityActivate() {
  runHandler();
  return true;
}

}
