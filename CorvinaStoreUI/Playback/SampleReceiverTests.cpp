/*
 * Checks the spectra of known tones, and that a receiver delivers spectra only while it has
 * subscribers. The second test lets the main run loop go on for a while, so it compares counts
 * with bounds and with each other rather than with exact numbers.
 */
#include "CorvinaStoreUI/Playback/SampleReceiver.h"

#include <gtest/gtest.h>

#include <cmath>
#include <numbers>

#include "CorvinaStoreUI/Playback/SpectrumAnalyser.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

class SampleReceiverTest : public testing::Test {
 protected:
  SampleReceiverTest() { resetSystem(); }
};

}

TEST_F(SampleReceiverTest, measuresTones) {
  SpectrumAnalyser analyser(SampleReceiver::sampleRate, SampleReceiver::refreshRate);
  const auto tone = [](double frequency, std::size_t count) {
    std::vector<float> samples;
    for (std::size_t i = 0; i < count; ++i)
      samples.push_back(float(std::sin(2 * std::numbers::pi * frequency * double(i) / SampleReceiver::sampleRate)));
    return samples;
  };
  const auto full = analyser.spectrum(tone(1500, 5000));  // more than it looks at
  ASSERT_EQ(full.size(), 1024u);
  // 1500 Hz falls on element 1500 * 2048 / 48000 = 64. The neighbours match a Hann window of 1024
  // samples padded to 2048: 0.849 one element away, 0.5 two away.
  EXPECT_NEAR(full[64], 1, 0.01);
  EXPECT_NEAR(full[63], 0.849, 0.01);
  EXPECT_NEAR(full[66], 0.5, 0.01);
  EXPECT_NEAR(full[200], 0, 0.01);
  // A sine shares its strength with a mirrored frequency and a constant doesn't, so the scale that
  // gives a unit sine 1 gives this one 2.
  const auto constant = analyser.spectrum(std::vector<float>(1024, 1.f));
  EXPECT_NEAR(constant[0], 2, 0.01);
  EXPECT_NEAR(constant[1], 1.698, 0.01);
  EXPECT_LT(analyser.spectrum(tone(1500, 500))[64], 0.6);
}

TEST_F(SampleReceiverTest, listensOnlyWhileSomebodyFollows) {
  const auto receiver = make<SampleReceiver>();
  int first = 0, second = 0;
  auto one = receiver->waveforms().sink([&](const auto&) { ++first; });
  auto other = receiver->waveforms().sink([&](const auto&) { ++second; });
  RunLoop::main().run(1);
  EXPECT_GE(first, 10);
  EXPECT_EQ(first, second);
  one.cancel();
  RunLoop::main().run(1);
  EXPECT_GT(second, first);
  other.cancel();
  const int last = second;
  RunLoop::main().run(1);
  EXPECT_EQ(second, last);
}

}
