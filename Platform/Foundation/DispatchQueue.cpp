#include "Platform/Foundation/DispatchQueue.h"

#include <utility>

#include "Platform/Foundation/RunLoop.h"

void DispatchWorkItem::init(Block block) { block_ = std::move(block); }

void DispatchWorkItem::perform() {
  if (const auto block = std::exchange(block_, nullptr)) block();
}

void DispatchWorkItem::cancel() {
  isCancelled_ = true;
  const auto freed = std::exchange(block_, nullptr);
}

DispatchQueue& DispatchQueue::main() {
  static DispatchQueue queue;
  return queue;
}

void DispatchQueue::async(Block block) { RunLoop::main().perform(std::move(block)); }

void DispatchQueue::asyncAfter(TimeInterval delay, Block block) { RunLoop::main().perform(std::move(block), delay); }

void DispatchQueue::asyncAfter(TimeInterval delay, const Ref<DispatchWorkItem>& item) {
  asyncAfter(delay, [item] { item->perform(); });
}

void DispatchGroup::enter() { ++entered_; }

void DispatchGroup::leave() {
  if (entered_ == 0) fatalError("A dispatch group was left more often than entered");
  if (--entered_ > 0) return;
  for (auto& block : std::exchange(waiting_, {})) DispatchQueue::main().async(std::move(block));
}

void DispatchGroup::notify(Block block) {
  if (entered_ > 0) {
    waiting_.push_back(std::move(block));
  } else {
    DispatchQueue::main().async(std::move(block));
  }
}
