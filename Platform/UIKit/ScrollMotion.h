// The way of a scroll view's offset along one axis while no finger holds it: to an offset that was set, or on from a
// fling, slower and slower, until a spring at an edge takes it back.
#pragma once

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class ScrollMotion {
 public:
  static ScrollMotion setting(CGFloat from, CGFloat to, double time);
  // `rate`: the share of the speed that is left after a millisecond.
  static ScrollMotion fling(CGFloat from, CGFloat to, double time, double rate);
  static ScrollMotion spring(CGFloat from, CGFloat to, double time, double velocity);  // in points a second
  CGFloat end() const { return to_; }
  CGFloat offset(double time) const;
  bool hasArrived(double time) const;
  void redirect(CGFloat end, CGFloat moved, double time);  // goes on from there, a distance away, and ends elsewhere
  void turnAt(CGFloat least, CGFloat greatest, double time);  // what has gone beyond an edge comes back to it

 private:
  enum class Way { eased, slowing, springing };
  double shareLeft(double time) const;  // of the way, unless it springs
  double velocity(double time) const;  // in points a second, unless it is eased
  CGFloat from_ = 0, to_ = 0;
  double start_ = 0, rate_ = 0, velocity_ = 0;  // the last: at the start, of what springs
  Way way_ = Way::eased;
};

}
