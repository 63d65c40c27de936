#include "CorvinaStoreUI/Primitives/ShadowView.h"

#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaStoreUI {
namespace {

void change(CALayer& layer, const std::string& key, const CAValue& value) {
  if (const auto duration = UIView::inheritedAnimationDuration()) {
    const auto animation = make<CABasicAnimation>(key);
    if (const auto shown = layer.presentation()) animation->setFromValue(shown->value(key));
    animation->setToValue(value);
    animation->setDuration(duration);
    animation->setTimingFunction(CAMediaTimingFunction::easeInEaseOut());
    layer.add(animation, key);
  }
  layer.setValue(value, key);
}

}

void ShadowView::setCornerRadius(CGFloat radius, CornerStyle style) {
  UIView::setCornerRadius(radius, style);
  setNeedsLayout();
}

std::optional<Shadow> ShadowView::shadow() const { return shadow_; }
void ShadowView::setShadow(std::optional<Shadow> shadow) {
  shadow_ = std::move(shadow);
  if (shadow_) {
    change(*layer(), "shadowColor", shadow_->color);
    change(*layer(), "shadowRadius", shadow_->blurRadius);
    change(*layer(), "shadowOffset", shadow_->offset);
  }
  change(*layer(), "shadowOpacity", shadow_ ? 1.0 : 0.0);
}

void ShadowView::layoutSubviews() {
  UIView::layoutSubviews();
  layer()->setShadowPath(cornerRadius() > 0 ? CGPath::roundedRect(bounds(), cornerRadius(), cornerCurve())
                                            : CGPath::rect(bounds()));
}

}
