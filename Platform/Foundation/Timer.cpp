/*
 * Runs a block once or repeatedly on the main run loop: scheduled() sets the beat, wait() queues
 * one call of fire(), and fire() queues the next. The queued call holds the timer, which therefore
 * lives at least until then.
 */
#include "Platform/Foundation/Timer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

Ref<Timer> Timer::scheduled(TimeInterval interval, bool repeats, Block block) {
  constexpr TimeInterval shortestBeat = 0.0001;
  const auto timer = make<Timer>();
  timer->interval_ = interval > shortestBeat ? interval : repeats ? shortestBeat : 0;
  timer->due_ = RunLoop::main().now() + timer->interval_;
  timer->repeats_ = repeats;
  timer->block_ = std::move(block);
  timer->wait();
  return timer;
}

void Timer::wait() {
  auto& loop = RunLoop::main();
  loop.perform([self = strong(this)] { self->fire(); }, due_ - loop.now());
}

void Timer::fire() {
  if (!isValid_) return;
  isValid_ = repeats_;
  auto block = std::exchange(block_, nullptr);  // which may invalidate the timer
  if (block) block();
  if (!isValid_) return;
  block_ = std::move(block);
  const TimeInterval late = RunLoop::main().now() - due_;
  // Missed beats are skipped and the rhythm stays: due at 10 with an interval of 1 but run at
  // 12.5, it is next due at 13.
  due_ += interval_ * std::max(1.0, std::floor(late / interval_) + 1);
  wait();
}

void Timer::invalidate() {
  isValid_ = false;
  const auto freed = std::exchange(block_, nullptr);
}

}
