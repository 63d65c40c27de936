#include "CorvinaStoreUI/Text/LineCountLayoutGroup.h"

#include <algorithm>
#include <functional>
#include <limits>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/LineCounts.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaStoreUI {

static int linesNeeded(const UILabel& label, CGFloat width, int limit) {
  const NSStringDrawingContext context{.maximumNumberOfLines = limit, .wrapsForTruncationMode = limit != 1};
  const auto height = measuredRect(label, {width, std::numeric_limits<CGFloat>::max()}, context).height();
  const auto pixels = roundedToScaleOf(height, label, FloatingPointRoundingRule::awayFromZero);
  return std::min(linesTaken(pixels, label.font()->lineHeight()), limit);
}

void LineCountLayoutGroup::addLabel(Ref<UILabel> label, int maxLineCount, int sharingPriority) {
  items_.push_back({std::move(label), maxLineCount, sharingPriority});
  std::ranges::stable_sort(items_, std::greater(), &Item::sharingPriority);
}

void LineCountLayoutGroup::layout(CGSize size) const {
  auto linesLeft = totalLineCount_;
  auto heightLeft = size.height;
  for (const auto& [label, maxLineCount, priority] : items_) {
    const auto lineHeight = label->font()->lineHeight();
    const auto count = std::min({maxLineCount, linesLeft, linesFitting(heightLeft, lineHeight)});
    const auto width = size.width < epsilon ? label->bounds().width() : size.width;
    const auto lines = count > 0 ? linesNeeded(*label, width, count) : 0;
    label->setNumberOfLines(lines);
    linesLeft -= lines;
    heightLeft -= lineHeight * lines;
  }
}

}
