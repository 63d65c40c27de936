/*
 * Turns blocks of view changes into animations: the animate overloads build an AnimationBlock with
 * its timing, and perform runs the changes inside it before handing over the completion. One flag,
 * shared by all views, records whether animations are enabled.
 */
#include "Platform/UIKit/UIViewAnimation.h"

#include <array>
#include <utility>

#include "Platform/UIKit/Layers/AnimationBlock.h"
#include "Platform/UIKit/Layers/Spring.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
bool isEnabled = true;

void perform(const Ref<AnimationBlock>& block, const Block& animations, UIView::Completion completion) {
  AnimationBlock::run(block, animations);
  if (completion) AnimationBlock::complete(block, std::move(completion));
}
}

void UIView::animate(double duration, Block animations, Completion completion) {
  animate(duration, 0, 0, std::move(animations), std::move(completion));
}
void UIView::animate(double duration, double delay, std::uint32_t options, Block animations, Completion completion) {
  perform(AnimationBlock::make(duration, delay, options), animations, std::move(completion));
}
void UIView::animate(double duration, double delay, double dampingRatio, double initialVelocity, std::uint32_t options,
                     Block animations, Completion completion) {
  // The spring is solved for a span of 1, so a velocity per second must be scaled by the duration:
  // 2 per second over 0.5 seconds becomes 1.
  auto spring = Spring::settlingWithin(1, dampingRatio, initialVelocity * duration);
  perform(AnimationBlock::make(duration, delay, options, [spring](double time) { return spring.distance(time); }),
          animations, std::move(completion));
}

bool UIView::areAnimationsEnabled() { return isEnabled; }
void UIView::setAnimationsEnabled(bool areEnabled) { isEnabled = areEnabled; }
void UIView::performWithoutAnimation(const std::function<void()>& changes) {
  // Putting back the earlier value rather than true lets calls nest: an inner one leaves
  // animations off for the rest of the outer one.
  bool wasEnabled = std::exchange(isEnabled, false);
  changes();
  isEnabled = wasEnabled;
}
double UIView::inheritedAnimationDuration() {
  // Outside a block there is no current one, and the duration reads as 0.
  auto block = AnimationBlock::current();
  return block ? block->duration : 0;
}

bool UIView::shouldAnimateProperty(const std::string& key) const {
  static constexpr std::array animatable{"position", "bounds",          "transform",
                                         "opacity",  "backgroundColor", "cornerRadius"};
  for (auto* each : animatable)
    if (key == each) return true;
  return false;
}

}
