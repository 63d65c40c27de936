/*
 * Drives hosted views through animations, touches, hovering and accessibility, and checks what the
 * user would see. The animated tests host a small struct whose body() hands its state setter out
 * to the test; the test calls that setter, within withAnimation if the change is to be animated,
 * and layOut() then applies it. Running the main run loop lets animation time pass. End values are
 * read from the views, values in flight from the presentation layers.
 */
#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

class EffectsTests : public testing::Test {
 protected:
  void SetUp() override { resetUIKit(); }
  // Linear, so that the share of time passed is also the share of the way covered: 0.25 s of 0.5 s
  // is exactly half.
  const Animation quick = Animation::linear(0.5);
};

TEST_F(EffectsTests, whatGoesStaysBelowWhatComesUntilTheAnimationEnds) {
  struct Artwork {
    State<bool> isLoaded{false};
    // Points to a variable of the test. body() writes through it without a check, so it must be
    // set before the struct is hosted.
    std::function<void(bool)>* load = nullptr;
    View body() const {
      *load = isLoaded.binding().set;
      // Only the placeholder carries an id, so the two texts count as different views. The change
      // is then a removal and an insertion, not a new text in the same view.
      return isLoaded() ? View(Letters{"image"}) : View(Letters{"placeholder"}).id("placeholder");
    }
  };
  std::function<void(bool)> load;
  TestHost host(Artwork{.load = &load});
  withAnimation(quick, [&] { load(true); });
  host.layOut();
  // The leaving placeholder is still there. Later subviews are drawn on top, so the image has to
  // be the last one.
  EXPECT_EQ(host.view->subviews().size(), 2u);
  EXPECT_EQ(host.view->subviews().back()->accessibilityLabel(), "image");
  // 0.4 s of the 0.5 s have passed, so both must still be there; the 0.2 s below lead past the
  // end.
  RunLoop::main().run(0.4);
  EXPECT_EQ(host.view->subviews().size(), 2u);
  RunLoop::main().run(0.2);
  EXPECT_EQ(host.texts(), "image");
  EXPECT_EQ(host.view->subviews().size(), 1u);
  load(false);
  host.layOut();
  EXPECT_EQ(host.texts(), "placeholder");  // without an animation at once
  EXPECT_EQ(host.view->subviews().size(), 1u);
}

TEST_F(EffectsTests, framesMoveInTheAnimationOfTheChange) {
  struct Sliding {
    State<CGFloat> x{0};
    std::function<void(CGFloat)>* move = nullptr;
    View body() const {
      *move = x.binding().set;
      return Color::rgb(1, 0, 0).frame({.width = 10, .height = 10}).offset(x(), 0);
    }
  };
  std::function<void(CGFloat)> move;
  TestHost host(Sliding{.move = &move}, {100, 10});
  auto picture = host.view->subviews().front();
  // The presentation layer has the position on screen, while the view's own center already has the
  // target.
  auto shown = [&] { return picture->layer()->presentation()->position().x; };
  auto start = shown();
  withAnimation(quick, [&] { move(40); });
  host.layOut();
  EXPECT_EQ(picture->center().x, start + 40);
  RunLoop::main().run(0.25);
  // Half the time at even speed gives 40 * 0.25 / 0.5 = 20. The tolerance leaves room for the step
  // of the run loop.
  EXPECT_NEAR(shown(), start + 20, 1);
  // 0.75 s in total, so the slide is over before the next move begins.
  RunLoop::main().run(0.5);
  move(0);
  host.layOut();
  // A move without an animation has to show at once, with no time run in between.
  EXPECT_EQ(shown(), start);
}

TEST_F(EffectsTests, theInsideOfAHostedViewGrowsAlong) {
  class Holder : public UIView {
   public:
    Ref<UIView> inside = make<UIView>();
    // The inner view gets its size only here, so its growth can be animated only if this layout
    // takes place inside the animation of the change.
    void layoutSubviews() override {
      if (!inside->superview()) addSubview(inside);
      inside->setFrame(bounds());
    }
  };
  struct Hosted {
    Ref<Holder> makeUIView() const { return make<Holder>(); }
  };
  struct Growing {
    State<CGFloat> width{40};
    std::function<void(CGFloat)>* grow = nullptr;
    View body() const {
      *grow = width.binding().set;
      return View(Hosted{}).frame({.width = width(), .height = 10});
    }
  };
  std::function<void(CGFloat)> grow;
  TestHost host(Growing{.grow = &grow});
  auto inside = as<Holder>(host.view->subviews().front())->inside;
  withAnimation(quick, [&] { grow(80); });
  host.layOut();
  EXPECT_EQ(inside->bounds().width(), 80);
  // No time has passed since the change, so the screen still shows the old 40 while the bounds
  // already say 80.
  EXPECT_EQ(inside->layer()->presentation()->bounds().width(), 40);
}

TEST_F(EffectsTests, anEndlessTurnStopsWhenItsValueChanges) {
  struct Ring {
    State<bool> isTurning{false};
    std::function<void(bool)>* turn = nullptr;
    View body() const {
      *turn = isTurning.binding().set;
      // The new value picks the animation: turning on starts the endless one, turning off uses a
      // single run of half a second.
      auto animation = isTurning() ? Animation::linear(1).repeatForever(false) : Animation::linear(0.5);
      // The angle is a full turn in radians. As a transform it equals no rotation at all, so the
      // turn can only be seen if the angle itself is animated.
      return Color::rgb(1, 0, 0).rotationEffect(isTurning() ? 6.283185307 : 0).animation(animation, isTurning());
    }
  };
  std::function<void(bool)> turn;
  TestHost host(Ring{.turn = &turn});
  auto layer = host.view->subviews().front()->layer();
  EXPECT_TRUE(layer->animationKeys().empty());
  turn(true);
  host.layOut();
  ASSERT_EQ(layer->animationKeys().size(), 1u);
  // An endless turn is stored as a finite repeat count of 1e9.
  EXPECT_GE(layer->animation(layer->animationKeys()[0])->repeatCount(), 1e9);
  turn(false);
  host.layOut();
  // Still one key: the finite turn has taken the place of the endless one instead of running
  // beside it.
  ASSERT_EQ(layer->animationKeys().size(), 1u);
  EXPECT_LT(layer->animation(layer->animationKeys()[0])->repeatCount(), 2);
}

TEST_F(EffectsTests, aHostThatGoesDuringAnAnimationLeavesNothing) {
  Weak<HostingView> gone;
  // Declared outside the inner scope so that it can be called after the host is gone. The block
  // holds a copy of the struct, not a pointer into the host.
  Block change;
  {
    struct Changing {
      State<int> count{0};
      Block* change = nullptr;
      View body() const {
        *change = [*this] { count.set(count() + 1); };
        // The id follows the count, so every change replaces the view and starts a transition.
        return View(Letters{std::to_string(count())}).id(std::to_string(count()));
      }
    };
    TestHost host(Changing{.change = &change});
    withAnimation(quick, change);
    host.layOut();
    // No layout follows this change, so the host goes with one animation running and another
    // update still waiting.
    withAnimation(quick, change);
    host.view->removeFromSuperview();
    gone = host.view;
  }
  EXPECT_TRUE(gone.expired());
  // Changing the state of a host that is gone must do nothing harmful, and the second after it
  // gives leftover timers or completions the time to fire.
  change();
  RunLoop::main().run(1);
}

TEST_F(EffectsTests, touchesFindWhatIsSeen) {
  std::vector<std::string> taps;
  const auto next = [&] {
    taps.clear();
    RunLoop::main().run(1);  // else the next tap is the rest of a double click
  };
  auto button = [&](const char* name) { return Button([&taps, name] { taps.push_back(name); }, Letters{name}); };
  // The invisible twin lies in front; the text around it overhangs its slot.
  TestHost host(ZStack({button("seen"), button("twin").opacity(0)}), {100, 100});
  InputDispatcher::shared().tap(host.view.get(), CGPoint{50, 50});
  EXPECT_THAT(taps, testing::ElementsAre("seen"));

  next();
  TestHost overhanging(button("large").fixedSize(true, true).frame({.width = 10, .height = 10}), {100, 100});
  // The slot of 10 points is centred and spans 45 to 55, so 70 lies outside it but still on the
  // text.
  InputDispatcher::shared().tap(overhanging.view.get(), CGPoint{70, 50});
  EXPECT_THAT(taps, testing::ElementsAre("large"));

  next();
  auto area = Color::clear().contentShape(Rectangle()).onTapGesture([&] { taps.push_back("area"); });
  TestHost shaped(area.frame({.width = 50, .height = 50}), {100, 100});
  // The area of 50 points spans 25 to 75: the tap at 30 hits, the one at 90 misses. A clear color
  // shows nothing, so the touches rely on the content shape.
  InputDispatcher::shared().tap(shaped.view.get(), CGPoint{30, 30});
  InputDispatcher::shared().tap(shaped.view.get(), CGPoint{90, 90});
  EXPECT_THAT(taps, testing::ElementsAre("area"));
}

TEST_F(EffectsTests, hoveringIsToldWhenItBeginsAndEnds) {
  std::vector<bool> told;
  TestHost host(View(Letters{"row"}).onHover([&](bool isInside) { told.push_back(isInside); }), {100, 100});
  // The pointer enters the text at 45, is still inside at 55 and has left at 90. The move within
  // the text must not be told again.
  for (auto x : {10, 45, 55, 90}) InputDispatcher::shared().pointerMoved({CGFloat(x), 50});
  EXPECT_THAT(told, testing::ElementsAre(true, false));
}

TEST_F(EffectsTests, manyViewsAreReadOutAsOne) {
  int played = 0;
  // Used twice below, once as it is and once with its own label and traits. Both copies count in
  // the same variable.
  auto row = VStack({Text("Title"), Image::systemName("play"), Text("hidden").accessibilityHidden(true),
                     Button([] {}, Text("More")).accessibilityAction("Play", [&] { ++played; })})
                 .accessibilityElement(AccessibilityChildBehavior::combine);
  TestHost host(VStack({row, row.accessibilityLabel("Own").accessibilityAddTraits(UIAccessibilityTraits::header),
                        Text("alone").accessibilityElement(AccessibilityChildBehavior::ignore)}),
                {300, 300});
  auto elements = accessibilityElements(*host.view);
  ASSERT_EQ(elements.size(), 3u);
  EXPECT_EQ(elements[0]->accessibilityLabel(), "Title") << "buttons speak for themselves";
  EXPECT_EQ(elements[0]->accessibilityTraits(), UIAccessibilityTraits::none);  // only one part is a button
  // The action belongs to the button inside, yet has to be offered by the combined element.
  ASSERT_EQ(elements[0]->accessibilityCustomActions().size(), 1u);
  elements[0]->accessibilityCustomActions()[0].handler();
  EXPECT_EQ(played, 1);
  // An own label replaces the combined one instead of being added to it.
  EXPECT_EQ(elements[1]->accessibilityLabel(), "Own");
  EXPECT_EQ(elements[1]->accessibilityTraits(), UIAccessibilityTraits::header);
  // The text inside is ignored and no label was given, so there is nothing to say, not even an
  // empty string.
  EXPECT_EQ(elements[2]->accessibilityLabel(), std::nullopt);
}

}
}
