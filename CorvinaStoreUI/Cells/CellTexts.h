// What cells do with the texts of their items.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Text/LabelLayouts.h"

namespace CorvinaKit::CorvinaStoreUI {

std::optional<std::string> joinedLines(const std::optional<std::vector<std::string>>& lines);  // one below the other
std::optional<std::string> firstLine(const std::optional<std::vector<std::string>>& lines);  // for labels of one line
// What is read out of a cell that has several texts. None if all are missing or empty.
std::optional<std::string> spokenTexts(const std::vector<std::optional<std::string>>& texts);
bool isTextLarge(const UITraitCollection& traits);  // so that narrow columns would break its words
// One below the other, together in the middle of that height; some of it may be left for what follows them. Labels that
// don't fit are hidden. Answers their frame.
CGRect layoutCentred(const std::vector<FixedSpaceLabelLayout::Attributes>& labels, const CGRect& in,
                     const UIView& container, CGFloat heightBelow = 0);

}
