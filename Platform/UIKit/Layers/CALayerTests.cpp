/*
 * Exercises layers the way an app sees them: a layer with 100 by 50 bounds sits in a visible
 * window, the main run loop moves time on, and what is on screen is read from the presentation
 * copy while the model is read from the layer itself. Key paths, keyed animations, keyframes,
 * springs and transaction blocks are covered. The exact comparisons rely on a wait moving the
 * clock by just the seconds asked for.
 */
#include "Platform/UIKit/Layers/CALayer.h"

#include <gmock/gmock.h>

#include <cmath>
#include <numbers>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CATransaction.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::IsEmpty;

namespace {
class CALayerTest : public testing::Test {
 protected:
  // The layer has to hang in a window, because presentation() gives null for a loose one. Animated
  // layers and transaction groups are kept in statics, so a reset comes before and after each
  // test.
  CALayerTest() {
    resetUIKit();
    window = make<UIWindow>(CGRect(0, 0, 300, 600));
    window->setHidden(false);
    layer = make<CALayer>();
    layer->setBounds({0, 0, 100, 50});
    window->layer()->addSublayer(layer);
  }
  ~CALayerTest() override { resetUIKit(); }
  void wait(double seconds) { RunLoop::main().run(seconds); }
  // Works only while the layer is in the window, and T has to be the type the value really holds,
  // as std::get throws otherwise.
  template <class T> T onScreen(const std::string& keyPath) {
    return std::get<T>(layer->presentation()->value(keyPath));
  }
  Ref<CABasicAnimation> animation(std::string keyPath, CAValue from, CAValue to, double duration) {
    auto animation = make<CABasicAnimation>(std::move(keyPath));
    animation->setFromValue(std::move(from));
    animation->setToValue(std::move(to));
    animation->setDuration(duration);
    return animation;
  }
  Ref<UIWindow> window{};
  Ref<CALayer> layer{};
};

TEST_F(CALayerTest, reachesPropertiesByKeyPath) {
  layer->setValue(CGSize{20, 30}, "bounds.size");
  layer->setValue(40.0, "bounds.size.height");
  layer->setValue(1.0, "masksToBounds");
  layer->setValue(UIColor::red(), "backgroundColor");
  // An unknown key and a value of the wrong type must both pass without an exception.
  layer->setValue(std::string("?"), "nothing");
  layer->setValue(std::string("wrong type"), "cornerRadius");
  EXPECT_EQ(layer->bounds(), CGRect(0, 0, 20, 40));
  EXPECT_TRUE(layer->masksToBounds());
  EXPECT_EQ(std::get<Ref<UIColor>>(layer->value("backgroundColor")), UIColor::red());
  EXPECT_EQ(std::get<double>(layer->value("bounds.size.width")), 20);
  EXPECT_TRUE(std::holds_alternative<std::monostate>(layer->value("shadowPath")));
  layer->setTransform(CATransform3D::scale(2, 2));
  // Setting the rotation has to keep the scale: a scale of 2 turned by a quarter gives b = 2 ·
  // sin(π/2) = 2.
  layer->setValue(std::numbers::pi / 2, "transform.rotation");
  EXPECT_NEAR(layer->transform().b, 2, 1e-9);
  EXPECT_NEAR(std::get<double>(layer->value("transform.rotation.z")), std::numbers::pi / 2, 1e-9);
}

TEST_F(CALayerTest, animationsReplaceTheValueWhileTheyRun) {
  // Without an end value the animation runs to the model's opacity of 1, so a quarter of the
  // second shows 0.25.
  auto fade = animation("opacity", 0.0, CAValue(), 1);
  layer->add(fade, "fade");
  fade->setDuration(9);  // the layer has its own copy
  wait(0.25);
  EXPECT_DOUBLE_EQ(onScreen<double>("opacity"), 0.25);
  EXPECT_EQ(layer->opacity(), 1);
  // The same key replaces the running fade, which is why the value starts again from 0 and one key
  // is left.
  layer->add(animation("opacity", 0.0, 0.5, 1), "fade");
  EXPECT_DOUBLE_EQ(onScreen<double>("opacity"), 0);
  EXPECT_THAT(layer->animationKeys(), ElementsAre("fade"));
  wait(1);
  EXPECT_THAT(layer->animationKeys(), IsEmpty());
  EXPECT_EQ(onScreen<double>("opacity"), 1);

  auto stays = animation("cornerRadius", 0.0, 10.0, 1);
  stays->setFillMode(CAAnimation::FillMode::forwards);
  stays->setRemovedOnCompletion(false);
  // An even pace would show 5 halfway through; easing in lags behind that.
  stays->setTimingFunction(CAMediaTimingFunction::easeIn());
  layer->add(stays, "stays");
  wait(0.5);
  EXPECT_LT(onScreen<double>("cornerRadius"), 4);
  // Long after its end the animation still gives its last value, since it fills forwards and isn't
  // removed.
  wait(5);
  EXPECT_EQ(onScreen<double>("cornerRadius"), 10);
  layer->removeFromSuperlayer();
  EXPECT_EQ(layer->presentation(), nullptr);
  layer->add(animation("opacity", 0.0, 0.5, 1), "template");
  wait(5);
  EXPECT_THAT(layer->animationKeys(), ElementsAre("stays", "template"));  // loose layers keep theirs to be copied
}

TEST_F(CALayerTest, repeatsAccumulatesAndStartsByTheClock) {
  auto spin = animation("transform.rotation.z", 0.0, 2.0, 1);
  spin->setRepeatCount(1e10);
  // An absolute begin is a time on the clock and not counted from the adding. At 0.75 seconds the
  // way from 0 to 2 has come to 1.5; counted from the adding it would be 0.5.
  spin->setBeginTimeMode(CAAnimation::BeginTimeMode::absolute);
  wait(0.5);
  layer->add(spin, "spin");
  wait(0.25);
  EXPECT_NEAR(onScreen<double>("transform.rotation"), 1.5, 1e-9);
  // Reading the presentation writes animated values into the layer for a moment, so many reads
  // must leave the model's transform as it was.
  for (int i = 0; i < 1000; i++) onScreen<double>("transform.rotation");
  EXPECT_EQ(layer->transform(), CATransform3D());

  auto climb = make<CABasicAnimation>("position");
  climb->setByValue(CGPoint{10, 0});
  climb->setDuration(1);
  climb->setRepeatCount(3);
  climb->setCumulative(true);
  layer->add(climb, "climb");
  // Two full rounds of 10 add up to 20 and half of the third brings 5 more.
  wait(2.5);
  EXPECT_DOUBLE_EQ(onScreen<CGPoint>("position").x, 25);
  wait(1);
  EXPECT_THAT(layer->animationKeys(), ElementsAre("spin"));
}

TEST_F(CALayerTest, keyframesPassThroughTheirValues) {
  auto blink = make<CAKeyframeAnimation>("backgroundColor");
  // The empty first value has no colour of its own: a quarter of the way in, halfway to red, the
  // result is red at half opacity and not a darker red.
  blink->setValues({CAValue(), UIColor::rgb(1, 0, 0), UIColor::rgb(0, 0, 1)});
  blink->setKeyTimes({0, 0.5, 1});
  blink->setDuration(4);
  layer->add(blink, "blink");
  auto color = [&] { return onScreen<Ref<UIColor>>("backgroundColor")->cgColor(); };
  wait(1);
  EXPECT_EQ(color(), (CGColor{1, 0, 0, 0.5}));
  // At 3 of 4 seconds the time is halfway between the keys 0.5 and 1, so red and blue mix evenly.
  wait(2);
  EXPECT_EQ(color(), (CGColor{0.5, 0, 0.5, 1}));
}

TEST_F(CALayerTest, springsStayNearTheirEndOnceSettled) {
  struct Case {
    double damping, stiffness, velocity;
  };
  // With a mass of 1 the critical damping is 2 · √stiffness, or 20 for a stiffness of 100. The
  // cases therefore lie below, at and above it, with pushes both ways, and the last has no damping
  // at all.
  for (auto [damping, stiffness, velocity] :
       {Case{10, 100, 0}, {2, 300, 5}, {20, 100, 0}, {20, 100, 30}, {50, 100, 0}, {50, 100, -20}, {0, 100, 0}}) {
    auto spring = make<CASpringAnimation>("opacity");
    spring->setDamping(damping);
    spring->setStiffness(stiffness);
    spring->setInitialVelocity(velocity);
    auto end = spring->settlingDuration();
    // From 1 to 0 the value is itself the distance from the end. The lambda is called only after
    // both ends are set.
    auto distance = [&](double time) { return std::abs(std::get<double>(spring->valueAt(time, 0, 0.0))); };
    spring->setFromValue(1.0);
    spring->setToValue(0.0);
    double before = 0, after = 0;
    // The duration must be neither too short nor too long: past it the distance stays within
    // 0.001, and in its last tenth it still goes beyond that.
    for (double time = end; time < end * 2; time += end / 500) after = std::max(after, distance(time));
    for (double time = end * 0.9; time < end; time += end / 5000) before = std::max(before, distance(time));
    EXPECT_LE(after, 0.0010001) << damping;
    EXPECT_GT(before, 0.001) << damping;
    EXPECT_NEAR(distance(0), 1, 1e-9);
  }
}

TEST_F(CALayerTest, transactionsReportWhenTheirAnimationsHaveEnded) {
  std::vector<std::string> log;
  auto spin = animation("opacity", 0.0, 1.0, 1);
  spin->setRepeatCount(1e9);
  CATransaction::begin();
  CATransaction::setCompletionBlock([&] { log.push_back("morph"); });
  // A spin of 1e9 rounds counts as endless and doesn't hold the block back; the corner radius
  // does, for 2 seconds.
  layer->add(spin, "spin");
  layer->add(animation("cornerRadius", 0.0, 1.0, 2), "morph");
  CATransaction::commit();
  CATransaction::begin();
  CATransaction::setCompletionBlock([&] { log.push_back("nothing"); });
  CATransaction::commit();
  // Outside begin and commit the block belongs to the turn's own group, which closes after the
  // committed ones.
  CATransaction::setCompletionBlock([&] { log.push_back("turn"); });
  EXPECT_THAT(log, IsEmpty());
  wait(0);
  EXPECT_THAT(log, ElementsAre("nothing", "turn"));
  wait(1.9);
  EXPECT_EQ(log.size(), 2);
  wait(0.1);
  EXPECT_EQ(log.back(), "morph");
}
}

}
