/*
 * Checks the stack's frames and measured sizes with boxes of fixed size, then the automatic
 * margins and the aspect ratio from the same folder. The stack tests change one stack step by
 * step, so each expectation builds on the settings and boxes that stand above it in its test.
 */
#include "CorvinaStoreUI/Primitives/StackView.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Primitives/IdiomSpecificAspectRatio.h"
#include "CorvinaStoreUI/Primitives/SizeClassAutoMarginView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;

// Answers with its own size whatever it is offered, so limits seen in the frames come from the
// stack.
struct Box : UIView {
  CGSize size{};
  CGFloat descent = 0;
  CGSize sizeThatFits(CGSize) const override { return size; }
  CGFloat lastBaselineFromBottom() const override { return descent; }
};

struct StackViewTest : testing::Test {
  // The expected numbers rest on this width of 300 and height of 44 until a test sets another
  // frame.
  Ref<StackView> stack = make<StackView>(CGRect(0, 0, 300, 44));
  Ref<Box> add(CGSize size, CGFloat descent = 0) {
    const auto box = make<Box>();
    box->size = size;
    box->descent = descent;
    stack->addSubview(box);
    return box;
  }
  std::vector<CGRect> frames() {
    // Frames are only current after a layout; the stack's setters have merely asked for one.
    stack->layoutIfNeeded();
    std::vector<CGRect> frames;
    for (const auto& view : stack->visibleSubviews()) frames.push_back(view->frame());
    return frames;
  }
};

TEST_F(StackViewTest, makesARowInReadingDirection) {
  add({50, 20}), add({70, 60});
  add({10, 10})->setHidden(true);
  add({80, 20});
  stack->setSpacing(10);
  // The hidden box leaves no gap: 50 + 10 = 60, then 60 + 70 + 10 = 140. Fill makes each box 44
  // high.
  EXPECT_THAT(frames(), ElementsAre(CGRect(0, 0, 50, 44), CGRect(60, 0, 70, 44), CGRect(140, 0, 80, 44)));
  stack->setDistribution(StackView::Distribution::equalSpacing);
  stack->setAlignment(StackView::Alignment::center);
  // Equal spacing overrides the 10: 300 - 200 leaves 100, so two gaps of 50. Centred, a height of
  // 20 starts at (44 - 20) / 2 = 12, while the 60 is cut to 44 and starts at 0.
  EXPECT_THAT(frames(), ElementsAre(CGRect(0, 12, 50, 20), CGRect(100, 0, 70, 44), CGRect(220, 12, 80, 20)));
  stack->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  stack->setDistribution(std::nullopt);
  stack->setAlignment(StackView::Alignment::trailing);
  // Back to gaps of 10, counted from the right: 300 - 50 = 250, 300 - 60 - 70 = 170, 300 - 140 -
  // 80 = 80.
  EXPECT_THAT(frames(), ElementsAre(CGRect(250, 24, 50, 20), CGRect(170, 0, 70, 44), CGRect(80, 24, 80, 20)));
}

TEST_F(StackViewTest, makesAColumn) {
  stack->setFrame({0, 0, 100, 300});
  stack->setAxis(StackView::Axis::vertical);
  stack->setDistribution(StackView::Distribution::equalSpacing);
  stack->setAlignment(StackView::Alignment::trailing);
  add({50, 100}), add({200, 40});
  // The width of 200 is cut to 100. The heights leave 300 - 140 = 160 for the one gap, so the
  // second box starts at 260.
  EXPECT_THAT(frames(), ElementsAre(CGRect(50, 0, 50, 100), CGRect(0, 260, 100, 40)));
}

TEST_F(StackViewTest, putsLastBaselinesOnItsBottomEdge) {
  add({50, 20}, 5), add({50, 30}, 8);
  stack->setAlignment(StackView::Alignment::lastBaseline);
  // 44 - 20 + 5 = 29 and 44 - 30 + 8 = 22: both baselines lie at 44, and the boxes reach below it.
  EXPECT_THAT(frames(), ElementsAre(CGRect(0, 29, 50, 20), CGRect(50, 22, 50, 30)));
  // Above the baselines stand 15 and 22, and the larger one counts.
  EXPECT_EQ(stack->sizeThatFits({300, 44}), CGSize(100, 22));
  stack->setFrame({0, 0, 100, 22});
  EXPECT_THAT(frames(), ElementsAre(CGRect(0, 7, 50, 20), CGRect(50, 0, 50, 30)));
  stack->setAxis(StackView::Axis::vertical);
  // Baselines play no part across a column, so the full heights add up to 20 + 30.
  EXPECT_EQ(stack->sizeThatFits({300, 44}), CGSize(50, 50));
}

TEST_F(StackViewTest, isAsLargeAsWhatItShows) {
  EXPECT_EQ(stack->sizeThatFits({300, 44}), CGSize());
  add({50, 20}), add({0, 30});
  stack->setSpacing(10);
  // The box without width adds no spacing, and fill takes the offered 44 instead of the 30 that
  // the boxes need.
  EXPECT_EQ(stack->sizeThatFits({300, 44}), CGSize(50, 44));
  stack->setAlignment(StackView::Alignment::center);
  EXPECT_EQ(stack->sizeThatFits({300, 44}), CGSize(50, 30));
}

TEST(SizeClassAutoMarginView, settlesWithTheMarginsOfItsWidth) {
  const auto view = make<SizeClassAutoMarginView>(CGRect(0, 0, 1816, 50));
  view->layoutIfNeeded();
  EXPECT_EQ(view->layoutMargins(), (UIEdgeInsets{0, 100, 0, 100}));
  view->setLayoutMargins({});
  view->layoutIfNeeded();
  EXPECT_EQ(view->layoutMargins(), UIEdgeInsets()) << "only a new width changes them";
}

TEST(IdiomSpecificAspectRatio, fitsAndCovers) {
  const IdiomSpecificAspectRatio wide{16, 9}, flat{16, 0};
  EXPECT_EQ(wide.fittingSize(320, 320), CGSize(320, 180));
  EXPECT_NEAR(wide.fillingSize(320, 320).width, 568.9, 0.05);
  // A ratio with a height part of 0 gives a width of 0 and keeps the height, where a plain
  // division would have no finite result.
  EXPECT_EQ(flat.fittingSize(320, 100), CGSize(0, 100));
  EXPECT_EQ(wide.description(), "16:9");
}

}
}
