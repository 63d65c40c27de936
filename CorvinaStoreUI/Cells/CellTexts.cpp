/*
 * Turns optional texts into what a label shows or a voice reads, and centres a stack of labels.
 * Missing input gives a missing answer throughout.
 */
#include "CorvinaStoreUI/Cells/CellTexts.h"

#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {

std::optional<std::string> joinedLines(const std::optional<std::vector<std::string>>& lines) {
  // A list without lines becomes an empty text, not a missing one; firstLine answers none for it.
  return lines ? std::optional(joined(*lines, "\n")) : std::nullopt;
}

std::optional<std::string> firstLine(const std::optional<std::vector<std::string>>& lines) {
  return lines && !lines->empty() ? std::optional(lines->front()) : std::nullopt;
}

std::optional<std::string> spokenTexts(const std::vector<std::optional<std::string>>& texts) {
  std::vector<std::string> spoken;
  for (const auto& text : texts)
    if (text && !text->empty()) spoken.push_back(*text);
  // Soup, an empty text and Oats give "Soup, Oats", with no comma for the gap.
  return spoken.empty() ? std::nullopt : std::optional(joined(spoken, ", "));
}

bool isTextLarge(const UITraitCollection& traits) {
  return traits.preferredContentSizeCategory >= UIContentSizeCategory::extraExtraExtraLarge;
}

CGRect layoutCentred(const std::vector<FixedSpaceLabelLayout::Attributes>& labels, const CGRect& in,
                     const UIView& container, CGFloat heightBelow) {
  const CGRect area{in.minX(), in.minY(), in.width(), in.height() - heightBelow};
  WrappingLabelLayout{labels}.layout(area, container);
  CGRect texts;
  // The first visible frame replaces the empty one; uniting with that could drag in the origin.
  for (const auto& [label, space, hideIfEmpty, hideIfNumberOfLinesIsZero] : labels)
    if (!label->isHidden()) texts = texts.isEmpty() ? label->frame() : texts.united(label->frame());
  // With 100 points from 0 and 20 left below, the middle is 40; texts from 0 to 30 have theirs at
  // 15 and move down by 25.
  const auto down = roundToViewScale(area.midY() - texts.midY(), container);
  for (const auto& [label, space, hideIfEmpty, hideIfNumberOfLinesIsZero] : labels)
    label->setFrame(label->frame().offsetBy(0, down));
  return texts.offsetBy(0, down);
}

}
