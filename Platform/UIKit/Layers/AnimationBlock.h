// One call of UIView::animate: what all changes made in its block share.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIView;

struct AnimationBlock {
  double begin = 0, duration = 0;  // by the clock, after the delay
  std::function<double(double)> remaining{};  // share of the distance after that share of the duration
  std::uint32_t options = 0;
  bool wasInterrupted = false;  // one of its animations was taken away
  std::vector<Weak<UIView>> resized{};
  std::vector<Block> beforeEnd{};

  static Ref<AnimationBlock> make(double duration, double delay, std::uint32_t options,
                                  std::function<double(double)> remaining = {});  // none: the curve in the options
  static Ref<AnimationBlock> current();  // the innermost, if its changes are animated
  static void run(const Ref<AnimationBlock>& block, const Block& changes);
  static void complete(const Ref<AnimationBlock>& block, std::function<void(bool finished)> completion);

  double end() const { return begin + duration; }
  double remainingAt(double time) const;
};

}
