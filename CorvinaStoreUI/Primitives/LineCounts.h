// Turns heights into numbers of lines and shares lines among labels. Numbers are never below 0, and within what a label
// takes.
#pragma once

#include <functional>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UILabel;

namespace CorvinaStoreUI {

int linesFitting(CGFloat height, CGFloat lineHeight);  // whole ones
int linesTaken(CGFloat byTextOfHeight, CGFloat lineHeight);  // at least 1 if there is any text

struct LineShare {
  Ref<UILabel> label{};
  int maxLineCount = 0;
};
// Sets the line limit of each label; those that come first take theirs first. One that gets no line has limit 0, which
// the toolkit takes for none: hide it. Without a width each label is measured as wide as it is.
void shareLines(const std::vector<LineShare>& labels, int totalLineCount, CGSize in,
                const std::function<int(const UILabel& label, CGFloat width, int limit)>& linesNeeded);

}

}
