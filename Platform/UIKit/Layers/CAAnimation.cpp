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

double CAMediaTimingFunction::progress(double time) const {
  if (!(time > 0)) return 0;
  if (time >= 1) return 1;
  if (control1.x == control1.y && control2.x == control2.y) return time;
  auto curve = [](double first, double second, double t) {
    return 3 * first * t * (1 - t) * (1 - t) + 3 * second * t * t * (1 - t) + t * t * t;
  };
  constexpr int halvings = 24;
  double low = 0, high = 1;
  for (int i = 0; i < halvings; i++) {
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

template <class T> Ref<CAAnimation> CAAnimation::copyAs() const {
  auto copy = std::make_shared<T>();
  copy->timing_ = timing_;
  if constexpr (requires { copy->values_; }) {
    auto& self = static_cast<const T&>(*this);
    copy->values_ = self.values_;
    if constexpr (std::is_base_of_v<CABasicAnimation, T>)
      copy->CABasicAnimation::values_ = self.CABasicAnimation::values_;
  }
  return copy;
}
Ref<CAAnimation> CAAnimation::copy() const { return copyAs<CAAnimation>(); }

std::string CAAnimation::animatedKeyPath() const { return {}; }
CAValue CAAnimation::valueAt(double, int, const CAValue& model) const { return model; }
double CAAnimation::progress(double time) const {
  double share = duration() > 0 ? std::clamp(time / duration(), 0.0, 1.0) : 1;
  return timing_.function ? timing_.function->progress(share) : share;
}

// CABasicAnimation

void CABasicAnimation::init(std::string keyPath) {
  Object::init();
  values_.keyPath = std::move(keyPath);
}
std::string CABasicAnimation::keyPath() const { return values_.keyPath; }
void CABasicAnimation::setKeyPath(std::string keyPath) { values_.keyPath = std::move(keyPath); }
void CABasicAnimation::setFromValue(CAValue value) { values_.from = std::move(value); }
void CABasicAnimation::setToValue(CAValue value) { values_.to = std::move(value); }
void CABasicAnimation::setByValue(CAValue value) { values_.by = std::move(value); }
void CABasicAnimation::setCumulative(bool isCumulative) { values_.isCumulative = isCumulative; }
Ref<CAAnimation> CABasicAnimation::copy() const { return copyAs<CABasicAnimation>(); }
std::string CABasicAnimation::animatedKeyPath() const { return values_.keyPath; }
double CABasicAnimation::progressAt(double time) const { return progress(time); }

CAValue CABasicAnimation::valueAt(double time, int round, const CAValue& model) const {
  auto isGiven = [](const CAValue& value) { return !std::holds_alternative<std::monostate>(value); };
  auto [keyPath, from, to, by, isCumulative] = values_;
  if (isGiven(by)) {
    if (!isGiven(from)) from = isGiven(to) ? added(to, by, -1) : model;
    if (!isGiven(to)) to = added(from, by);
  }
  if (!isGiven(from)) from = model;
  if (!isGiven(to)) to = model;
  auto value = mixed(from, to, progressAt(time));
  return isCumulative ? moved(value, from, to, round) : value;
}

// CASpringAnimation

void CASpringAnimation::setDamping(double damping) { values_.damping = damping; }
void CASpringAnimation::setMass(double mass) { values_.mass = mass; }
void CASpringAnimation::setStiffness(double stiffness) { values_.stiffness = stiffness; }
void CASpringAnimation::setInitialVelocity(double velocity) { values_.initialVelocity = velocity; }
Ref<CAAnimation> CASpringAnimation::copy() const { return copyAs<CASpringAnimation>(); }

Spring CASpringAnimation::spring() const {
  constexpr double least = 1e-6;
  double mass = std::max(values_.mass, least), stiffness = std::max(values_.stiffness, least);
  return {std::sqrt(stiffness / mass), values_.damping / (2 * std::sqrt(stiffness * mass)), values_.initialVelocity};
}
double CASpringAnimation::settlingDuration() const { return spring().settlingDuration(); }
double CASpringAnimation::progressAt(double time) const { return 1 - spring().distance(time); }

// CAKeyframeAnimation

void CAKeyframeAnimation::init(std::string keyPath) {
  Object::init();
  values_.keyPath = std::move(keyPath);
}
std::string CAKeyframeAnimation::keyPath() const { return values_.keyPath; }
void CAKeyframeAnimation::setKeyPath(std::string keyPath) { values_.keyPath = std::move(keyPath); }
std::vector<CAValue> CAKeyframeAnimation::values() const { return values_.values; }
void CAKeyframeAnimation::setValues(std::vector<CAValue> values) { values_.values = std::move(values); }
void CAKeyframeAnimation::setKeyTimes(std::vector<double> times) { values_.keyTimes = std::move(times); }
void CAKeyframeAnimation::setTimingFunctions(std::vector<CAMediaTimingFunction> functions) {
  values_.timingFunctions = std::move(functions);
}
Ref<CAAnimation> CAKeyframeAnimation::copy() const { return copyAs<CAKeyframeAnimation>(); }
std::string CAKeyframeAnimation::animatedKeyPath() const { return values_.keyPath; }

CAValue CAKeyframeAnimation::valueAt(double time, int, const CAValue& model) const {
  auto& [keyPath, values, keyTimes, functions] = values_;
  if (values.empty()) return model;
  double now = progress(time);
  auto timeOf = [&](std::size_t i) {
    return keyTimes.size() == values.size() ? keyTimes[i] : static_cast<double>(i) / (values.size() - 1);
  };
  if (values.size() == 1 || now <= timeOf(0)) return values.front();
  for (std::size_t next = 1; next < values.size(); next++) {
    double start = timeOf(next - 1), end = timeOf(next);
    if (now >= end) continue;
    double share = (now - start) / (end - start);
    if (next <= functions.size()) share = functions[next - 1].progress(share);
    return mixed(values[next - 1], values[next], share);
  }
  return values.back();
}

}
