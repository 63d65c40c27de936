/*
 * Rounds lengths to whole numbers or to whole pixels of a given scale.
 */
#include "Platform/Graphics/Rounding.h"

#include <cmath>

namespace CorvinaKit {

CGFloat rounded(CGFloat value, FloatingPointRoundingRule rule) {
  switch (rule) {
    case FloatingPointRoundingRule::toNearestOrAwayFromZero:
      return std::round(value);
    case FloatingPointRoundingRule::toNearestOrEven:
      return std::rint(value);
    case FloatingPointRoundingRule::up:
      return std::ceil(value);
    case FloatingPointRoundingRule::down:
      return std::floor(value);
    case FloatingPointRoundingRule::towardZero:
      return std::trunc(value);
    case FloatingPointRoundingRule::awayFromZero:
      // Looks at the sign bit, so that a negative zero keeps its sign.
      return std::signbit(value) ? std::floor(value) : std::ceil(value);
  }
  return value;
}

CGFloat pixelsIn(CGFloat length, CGFloat scale, FloatingPointRoundingRule rule) {
  constexpr CGFloat imprecision = 1e-6;
  // A product that misses a whole number by less than a millionth counts as that number. Otherwise
  // 3.0000000001 pixels would become 4 when rounding up.
  const auto pixels = length * scale, nearest = std::round(pixels);
  return std::abs(pixels - nearest) < imprecision ? nearest : rounded(pixels, rule);
}

CGFloat roundedToScale(CGFloat value, CGFloat scale, FloatingPointRoundingRule rule) {
  return pixelsIn(value, scale, rule) / scale;
}

}
