/*
 * Lays out stacks in a window and compares the frames of their views with fixed numbers. The
 * fixture keeps one stack and a list of views; frames() sizes that stack, lays the window out and
 * returns where the views are, in the order of the list and not of the stack. Later tests instead
 * compare two ways to the same state, follow a hiding animation on screen, and let callbacks drop
 * the stack midway.
 */
#include "Platform/UIKit/Layout/UIStackView.h"

#include <gmock/gmock.h>

#include <random>
#include <vector>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/LayoutEngine.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Axis = UIStackView::Axis;
using Alignment = UIStackView::Alignment;
using Distribution = UIStackView::Distribution;

class Content : public UIView {
 public:
  void init(CGSize size, CGFloat baseline = 0) {
    UIView::init();
    size_ = size;
    baseline_ = baseline;
  }
  CGSize intrinsicContentSize() const override { return size_; }
  CGFloat firstBaselineFromTop() const override { return baseline_; }
  // A view 30 high with its baseline 20 from the top has its last one 10 from the bottom. Without
  // a baseline the top and bottom edges stand in for the two.
  CGFloat lastBaselineFromBottom() const override { return baseline_ > 0 ? size_.height - baseline_ : 0; }

 private:
  CGSize size_{};
  CGFloat baseline_ = 0;
};

class UIStackViewTests : public testing::Test {
 protected:
  void SetUp() override {
    resetUIKit();
    window = make<UIWindow>();
    window->setHidden(false);
    stack = make<UIStackView>();
    window->addSubview(stack);
  }
  void fill(const std::vector<CGSize>& sizes) {
    views.clear();
    for (auto size : sizes) views.push_back(make<Content>(size));
    stack->setArrangedSubviews(views);
  }
  std::vector<CGRect> frames(CGSize size) {
    stack->setFrame({{}, size});
    window->layoutIfNeeded();
    std::vector<CGRect> frames;
    for (const auto& view : views) frames.push_back(view->frame());
    return frames;
  }
  Ref<UIWindow> window;
  Ref<UIStackView> stack;
  std::vector<Ref<UIView>> views;
};
using Frames = std::vector<CGRect>;
}

TEST_F(UIStackViewTests, distributesAlongItsAxis) {
  fill({{50, 20}, {60, 20}, {70, 20}});
  stack->setSpacing(10);
  stack->setAlignment(Alignment::leading);
  struct Case {
    Distribution distribution{};
    CGFloat width = 0;
    Frames frames{};
  };
  // One stack goes through all cases, so each also checks the change from the one before. With
  // fill the last view takes what is left, 300 - 130 = 170, or loses what is missing. Equal
  // centring puts the middle centre halfway between 25 and 265, at 145, and so the view at 115.
  for (const auto& [distribution, width, expected] :
       std::vector<Case>{{Distribution::fill, 300, {{0, 0, 50, 20}, {60, 0, 60, 20}, {130, 0, 170, 20}}},
                         {Distribution::fill, 150, {{0, 0, 50, 20}, {60, 0, 60, 20}, {130, 0, 20, 20}}},
                         {Distribution::fillEqually, 320, {{0, 0, 100, 20}, {110, 0, 100, 20}, {220, 0, 100, 20}}},
                         {Distribution::equalSpacing, 300, {{0, 0, 50, 20}, {110, 0, 60, 20}, {230, 0, 70, 20}}},
                         {Distribution::equalSpacing, 150, {{0, 0, 50, 20}, {60, 0, 60, 20}, {130, 0, 20, 20}}},
                         {Distribution::equalCentering, 300, {{0, 0, 50, 20}, {115, 0, 60, 20}, {230, 0, 70, 20}}}}) {
    SCOPED_TRACE(testing::Message() << int(distribution) << " in " << width);
    stack->setDistribution(distribution);
    EXPECT_EQ(frames({width, 40}), expected);
  }
  stack->setDistribution(Distribution::equalSpacing);
  EXPECT_EQ(stack->systemLayoutSizeFitting({}), CGSize(200, 20));
  // From right to left each x becomes 300 - x - width, so the first view goes to 250.
  stack->setSemanticContentAttribute(UIView::SemanticContentAttribute::forceRightToLeft);
  EXPECT_EQ(frames({300, 40}), (Frames{{250, 0, 50, 20}, {130, 0, 60, 20}, {0, 0, 70, 20}}));
}

TEST_F(UIStackViewTests, alignsAcross) {
  fill({{10, 10}, {10, 30}});
  struct Case {
    Alignment alignment{};
    Frames frames{};
  };
  for (const auto& [alignment, expected] :
       std::vector<Case>{{Alignment::fill, {{0, 0, 10, 40}, {10, 0, 10, 40}}},
                         {Alignment::top, {{0, 0, 10, 10}, {10, 0, 10, 30}}},
                         {Alignment::center, {{0, 15, 10, 10}, {10, 5, 10, 30}}},
                         {Alignment::bottom, {{0, 30, 10, 10}, {10, 10, 10, 30}}}}) {
    SCOPED_TRACE(int(alignment));
    stack->setAlignment(alignment);
    EXPECT_EQ(frames({20, 40}), expected);
    EXPECT_EQ(stack->systemLayoutSizeFitting({}), CGSize(20, 30));
  }
  views = {make<Content>(CGSize(10, 10), 8), make<Content>(CGSize(10, 30), 20)};
  stack->setArrangedSubviews(views);
  stack->setAlignment(Alignment::firstBaseline);
  // The deeper baseline, 20, belongs to the view at the top edge and draws the first view down by
  // 20 - 8 = 12.
  EXPECT_EQ(frames({20, 40}), (Frames{{0, 12, 10, 10}, {10, 0, 10, 30}}));
  // Only first baselines are shared here, so for the last one the taller view answers.
  EXPECT_EQ(stack->viewForLastBaselineLayout(), views[1]);
  stack->setAxis(Axis::vertical);
  // In a column, alignment to a baseline acts as leading, and the last view takes the rest of the
  // height.
  EXPECT_EQ(frames({20, 50}), (Frames{{0, 0, 10, 10}, {0, 10, 10, 40}}));
}

TEST_F(UIStackViewTests, spacesByRuleBaselineAndMargins) {
  views = {make<Content>(CGSize(10, 10), 8), make<Content>(CGSize(10, 10), 8), make<Content>(CGSize(10, 10), 8)};
  stack->setArrangedSubviews(views);
  stack->setAxis(Axis::vertical);
  stack->setSpacing(UIStackView::spacingUseSystem);
  stack->setCustomSpacing(20, *views[1]);
  stack->setDirectionalLayoutMargins({5, 3, 5, 0});
  stack->setLayoutMarginsRelativeArrangement(true);
  // The gap after the first view is the system's 8 and after the second its own 20: 5 + 10 + 8 =
  // 23, then 23 + 10 + 20 = 53.
  EXPECT_EQ(frames({13, 68}), (Frames{{3, 5, 10, 10}, {3, 23, 10, 10}, {3, 53, 10, 10}}));
  stack->setBaselineRelativeArrangement(true);
  // The system's gap drops to 0, and 20 between baselines leaves only 10 between the edges.
  EXPECT_EQ(frames({13, 50}), (Frames{{3, 5, 10, 10}, {3, 15, 10, 10}, {3, 35, 10, 10}}));

  // A required constraint between two of them wins; a view that leaves takes its place with it.
  views[2]->topAnchor().constraintEqualTo(views[1]->bottomAnchor(), 1)->setActive(true);
  EXPECT_EQ(frames({13, 50})[2].minY(), 26);
  views[1]->removeFromSuperview();
  EXPECT_EQ(stack->arrangedSubviews().size(), 2u);
  // Neither the required constraint nor the spacing of 20 outlives the removal, so the third view
  // follows the first at 5 + 10.
  EXPECT_EQ(frames({13, 50})[2].minY(), 15);
}

TEST_F(UIStackViewTests, aThousandViewsStayCheap) {
  fill(std::vector<CGSize>(1'000, {50, 10}));
  stack->setAxis(Axis::vertical);
  auto placed = frames({400, 20'000});
  EXPECT_EQ(placed[998], CGRect(0, 9'980, 400, 10));
  EXPECT_EQ(placed[999], CGRect(0, 9'990, 400, 10'010));
}

// Whatever changes, solving on from the last answer ends where solving from the start does.
TEST_F(UIStackViewTests, manyChangesEndWhereANewStartDoes) {
  std::minstd_rand random(3);
  auto below = [&](int limit) { return int(random() % limit); };
  auto page = make<UIView>(CGRect(0, 0, 400, 800));
  window->addSubview(page);
  std::vector<Ref<UIStackView>> stacks;
  // Each stack after the first goes into one with a smaller index, so the nesting cannot close a
  // ring.
  for (int i = 0; i < 5; ++i) {
    auto stack = make<UIStackView>(Axis(i % 2), Alignment(below(5)), below(9));
    (i == 0 ? page->addSubview(stack) : stacks[below(i)]->addArrangedSubview(stack));
    stacks.push_back(stack);
  }
  stacks[0]->setTranslatesAutoresizingMaskIntoConstraints(false);
  auto width = stacks[0]->widthAnchor().constraintEqualToConstant(300);
  width->setActive(true);
  for (int i = 0; i < 12; ++i) {
    views.push_back(make<Content>(CGSize(10 + below(120), 10 + below(30)), 9));
    stacks[below(5)]->addArrangedSubview(views.back());
  }
  for (int step = 0; step < 300; ++step) {
    SCOPED_TRACE(step);
    auto& view = views[below(12)];
    auto& stack = stacks[below(5)];
    switch (below(6)) {
      case 0:
        view->setHidden(!view->isHidden());
        break;
      case 1:
        stack->setSpacing(below(12));
        break;
      case 2:
        width->setConstant(100 + below(300));
        break;
      case 3:
        stack->setAlignment(Alignment(below(5)));
        break;
      case 4:
        // Priorities from 245 to 254 lie around the usual 250, so ties occur as well as clear
        // winners.
        view->setContentHuggingPriority(245 + below(10), UIAxis::both);
        break;
      default:
        stack->insertArrangedSubview(view, below(4));
    }
    // The fixture's own stack is empty here, so the size does not matter; the call serves to lay
    // the window out and read the views.
    auto changed = frames({});
    LayoutEngine::solving(*page).startAnew();
    // Nothing has changed since the last layout, so the page has to be marked for the new answer
    // to reach the frames.
    page->setNeedsLayout();
    auto anew = frames({});
    for (std::size_t i = 0; i < views.size(); ++i) EXPECT_EQ(changed[i], anew[i]) << i;
  }
}

TEST_F(UIStackViewTests, aHiddenViewHoldsTheStackOpenOnNeitherAxis) {
  fill({{50, 20}, {60, 90}, {70, 20}});
  stack->setSpacing(10);
  auto page = make<UIView>(CGRect(0, 0, 400, 400));
  window->addSubview(page);
  page->addSubview(stack);
  stack->setTranslatesAutoresizingMaskIntoConstraints(false);
  window->layoutIfNeeded();
  EXPECT_EQ(stack->frame(), CGRect(0, 0, 200, 90));
  // No layout is asked for after this: the frames below are already final because the stack has
  // the layout done before the block ends.
  UIView::animate(1, [&] { views[1]->setHidden(true); });
  EXPECT_TRUE(views[1]->isHidden());
  EXPECT_EQ(stack->frame(), CGRect(0, 0, 130, 20));
  EXPECT_EQ(views[2]->frame().minX(), 60);
  EXPECT_EQ(views[1]->frame().minX(), 50);
  EXPECT_EQ(views[1]->frame().size, CGSize(0, 20));
  // What is on screen still shows the state before the hiding, and reaches the new one as the
  // animation runs its second.
  auto onScreen = [&](int index) { return views[index]->layer()->presentation(); };
  EXPECT_FALSE(onScreen(1)->isHidden());
  EXPECT_EQ(onScreen(1)->frame().width(), 60);
  EXPECT_EQ(onScreen(2)->frame().minX(), 130);
  RunLoop::main().run(1.1);
  EXPECT_TRUE(onScreen(1)->isHidden());
  EXPECT_EQ(onScreen(2)->frame().minX(), 60);
  views[1]->setHidden(false);
  window->layoutIfNeeded();
  EXPECT_EQ(stack->frame(), CGRect(0, 0, 200, 90));
}

TEST_F(UIStackViewTests, callbacksMayTakeViewsOutAndDropTheStack) {
  class Restless : public UIView {
   public:
    void didMoveToSuperview() override {
      // Removal calls this again without a superview, and the check ends the round there.
      if (superview()) removeFromSuperview();
    }
  };
  stack->addArrangedSubview(make<Restless>());
  EXPECT_TRUE(stack->arrangedSubviews().empty());

  class Row : public UIView {
   public:
    Block onLayout{};
    void layoutSubviews() override {
      // The action is taken out before it runs, so it runs once even if it brings on another
      // layout.
      if (auto action = std::exchange(onLayout, nullptr)) action();
    }
  };
  auto row = make<Row>();
  stack->addArrangedSubview(row);
  window->layoutIfNeeded();
  // Marked again after the layout, so that the one setSubviewHidden runs before hiding reaches
  // onLayout and drops the stack in the middle of the change.
  row->setNeedsLayout();
  row->onLayout = [&] { std::exchange(stack, nullptr)->removeFromSuperview(); };
  UIView::animate(1, [&] { std::exchange(row, nullptr)->setHidden(true); });
  EXPECT_FALSE(stack);
}

}
