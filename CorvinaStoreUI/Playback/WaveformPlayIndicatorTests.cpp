/*
 * Checks the indicator and what it is built on: the amplitudes made from a spectrum, the canned
 * motion read from a file, and the animation group that tells when its animators are done. Time
 * passes by running the main run loop for a given span, so the expectations depend on the
 * durations and delays of the animations. Both fixtures start and end with a reset system.
 */
#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"

#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>
#include <fstream>

#include "CorvinaStoreUI/Playback/AnimationGroup.h"
#include "CorvinaStoreUI/Playback/BouncyBarsAsset.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/URL.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Mode = WaveformPlayIndicator::PlayMode;

struct WaveformTest : testing::Test {
  WaveformTest() {
    resetSystem();
    // Six stops, which make five bars.
    settings->stops = {20, 170, 527, 1500, 4500, 10000};
  }
  ~WaveformTest() override { resetSystem(); }
  Ref<ZTVRUWaveformSettings> settings = make<ZTVRUWaveformSettings>();
};

TEST_F(WaveformTest, makesAmplitudesOfASpectrum) {
  const auto amplitudes = [&](const std::vector<float>& spectrum) {
    return make<ZTVRUWaveformData>(spectrum, 48000.f, *settings)->amplitudes();
  };
  EXPECT_THAT(amplitudes({}), testing::ElementsAre(0, 0, 0, 0, 0, 0));
  std::vector<float> spectrum(1024);
  // About 0.295 in a single bin, with the rest silent. The louder value below is about 9.43 and
  // gives 0 rather than 1.
  spectrum[3] = float(std::pow(0.5, 1 / 0.4) / 0.6);  // the first band, at half the way
  EXPECT_NEAR(amplitudes(spectrum)[0], 0.3472, 0.001);
  spectrum[3] = float(std::pow(2, 1 / 0.4) / 0.6);
  EXPECT_EQ(amplitudes(spectrum)[0], 0);  // far too loud
  spectrum[3] = NAN;
  EXPECT_EQ(amplitudes(spectrum)[0], 1);
  spectrum.assign(1024, 0.001f);
  EXPECT_EQ(amplitudes(spectrum)[5], 0);
  // The number of amplitudes stays six even with ten stops.
  settings->stops = {20, 50, 100, 200, 400, 800, 1600, 3200, 6400, 9000};
  EXPECT_EQ(amplitudes(spectrum).size(), 6u);
  // A lone stop and no coefficients must still leave a first amplitude to read.
  settings->stops = {20};
  settings->adjustmentCoefficients = {};
  EXPECT_EQ(amplitudes(spectrum)[0], 0);
}

TEST_F(WaveformTest, readsTheMotionOfItsFile) {
  const auto asset = make<BouncyBarsAsset>();
  ASSERT_TRUE(asset);
  for (const auto variant :
       {BouncyBarsAsset::Variant::variantA, BouncyBarsAsset::Variant::variantB, BouncyBarsAsset::Variant::variantC}) {
    for (int bar = 0; bar < 5; bar++) {
      const auto motion = asset->cannedAnimations(variant, bar);
      ASSERT_TRUE(motion);
      const auto heights = motion->height->values();
      EXPECT_EQ(heights.front(), heights.back());  // it goes on without a jump
      // Practically endless, which is why the indicator has to remove the animations itself.
      EXPECT_GE(motion->height->repeatCount(), 1e9);
      EXPECT_EQ(motion->width->animatedKeyPath(), "bounds.size.width");
      // Equal durations keep height and corner in step over all the repeats.
      EXPECT_EQ(motion->corner->duration(), motion->height->duration());
    }
  }
  // A bar that the file doesn't know gets no motion. The indicator skips such bars.
  EXPECT_FALSE(asset->cannedAnimations(BouncyBarsAsset::Variant::variantA, 9));
}

TEST_F(WaveformTest, refusesOtherFiles) {
  const auto path = std::filesystem::temp_directory_path() / "corvina-bars.caar";
  const auto load = [&](const char* text) {
    // The temporary stream is closed at the end of this statement, so load() finds the whole text
    // on disk.
    std::ofstream(path) << text;
    return PelletBundle::load(URL::file(path)).error();
  };
  const std::string layer = R"({"class": "CALayer"})";
  // Valid JSON of the wrong shape gives UnexpectedFormat. An additional key is accepted, while
  // broken JSON and a class that isn't allowed give errors of other types.
  for (const auto* text : {"[]", "{}", R"({"rootLayer": "a", "publishedObjects": {}})",
                           R"({"rootLayer": {"class": "CALayer"}, "publishedObjects": []})"})
    EXPECT_TRUE(as<PelletBundle::UnexpectedFormat>(load(text))) << text;
  EXPECT_FALSE(load(R"({"rootLayer": {"class": "CALayer"}, "publishedObjects": {}, "more": 1})"));
  for (const auto* text : {"{", R"({"rootLayer": {"class": "NSTask"}})"}) {
    const auto error = load(text);
    EXPECT_TRUE(error && !as<PelletBundle::UnexpectedFormat>(error)) << text;
  }
  // Capturing starts before the load, since a missing file must give null and exactly one line in
  // the log.
  const LogCapture log;
  std::filesystem::remove(path);
  EXPECT_FALSE(make<BouncyBarsAsset>(URL::file(path)));
  EXPECT_EQ(log.lines().size(), 1u);
}

TEST_F(WaveformTest, followUpActionsRunAfterAllAnimatorsOnALaterTurn) {
  for (const bool animates : {true, false}) {
    UIView::setAnimationsEnabled(animates);
    std::string order;
    const auto group = make<AnimationGroup>();
    // The later animator ends at 0.03 + 0.5 = 0.53, so nothing may have run at 0.51 but both
    // actions at 0.61. Without animations they run earlier, yet still not inside start().
    for (const double delay : {0.0, 0.03})
      group->animators.push_back({make<UIViewPropertyAnimator>(0.5, UICubicTimingParameters{}), delay});
    group->completions.push_back([&] { order += "a"; });
    group->start();
    // An action added after the start must run too: setMode() queues its waiting transition this
    // way.
    group->completions.push_back([&] { order += "b"; });
    EXPECT_EQ(order, "");
    RunLoop::main().run(0.51);
    EXPECT_EQ(order, animates ? "" : "ab");
    RunLoop::main().run(0.1);
    EXPECT_EQ(order, "ab");
  }
  // The switch is global and would otherwise stay off for the tests that follow.
  UIView::setAnimationsEnabled(true);
}

// Puts an indicator of 16 by 16 into a visible window. The base constructor has set the stops by
// the time the indicator is made, which matters because init() makes the bars from them.
struct IndicatorTest : WaveformTest {
  IndicatorTest() {
    indicator->setFrame({0, 0, 16, 16});
    window->addSubview(indicator);
    window->makeKeyAndVisible();
    RunLoop::main().run(0.1);
  }
  ~IndicatorTest() override { window->setHidden(true); }
  // The model value, which is the target as soon as an animation is set up. heightOnScreen() reads
  // the presentation layer and so sees the values in between.
  CGFloat height(std::size_t bar) const { return indicator->bars()[bar]->bounds().height(); }
  CGFloat heightOnScreen(std::size_t bar) const {
    return indicator->bars()[bar]->layer()->presentation()->bounds().height();
  }
  Ref<UIWindow> window = make<UIWindow>();
  Ref<WaveformPlayIndicator> indicator = make<WaveformPlayIndicator>(settings);
};

TEST_F(IndicatorTest, barsAreAsHighAsTheSoundIsLoud) {
  indicator->setWaveform(make<ZTVRUWaveformData>(std::vector<float>{0.5, 2, -0.3f, NAN}));
  indicator->setMode(Mode::playing);
  RunLoop::main().run(1);
  // Of a height of 16, 0.5 gives 8, while 2 and NaN give the full 16. The negative value and the
  // fifth bar, for which there is no amplitude, give dots of 1.6.
  EXPECT_THAT((std::vector{height(0), height(1), height(2), height(3), height(4)}),
              testing::Pointwise(testing::DoubleNear(0.001), {8.0, 16.0, 1.6, 16.0, 1.6}));
  // The fifth share of 3.2 has its middle at 3.2 * 4.5.
  EXPECT_NEAR(indicator->bars()[4]->center().x, 14.4, 0.001);
  EXPECT_EQ(indicator->bars()[0]->alpha(), 1);
  indicator->setMode(Mode::hidden);
  // Read without running the loop, as hiding takes effect at once.
  EXPECT_EQ(indicator->bars()[0]->alpha(), 0);
  EXPECT_NEAR(height(0), 1.6, 0.001);
}

TEST_F(IndicatorTest, bouncesByItselfWhileItPlaysElsewhere) {
  indicator->setMode(Mode::playingRemote);
  RunLoop::main().run(1);
  const auto before = heightOnScreen(0);
  RunLoop::main().run(0.5);
  EXPECT_NE(heightOnScreen(0), before);
  indicator->setMode(Mode::playing);
  EXPECT_TRUE(indicator->bars()[0]->layer()->animation("cannedHeightAnimation") == nullptr);
}

TEST_F(IndicatorTest, changesWaitForThePulseAndGoStraightToTheLast) {
  indicator->setMode(Mode::buffering);
  // The transition to buffering takes 0.25, so by now the first pulse owns the bars and the next
  // three changes have to wait.
  RunLoop::main().run(0.4);
  indicator->setMode(Mode::hidden);
  indicator->setMode(Mode::playingRemote);
  indicator->setMode(Mode::playing);
  RunLoop::main().run(3);
  EXPECT_EQ(indicator->bars()[0]->alpha(), 1);
  // The passing playingRemote must not leave canned animations on the layers.
  EXPECT_TRUE(indicator->bars()[0]->layer()->animationKeys().empty());
  indicator->setWaveform(make<ZTVRUWaveformData>(std::vector<float>(6, 1)));
  // This sets the heights only if no exclusive group is left, so it also shows that the last one
  // let go of the bars.
  indicator->layoutSubviews();
  EXPECT_EQ(height(2), 16);
}

TEST_F(IndicatorTest, leavesNothingBehindThatPulsed) {
  indicator->setMode(Mode::buffering);
  RunLoop::main().run(3);
  const Weak<UIView> bar = indicator->bars()[0], view = Ref<UIView>(indicator);
  indicator->removeFromSuperview();
  EXPECT_FALSE(indicator->isVisible.get());
  indicator = nullptr;
  // The indicator goes at once, since tasks and groups hold it weakly. The pulse's animators hold
  // the bars themselves, which therefore get time to finish before they are checked.
  EXPECT_TRUE(view.expired());
  RunLoop::main().run(2);
  EXPECT_TRUE(bar.expired());
}

}
}
