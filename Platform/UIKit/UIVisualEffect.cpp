/*
 * Describes visual effects as lists of steps and draws nothing itself. A step may blur, change the
 * saturation and lay a tint over the result; EffectLayer carries the steps out when a view shows
 * the effect. The factories and the blur styles fill the list, and combining() joins several lists
 * in order. Content opacity is kept apart from the steps.
 */
#include "Platform/UIKit/UIVisualEffect.h"

#include <typeinfo>

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

const std::vector<UIVisualEffect::Step>& UIVisualEffect::steps() const { return steps_; }
CGFloat UIVisualEffect::contentOpacity() const { return 1; }

// The type counts too: a blur effect differs from a combination with the same steps.
bool UIVisualEffect::isEqual(const UIVisualEffect& other) const {
  return typeid(*this) == typeid(other) && steps_ == other.steps_ && contentOpacity() == other.contentOpacity();
}

// Null effects are skipped. The result is a plain effect, so its content opacity is 1 even if a
// part has less.
Ref<UIVisualEffect> UIVisualEffect::combining(const std::vector<Ref<UIVisualEffect>>& effects) {
  auto result = make<UIVisualEffect>();
  for (auto& effect : effects) {
    if (effect) result->steps_.insert(result->steps_.end(), effect->steps_.begin(), effect->steps_.end());
  }
  return result;
}

Ref<UIVisualEffect> UIVisualEffect::compositing(Ref<UIColor> color, int, CGFloat alpha) {
  auto result = make<UIVisualEffect>();
  result->steps_ = {{.tint = std::move(color), .alpha = alpha}};
  return result;
}

void UIBlurEffect::init(UIBlurEffectStyle style) {
  // The dynamic tint follows the interface style; cases that set plain white or black look the
  // same in both.
  Step step{.blurRadius = 30, .saturation = 1.8, .tint = UIColor::dynamic(UIColor::white(), UIColor::black())};
  switch (style) {
    case UIBlurEffectStyle::regular:
      step.alpha = 0.6;
      break;
    case UIBlurEffectStyle::systemMaterial:  // small texts on it can be read whatever lies behind
      step.alpha = 0.8;
      break;
    case UIBlurEffectStyle::systemThickMaterial:
      step.alpha = 0.85;
      break;
    // Over white, the light tint gives 0.82 * 0.75 + 1 * 0.25 = 0.865, where a white tint would
    // leave no visible edge.
    case UIBlurEffectStyle::hud:  // stands out from plain white and black, too
      step.tint = UIColor::dynamic(UIColor::white(0.82, 1), UIColor::white(0.22, 1)), step.alpha = 0.75;
      break;
    case UIBlurEffectStyle::systemUltraThinMaterialLight:
      step.tint = UIColor::white(), step.alpha = 0.4;
      break;
    case UIBlurEffectStyle::systemMaterialLight:
      step.tint = UIColor::white(), step.alpha = 0.7;
      break;
    case UIBlurEffectStyle::systemThickMaterialLight:
      step.tint = UIColor::white(), step.alpha = 0.85;
      break;
    case UIBlurEffectStyle::systemUltraThinMaterialDark:
      step.tint = UIColor::black(), step.alpha = 0.4;
      break;
  }
  steps_ = {step};
}

Ref<UIBlurEffect> UIBlurEffect::withRadius(CGFloat radius) {
  auto effect = std::make_shared<UIBlurEffect>();
  effect->steps_ = {{.blurRadius = radius}};
  return effect;
}

Ref<UIColorEffect> UIColorEffect::saturating(CGFloat amount) {
  auto effect = make<UIColorEffect>();
  effect->steps_ = {{.saturation = amount}};
  return effect;
}

// Adds no steps: the style shows through contentOpacity() alone.
void UIVibrancyEffect::init(Ref<UIBlurEffect>, UIVibrancyEffectStyle style) { style_ = style; }
CGFloat UIVibrancyEffect::contentOpacity() const { return style_ == UIVibrancyEffectStyle::label ? 1 : 0.6; }

}
