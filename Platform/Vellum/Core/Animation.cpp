/*
 * Builds descriptions of animations and transitions and keeps the transaction in force while
 * withAnimation() runs a change. The builders return changed copies and leave their source as it
 * was.
 */
#include "Platform/Vellum/Core/Animation.h"

#include <utility>

namespace CorvinaKit::Vellum {

namespace {

struct Current {
  Transaction transaction{};
  // Counts nested withAnimation() calls, so that isSet() can tell an explicit "no animation" from
  // no call at all.
  int depth = 0;
};
Current current;

}

Animation Animation::default_() { return timingCurve(0.25, 0.1, 0.25, 1, 0.35); }

Animation Animation::timingCurve(CGFloat x1, CGFloat y1, CGFloat x2, CGFloat y2, double duration) {
  return {.control1 = {x1, y1}, .control2 = {x2, y2}, .duration = duration};
}

Animation Animation::linear(double duration) { return timingCurve(0, 0, 1, 1, duration); }

Animation Animation::speed(double factor) const {
  auto faster = *this;
  // A factor of 2 halves 0.35 to 0.175; zero or less leaves the duration alone.
  if (factor > 0) faster.duration /= factor;
  return faster;
}

Animation Animation::repeatForever(bool autoreverses) const {
  auto endless = *this;
  endless.repeats = true;
  endless.autoreverses = autoreverses;
  return endless;
}

const Transaction& Transaction::current() { return Vellum::current.transaction; }
bool Transaction::isSet() { return Vellum::current.depth > 0; }

void withAnimation(std::optional<Animation> animation, const std::function<void()>& change) {
  // Kept so that a nested call puts back the outer transaction. The new one holds only while
  // change() runs.
  auto outer = std::exchange(current.transaction, Transaction{animation});
  ++current.depth;
  change();
  --current.depth;
  current.transaction = outer;
}

AnyTransition AnyTransition::opacity() {
  AnyTransition transition;
  transition.fades_ = true;
  return transition;
}

AnyTransition AnyTransition::scale(CGFloat scale, UnitPoint anchor) {
  AnyTransition transition;
  transition.scaling_ = Scale{scale, anchor};
  return transition;
}

AnyTransition AnyTransition::combined(AnyTransition with) const {
  with.fades_ = with.fades_ || fades_;
  // If both scale, the argument's scale wins; fading is kept from either.
  if (!with.scaling_) with.scaling_ = scaling_;
  return with;
}

}
