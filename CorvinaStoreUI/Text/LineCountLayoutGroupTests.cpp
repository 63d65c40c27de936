/*
 * Shares three lines between two labels and checks the line counts that layout leaves on them, for
 * long and short texts and for ample, scarce, negative and endless room.
 */
#include "CorvinaStoreUI/Text/LineCountLayoutGroup.h"

#include <gmock/gmock.h>

#include <limits>

#include "AppFamily/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(LineCountLayoutGroup, servesTheMoreImportantLabelsFirst) {
  resetFamily();
  const std::string longText = "A text of many words that never fits on one or two or three short lines", word = "One";
  const auto endless = std::numeric_limits<CGFloat>::max();
  struct Case {
    const char* name;
    std::string first, second;
    CGSize size;  // the height in lines
    int firstLines, secondLines;
  };
  // The important label may take two lines and the other three, of three in all. A long first text
  // leaves one; a single word takes one and leaves two.
  const Case cases[] = {
      {"what the first leaves", longText, longText, {100, 5}, 2, 1},
      {"a short text passes its lines on", word, longText, {100, 5}, 1, 2},
      {"room for one line", longText, longText, {100, 1.5}, 1, 0},
      {"no room", longText, longText, {100, 0.5}, 0, 0},
      {"less than no room", longText, longText, {100, -3}, 0, 0},
      {"endless room", longText, longText, {100, endless}, 2, 1},
      {"the labels' own width", longText, longText, {0, 5}, 1, 2},
  };
  for (const auto& [name, first, second, size, firstLines, secondLines] : cases) {
    SCOPED_TRACE(name);
    // These widths matter in the row with width 0: at 1000 the long text needs one line, which
    // leaves two.
    const auto important = make<UILabel>(CGRect(0, 0, 1000, 20)), other = make<UILabel>(CGRect(0, 0, 100, 20));
    important->setText(first);
    other->setText(second);
    LineCountLayoutGroup group(3);
    // The less important label is added first, so the order of adding can't pass for the priority.
    group.addLabel(other, 3, 1);
    group.addLabel(important, 2, 2);
    // Endless height is not multiplied, as it would overflow to infinity.
    group.layout({size.width, size.height * (size.height < endless ? important->font()->lineHeight() : 1)});
    EXPECT_EQ(important->numberOfLines(), firstLines);
    EXPECT_EQ(other->numberOfLines(), secondLines);
  }
}

}
}
