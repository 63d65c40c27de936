/*
 * Places a title by its first baseline and a subtitle one title line below, or lets a lone wide
 * title take both lines.
 */
#include "CorvinaStoreUI/Cells/CardTextLayout.h"

#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

CGFloat CardTextLayout::layout(const CGRect& in, const UIView& container) const {
  auto& label = *title.label;
  const bool isAlone = subtitle->text().value_or("").empty();
  label.setNumberOfLines(isAlone && label.intrinsicContentSize().width > in.width() ? 2 : 1);
  const auto space =
      title.space.value(container.traitCollection(), Dimension::defaultRoundingRule, useLanguageAwareScaling);
  const auto height = label.sizeThatFits(in.size).height;
  // The space reaches from the top of the area to the first baseline: from 42 with a space of 20
  // and a baseline 15 into the label, the frame starts at 47 and the baseline is at 62.
  label.setFrame({in.minX(), in.minY() + space - label.firstBaselineFromTop(), in.width(), height});
  const auto titleBaseline = label.frame().maxY() - label.lastBaselineFromBottom();
  // Two lines mean that the subtitle is empty, so its old frame can stay. A short lone title goes
  // on and still counts the empty line, which keeps artwork below at the same height.
  if (label.numberOfLines() == 2) return titleBaseline;

  const auto baseline = titleBaseline + label.font()->lineHeight() + label.font()->leading();
  const auto size = subtitle->sizeThatFits(in.size);
  const auto top = baseline + subtitle->lastBaselineFromBottom() - size.height;
  subtitle->setFrame({in.minX(), top, in.width(), size.height});
  return baseline;
}

}
