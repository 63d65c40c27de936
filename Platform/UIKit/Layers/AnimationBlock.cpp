/*
 * Lets changes made inside one animation call share a begin, a duration and a curve. While run
 * executes the changes, the block lies on top of a stack shared by the whole process, and current
 * hands it to whatever is being changed. Afterwards remainingAt gives the share of the way still
 * to go at a given time, and complete reports from the run loop once the end has come.
 */
#include "Platform/UIKit/Layers/AnimationBlock.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit {

namespace {
std::vector<Ref<AnimationBlock>>& running() {
  static auto& blocks = *new std::vector<Ref<AnimationBlock>>;
  return blocks;
}

CAMediaTimingFunction curveIn(std::uint32_t options) {
  using Options = UIViewAnimationOptions;
  // The linear curve has the bits of both others set, so it serves as the mask too; with neither
  // bit set the curve eases in and out.
  switch (options & Options::curveLinear) {
    case Options::curveEaseIn:
      return CAMediaTimingFunction::easeIn();
    case Options::curveEaseOut:
      return CAMediaTimingFunction::easeOut();
    case Options::curveLinear:
      return CAMediaTimingFunction::linear();
    default:
      return CAMediaTimingFunction::easeInEaseOut();
  }
}
}

Ref<AnimationBlock> AnimationBlock::make(double duration, double delay, std::uint32_t options,
                                         std::function<double(double)> remaining) {
  auto block = std::make_shared<AnimationBlock>();
  block->begin = RunLoop::main().now() + std::max(delay, 0.0);
  block->duration = std::max(duration, 0.0);
  block->options = options;
  block->remaining = std::move(remaining);
  if (!block->remaining)
    block->remaining = [curve = curveIn(options)](double time) { return 1 - curve.progress(time); };
  return block;
}

Ref<AnimationBlock> AnimationBlock::current() {
  auto& blocks = running();
  // A block without duration and delay ends now, so its changes aren't animated, even inside a
  // longer block.
  bool isAnimating = !blocks.empty() && UIView::areAnimationsEnabled() && blocks.back()->end() > RunLoop::main().now();
  return isAnimating ? blocks.back() : nullptr;
}

void AnimationBlock::run(const Ref<AnimationBlock>& block, const Block& changes) {
  running().push_back(block);
  if (changes) changes();
  // Laid out while the block is still on the stack, so that the frames this sets are animated with
  // it. The list is emptied first: layout may add to it.
  for (auto& view : std::exchange(block->resized, {}))
    if (auto resized = view.lock()) resized->layoutIfNeeded();
  for (auto& action : std::exchange(block->beforeEnd, {})) action();
  running().pop_back();
}

void AnimationBlock::complete(const Ref<AnimationBlock>& block, std::function<void(bool)> completion) {
  auto& loop = RunLoop::main();
  double delay = UIView::areAnimationsEnabled() ? block->end() - loop.now() : 0;
  loop.perform(
      [block, completion = std::move(completion)] {
        if (completion) completion(!block->wasInterrupted);
      },
      std::max(delay, 0.0));
}

double AnimationBlock::remainingAt(double time) const {
  constexpr double instant = 1e-6;  // the last frame comes at the end, but for a rounding error
  // This also keeps a duration of 0 away from the division below.
  if (time > end() - instant) return 0;
  return time <= begin ? 1 : remaining((time - begin) / duration);
}

}
