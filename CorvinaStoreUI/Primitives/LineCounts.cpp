#include "CorvinaStoreUI/Primitives/LineCounts.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace CorvinaStoreUI {

static int wholeLines(CGFloat lines) {  // none for a negative number and for 0 / 0
  return std::isnan(lines) ? 0 : int(std::clamp<CGFloat>(lines, 0, std::numeric_limits<int>::max()));
}

int linesFitting(CGFloat height, CGFloat lineHeight) { return wholeLines(height / lineHeight); }

int linesTaken(CGFloat height, CGFloat lineHeight) {
  return height > 0 ? wholeLines(std::max(std::round((height - lineHeight) / lineHeight), 0.0) + 1) : 0;
}

}
