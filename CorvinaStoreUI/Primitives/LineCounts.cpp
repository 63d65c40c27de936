#include "CorvinaStoreUI/Primitives/LineCounts.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

static int wholeLines(CGFloat lines) {  // none for a negative number and for 0 / 0
  return std::isnan(lines) ? 0 : int(std::clamp<CGFloat>(lines, 0, std::numeric_limits<int>::max()));
}

int linesFitting(CGFloat height, CGFloat lineHeight) { return wholeLines(height / lineHeight); }

int linesTaken(CGFloat height, CGFloat lineHeight) {
  return height > 0 ? wholeLines(std::max(std::round((height - lineHeight) / lineHeight), 0.0) + 1) : 0;
}

void shareLines(const std::vector<LineShare>& labels, int linesLeft, CGSize size,
                const std::function<int(const UILabel&, CGFloat, int)>& linesNeeded) {
  for (const auto& [label, maxLineCount] : labels) {
    const auto lineHeight = label->font()->lineHeight();
    const auto limit = std::min({maxLineCount, linesLeft, linesFitting(size.height, lineHeight)});
    const auto width = size.width < epsilon ? label->bounds().width() : size.width;
    const auto lines = limit > 0 ? std::min(linesNeeded(*label, width, limit), limit) : 0;
    label->setNumberOfLines(lines);
    linesLeft -= lines;
    size.height -= lineHeight * lines;
  }
}

}
