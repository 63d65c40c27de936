/*
 * Collects completion blocks in a stack of groups and hands them to the main run loop once their
 * animations are due to end. New animations push back the blocks already waiting; closing a group
 * turns those times into delays.
 */
#include "Platform/UIKit/Layers/CATransaction.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Layers/AnimationBlock.h"

namespace CorvinaKit {

namespace {
struct Waiting {
  Block block{};
  double until = 0;
};
using Group = std::vector<Waiting>;

std::vector<Group>& groups() {  // the first is the turn's
  static auto& open = *new std::vector<Group>(1);
  return open;
}

void close(Group group) {
  auto& loop = RunLoop::main();
  for (auto& waiting : group) loop.perform(std::move(waiting.block), std::max(waiting.until - loop.now(), 0.0));
}
}

void CATransaction::begin() { groups().emplace_back(); }
void CATransaction::commit() {
  // The bottom group belongs to the turn and has to stay, so a commit without a begin does
  // nothing.
  if (groups().size() == 1) return;
  auto group = std::move(groups().back());
  groups().pop_back();
  close(std::move(group));
}
void CATransaction::setDisableActions(bool) {}  // loose layers have no implicit animations anyway
void CATransaction::setCompletionBlock(Block block) {
  if (block) groups().back().push_back({std::move(block)});
}
double CATransaction::animationDuration() {
  constexpr double standard = 0.25;
  auto block = AnimationBlock::current();
  return block ? block->duration : standard;
}

// Outer groups wait as well, but a block set after an animation was added doesn't wait for it.
void CATransaction::willAnimateUntil(double time) {
  for (auto& group : groups())
    for (auto& waiting : group) waiting.until = std::max(waiting.until, time);
}
void CATransaction::closeTurn() { close(std::exchange(groups().front(), {})); }
void CATransaction::reset() { groups().assign(1, {}); }

}
