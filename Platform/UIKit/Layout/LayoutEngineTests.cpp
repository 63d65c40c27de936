/*
 * Lays out small view trees below a host of 320 by 128 and compares the resulting frames with
 * numbers worked out by hand. Text stands in for a label that wraps, Host lets a test change
 * things in the middle of a layout, and box and pin make views that the solver places. The fixture
 * sets up a new window and host for each test. Frames follow a change only with the next layout,
 * and a LogCapture has to exist before the layout it watches.
 */
#include "Platform/UIKit/Layout/LayoutEngine.h"

#include <gmock/gmock.h>

#include <cmath>
#include <functional>
#include <memory>
#include <vector>

#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Attribute = NSLayoutAttribute;

// A text of that length in lines 20 high, with its baseline 5 above their bottom.
class Text : public UIView {
 public:
  void init(CGFloat length) {
    UIView::init();
    length_ = length;
    setTranslatesAutoresizingMaskIntoConstraints(false);
  }
  void setLength(CGFloat length) {
    length_ = length;
    invalidateIntrinsicContentSize();
  }
  CGSize intrinsicContentSize() const override { return {length_, 20}; }
  // A length of 200 in a width of 110 needs ceil(200 / 110) = 2 lines, so 110 by 40. Even an empty
  // text takes one line.
  CGSize sizeThatFits(CGSize size) const override {
    return {std::min(length_, size.width), 20 * std::max(1.0, std::ceil(length_ / size.width))};
  }
  // In one line both baselines are the same; at 40 high the first lies at 15 and the last at 35.
  CGFloat firstBaselineFromTop() const override { return 15; }
  CGFloat lastBaselineFromBottom() const override { return 5; }

 private:
  CGFloat length_ = 0;
};

// Runs the hook before the base class lays out, so constraints changed in it count for the rest of
// the pass. layouts shows whether another layOut entered the view at all.
class Host : public UIView {
 public:
  std::function<void(Host&)> onLayout{};
  int layouts = 0;
  void layoutSubviews() override {
    ++layouts;
    if (onLayout) onLayout(*this);
    UIView::layoutSubviews();
  }
};

// Without the autoresizing mask, constraints place the box. The superview holds it too, so the
// result may be dropped.
Ref<UIView> box(UIView& superview) {
  auto box = make<UIView>();
  box->setTranslatesAutoresizingMaskIntoConstraints(false);
  superview.addSubview(box);
  return box;
}

void pin(UIView& view, UILayoutItem& to, CGFloat inset = 0) {
  NSLayoutConstraint::activate({view.leadingAnchor().constraintEqualTo(to.leadingAnchor(), inset),
                                view.trailingAnchor().constraintEqualTo(to.trailingAnchor(), -inset),
                                view.topAnchor().constraintEqualTo(to.topAnchor(), inset),
                                view.bottomAnchor().constraintEqualTo(to.bottomAnchor(), -inset)});
}

class LayoutEngineTests : public testing::Test {
 protected:
  void SetUp() override {
    resetUIKit();
    window = make<UIWindow>();
    host = make<Host>();
    // The host keeps its autoresizing mask, so this size is given to the solver and not solved
    // for.
    host->setFrame({0, 0, 320, 128});
    window->addSubview(host);
  }
  void layOut() { window->layoutIfNeeded(); }
  Ref<UIWindow> window;
  Ref<Host> host;
};
}

// Top 14 and height 90 put the bottom at 104, just within 128 - 24, but the centre at 59 instead
// of 64. Missing that by 5 costs least: moving the view down would miss both the top and the
// bottom limit by 5.
TEST_F(LayoutEngineTests, contradictorySetsMissAsLittleAsPossibleAndSaySoOnce) {
  auto view = box(*host);
  auto centered = view->centerYAnchor().constraintEqualTo(host->centerYAnchor());
  NSLayoutConstraint::activate({view->topAnchor().constraintEqualTo(host->topAnchor(), 14),
                                view->heightAnchor().constraintEqualToConstant(90), centered,
                                view->bottomAnchor().constraintLessThanOrEqualTo(host->bottomAnchor(), -24),
                                view->widthAnchor().constraintEqualToConstant(50)});
  LogCapture log;
  layOut();
  EXPECT_EQ(view->frame(), CGRect(0, 14, 50, 90));
  host->setNeedsLayout();
  layOut();
  EXPECT_EQ(log.lines().size(), 1u);
  centered->setActive(false);
  layOut();
  EXPECT_EQ(view->frame(), CGRect(0, 14, 50, 90));
}

// 200 + 10 + 200 is 90 too many for 320. At equal priority the second text gives way, gets 110 and
// wraps to two lines.
TEST_F(LayoutEngineTests, prioritiesAndOrderDecideWhoGivesWay) {
  auto first = make<Text>(200), second = make<Text>(200);
  host->addSubview(first);
  host->addSubview(second);
  NSLayoutConstraint::activate({first->leadingAnchor().constraintEqualTo(host->leadingAnchor()),
                                second->leadingAnchor().constraintEqualTo(first->trailingAnchor(), 10),
                                second->trailingAnchor().constraintEqualTo(host->trailingAnchor()),
                                first->topAnchor().constraintEqualTo(host->topAnchor()),
                                second->firstBaselineAnchor().constraintEqualTo(first->lastBaselineAnchor())});
  layOut();
  EXPECT_EQ(first->frame(), CGRect(0, 0, 200, 20));
  EXPECT_EQ(second->frame(), CGRect(210, 0, 110, 40));
  // Now the first text is cut to 110 and 40 high. Its last baseline lies at 35, so the second one,
  // with its first baseline at 15, starts at 20.
  second->setContentCompressionResistancePriority(751, UIAxis::horizontal);
  layOut();
  EXPECT_EQ(first->frame(), CGRect(0, 0, 110, 40));
  EXPECT_EQ(second->frame(), CGRect(120, 20, 200, 20));
  // Now there is room left over, and at equal hugging the second text stretches: 320 - 40 - 10 =
  // 270.
  first->setLength(40);
  second->setLength(50);
  layOut();
  EXPECT_EQ(first->frame(), CGRect(0, 0, 40, 20));
  EXPECT_EQ(second->frame(), CGRect(50, 0, 270, 20));
  // With the lower hugging the first text stretches instead, to 320 - 10 - 50 = 260.
  first->setContentHuggingPriority(249, UIAxis::horizontal);
  layOut();
  EXPECT_EQ(second->frame(), CGRect(270, 0, 50, 20));
}

// The hook turns wide on and raises the height from 10 to 20 while the host is being laid out; the
// frames must show both after that one pass.
TEST_F(LayoutEngineTests, changesDuringLayoutAreTakenUpInTheSamePass) {
  auto view = box(*host), below = box(*host);
  auto height = view->heightAnchor().constraintEqualToConstant(10);
  auto narrow = view->widthAnchor().constraintEqualToConstant(10),
       wide = view->widthAnchor().constraintEqualToConstant(100);
  NSLayoutConstraint::activate({height, below->topAnchor().constraintEqualTo(view->bottomAnchor()),
                                below->heightAnchor().constraintEqualToConstant(5),
                                below->widthAnchor().constraintEqualTo(view->widthAnchor(), 2)});
  host->onLayout = [&](Host&) {
    bool isWide = wide->isActive();
    wide->setActive(!isWide);
    narrow->setActive(isWide);
    height->setConstant(height->constant() + 10);
  };
  layOut();
  EXPECT_EQ(host->layouts, 1);
  EXPECT_EQ(view->frame(), CGRect(0, 0, 100, 20));
  EXPECT_EQ(below->frame(), CGRect(0, 20, 200, 5));
  // Entering the host again would run the hook, switch back to narrow and make the view 30 high.
  layOut();
  EXPECT_EQ(host->layouts, 1);
}

// Margins of 20 on either side leave the text 960, then 260. What inner inherits depends on where
// it lies in the host, so margins from the width of 1000 must not be logged as a contradiction at
// 300.
TEST_F(LayoutEngineTests, marginsOfAFormerWidthAreNoContradiction) {
  host->setLayoutMargins({0, 20, 0, 20});
  auto inner = box(*host);
  inner->setPreservesSuperviewLayoutMargins(true);
  pin(*inner, *host);
  auto text = box(*inner);
  const auto guide = inner->layoutMarginsGuide();
  NSLayoutConstraint::activate({text->leadingAnchor().constraintEqualTo(guide->leadingAnchor()),
                                text->trailingAnchor().constraintEqualTo(guide->trailingAnchor())});
  LogCapture log;
  for (const CGFloat width : {1000, 300}) {
    host->setFrame({0, 0, width, 100});
    layOut();
    EXPECT_EQ(text->frame().width(), width - 40);
  }
  EXPECT_THAT(log.lines(), testing::IsEmpty());
}

// The height is 20 plus what the view says of its baseline. At 35 it says 5, which asks for 25; at
// 25 it says 15, which asks for 35. Neither settles, so both are accepted as long as the layout
// ends and logs nothing.
TEST_F(LayoutEngineTests, aBaselineThatSwingsWithItsPlaceEndsSomewhere) {
  class Swing : public UIView {
   public:
    CGFloat lastBaselineFromBottom() const override { return bounds().height() < 30 ? 15 : 5; }
  };
  auto view = make<Swing>();
  view->setTranslatesAutoresizingMaskIntoConstraints(false);
  host->addSubview(view);
  auto baseline = view->lastBaselineAnchor().constraintEqualTo(host->topAnchor(), 20);
  NSLayoutConstraint::activate({view->topAnchor().constraintEqualTo(host->topAnchor()), baseline});
  LogCapture log;
  layOut();
  EXPECT_THAT(log.lines(), testing::IsEmpty());
  EXPECT_THAT(view->frame().height(), testing::AnyOf(25, 35));
  // 65 and 75 are both past the 30 where the view changes its answer, so 60 + 5 is the one
  // solution.
  baseline->setConstant(60);
  layOut();
  EXPECT_EQ(view->frame().height(), 65);
}

// inner changes its height from 10 to 30 in its own layout. The content within it and the
// neighbour below it must both follow without a second layOut.
TEST_F(LayoutEngineTests, aViewThatSizesItselfDuringItsLayoutMovesItsNeighboursInTheSamePass) {
  auto inner = make<Host>();
  inner->setTranslatesAutoresizingMaskIntoConstraints(false);
  host->addSubview(inner);
  auto below = box(*host), content = box(*inner);
  auto height = inner->heightAnchor().constraintEqualToConstant(10);
  NSLayoutConstraint::activate({height, below->topAnchor().constraintEqualTo(inner->bottomAnchor()),
                                content->heightAnchor().constraintEqualTo(inner->heightAnchor())});
  inner->onLayout = [&](Host&) { height->setConstant(30); };
  layOut();
  EXPECT_EQ(inner->frame().height(), 30);
  EXPECT_EQ(content->frame().height(), 30);
  EXPECT_EQ(below->frame().minY(), 30);
}

// The button resists at 1000, so the text gives way: 240 - 30 - 60 = 150, where 400 takes three
// lines, 60 high and 70 with the insets. With no width wished for, it stays in one line: 10 + 400
// + 10 + 60 + 10 = 490.
TEST_F(LayoutEngineTests, fittingSizeIsTheLeastThatCutsNothing) {
  auto cell = make<UIView>();
  auto text = make<Text>(400), button = make<Text>(60);
  cell->addSubview(text);
  cell->addSubview(button);
  button->setContentCompressionResistancePriority(1000, UIAxis::horizontal);
  NSLayoutConstraint::activate({text->leadingAnchor().constraintEqualTo(cell->leadingAnchor(), 10),
                                button->leadingAnchor().constraintEqualTo(text->trailingAnchor(), 10),
                                button->trailingAnchor().constraintEqualTo(cell->trailingAnchor(), -10),
                                text->topAnchor().constraintEqualTo(cell->topAnchor(), 5),
                                text->bottomAnchor().constraintEqualTo(cell->bottomAnchor(), -5),
                                button->centerYAnchor().constraintEqualTo(text->centerYAnchor())});
  EXPECT_EQ(cell->systemLayoutSizeFitting({240, 0}, 1000, 50), CGSize(240, 70));
  EXPECT_EQ(cell->systemLayoutSizeFitting({}), CGSize(490, 30));
  // The layout agrees with the measuring; the button is centred at 5 + 30 = 35 and so starts at
  // 25.
  cell->setFrame({0, 0, 240, 70});
  cell->layoutIfNeeded();
  EXPECT_EQ(text->frame(), CGRect(10, 5, 150, 60));
  EXPECT_EQ(button->frame(), CGRect(170, 25, 60, 20));

  // Inside other constraints, only its own count; a lone view goes by its content.
  host->addSubview(cell);
  cell->setTranslatesAutoresizingMaskIntoConstraints(false);
  // The host is 320 wide, yet the cell still answers for the 240 it is asked about.
  cell->widthAnchor().constraintEqualTo(host->widthAnchor())->setActive(true);
  EXPECT_EQ(cell->systemLayoutSizeFitting({240, 0}, 1000, 50), CGSize(240, 70));
  EXPECT_EQ(make<Text>(50)->systemLayoutSizeFitting({}), CGSize(50, 20));
  EXPECT_EQ(make<UIView>()->systemLayoutSizeFitting({}), CGSize());
}

// The box keeps its frame while its text is tied to the host's margin: 8 + 22 = 30 in the host is
// 10 within a box at 20. A margin of 18 makes that 20.
TEST_F(LayoutEngineTests, aConstraintFromOutsideMakesAHandPlacedBoxPartOfThePage) {
  auto placed = make<UIView>(CGRect(20, 30, 200, 50));
  auto text = make<Text>(30);
  placed->addSubview(text);
  host->addSubview(placed);
  text->topAnchor().constraintEqualTo(placed->topAnchor(), 4)->setActive(true);
  auto tie = text->leadingAnchor().constraintEqualTo(host->layoutMarginsGuide()->leadingAnchor(), 22);
  tie->setActive(true);
  layOut();
  EXPECT_EQ(text->frame(), CGRect(10, 4, 30, 20));
  host->setLayoutMargins({0, 18, 0, 0});
  layOut();
  EXPECT_EQ(text->frame().minX(), 20);
  // With the box at 0, the text's 18 + 22 = 40 in the host is 40 in the box as well.
  placed->setFrame({0, 0, 200, 50});
  layOut();
  EXPECT_EQ(text->frame().minX(), 40);
  EXPECT_EQ(placed->frame(), CGRect(0, 0, 200, 50));
  tie->setActive(false);
  layOut();
  EXPECT_EQ(text->frame(), CGRect(0, 4, 30, 20));
}

// crossing reaches out of the panel to the host and is turned off when the panel leaves; inner and
// width stay within it and remain active. So content keeps its width of 100 * 0.5 = 50 under the
// new superview but loses its 50 from the top.
TEST_F(LayoutEngineTests, aRemovedSubtreeKeepsOnlyItsOwnConstraints) {
  auto panel = box(*host), content = box(*panel);
  auto crossing = content->topAnchor().constraintEqualTo(host->topAnchor(), 50);
  auto inner = content->widthAnchor().constraintEqualTo(panel->widthAnchor(), 0.5);
  auto width = panel->widthAnchor().constraintEqualToConstant(100);
  NSLayoutConstraint::activate({crossing, inner, width});
  layOut();
  EXPECT_EQ(content->frame(), CGRect(0, 50, 50, 0));
  panel->removeFromSuperview();
  EXPECT_FALSE(crossing->isActive());
  EXPECT_TRUE(inner->isActive() && width->isActive());
  auto other = make<UIView>(CGRect(0, 0, 10, 10));
  window->addSubview(other);
  other->addSubview(panel);
  layOut();
  EXPECT_EQ(panel->frame().width(), 100);
  EXPECT_EQ(content->frame(), CGRect(0, 0, 50, 0));
}

// From the left, view covers 10 to 50, the guide 50 to 70, and middle starts at 100. Mirrored,
// view ends at 310 and starts at 270, the guide starts at 250, and middle ends at 220 and starts
// at 180. other is tied by left and stays at 10.
TEST_F(LayoutEngineTests, leadingFollowsTheReadingDirection) {
  auto view = box(*host), other = box(*host), middle = box(*host);
  auto guide = make<UILayoutGuide>();
  host->addLayoutGuide(guide);
  for (auto& each : {view, other, middle}) each->widthAnchor().constraintEqualToConstant(40)->setActive(true);
  NSLayoutConstraint::activate({view->leadingAnchor().constraintEqualTo(host->leadingAnchor(), 10),
                                other->leftAnchor().constraintEqualTo(host->leftAnchor(), 10),
                                guide->leadingAnchor().constraintEqualTo(view->trailingAnchor()),
                                guide->widthAnchor().constraintEqualToConstant(20),
                                middle->leadingAnchor().constraintEqualTo(guide->trailingAnchor(), 30)});
  layOut();
  EXPECT_EQ(view->frame().minX(), 10);
  EXPECT_EQ(middle->frame().minX(), 100);
  EXPECT_EQ(guide->layoutFrame().minX(), 50);
  window->setTraitOverrides({.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft});
  layOut();
  EXPECT_EQ(view->frame().minX(), 270);
  window->setTraitOverrides({});
  layOut();
  EXPECT_EQ(view->frame().minX(), 10);
  host->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  for (auto& each : {view, other, middle}) {
    each->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  }
  host->setNeedsLayout();
  layOut();
  EXPECT_EQ(view->frame().minX(), 270);
  EXPECT_EQ(other->frame().minX(), 10);
  EXPECT_EQ(middle->frame().minX(), 180);
  EXPECT_EQ(guide->layoutFrame().minX(), 250);
}

// Numbers that are none, infinite lengths and 300 nested boxes: the layout must end with a finite
// width, whichever that is.
TEST_F(LayoutEngineTests, strangeNumbersAndDeepTreesDoNoHarm) {
  LogCapture log;
  constexpr CGFloat none = std::nan("");
  auto view = box(*host);
  pin(*view, *host, none);
  view->widthAnchor().constraintEqualToConstant(INFINITY)->setActive(true);
  host->setFrame({0, 0, none, -INFINITY});
  layOut();
  host->setFrame({0, 0, 320, 128});
  auto parent = view;
  for (int i = 0; i < 300; ++i) {
    auto child = box(*parent);
    pin(*child, *parent, 0.1);
    parent = child;
  }
  layOut();
  EXPECT_TRUE(std::isfinite(parent->frame().width()));
}

// placed solves for its inside, then the host does, then placed again after a view has left.
// Whoever takes over must not rely on what was there in its last turn.
TEST_F(LayoutEngineTests, whoSolvesAgainKnowsWhoHasLeft) {
  auto placed = make<UIView>(CGRect(0, 0, 100, 100));
  host->addSubview(placed);
  box(*placed)->widthAnchor().constraintEqualToConstant(10)->setActive(true);
  layOut();
  placed->setTranslatesAutoresizingMaskIntoConstraints(false);  // now the host solves for its inside
  layOut();
  placed->subviews().front()->removeFromSuperview();
  placed->setTranslatesAutoresizingMaskIntoConstraints(true);
  placed->setFrame({0, 0, 50, 50});
  layOut();

  // A baseline leads into a stack that solves for itself.
  auto stack = make<UIStackView>(std::vector<Ref<UIView>>{make<Text>(30), make<Text>(40)});
  stack->setAxis(UIStackView::Axis::vertical);
  stack->setFrame({0, 50, 100, 40});
  host->addSubview(stack);
  auto text = make<Text>(50);
  host->addSubview(text);
  // The stack's first baseline is that of its first text, 50 + 15 = 65, so this text starts at 50.
  text->firstBaselineAnchor().constraintEqualTo(stack->firstBaselineAnchor())->setActive(true);
  layOut();
  EXPECT_EQ(text->frame(), CGRect(0, 50, 50, 20));
  // Takes away the view that the baseline led to; the next layout must still take up the new
  // length.
  stack->arrangedSubviews().front()->removeFromSuperview();
  text->setLength(60);
  layOut();
  EXPECT_EQ(text->frame().width(), 60);
}

}
