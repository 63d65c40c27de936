/*
 * Gives the offset as a formula of the time since the start, so nothing is added up from frame to
 * frame. Eased and slowing motions share one formula built on shareLeft(), while a spring has its
 * own. redirect() and turnAt() change a motion under way without a jump in its offset, apart from
 * the distance the caller asks for.
 */
#include "Platform/UIKit/ScrollMotion.h"

#include <algorithm>
#include <cmath>

#include "Platform/UIKit/Layers/CAAnimation.h"

namespace CorvinaKit {

namespace {
constexpr double durationOfSetting = 0.3, stiffness = 15;  // of a spring that doesn't swing, per second
constexpr CGFloat arrived = 0.5;
}

ScrollMotion ScrollMotion::setting(CGFloat from, CGFloat to, double time) {
  ScrollMotion motion;
  motion.from_ = from;
  motion.to_ = to;
  motion.start_ = time;
  return motion;
}
ScrollMotion ScrollMotion::fling(CGFloat from, CGFloat to, double time, double rate) {
  auto motion = setting(from, to, time);
  motion.way_ = Way::slowing;
  motion.rate_ = rate;
  return motion;
}
ScrollMotion ScrollMotion::spring(CGFloat from, CGFloat to, double time, double velocity) {
  auto motion = setting(from, to, time);
  motion.way_ = Way::springing;
  motion.velocity_ = velocity;
  return motion;
}

double ScrollMotion::shareLeft(double time) const {
  // With a rate of 0.998, about 37 percent of the way is left after 500 milliseconds.
  if (way_ == Way::slowing) return std::pow(rate_, (time - start_) * 1000);
  return 1 - CAMediaTimingFunction::easeInEaseOut().progress(std::min((time - start_) / durationOfSetting, 1.0));
}

CGFloat ScrollMotion::offset(double time) const {
  if (way_ != Way::springing) return to_ - (to_ - from_) * shareLeft(time);
  const auto seconds = time - start_, distance = from_ - to_;
  // At zero seconds this is from_, and its slope there is velocity_, so the spring takes over
  // smoothly from what came before.
  return to_ + (distance + (velocity_ + stiffness * distance) * seconds) * std::exp(-stiffness * seconds);
}

double ScrollMotion::velocity(double time) const {
  if (way_ == Way::slowing) return -std::log(rate_) * 1000 * (to_ - from_) * shareLeft(time);
  const auto seconds = time - start_, push = velocity_ + stiffness * (from_ - to_);
  return (velocity_ - stiffness * push * seconds) * std::exp(-stiffness * seconds);
}

bool ScrollMotion::hasArrived(double time) const {
  if (way_ == Way::eased) return time >= start_ + durationOfSetting;
  const bool isThere = std::abs(offset(time) - to_) < arrived;
  // A spring can pass its end at speed, so being near isn't enough; it must also be slower than
  // 7.5 points a second.
  return isThere && (way_ == Way::slowing || std::abs(velocity(time)) < stiffness * arrived);
}

void ScrollMotion::redirect(CGFloat end, CGFloat moved, double time) {
  const auto now = offset(time) + moved;
  if (way_ == Way::springing) {
    velocity_ = velocity(time);
    start_ = time;
    from_ = now;
  } else if (const auto part = shareLeft(time); part > 0) {
    // Solves offset(time) == now for from_, keeping start and rate. At 50 with half the way left
    // and a new end of 200, from_ becomes -100, and 200 - 300 * 0.5 is 50 again.
    from_ = end + (now - end) / part;
  }
  to_ = end;
}

void ScrollMotion::turnAt(CGFloat least, CGFloat greatest, double time) {
  const auto now = offset(time), edge = std::clamp(now, least, greatest);
  // Within the edges clamping changes nothing and the fling goes on; beyond them its speed passes
  // to the spring.
  if (way_ != Way::slowing || now == edge) return;
  *this = spring(now, edge, time, velocity(time));
}

}
