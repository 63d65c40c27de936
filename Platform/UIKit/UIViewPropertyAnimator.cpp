/*
 * Collects blocks of changes until the start, runs them together in one AnimationBlock with its
 * own curve, and tells the completions when that ends. running_ is set from the start until
 * complete clears it; meanwhile a second start does nothing and added blocks run at once in the
 * same AnimationBlock. After the end, hasEnded_ lets a late completion be called on the main run
 * loop instead of waiting for another start.
 */
#include "Platform/UIKit/UIViewPropertyAnimator.h"

#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Layers/AnimationBlock.h"
#include "Platform/UIKit/Layers/CAAnimation.h"

namespace CorvinaKit {

void UIViewPropertyAnimator::init(double duration, UICubicTimingParameters timingParameters) {
  Object::init();
  duration_ = duration;
  timing_ = timingParameters;
}

void UIViewPropertyAnimator::init(double duration, UIViewAnimationCurve curve, Block animations) {
  auto function = [curve] {
    switch (curve) {
      case UIViewAnimationCurve::easeIn:
        return CAMediaTimingFunction::easeIn();
      case UIViewAnimationCurve::easeOut:
        return CAMediaTimingFunction::easeOut();
      case UIViewAnimationCurve::linear:
        return CAMediaTimingFunction::linear();
      default:
        return CAMediaTimingFunction::easeInEaseOut();
    }
  }();
  init(duration, UICubicTimingParameters{function.control1, function.control2});
  addAnimations(std::move(animations));
}

void UIViewPropertyAnimator::addAnimations(Block animations) {
  if (!animations) return;
  if (running_) {
    AnimationBlock::run(running_, animations);
  } else {
    animations_.push_back(std::move(animations));
  }
}

void UIViewPropertyAnimator::addCompletion(std::function<void(UIViewAnimatingPosition)> completion) {
  if (!completion) return;
  completions_.push_back(std::move(completion));
  if (hasEnded_) completeLater(UIViewAnimatingPosition::end);
}

void UIViewPropertyAnimator::startAnimation(double afterDelay) {
  if (running_) return;
  hasEnded_ = false;
  // The function gives the share still to go, so it falls from 1 to 0 while the curve's progress
  // rises.
  running_ = AnimationBlock::make(duration_, afterDelay, 0,
                                  [curve = CAMediaTimingFunction{timing_.controlPoint1, timing_.controlPoint2}](
                                      double time) { return 1 - curve.progress(time); });
  auto block = running_;
  AnimationBlock::run(block, [animations = std::exchange(animations_, {})] {
    for (auto& each : animations) each();
  });
  // The strong reference keeps the animator alive until its completions have run, even if nobody
  // else holds it.
  AnimationBlock::complete(block, [self = strong(this)](bool) { self->complete(UIViewAnimatingPosition::end); });
}

void UIViewPropertyAnimator::completeLater(UIViewAnimatingPosition position) {
  RunLoop::main().perform([self = strong(this), position] { self->complete(position); });
}

void UIViewPropertyAnimator::complete(UIViewAnimatingPosition position) {
  // The state changes before the completions run, so one of them may start the animator again.
  // Emptying the list first means that none is called twice.
  running_ = nullptr;
  hasEnded_ = true;
  for (auto& completion : std::exchange(completions_, {})) completion(position);
}

}
