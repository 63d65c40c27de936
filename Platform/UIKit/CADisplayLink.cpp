/*
 * Sends its action once per frame from the main run loop, from init() until invalidate(), by
 * asking for one delayed call after another.
 */
#include "Platform/UIKit/CADisplayLink.h"

#include <utility>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

void CADisplayLink::init(TargetAction action) {
  Object::init();
  action_ = std::move(action);
  wait();
}

double CADisplayLink::timestamp() const { return timestamp_; }
double CADisplayLink::targetTimestamp() const { return targetTimestamp_; }

void CADisplayLink::tick(double timestamp, double targetTimestamp) {
  timestamp_ = timestamp;
  targetTimestamp_ = targetTimestamp;
  action_.send(this);
}

void CADisplayLink::wait() {
  auto next = [](CADisplayLink& link) {
    if (!link.isValid_) return;
    // Asked for before the action runs. If the action invalidates the link, the call that is
    // already waiting ends at the test above and asks for no other.
    link.wait();
    auto now = RunLoop::main().now();
    link.tick(now, now + frameDuration);
  };
  RunLoop::main().perform(weakly(this, next), frameDuration);
}

void CADisplayLink::invalidate() { isValid_ = false; }

}
