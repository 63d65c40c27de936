#include "Platform/UIKit/Layers/CABackdropLayer.h"

#include <algorithm>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"

void CABackdropLayer::setFilters(std::vector<CAFilter> filters) { change(filters_, std::move(filters)); }

void CABackdropLayer::willPaint(CGContext& context) {
  average_ = {0, 0, 0, 0};
  auto visible = bounds().intersection(context.clipBounds());
  if (std::ranges::find(filters_, CAFilter::averageColor) == filters_.end() || visible.isEmpty()) return;
  // Made smaller, the picture becomes averages of its parts.
  constexpr CGFloat parts = 8;
  auto picture = context.snapshot(visible, parts / std::max(visible.width(), visible.height()));
  double alpha = 0, red = 0, green = 0, blue = 0;
  for (auto pixel : picture->pixels()) {
    alpha += pixel >> 24;
    red += pixel >> 16 & 255;
    green += pixel >> 8 & 255;
    blue += pixel & 255;
  }
  if (alpha > 0) average_ = {red / alpha, green / alpha, blue / alpha, alpha / 255 / double(picture->pixels().size())};
}

void CABackdropLayer::draw(CGContext& context) {
  context.setFillColor(average_);
  context.fill(bounds());
}
