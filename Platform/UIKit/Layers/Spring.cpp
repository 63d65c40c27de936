/*
 * Works out a damped spring in closed form, with one formula each for a damping ratio below, at
 * and above 1. The constructor brings the ratio into a range these formulas can bear. Settling
 * times, and the frequency that settles in a given time, have no such formula and are searched for
 * by halving, with the greatest distance still to come as the measure.
 */
#include "Platform/UIKit/Layers/Spring.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace CorvinaKit {

namespace {
// Nothing settles without any damping, and a ratio beside 1 needs the difference of almost equal numbers.
double sound(double dampingRatio) {
  constexpr double least = 0.01, critical = 1e-4;
  // A ratio that isn't finite counts as critical damping.
  double ratio = std::isfinite(dampingRatio) ? std::max(dampingRatio, least) : 1;
  return std::abs(ratio - 1) < critical ? 1 : ratio;
}

// The border between the numbers for which `isLow` holds and those above, found by halving.
template <class Condition> double border(double guess, Condition isLow) {
  constexpr int steps = 48;
  double low = 0, high = guess;
  // Doubles until the condition fails, then halves what lies between: for a border of 5 and a
  // guess of 1 it tries 1, 2, 4 and 8 and searches from 4 to 8. The condition must hold below a
  // single border.
  for (int i = 0; i < steps && isLow(high); i++) low = std::exchange(high, high * 2);
  for (int i = 0; i < steps; i++) {
    double middle = (low + high) / 2;
    (isLow(middle) ? low : high) = middle;
  }
  return high;
}
}

Spring::Spring(double frequency, double dampingRatio, double initialVelocity)
    : frequency_(frequency),
      dampingRatio_(sound(dampingRatio)),
      initialVelocity_(std::isfinite(initialVelocity) ? initialVelocity : 0) {}

double Spring::distance(double time) const {
  const double decay = dampingRatio_ * frequency_, velocity = initialVelocity_;
  if (dampingRatio_ == 1) return (1 + (decay - velocity) * time) * std::exp(-decay * time);
  if (dampingRatio_ < 1) {
    const double swing = frequency_ * std::sqrt(1 - dampingRatio_ * dampingRatio_);
    return std::exp(-decay * time) * (std::cos(swing * time) + (decay - velocity) / swing * std::sin(swing * time));
  }
  const double spread = frequency_ * std::sqrt(dampingRatio_ * dampingRatio_ - 1);
  const double slow = -decay + spread, fast = -decay - spread;
  // The share of the faster part is chosen so that both parts add up to 1 at the start and move
  // towards rest at the initial velocity.
  const double ofFast = (-velocity - slow) / (fast - slow);
  return (1 - ofFast) * std::exp(slow * time) + ofFast * std::exp(fast * time);
}

// That is at the time itself or at the first turning point after it, since the swings only get smaller.
double Spring::greatestDistanceFrom(double time) const {
  const double decay = dampingRatio_ * frequency_, velocity = initialVelocity_;
  double turn = 0;
  if (dampingRatio_ == 1) {
    // At a velocity equal to the decay the distance only shrinks and never turns. For a decay of
    // 10 and a velocity of 30 it turns at 0.15 seconds, about 0.45 beyond the rest.
    turn = velocity == decay ? 0 : -velocity / (decay * (decay - velocity));
  } else if (dampingRatio_ < 1) {
    const double swing = frequency_ * std::sqrt(1 - dampingRatio_ * dampingRatio_);
    const double half = std::numbers::pi / swing;
    turn = std::atan2(-velocity, (decay - velocity) * decay / swing + swing) / swing;
    // Moves on by half swings to the first turn not before the time: from 0.1 with halves of 0.3,
    // a time of 0.8 needs three and gives 1.0.
    turn += std::ceil((time - turn) / half) * half;
  } else {
    const double spread = frequency_ * std::sqrt(dampingRatio_ * dampingRatio_ - 1);
    const double slow = -decay + spread, fast = -decay - spread;
    const double ofFast = (-velocity - slow) / (fast - slow);
    const double ratio = -(ofFast * fast) / ((1 - ofFast) * slow);
    turn = ratio > 0 ? std::log(ratio) / (slow - fast) : 0;
  }
  return std::max(std::abs(distance(time)), turn > time ? std::abs(distance(turn)) : 0);
}

double Spring::settlingDuration() const {
  if (!(frequency_ > 0)) return 0;
  // The distance itself crosses the limit again and again while swinging; the greatest one still
  // to come crosses it once, as halving needs.
  return border(1 / frequency_, [this](double time) { return greatestDistanceFrom(time) > settled; });
}

Spring Spring::settlingWithin(double duration, double dampingRatio, double initialVelocity) {
  auto with = [&](double frequency) { return Spring(frequency, dampingRatio, initialVelocity); };
  if (!(duration > 0)) return with(1);
  return with(border(1 / duration, [&](double frequency) {
    return frequency == 0 || with(frequency).greatestDistanceFrom(duration) > settled;
  }));
}

}
