/*
 * Rounds, insets and combines plain values without keeping any state. The roundings for an
 * environment or a size end in the one for traits, which settles the scale.
 */
#include "CorvinaStoreUI/Primitives/Geometry.h"

#include <algorithm>

#include "AppFamily/KestrelUI/DisplayScale.h"
#include "Platform/UIKit/UITraitEnvironment.h"

namespace CorvinaKit::CorvinaStoreUI {

CGSize rounded(CGSize size, FloatingPointRoundingRule rule) {
  return {rounded(size.width, rule), rounded(size.height, rule)};
}

CGFloat roundedToScaleOf(CGFloat value, const UITraitCollection& traits, FloatingPointRoundingRule rule) {
  return roundedToScale(value, safeDisplayScale(traits), rule);
}
CGFloat roundedToScaleOf(CGFloat value, const UITraitEnvironment& environment, FloatingPointRoundingRule rule) {
  return roundedToScaleOf(value, environment.traitCollection(), rule);
}
CGSize roundedToScaleOf(CGSize size, const UITraitEnvironment& environment, FloatingPointRoundingRule rule) {
  // Read once, so that both lengths are rounded for the same display.
  const auto traits = environment.traitCollection();
  return {roundedToScaleOf(size.width, traits, rule), roundedToScaleOf(size.height, traits, rule)};
}

bool surrounds(const CGRect& area, CGPoint point) {
  return point.x > area.minX() && point.x < area.maxX() && point.y > area.minY() && point.y < area.maxY();
}

CGRect rectContaining(std::initializer_list<CGPoint> points) {
  // Taking the extremes of an empty range is undefined, hence the early return.
  if (points.size() == 0) return {};
  const auto [left, right] = std::ranges::minmax(points, {}, &CGPoint::x);
  const auto [top, bottom] = std::ranges::minmax(points, {}, &CGPoint::y);
  return {left.x, top.y, right.x - left.x, bottom.y - top.y};
}

// Insets first, then moves the origin into the bound, then cuts the size to the room left. In a
// bound of 50 × 50, {-10, 0, 100, 50} with 5 off top and bottom becomes {-10, 5, 100, 40} and ends
// as {0, 5, 50, 40}.
CGRect inset(const CGRect& rect, const UIEdgeInsets& by, const CGRect& clampedTo) {
  const auto inner = rect.inset(by);
  const CGFloat x = std::max(inner.minX(), clampedTo.minX()), y = std::max(inner.minY(), clampedTo.minY());
  // An origin beyond the far edge leaves negative room: 50 - 70 = -20 becomes 0.
  return {x, y, std::max(0.0, std::min(clampedTo.maxX() - x, inner.width())),
          std::max(0.0, std::min(clampedTo.maxY() - y, inner.height()))};
}

CGSize operator+(CGSize left, CGSize right) { return {left.width + right.width, left.height + right.height}; }
CGSize sizeByModifying(CGSize size, CGFloat width, CGFloat height) { return size + CGSize{width, height}; }
// Negative, so that adding it to a size shrinks that: insets of 1, 2, 3, 4 from the top
// anticlockwise give -6 and -4.
CGSize sizeAdjustment(const UIEdgeInsets& insets, UIAxis along) {
  const bool horizontal = along == UIAxis::horizontal || along == UIAxis::both;
  const bool vertical = along == UIAxis::vertical || along == UIAxis::both;
  return {horizontal ? -(insets.left + insets.right) : 0, vertical ? -(insets.top + insets.bottom) : 0};
}

}
