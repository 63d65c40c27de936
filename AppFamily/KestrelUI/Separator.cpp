/*
 * Places a line one device pixel thick along the top or bottom edge of a rectangle, inside it.
 */
#include "AppFamily/KestrelUI/Separator.h"

#include "AppFamily/KestrelUI/DisplayScale.h"

namespace CorvinaKit::KestrelUI {

CGFloat Separator::thickness(const UITraitCollection& traits) { return 1 / safeDisplayScale(traits); }

CGRect Separator::frame(CGRect forBoundingRect, const UITraitCollection& traits) const {
  const CGFloat height = thickness(traits);
  // The height is taken off at the bottom, or the line would lie just outside.
  const CGFloat y = position == Position::top ? forBoundingRect.minY() : forBoundingRect.maxY() - height;
  return {forBoundingRect.minX(), y, forBoundingRect.width(), height};
}

}
