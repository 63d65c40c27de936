/*
 * Both layouts walk down the labels with a running baseline that starts at the top of the
 * rectangle. A label that is left out doesn't move it, so its space goes too. The fixed layout
 * measures to the last baseline of a label, while the wrapping one measures to the first and keeps
 * count of the height left.
 */
#include "CorvinaStoreUI/Text/LabelLayouts.h"

#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Text/TextMeasurement.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

CGFloat FixedSpaceLabelLayout::layout(const CGRect& in, const UIView& container) const {
  const auto traits = container.traitCollection();
  auto baseline = in.minY();
  for (const auto& [label, space, hideIfEmpty, hideIfNumberOfLinesIsZero] : labelAttributes) {
    const auto size = label->sizeThatFits(in.size);
    // The label is neither hidden nor moved; it keeps its old frame.
    if (hideIfEmpty && (size.width <= 0 || size.height <= 0)) continue;
    const auto below = label->lastBaselineFromBottom();
    baseline += space.value(traits, Dimension::defaultRoundingRule, useLanguageAwareScaling);
    // With the baseline at 130, a height of 20 and 4 below the last baseline, the frame runs from
    // 114 to 134.
    label->setFrame({in.minX(), baseline + below - size.height, in.width(), size.height});
  }
  return baseline;
}

CGFloat WrappingLabelLayout::layout(const CGRect& in, const UIView& container) const {
  const auto traits = container.traitCollection();
  auto baseline = in.minY(), heightLeft = in.height();
  for (const auto& [label, space, hideIfEmpty, hideIfNumberOfLinesIsZero] : labelAttributes) {
    const int lines = label->numberOfLines();
    if (hideIfNumberOfLinesIsZero && lines == 0) {
      label->setHidden(true);
      continue;
    }
    const NSStringDrawingContext context{.maximumNumberOfLines = lines, .wrapsForTruncationMode = lines != 1};
    const auto size = roundedToScaleOf(measuredRect(*label, {in.width(), heightLeft}, context).size, *label,
                                       FloatingPointRoundingRule::awayFromZero);
    // Too tall for the height left counts as empty. A label that may not be left out is placed all
    // the same, and heightLeft can then fall below zero.
    const bool isEmpty = size.width <= 0 || size.height <= 0 || heightLeft < size.height;
    // Also shows a label again that an earlier pass hid.
    label->setHidden(hideIfEmpty && isEmpty);
    if (label->isHidden()) continue;
    label->sizeThatFits(in.size);  // a label has the baselines of the width that it was last asked for
    const auto top = roundedToScaleOf(baseline + space.value(traits) - label->firstBaselineFromTop(), *label);
    label->setFrame({in.minX(), top, in.width(), size.height});
    // Read back from the frame, so that the rounding of top is carried into the next distance.
    baseline = label->frame().maxY() - label->lastBaselineFromBottom();
    heightLeft -= size.height;
  }
  return baseline;
}

}
