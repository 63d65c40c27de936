/*
 * Starts a batch of animators and runs the waiting completions once the last animator has ended.
 */
#include "CorvinaStoreUI/Playback/AnimationGroup.h"

#include <utility>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"

namespace CorvinaKit::CorvinaStoreUI {

void AnimationGroup::start() {
  const auto running = make<DispatchGroup>();
  for (const auto& [animator, delay] : std::exchange(animators, {})) {  // whose ends hold this group
    running->enter();
    animator->addCompletion([running](UIViewAnimatingPosition) { running->leave(); });
    animator->startAnimation(delay);
  }
  // Registered after the loop, so it waits for all that entered; with no animators the completions
  // still run.
  running->notify([self = strong(this)] {
    for (const auto& completion : std::exchange(self->completions, {})) completion();
  });
}

}
