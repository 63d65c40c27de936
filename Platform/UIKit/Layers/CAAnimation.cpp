/*
 * Computes what an animation shows at a given time. valueAt takes the time, the round and the
 * model value, turns the time into progress and mixes stored values by it, without writing to a
 * layer. Basic animations mix two ends, springs inherit that and replace the progress alone, and
 * keyframes first look for the two values around the time. Where an animation has no value of its
 * own, the model's stands in.
 */
#include "Platform/UIKit/Layers/CAAnimation.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Layers/AnimatedValue.h"

namespace CorvinaKit {

double CACurrentMediaTime() { return RunLoop::main().now(); }

CAMediaTimingFunction CAMediaTimingFunction::linear() { return {{0, 0}, {1, 1}}; }
CAMediaTimingFunction CAMediaTimingFunction::easeIn() { return {{0.42, 0}, {1, 1}}; }
CAMediaTimingFunction CAMediaTimingFunction::easeOut() { return {{0, 0}, {0.58, 1}}; }
CAMediaTimingFunction CAMediaTimingFunction::easeInEaseOut() { return {{0.42, 0}, {0.58, 1}}; }

// Time and progress are both cubic curves of a hidden parameter t. The t that belongs to the time
// is searched for by halving, then put into the curve of progress.
double CAMediaTimingFunction::progress(double time) const {
  // Written as a negation so that a time that isn't a number gives 0 as well.
  if (!(time > 0)) return 0;
  if (time >= 1) return 1;
  // With both control points on the diagonal the two curves are the same, so progress equals time
  // and the search can be spared.
  if (control1.x == control1.y && control2.x == control2.y) return time;
  auto curve = [](double first, double second, double t) {
    return 3 * first * t * (1 - t) * (1 - t) + 3 * second * t * t * (1 - t) + t * t * t;
  };
  // Leaves t uncertain by about 6e-8. The search relies on the curve of time rising throughout, as
  // it does while both control x lie between 0 and 1.
  constexpr int halvings = 24;
  double low = 0, high = 1;
  for (int i = 0; i < halvings; i++) {
    // For easeIn at time 0.5, the first middle 0.5 gives 0.1575 + 0.375 + 0.125 = 0.6575, which is
    // too late, so the search goes on between 0 and 0.5.
    double middle = (low + high) / 2;
    (curve(control1.x, control2.x, middle) < time ? low : high) = middle;
  }
  return curve(control1.y, control2.y, (low + high) / 2);
}

// CAAnimation

double CAAnimation::duration() const { return timing_.duration; }
void CAAnimation::setDuration(double duration) { timing_.duration = duration; }
double CAAnimation::beginTime() const { return timing_.beginTime; }
void CAAnimation::setBeginTime(double time) { timing_.beginTime = time; }
CAAnimation::BeginTimeMode CAAnimation::beginTimeMode() const { return timing_.beginTimeMode; }
void CAAnimation::setBeginTimeMode(BeginTimeMode mode) { timing_.beginTimeMode = mode; }
double CAAnimation::repeatCount() const { return timing_.repeatCount; }
void CAAnimation::setRepeatCount(double count) { timing_.repeatCount = count; }
CAAnimation::FillMode CAAnimation::fillMode() const { return timing_.fillMode; }
void CAAnimation::setFillMode(FillMode mode) { timing_.fillMode = mode; }
bool CAAnimation::isRemovedOnCompletion() const { return timing_.isRemovedOnCompletion; }
void CAAnimation::setRemovedOnCompletion(bool isRemoved) { timing_.isRemovedOnCompletion = isRemoved; }
std::optional<CAMediaTimingFunction> CAAnimation::timingFunction() const { return timing_.function; }
void CAAnimation::setTimingFunction(std::optional<CAMediaTimingFunction> function) { timing_.function = function; }

std::string CAAnimation::animatedKeyPath() const { return {}; }
CAValue CAAnimation::valueAt(double, int, const CAValue& model) const { return model; }
double CAAnimation::progress(double time) const {
  // An animation without duration is over at once: its share is 1, not a division by zero.
  double share = duration() > 0 ? std::clamp(time / duration(), 0.0, 1.0) : 1;
  return timing_.function ? timing_.function->progress(share) : share;
}

// CABasicAnimation

void CABasicAnimation::init(std::string keyPath) {
  Object::init();
  keyPath_ = std::move(keyPath);
}
std::string CABasicAnimation::keyPath() const { return keyPath_; }
void CABasicAnimation::setKeyPath(std::string keyPath) { keyPath_ = std::move(keyPath); }
void CABasicAnimation::setFromValue(CAValue value) { from_ = std::move(value); }
void CABasicAnimation::setToValue(CAValue value) { to_ = std::move(value); }
void CABasicAnimation::setByValue(CAValue value) { by_ = std::move(value); }
void CABasicAnimation::setCumulative(bool isCumulative) { isCumulative_ = isCumulative; }
// Made as the class itself, so the settings of the base class come along. A subclass with fields
// of its own has to override this, as the spring does, or its copy would be a plain basic
// animation.
Ref<CAAnimation> CABasicAnimation::copy() const { return std::make_shared<CABasicAnimation>(*this); }
std::string CABasicAnimation::animatedKeyPath() const { return keyPath_; }
double CABasicAnimation::progressAt(double time) const { return progress(time); }

// Missing ends are filled in first, and the order matters: "by" needs one end to count from, and
// only what is still missing after that comes from the model.
CAValue CABasicAnimation::valueAt(double time, int round, const CAValue& model) const {
  auto isGiven = [](const CAValue& value) { return !std::holds_alternative<std::monostate>(value); };
  auto from = from_, to = to_;
  if (isGiven(by_)) {
    // With by 10 and to 50 it starts at 40; with by alone it runs from the model to the model plus
    // 10. If both ends are given, by has no effect.
    if (!isGiven(from)) from = isGiven(to) ? added(to, by_, -1) : model;
    if (!isGiven(to)) to = added(from, by_);
  }
  if (!isGiven(from)) from = model;
  if (!isGiven(to)) to = model;
  auto value = mixed(from, to, progressAt(time));
  // Later rounds start where the one before ended: from 0 to 10, halfway through round 2, gives 5
  // + 10 × 2 = 25.
  return isCumulative_ ? moved(value, from, to, round) : value;
}

// CASpringAnimation

void CASpringAnimation::setDamping(double damping) { damping_ = damping; }
void CASpringAnimation::setMass(double mass) { mass_ = mass; }
void CASpringAnimation::setStiffness(double stiffness) { stiffness_ = stiffness; }
void CASpringAnimation::setInitialVelocity(double velocity) { initialVelocity_ = velocity; }
Ref<CAAnimation> CASpringAnimation::copy() const { return std::make_shared<CASpringAnimation>(*this); }

Spring CASpringAnimation::spring() const {
  constexpr double least = 1e-6;
  // Keeps the divisions and roots below finite when mass or stiffness is zero or negative.
  double mass = std::max(mass_, least), stiffness = std::max(stiffness_, least);
  // Frequency, damping ratio and velocity: mass 1, stiffness 100 and damping 10 give 10 and 10 /
  // (2 × 10) = 0.5.
  return {std::sqrt(stiffness / mass), damping_ / (2 * std::sqrt(stiffness * mass)), initialVelocity_};
}
double CASpringAnimation::settlingDuration() const { return spring().settlingDuration(); }
// Takes the time as it is: neither the duration nor the timing function shapes a spring. Progress
// passes 1 when the distance turns negative.
double CASpringAnimation::progressAt(double time) const { return 1 - spring().distance(time); }

// CAKeyframeAnimation

void CAKeyframeAnimation::init(std::string keyPath) {
  Object::init();
  keyPath_ = std::move(keyPath);
}
std::string CAKeyframeAnimation::keyPath() const { return keyPath_; }
void CAKeyframeAnimation::setKeyPath(std::string keyPath) { keyPath_ = std::move(keyPath); }
std::vector<CAValue> CAKeyframeAnimation::values() const { return values_; }
void CAKeyframeAnimation::setValues(std::vector<CAValue> values) { values_ = std::move(values); }
void CAKeyframeAnimation::setKeyTimes(std::vector<double> times) { keyTimes_ = std::move(times); }
void CAKeyframeAnimation::setTimingFunctions(std::vector<CAMediaTimingFunction> functions) {
  timingFunctions_ = std::move(functions);
}
Ref<CAAnimation> CAKeyframeAnimation::copy() const { return std::make_shared<CAKeyframeAnimation>(*this); }
std::string CAKeyframeAnimation::animatedKeyPath() const { return keyPath_; }

CAValue CAKeyframeAnimation::valueAt(double time, int, const CAValue& model) const {
  if (values_.empty()) return model;
  double now = progress(time);
  auto timeOf = [&](std::size_t i) {
    // Key times count only if there is one for each value; otherwise the values are spread evenly,
    // five of them at 0, 0.25, 0.5, 0.75 and 1.
    return keyTimes_.size() == values_.size() ? keyTimes_[i] : static_cast<double>(i) / (values_.size() - 1);
  };
  // The single value has to be tested first, as spreading it evenly would divide 0 by 0.
  if (values_.size() == 1 || now <= timeOf(0)) return values_.front();
  for (std::size_t next = 1; next < values_.size(); next++) {
    double start = timeOf(next - 1), end = timeOf(next);
    // Whatever gets past this line has start <= now < end, because the step before was skipped for
    // being over. So two equal key times can't lead to a division by zero.
    if (now >= end) continue;
    // With three even values and now at 0.6, the second stretch is found and the share is 0.1 /
    // 0.5 = 0.2.
    double share = (now - start) / (end - start);
    // One function for each stretch between values; stretches beyond the end of the list stay
    // linear.
    if (next <= timingFunctions_.size()) share = timingFunctions_[next - 1].progress(share);
    return mixed(values_[next - 1], values_[next], share);
  }
  // Reached at the end, or earlier if the last key time is below 1.
  return values_.back();
}

}
