/*
 * Fills its bounds with the average colour of what was painted behind it, which willPaint has to
 * pick up before draw uses it.
 */
#include "Platform/UIKit/Layers/CABackdropLayer.h"

#include <algorithm>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"

namespace CorvinaKit {

void CABackdropLayer::setFilters(std::vector<CAFilter> filters) { change(filters_, std::move(filters)); }

void CABackdropLayer::willPaint(CGContext& context) {
  average_ = {0, 0, 0, 0};
  auto visible = bounds().intersection(context.clipBounds());
  if (std::ranges::find(filters_, CAFilter::averageColor) == filters_.end() || visible.isEmpty()) return;
  // Made smaller, the picture becomes averages of its parts.
  constexpr CGFloat parts = 8;
  // An area of 400 by 200 is taken at scale 0.02, as 8 by 4 pixels; it isn't empty here, so the
  // divisor is above zero.
  average_ = context.snapshot(visible, parts / std::max(visible.width(), visible.height()))->averageColor();
}

void CABackdropLayer::draw(CGContext& context) {
  context.setFillColor(average_);
  context.fill(bounds());
}

}
