/*
 * Checks view animations by running the main run loop for set times and comparing the presentation
 * layer, which shows what is on screen, with the view's own values, which jump to their targets at
 * once. Linear curves make the expected values in between easy to work out. Completions write to a
 * log, so their order and the turn they arrive on can be checked too. The last tests count painted
 * frames and cover property animators.
 */
#include "Platform/UIKit/UIViewAnimation.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
using Options = UIViewAnimationOptions;

// Gives each test a visible window with a 100 by 100 view in its corner. UIKit's shared state is
// reset before and after, so nothing leaks between tests, and wait(0) lets the first turn pass
// before anything is animated.
class UIViewAnimationTest : public testing::Test {
 protected:
  UIViewAnimationTest() {
    resetUIKit();
    window = make<UIWindow>(CGRect(0, 0, 300, 600));
    window->setHidden(false);
    view = make<UIView>(CGRect(0, 0, 100, 100));
    window->addSubview(view);
    wait(0);
  }
  ~UIViewAnimationTest() override { resetUIKit(); }
  void wait(double seconds) { RunLoop::main().run(seconds); }
  CGRect frameOnScreen() { return view->layer()->presentation()->frame(); }
  double alphaOnScreen() { return view->layer()->presentation()->opacity(); }
  // Logs the name when the completion runs and adds " interrupted" if it is told that the
  // animation did not finish.
  UIView::Completion note(std::string name) {
    return [this, name = std::move(name)](bool finished) { log.push_back(name + (finished ? "" : " interrupted")); };
  }
  Ref<UIWindow> window{};
  Ref<UIView> view{};
  std::vector<std::string> log{};
};

TEST_F(UIViewAnimationTest, overlappingAnimationsNeverJump) {
  UIView::animate(
      1, 0, Options::curveLinear, [&] { view->setAlpha(0); }, note("out"));
  EXPECT_EQ(view->alpha(), 0);
  EXPECT_EQ(alphaOnScreen(), 1);
  wait(0.5);
  EXPECT_DOUBLE_EQ(alphaOnScreen(), 0.5);
  UIView::animate(
      1, 0, Options::curveLinear, [&] { view->setAlpha(1); }, note("in"));
  // Overlapping animations add up as fading offsets to the new value 1. Now that is 1 + 0.5 - 1 =
  // 0.5; after 0.25 seconds 1 + 0.25 - 0.75, and after 0.5 seconds 1 + 0 - 0.5, so it stays at
  // 0.5. Once the first has run out, the second alone moves it: 1 - 0.25 = 0.75.
  EXPECT_DOUBLE_EQ(alphaOnScreen(), 0.5);
  wait(0.25);
  EXPECT_DOUBLE_EQ(alphaOnScreen(), 0.5);
  wait(0.25);
  EXPECT_DOUBLE_EQ(alphaOnScreen(), 0.5);
  EXPECT_THAT(log, ElementsAre("out"));
  wait(0.25);
  EXPECT_DOUBLE_EQ(alphaOnScreen(), 0.75);
  wait(5);
  EXPECT_EQ(alphaOnScreen(), 1);
  EXPECT_THAT(log, ElementsAre("out", "in"));
}

TEST_F(UIViewAnimationTest, completionsAlwaysComeOnALaterTurn) {
  auto loose = make<UIView>();
  UIView::animate(
      0, [&] { view->setAlpha(0.5); }, note("no duration"));
  UIView::animate(
      1, [] {}, note("no change"));
  UIView::animate(
      1, [&] { loose->setAlpha(0); }, note("no window"));
  UIView::performWithoutAnimation([&] {
    UIView::animate(
        1,
        [&] {
          view->setFrame({50, 0, 100, 100});
        },
        note("switched off"));
    EXPECT_EQ(UIView::inheritedAnimationDuration(), 0);
  });
  // Even blocks that take no time must not call back from inside animate. The two without
  // animation complete on the next turn, while an empty block and a view without a window still
  // wait out their full second.
  EXPECT_THAT(log, IsEmpty());
  EXPECT_EQ(frameOnScreen().minX(), 50);
  EXPECT_EQ(alphaOnScreen(), 0.5);
  wait(0);
  EXPECT_THAT(log, ElementsAre("no duration", "switched off"));
  wait(1);
  EXPECT_THAT(log, ElementsAre("no duration", "switched off", "no change", "no window"));
}

TEST_F(UIViewAnimationTest, blocksNestWithTheirOwnTimes) {
  UIView::animate(2, 0, Options::curveLinear, [&] {
    EXPECT_EQ(UIView::inheritedAnimationDuration(), 2);
    view->setCenter({150, 50});
    UIView::animate(1, 1, Options::curveLinear, [&] {
      EXPECT_EQ(UIView::inheritedAnimationDuration(), 1);
      view->setAlpha(0);
    });
    // A block of no duration and performWithoutAnimation both take effect at once inside the
    // two-second block, as the presentation shows right after it.
    UIView::animate(0, [&] { view->setCornerRadius(5); });
    UIView::performWithoutAnimation([&] { view->setBackgroundColor(UIColor::red()); });
    // Hiding and showing again inside the block must not stop the move and the fade, which are
    // checked below.
    view->setHidden(true);
    view->setHidden(false);
  });
  EXPECT_EQ(view->layer()->presentation()->cornerRadius(), 5);
  EXPECT_EQ(view->layer()->presentation()->backgroundColor(), UIColor::red());
  wait(1);
  // Half of the outer two seconds has moved the view from 0 to 50. The inner fade has just used up
  // its delay of 1, so it starts from full opacity and is halfway 0.5 seconds later.
  EXPECT_DOUBLE_EQ(frameOnScreen().minX(), 50);
  EXPECT_EQ(alphaOnScreen(), 1);
  wait(0.5);
  EXPECT_DOUBLE_EQ(alphaOnScreen(), 0.5);
}

TEST_F(UIViewAnimationTest, coloursStartFromWhatTheyWereAndNothingIsTransparent) {
  auto color = [&] { return view->layer()->presentation()->backgroundColor()->cgColor(); };
  UIView::animate(1, 0, Options::curveLinear, [&] { view->setBackgroundColor(UIColor::rgb(0, 0, 1)); });
  wait(0.5);
  // No colour counts as the target colour at zero alpha, so blue fades in as blue and not through
  // a darker mix. The way back to no colour does the same: after a quarter, alpha is 0.75.
  EXPECT_EQ(color(), (CGColor{0, 0, 1, 0.5}));
  wait(1);
  UIView::animate(1, 0, Options::curveLinear, [&] { view->setBackgroundColor(nullptr); });
  wait(0.25);
  EXPECT_EQ(color(), (CGColor{0, 0, 1, 0.75}));
}

TEST_F(UIViewAnimationTest, layoutInTheBlockMovesEverythingAlong) {
  class Bar : public UIView {
    void layoutSubviews() override {
      for (auto& each : subviews()) each->setFrame({bounds().width() - 10, 0, 10, 10});
    }
  };
  auto bar = make<Bar>(CGRect(0, 0, 100, 10));
  window->addSubview(bar);
  bar->addSubview(view);
  window->layoutIfNeeded();
  // The layoutSubviews option brings the bar's layout into the block. The view's x goes from 100 -
  // 10 = 90 to 190 and so passes 140 halfway; laid out later, it would jump.
  UIView::animate(1, 0, Options::curveLinear | Options::layoutSubviews, [&] { bar->setFrame({0, 0, 200, 10}); });
  EXPECT_EQ(view->frame().minX(), 190);
  wait(0.5);
  EXPECT_DOUBLE_EQ(frameOnScreen().minX(), 140);
}

TEST_F(UIViewAnimationTest, springsOvershootAndSettleInTime) {
  UIView::animate(
      1, 0, 0.3, 0, 0,
      [&] {
        view->setCenter({150, 50});
      },
      note("done"));
  // Samples one second in 60 steps, as an overshoot shows only between the ends. The view heads
  // for x = 100, must pass 120 on the way and be within 0.1 of the target at the end.
  double furthest = 0;
  for (int i = 0; i < 60; i++) {
    wait(1 / 60.0);
    furthest = std::max(furthest, frameOnScreen().minX());
  }
  EXPECT_NEAR(frameOnScreen().minX(), 100, 0.1);
  EXPECT_GT(furthest, 120);
  // A little extra time carries the loop past the end despite rounding in the sum of the steps.
  wait(0.01);
  EXPECT_THAT(log, ElementsAre("done"));
}

TEST_F(UIViewAnimationTest, takenAwayAnimationsAreUnfinishedAndGoneViewsDoNoHarm) {
  UIView::animate(
      1, [&] { view->setAlpha(0); }, note("taken"));
  // Removing the animations shows the final value at once and reports the block as unfinished. In
  // the second case the view itself is destroyed, yet its block runs its time and counts as
  // finished.
  view->layer()->removeAllAnimations();
  EXPECT_EQ(alphaOnScreen(), 0);
  UIView::animate(
      1, [&] { view->setAlpha(1); }, note("gone"));
  view->removeFromSuperview();
  view.reset();
  wait(1);
  EXPECT_THAT(log, ElementsAre("taken interrupted", "gone"));
}

TEST_F(UIViewAnimationTest, paintsWhileSomethingMovesAndOnceAfterwards) {
  int frames = 0;
  auto application = UIApplication::shared();
  application->setPaintHandler([&] { frames++; });
  wait(1);
  // The first second lets earlier painting die down, so the count starts from rest.
  frames = 0;
  wait(1);
  EXPECT_EQ(frames, 0);
  UIView::animate(0.5, [&] { view->setAlpha(0); });
  wait(5);
  // Half a second at 60 frames a second is 30, with a few more around the start and end. The rest
  // of the five seconds must add nothing.
  EXPECT_NEAR(frames, 32, 2);
  // An animation on a layer outside any window must not keep the painting going.
  make<UIView>()->layer()->add(make<CABasicAnimation>("opacity"), "unseen");
  wait(0);
  frames = 0;
  wait(1);
  EXPECT_LE(frames, 1);
}

TEST_F(UIViewAnimationTest, whatMovesForEverTakesHalfOfTheFramesAndNoneOutOfSight) {
  int frames = 0;
  UIApplication::shared()->setPaintHandler([&] { frames++; });
  const auto framesOf = [&](double seconds) {
    frames = 0;
    wait(seconds);
    return frames;
  };
  const auto pulse = make<CABasicAnimation>("opacity");
  pulse->setFromValue(0.0);
  pulse->setDuration(1);
  pulse->setRepeatCount(1e9);
  view->layer()->add(pulse, "pulse");
  wait(1);
  // An animation that repeats practically without end is painted at 30 frames a second. While a
  // move with an end runs beside it, the rate rises to 60, then drops back.
  EXPECT_NEAR(framesOf(1), 30, 1);
  UIView::animate(1, [&] { view->setCenter({150, 50}); });
  EXPECT_NEAR(framesOf(1), 60, 3) << "what leads somewhere takes them all";
  wait(1);
  const auto scene = UIWindowScene::main();
  scene->setActivationState(UIScene::ActivationState::background);
  wait(1);
  EXPECT_EQ(framesOf(10), 0);
  scene->setActivationState(UIScene::ActivationState::foregroundActive);
  // Asks for a new pass after the return to the foreground, from which the pulse must pick up its
  // 30 frames again.
  view->setNeedsLayout();
  EXPECT_NEAR(framesOf(1), 30, 1);
}

TEST_F(UIViewAnimationTest, animatorsLiveUntilTheirEnd) {
  auto position = [this](std::string name) {
    return [this, name](UIViewAnimatingPosition at) {
      log.push_back(name + (at == UIViewAnimatingPosition::end ? " end" : " current"));
    };
  };
  auto animator = make<UIViewPropertyAnimator>(1, UIViewAnimationCurve::linear, [&] { view->setAlpha(0); });
  animator->addAnimations([&] { view->setCenter({150, 50}); });
  animator->addCompletion(position("first"));
  animator->addCompletion(position("second"));
  EXPECT_EQ(view->alpha(), 1);
  // The 0.5 is a delay: the view's own alpha is set at once, but the fade is halfway after 1
  // second and ends at 1.5.
  animator->startAnimation(0.5);
  EXPECT_EQ(view->alpha(), 0);
  Weak<UIViewPropertyAnimator> held = animator;
  // Just a weak reference remains here, so the lock below works only if the running animation
  // keeps the animator alive.
  animator.reset();
  wait(1);
  EXPECT_DOUBLE_EQ(alphaOnScreen(), 0.5);
  animator = held.lock();
  wait(0.5);
  EXPECT_THAT(log, ElementsAre("first end", "second end"));
  // A completion added after the end is still called, but on the next turn and not from within
  // addCompletion.
  animator->addCompletion(position("late"));
  EXPECT_EQ(log.size(), 2);
  wait(0);
  EXPECT_EQ(log.back(), "late end");
}
}

}
