/*
 * Runs one phase's tasks from a copy, so a task may add others without upsetting the loop.
 */
#include "CorvinaStoreUI/Controls/Overflow/AnimatedTransitionWithTasks.h"

namespace CorvinaKit::CorvinaStoreUI {

void AnimatedTransitionWithTasks::runTasks(Phase phase) {
  const auto tasks = tasks_;
  for (const auto& each : tasks)
    if (each.phase == phase) each.task();
  if (phase == Phase::finish) tasks_.clear();
}

}
