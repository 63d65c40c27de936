/*
 * Casts a shadow whose outline is derived from the layer's bounds and corners and whose other
 * values change with the surrounding animation, if there is one.
 */
#include "CorvinaStoreUI/Primitives/ShadowView.h"

#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The shadow is that of the bounds on screen, also while these are on their way to others.
class ShadowLayer : public CALayer {
 public:
  // Worked out at each request, so there is no stored path to update after a resize.
  std::optional<CGPath> shadowPath() const override {
    return cornerRadius() > 0 ? CGPath::roundedRect(bounds(), cornerRadius(), cornerCurve()) : CGPath::rect(bounds());
  }
};

void change(CALayer& layer, const std::string& key, const CAValue& value) {
  if (const auto duration = UIView::inheritedAnimationDuration()) {
    const auto animation = make<CABasicAnimation>(key);
    // Starts from what is on screen, so an interrupted animation goes on without a jump.
    if (const auto shown = layer.presentation()) animation->setFromValue(shown->value(key));
    animation->setToValue(value);
    animation->setDuration(duration);
    animation->setTimingFunction(CAMediaTimingFunction::easeInEaseOut());
    layer.add(animation, key);
  }
  // Also set when animating, so the value stays once the animation is over.
  layer.setValue(value, key);
}

}

Ref<CALayer> ShadowView::makeLayer() { return make<ShadowLayer>(); }

std::optional<Shadow> ShadowView::shadow() const { return shadow_; }
void ShadowView::setShadow(std::optional<Shadow> shadow) {
  shadow_ = std::move(shadow);
  // Without a shadow only the opacity changes: the old colour, radius and offset are kept while it
  // fades.
  if (shadow_) {
    change(*layer(), "shadowColor", shadow_->color);
    change(*layer(), "shadowRadius", shadow_->blurRadius);
    change(*layer(), "shadowOffset", shadow_->offset);
  }
  change(*layer(), "shadowOpacity", shadow_ ? 1.0 : 0.0);
}

}
