/*
 * Lays out a title, a summary of up to two lines and a caption, and compares their baselines with
 * the spaces asked for. The fixture builds the labels anew for each test. The helpers work out
 * baselines from the frames, so the value that a layout returns is checked against where the
 * labels really stand.
 */
#include "CorvinaStoreUI/Text/LabelLayouts.h"

#include <gtest/gtest.h>

#include "AppFamily/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct LabelLayoutsTest : testing::Test {
  LabelLayoutsTest() {
    resetFamily();
    container = make<UIView>();
    title = label("Title"), summary = label("A summary that is far too long to be shown on one line of this width");
    summary->setNumberOfLines(2);
    caption = label("Caption");
  }
  ~LabelLayoutsTest() override { resetFamily(); }
  static Ref<UILabel> label(const std::string& text) {
    const auto label = make<UILabel>();
    label->setText(text);
    return label;
  }
  // Depends on the width that the label was last asked for, so it has to be called after the
  // layout.
  static CGFloat firstBaseline(const Ref<UILabel>& label) {
    return label->frame().minY() + label->firstBaselineFromTop();
  }
  static CGFloat lastBaseline(const Ref<UILabel>& label) {
    return label->frame().maxY() - label->lastBaselineFromBottom();
  }
  // The top at 100 and a space of 30 put the three last baselines of the fixed layout at 130, 160
  // and 190.
  const CGRect rect{10, 100, 200, 300};
  const Dimension space{30, UIFontTextStyle::body};
  Ref<UIView> container{};
  Ref<UILabel> title{}, summary{}, caption{};
};

TEST_F(LabelLayoutsTest, fixedSpacesLieBetweenLastBaselines) {
  const FixedSpaceLabelLayout layout{{{title, space}, {summary, space}, {caption, space, true}}};
  EXPECT_DOUBLE_EQ(layout.layout(rect, *container), 190);
  EXPECT_DOUBLE_EQ(lastBaseline(title), 130);
  EXPECT_DOUBLE_EQ(lastBaseline(summary), 160);
  EXPECT_DOUBLE_EQ(lastBaseline(caption), 190);
  // Shows that the summary did wrap, so the 160 above holds for a label of two lines.
  EXPECT_GT(summary->frame().height(), 1.5 * title->frame().height());
  EXPECT_EQ(caption->frame().width(), 200);
  const auto place = caption->frame();
  // The caption may be left out when empty, so the end falls back by its space from 190 to 160,
  // while its frame and visibility stay.
  caption->setText("");
  EXPECT_DOUBLE_EQ(layout.layout(rect, *container), 160);
  EXPECT_EQ(caption->frame(), place);
  EXPECT_FALSE(caption->isHidden());
  // Without labels the answer is the top of the rectangle.
  EXPECT_EQ(FixedSpaceLabelLayout().layout(rect, *container), 100);
}

TEST_F(LabelLayoutsTest, wrappedTextsKeepTheirDistance) {
  const WrappingLabelLayout layout{{{title, space}, {summary, space, true}, {caption, space, true, true}}};
  const auto end = layout.layout(rect, *container);
  // Tops are rounded to the scale of the screen, hence the tolerance.
  EXPECT_NEAR(firstBaseline(title), 130, 0.5);
  EXPECT_NEAR(firstBaseline(summary), lastBaseline(title) + 30, 0.5);
  EXPECT_NEAR(firstBaseline(caption), lastBaseline(summary) + 30, 0.5);
  EXPECT_EQ(end, lastBaseline(caption));

  // Each label now goes for a reason of its own: the summary has no text, the caption no lines.
  // That leaves the title's baseline as the end.
  summary->setText("");
  caption->setNumberOfLines(0);
  EXPECT_EQ(layout.layout(rect, *container), lastBaseline(title));
  EXPECT_TRUE(summary->isHidden());
  EXPECT_TRUE(caption->isHidden());
  // A label hidden by one pass must come back in the next once it has text.
  summary->setText("Back again");
  layout.layout(rect, *container);
  EXPECT_FALSE(summary->isHidden());
}

TEST_F(LabelLayoutsTest, aTallFirstLineDoesntMoveTheLastBaseline) {
  AttributedString text("Sea and those who cross it in small boats");
  // Only the first three characters are large, so the first line is taller than the second and the
  // two baselines can't be worked out from one line height.
  text.addAttribute(NSAttributedStringKey::font, UIFont::systemFont(40), {0, 3});
  summary->setAttributedText(make<NSAttributedString>(text));
  WrappingLabelLayout{{{summary, space}, {caption, space}}}.layout(rect, *container);
  summary->sizeThatFits(rect.size);  // a label has the baselines of the width that it was last asked for
  EXPECT_NEAR(firstBaseline(caption), lastBaseline(summary) + 30, 0.5);
}

TEST_F(LabelLayoutsTest, onlyLabelsThatMayBeLeftOutHaveToFit) {
  const auto line = title->sizeThatFits({}).height;
  const WrappingLabelLayout layout{{{title, space}, {summary, space, true}, {caption, space}}};
  // The title takes one line and leaves half a line. The summary doesn't fit and may go; the
  // caption doesn't fit either but has to stay.
  layout.layout({0, 0, 200, 1.5 * line}, *container);
  EXPECT_FALSE(title->isHidden());
  EXPECT_TRUE(summary->isHidden());
  EXPECT_FALSE(caption->isHidden());
}

}
}
