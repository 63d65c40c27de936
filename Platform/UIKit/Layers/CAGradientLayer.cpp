/*
 * Paints a gradient across the layer's bounds, cut to its rounded corners. Setters go through
 * change, so a new value marks the layer for display.
 */
#include "Platform/UIKit/Layers/CAGradientLayer.h"

#include <cmath>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

std::vector<Ref<UIColor>> CAGradientLayer::colors() const { return colors_; }
void CAGradientLayer::setColors(std::vector<Ref<UIColor>> colors) { change(colors_, std::move(colors)); }
std::vector<CGFloat> CAGradientLayer::locations() const { return locations_; }
void CAGradientLayer::setLocations(std::vector<CGFloat> locations) { change(locations_, std::move(locations)); }
void CAGradientLayer::setStartPoint(CGPoint point) { change(startPoint_, point); }
void CAGradientLayer::setEndPoint(CGPoint point) { change(endPoint_, point); }
void CAGradientLayer::setType(CAGradientLayerType type) { change(type_, type); }

void CAGradientLayer::draw(CGContext& context) {
  CGGradient gradient{.locations = locations_};
  // A missing colour becomes a transparent one instead of being left out, which keeps the colours
  // in step with the locations.
  for (auto& color : colors_) gradient.colors.push_back(color ? color->cgColor() : CGColor{0, 0, 0, 0});
  auto bounds = this->bounds();
  // Start and end are given as shares of the bounds: (0.5, 1) in bounds of 200 by 100 at zero is
  // (100, 100).
  auto place = [&](CGPoint point) {
    return CGPoint{bounds.minX() + point.x * bounds.width(), bounds.minY() + point.y * bounds.height()};
  };
  auto start = place(startPoint_), end = place(endPoint_);
  // Saved so that the clip for the corners doesn't outlast this gradient.
  context.saveGState();
  const auto radius = cornerRadius();
  context.clip(bounds, {radius, radius, radius, radius}, cornerCurve());
  if (type_ == CAGradientLayerType::axial) {
    context.drawLinearGradient(gradient, start, end);
  } else {
    // The end point gives a radius for each axis, so the rings can be ellipses around the start.
    context.drawRadialGradient(gradient, start, {std::abs(end.x - start.x), std::abs(end.y - start.y)});
  }
  context.restoreGState();
}

}
