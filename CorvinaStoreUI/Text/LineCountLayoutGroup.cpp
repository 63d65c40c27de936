/*
 * Keeps labels in order of falling priority and hands them to shareLines, together with
 * linesNeeded as the way to measure a text.
 */
#include "CorvinaStoreUI/Text/LineCountLayoutGroup.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/LineCounts.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

// Measures with endless height, so that only the limit cuts the text. The height is rounded up to
// whole pixels before it is turned into lines.
static int linesNeeded(const UILabel& label, CGFloat width, int limit) {
  const NSStringDrawingContext context{.maximumNumberOfLines = limit, .wrapsForTruncationMode = limit != 1};
  const auto height = measuredRect(label, {width, std::numeric_limits<CGFloat>::max()}, context).height();
  const auto pixels = roundedToScaleOf(height, label, FloatingPointRoundingRule::awayFromZero);
  return linesTaken(pixels, label.font()->lineHeight());
}

void LineCountLayoutGroup::addLabel(Ref<UILabel> label, int maxLineCount, int sharingPriority) {
  items_.push_back({std::move(label), maxLineCount, sharingPriority});
  // Sorted at each addition, so layout can take the order as given. The sort is stable: labels of
  // equal priority stay in the order they were added.
  std::ranges::stable_sort(items_, std::greater(), &Item::sharingPriority);
}

void LineCountLayoutGroup::layout(CGSize size) const {
  std::vector<LineShare> shares;
  for (const auto& item : items_) shares.push_back({item.label, item.maxLineCount});
  shareLines(shares, totalLineCount_, size, linesNeeded);
}

}
