/*
 * Draws an arrow with a shape layer and puts it at the edge of a popover that faces the anchor.
 * The outline is set once, pointing up; place moves and turns the whole view, so the path can stay
 * as it is.
 */
#include "Platform/UIKit/Controllers/PopoverArrow.h"

#include <algorithm>
#include <numbers>

#include "Platform/UIKit/Layers/CAShapeLayer.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat width = 22;

// Upwards, with a soft foot and tip. It stays open at the foot.
CGPath outline() {
  constexpr auto middle = width / 2, height = PopoverArrow::length, foot = 6.0, tip = 2.5;
  CGPath path;
  path.move({0, height});
  path.addCurve({middle - tip, 1}, {foot, height}, {middle - tip - 2, 3});
  path.addCurve({middle + tip, 1}, {middle - 1, -0.3}, {middle + 1, -0.3});
  path.addCurve({width, height}, {middle + tip + 2, 3}, {width - foot, height});
  return path;
}
}

void PopoverArrow::init() {
  UIView::init(CGRect(0, 0, width, length));
  setUserInteractionEnabled(false);
  as<CAShapeLayer>(layer())->setPath(outline());
}
Ref<CALayer> PopoverArrow::makeLayer() { return make<CAShapeLayer>(); }

void PopoverArrow::setColors(Ref<UIColor> fill, Ref<UIColor> border) {
  const auto shape = as<CAShapeLayer>(layer());
  shape->setFillColor(std::move(fill));
  shape->setStrokeColor(std::move(border));
  shape->setLineWidth(hairline(*this));
}

void PopoverArrow::place(const CGRect& popover, CGFloat cornerRadius, const CGRect& anchor) {
  const auto border = hairline(*this);
  const auto within = [&](CGFloat middle, CGFloat from, CGFloat to) {  // the straight part of an edge
    const auto margin = cornerRadius + width / 2;
    // With a radius of 13 the margin is 24, so on an edge from 100 to 300 the arrow's middle stays
    // between 124 and 276. On an edge too short for that, max keeps the upper bound from falling
    // below the lower, as clamp requires.
    return std::clamp(middle, from + margin, std::max(from + margin, to - margin));
  };
  const auto x = within(anchor.midX(), popover.minX(), popover.maxX());
  const auto y = within(anchor.midY(), popover.minY(), popover.maxY());
  // The view turns about its center, half its length from the foot. With a border of 0.5 the
  // center lies 3.5 outside, so the foot reaches 0.5 into the popover.
  const auto outside = length / 2 - border;
  const auto stand = [&](CGPoint center, double quarterTurns) {
    setCenter(center);
    setTransform(CGAffineTransform::rotation(quarterTurns * std::numbers::pi / 2));
    return true;
  };
  // The first side that fits wins, so an anchor both above and to the right counts as above.
  const bool isBeside = anchor.maxY() <= popover.minY()   ? stand({x, popover.minY() - outside}, 0)
                        : anchor.minX() >= popover.maxX() ? stand({popover.maxX() + outside, y}, 1)
                        : anchor.minY() >= popover.maxY() ? stand({x, popover.maxY() + outside}, 2)
                        : anchor.maxX() <= popover.minX() ? stand({popover.minX() - outside, y}, 3)
                                                          : false;
  setHidden(!isBeside);
}

}
