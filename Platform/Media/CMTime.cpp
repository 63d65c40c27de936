/*
 * Converts between seconds and whole ticks of a timescale, with NaN for what is indefinite.
 */
#include "Platform/Media/CMTime.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace CorvinaKit {

CMTime CMTime::fromSeconds(double seconds, std::int32_t preferredTimescale) {
  if (!std::isfinite(seconds)) return {.isIndefinite = true};
  const auto timescale = std::max(preferredTimescale, 1);
  constexpr double limit = 9.2e18;  // just inside of what the value can hold
  // 1.5 s at 600 ticks a second become 900. The clamp is needed because converting a double that
  // doesn't fit is undefined.
  return {static_cast<std::int64_t>(std::clamp(std::round(seconds * timescale), -limit, limit)), timescale};
}

double CMTime::seconds() const {
  if (isIndefinite || timescale == 0) return std::numeric_limits<double>::quiet_NaN();
  return static_cast<double>(value) / timescale;
}

}
