// An animated change of controllers to which others add what must happen at its start, during it and after it.
#pragma once

#include <cstdint>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"

namespace CorvinaKit::CorvinaStoreUI {

enum class AnimationTaskTransitionPhase : std::uint8_t { start, during, finish };  // the second is animated

class AnimatedTransitionWithTasks : public Object, public UIViewControllerAnimatedTransitioning {
 public:
  using Phase = AnimationTaskTransitionPhase;
  void addTask(Block task, Phase phase) { tasks_.push_back({std::move(task), phase}); }
  void runTasks(Phase phase);  // in order of adding; after `finish` none is left

 private:
  struct TransitionTaskAction {
    Block task{};
    Phase phase = Phase::start;
  };
  std::vector<TransitionTaskAction> tasks_{};
};

}
