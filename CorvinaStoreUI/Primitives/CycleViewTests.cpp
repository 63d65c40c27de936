/*
 * Runs a cycle of 200 by 50 in a window and lets real time pass on the main run loop. Frames tell
 * where a view will end up, while the presentation layer tells where it is on screen in the middle
 * of an animation. The last test is about a mirrored container instead and counts red rows in a
 * painted picture.
 */
#include "CorvinaStoreUI/Primitives/CycleView.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Primitives/MirroredViewContainer.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::UnorderedElementsAre;

struct CycleViewTest : testing::Test {
  CycleViewTest() {
    resetFamily();
    window = make<UIWindow>(CGRect(0, 0, 200, 200));
    cycle = make<CycleView>();
    cycle->setFrame({0, 0, 200, 50});
    window->addSubview(cycle);
    window->setHidden(false);
    // Hosted in the order a, b, c, on which the slide directions depend. The insets leave 200 - 10
    // - 20 = 170 by 50 - 5 - 5 = 40, placed at (10, 5).
    for (const auto& view : {a, b, c}) cycle->host(view, {5, 10, 5, 20}, UIRectEdge::none);
    wait(0);
  }
  ~CycleViewTest() override { resetFamily(); }
  void wait(double seconds) { RunLoop::main().run(seconds); }
  // The view's own frame already has its final value while the slide is still running.
  static CGFloat yOnScreen(const Ref<UIView>& view) { return view->layer()->presentation()->frame().minY(); }

  Ref<UIWindow> window{};
  Ref<CycleView> cycle{};
  Ref<UIView> a = make<UIView>(), b = make<UIView>(), c = make<UIView>();
  int completions = 0;
  Block completion = [this] { ++completions; };
};

TEST_F(CycleViewTest, slidesInTheOrderOfHosting) {
  cycle->show(a, completion);
  EXPECT_EQ(cycle->currentView(), a);
  EXPECT_EQ(a->frame(), CGRect(10, 5, 170, 40));
  EXPECT_EQ(a->layer()->presentation()->opacity(), 0);
  wait(0.3);
  EXPECT_EQ(completions, 1);
  cycle->show(c, completion);
  // c was hosted after a, so it starts just below the cycle, whose height is 50.
  EXPECT_EQ(yOnScreen(c), 50);
  // Half of the 0.3 seconds: c is on its way up and a is leaving at the top.
  wait(0.15);
  EXPECT_GT(yOnScreen(c), 5);
  EXPECT_LT(yOnScreen(c), 50);
  EXPECT_LT(yOnScreen(a), 5);
  wait(0.2);
  EXPECT_THAT(cycle->subviews(), ElementsAre(c));
  EXPECT_EQ(c->frame(), CGRect(10, 5, 170, 40));
  cycle->show(a);
  // a comes back from above, with its lower edge at 0 and a height of 40.
  EXPECT_EQ(yOnScreen(a), -40);
  cycle->show(make<UIView>(), completion);
  EXPECT_EQ(completions, 3) << "a view that isn't hosted only completes";
}

TEST_F(CycleViewTest, showsTheNextWhenOneIsHidden) {
  // Hosted views begin hidden, so each has to be shown once before it can take another's place. c
  // is current at the end.
  for (const auto& view : {b, a, c}) cycle->show(view);
  EXPECT_EQ(cycle->hide(c), b);
  // c is no longer current, so this completes at once and chooses nothing.
  EXPECT_EQ(cycle->hide(c, completion), nullptr);
  EXPECT_EQ(completions, 1);
  EXPECT_EQ(cycle->hide(b), a);
  // Lets the slides end, so that the fade of a is the one animation left to watch.
  wait(1);
  EXPECT_EQ(cycle->hide(a, completion), nullptr);
  EXPECT_EQ(cycle->currentView(), nullptr);
  wait(0.15);
  EXPECT_THAT(cycle->subviews(), ElementsAre(a)) << "still fading";
  wait(0.2);
  EXPECT_THAT(cycle->subviews(), ElementsAre());
  EXPECT_EQ(completions, 2);
}

TEST_F(CycleViewTest, keepsTheCurrentViewAfterQuickSwitching) {
  const CGRect place{10, 5, 170, 40};
  cycle->show(a);
  wait(1);
  cycle->show(b);
  wait(0.1);
  cycle->show(a);
  wait(0.1);
  cycle->show(b);
  wait(0.15);
  // Counted from the first show of b, the slides end at about 0.3, 0.4 and 0.5 seconds, and this
  // is 0.35. The first was to remove a, which has been placed anew since and so must stay.
  EXPECT_THAT(cycle->subviews(), UnorderedElementsAre(a, b)) << "the first slide has ended, the last has not";
  wait(1);
  EXPECT_THAT(cycle->subviews(), ElementsAre(b));
  EXPECT_EQ(b->frame(), place);

  // Hiding a just marks it, which leaves no visible view when b is hidden, so b fades out. Showing
  // b again within that fade must cancel its removal and bring its alpha back.
  cycle->hide(a);
  cycle->hide(b);
  wait(0.1);
  cycle->show(b);
  wait(1);
  EXPECT_THAT(cycle->subviews(), ElementsAre(b));
  EXPECT_EQ(b->frame(), place);
  EXPECT_EQ(b->alpha(), 1);
}

TEST(MirroredViewContainer, drawsItsContentUpsideDownBesideIt) {
  resetFamily();
  const auto content = make<UIView>(), stripe = make<UIView>(CGRect(0, 0, 100, 10));
  stripe->setBackgroundColor(UIColor::red());
  content->addSubview(stripe);
  // Gives the number of red rows and the first of them, read at the middle of each row. The same
  // content goes into a new container and window at each call.
  const auto redRows = [&](MirroredView::Direction direction, MirrorHeight height) {
    const auto view = make<MirroredViewContainer<UIView>>(content, direction, height);
    view->setFrame({0, 0, 100, 150});
    const auto window = make<UIWindow>(view->frame());
    window->addSubview(view);
    window->setHidden(false);
    RunLoop::main().turn();
    const Painting painting("mirror", window->bounds().size, [&](CGContext& context) { window->paint(context); });
    std::vector<int> rows;
    for (int y = 0; y < 150; ++y)
      if (isNear(painting.color({50, y + 0.5}), UIColor::red()->cgColor())) rows.push_back(y);
    window->setHidden(true);
    return std::pair(rows.size(), rows.front());
  };
  using Kind = MirrorHeight::Kind;
  using Direction = MirroredView::Direction;
  // Without a mirror just the stripe's own 10 rows are red.
  EXPECT_EQ(redRows(Direction::down, {Kind::points, 0}), std::pair(10ul, 0));
  // The mirrored stripe adds another 10 rows, and the content stays at the top.
  EXPECT_EQ(redRows(Direction::down, {Kind::points, 75}), std::pair(20ul, 0));
  // 0.75 of the width of 100 is 75 points again, but now the mirror lies above the content. The
  // stripes meet near the middle, so the first red row is far down.
  EXPECT_EQ(redRows(Direction::up, {Kind::fractionOfWidth, 0.75}), std::pair(19ul, 66));
  resetFamily();
}

}
}
