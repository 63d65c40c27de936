// The distance of a damped spring from its rest, which it starts at 1.
#pragma once

class Spring {
 public:
  static constexpr double settled = 0.001;

  // The frequency is that without damping, in radians a second; a ratio of 1 just doesn't swing. The velocity goes
  // towards the rest, in distances a second.
  Spring(double frequency, double dampingRatio, double initialVelocity);
  static Spring settlingWithin(double duration, double dampingRatio, double initialVelocity);

  double distance(double time) const;
  double settlingDuration() const;  // from then on the distance stays below `settled`

 private:
  double greatestDistanceFrom(double time) const;

  double frequency_, dampingRatio_, initialVelocity_;
};
