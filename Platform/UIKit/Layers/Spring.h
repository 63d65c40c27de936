// A damped spring, as its distance from rest over time. It starts at a distance of 1.
#pragma once

namespace CorvinaKit {

class Spring {
 public:
  static constexpr double settled = 0.001;

  // The frequency is that without damping, in radians a second; from a ratio of 1 on it doesn't swing. The velocity
  // goes towards the rest, in distances a second.
  Spring(double frequency, double dampingRatio, double initialVelocity);
  static Spring settlingWithin(double duration, double dampingRatio, double initialVelocity);

  double distance(double time) const;
  double settlingDuration() const;  // from then on the distance stays below `settled`

 private:
  double greatestDistanceFrom(double time) const;

  double frequency_, dampingRatio_, initialVelocity_;
};

}
