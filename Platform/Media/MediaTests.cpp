/*
 * Checks playback, layers, assets, volume and the Fourier transform without real media: a stub
 * source describes each asset, and the tests run the main loop for a number of seconds to let time
 * pass. The fixture's player and the sinks of single tests write to one shared log, so its order
 * shows which announcement came first and which waited for a later turn.
 */
#include <gmock/gmock.h>

#include <cmath>
#include <numbers>
#include <string>
#include <vector>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVAudioSession.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVPlayerLayer.h"
#include "Platform/Media/AVURLAsset.h"
#include "Platform/Media/FourierTransform.h"

namespace CorvinaKit {

using testing::DoubleNear;
using testing::ElementsAre;

namespace {

const URL video = URL::parse("https://example.com/video.mp4").value();

struct MediaTests : testing::Test {
  void SetUp() override {
    resetFoundation();
    // Must stand before the player is made and runs, since assets get their description from here.
    // It ignores the URL, so nothing is fetched; the item simply lasts ten seconds.
    AVURLAsset::setMediaSource([](const URL&) { return AVMediaDescription{.duration = 10}; });
    player = make<AVPlayer>(video);
    endToken = NotificationCenter::defaultCenter().addObserver(AVPlayerItemDidPlayToEndTimeNotification,
                                                               [this](const Notification& post) { didEnd(post); });
  }
  void TearDown() override {
    // The source outlives a single test, and the observer's closure points to this fixture, so
    // both have to go before the fixture does.
    AVURLAsset::setMediaSource({});
    NotificationCenter::defaultCenter().removeObserver(endToken.get());
  }

  void didEnd(const Notification& post) {
    EXPECT_EQ(post.object, player->currentItem());
    note("end");
    // With loops at 1, the first end passes and starts again from zero, and the second stops here.
    // At the default of 0 the first end is the last.
    if (loops-- <= 0) return;
    player->seek({});
    player->play();
  }
  void note(const std::string& what) {
    // Rounds to whole seconds, so a callback that comes slightly past 5 still reads "at 5".
    log.push_back(what + " at " + std::to_string(std::lround(player->currentItem()->currentTime().seconds())));
  }

  RunLoop& loop = RunLoop::main();
  std::vector<std::string> log;
  Ref<AVPlayer> player;
  Ref<Object> endToken;
  int loops = 0;
};

TEST_F(MediaTests, anItemBecomesReadyATurnAfterAPlayerHasIt) {
  const auto item = make<AVPlayerItem>(make<AVURLAsset>(video));
  const auto keepUp =
      item->playbackLikelyToKeepUp()->dropFirst().sink([&](bool is) { log.push_back(is ? "keeps up" : ""); });
  const auto status =
      item->status()->dropFirst().sink([&](int status) { log.push_back("status " + std::to_string(status)); });
  const auto picture =
      player->hasPicture()->dropFirst().sink([&](bool has) { log.push_back(has ? "picture" : "none"); });
  loop.run(1);
  // The picture belongs to the fixture's own player. The new item has said nothing and has no
  // timebase, because no player has it yet.
  EXPECT_THAT(log, ElementsAre("picture"));
  EXPECT_FALSE(item->timebase());
  item->seek(CMTime::fromSeconds(4, 1000));
  player->replaceCurrentItem(nullptr);
  player->replaceCurrentItem(item);
  // Giving the same item again must not announce anything twice. The log below has "none" from the
  // removal at once, and the item's own news only after the loop has run.
  player->replaceCurrentItem(item);
  player->play();
  EXPECT_THAT(log, ElementsAre("picture", "none"));
  loop.run(2);
  EXPECT_THAT(log, ElementsAre("picture", "none", "keeps up", "status 1", "picture"));
  player->replaceCurrentItem(nullptr);
  EXPECT_EQ(player->rate()->value(), 0);
  loop.run(2);
  // Sought to 4 before any player had it, then played for 2 seconds, which makes 6. The last 2
  // seconds add nothing, since the item had left the player.
  EXPECT_THAT(item->timebase()->seconds(), DoubleNear(6, 1e-6));
}

TEST_F(MediaTests, aPlayerReportsItsRateThenTheEndAndMayLoop) {
  const auto rate =
      player->rate()->dropFirst().sink([&](float rate) { note("rate " + std::to_string(std::lround(rate))); });
  const auto boundary = player->addBoundaryTimeObserver({CMTime::fromSeconds(5, 1), CMTime::fromSeconds(10, 1)},
                                                        [&] { note("boundary"); });
  loops = 1;
  player->play();
  // A repeated play is announced again although the rate stays 1, hence two equal entries at the
  // start of the log.
  player->play();
  loop.run(30);
  // At 10 the boundary comes first, then the rate falls to 0, then the end is posted. The replay
  // that didEnd starts passes both boundaries again.
  EXPECT_THAT(log,
              ElementsAre("rate 1 at 0", "rate 1 at 0", "boundary at 5", "boundary at 10", "rate 0 at 10", "end at 10",
                          "rate 1 at 0", "boundary at 5", "boundary at 10", "rate 0 at 10", "end at 10"));
  log.clear();
  // A time before the start becomes 0. One second at rate 2 leads to 2, the seek jumps to 6, and
  // another second leads to 8. The boundary at 5 is leapt over, so it stays silent.
  player->seek(CMTime::fromSeconds(-3, 1));
  player->rate()->send(2);
  loop.run(1);
  player->seek(CMTime::fromSeconds(6, 1));
  loop.run(1);
  player->pause();
  loop.run(10);
  EXPECT_THAT(log, ElementsAre("rate 2 at 0", "rate 0 at 8"));
}

TEST_F(MediaTests, periodicObserversFollowPlayingAndSeeking) {
  std::vector<double> slow;
  int fast = 0;
  // Asks for a call each millisecond, while the other observer asks for one each half second.
  auto often = player->addPeriodicTimeObserver({1, 1000}, [&](CMTime) { ++fast; });
  const auto seldom = player->addPeriodicTimeObserver({1, 2}, [&](CMTime time) { slow.push_back(time.seconds()); });
  loop.run(5);
  EXPECT_EQ(fast, 0);
  player->seek({3, 1});
  player->seek({2, 1});
  loop.run(5);
  // Nothing is called while paused until a seek, and two seeks within one turn lead to a single
  // call, with the later time.
  EXPECT_EQ(fast, 1);
  player->play();
  loop.run(1.01);
  // Counts the call from the seek too. About sixty a second arrive, far fewer than the thousand
  // asked for, so the interval is only a lower bound on the spacing.
  EXPECT_THAT(fast, testing::AllOf(testing::Ge(60), testing::Le(61)));
  EXPECT_THAT(slow, ElementsAre(2, DoubleNear(2.5, 1e-3), DoubleNear(3, 1e-3)));
  often.cancel();
  loop.run(1);
  EXPECT_LE(fast, 61);
  player = make<AVPlayer>();  // the old one leaves nothing that runs
  slow.clear();
  loop.run(5);
  EXPECT_TRUE(slow.empty());
}

TEST_F(MediaTests, aLayerShowsThePictureOfThePresentTime) {
  AVURLAsset::setMediaSource([](const URL&) {
    const auto frame = [](double seconds) {  // white for the first second, then black
      const auto context = make<CGContext>(CGSize{20, 10}, 1);
      context->setFillColor(seconds < 1 ? CGColor{1, 1, 1, 1} : CGColor{0, 0, 0, 1});
      context->fill({0, 0, 20, 10});
      return make<UIImage>(context->image(), 1);
    };
    return AVMediaDescription{.duration = 10, .frame = frame};
  });
  const auto layer = make<AVPlayerLayer>();
  layer->setBounds({0, 0, 40, 40});
  std::vector<bool> readiness;
  const auto subscription = layer->isReadyForDisplay()->sink([&](bool isReady) { readiness.push_back(isReady); });
  const auto paint = [&] {
    return Painting("player layer", {40, 40}, [&](CGContext& context) { layer->draw(context); });
  };
  // A new item is needed, as the fixture's was made under a source that describes no frames.
  player->replaceCurrentItem(make<AVPlayerItem>(make<AVURLAsset>(video)));
  layer->setPlayer(player);
  EXPECT_TRUE(paint().inkedArea().isNull());
  loop.run(0);
  // Fitting 20 by 10 into 40 by 40 doubles it to 40 by 20, which leaves 10 free above and below.
  // Filling scales by 4 to 80 by 40 and cuts off the sides.
  EXPECT_EQ(paint().inkedArea(), CGRect(0, 10, 40, 20));
  EXPECT_EQ(paint().color({20, 20}), (CGColor{1, 1, 1, 1}));
  layer->setVideoGravity(AVPlayerLayer::VideoGravity::resizeAspectFill);
  player->play();
  loop.run(2);
  EXPECT_EQ(paint().inkedArea(), CGRect(0, 0, 40, 40));
  EXPECT_EQ(paint().color({20, 20}), (CGColor{0, 0, 0, 1}));
  layer->setPlayer(nullptr);
  EXPECT_EQ(readiness, (std::vector{false, true, false}));
}

TEST_F(MediaTests, assetsLoadTheirKeysOnALaterTurn) {
  using KeyStatus = AVURLAsset::KeyStatus;
  AVURLAsset::setMediaSource([](const URL&) { return AVMediaDescription{.isPlayable = false, .error = "lost"}; });
  const auto asset = make<AVURLAsset>(video);
  const auto load = [&] { asset->loadValuesAsynchronously({"duration", "playable"}, [&] { log.push_back("done"); }); };
  load();
  EXPECT_EQ(asset->statusOfValue("duration"), KeyStatus::loading);
  // Cancelling sets the key back to unknown and drops the completion: two loads are started, yet
  // "done" is logged once.
  asset->cancelLoading();
  loop.run(1);
  EXPECT_EQ(asset->statusOfValue("duration"), KeyStatus::unknown);
  load();
  loop.run(1);
  std::string error;
  EXPECT_EQ(asset->statusOfValue("duration", &error), KeyStatus::failed);
  EXPECT_EQ(error, "lost");
  // Keys succeed or fail separately. The error spoils the duration, while "playable" loads
  // properly with the answer no.
  EXPECT_EQ(asset->statusOfValue("playable"), KeyStatus::loaded);
  EXPECT_FALSE(asset->isPlayable());
  EXPECT_TRUE(asset->duration().isIndefinite);
  EXPECT_THAT(log, ElementsAre("done"));

  player->replaceCurrentItem(make<AVPlayerItem>(asset));
  player->play();
  loop.run(100);
  // Status 2 is failure, where a usable item reaches 1. Playing it for 100 seconds doesn't move
  // its time.
  EXPECT_EQ(player->currentItem()->status()->value(), 2);
  EXPECT_EQ(player->currentItem()->currentTime().seconds(), 0);
}

TEST_F(MediaTests, theVolumeIsAnnouncedATurnLater) {
  auto& session = AVAudioSession::sharedInstance();
  std::vector<double> volumes;
  const auto posts =
      NotificationCenter::defaultCenter()
          .publisher(AVSystemController_SystemVolumeDidChangeNotification)
          .sink([&](const Notification& post) {
            volumes.push_back(*numberAt(post.userInfo, AVSystemController_AudioVolumeNotificationParameter));
          });
  session.setOutputVolume(0.25F);
  EXPECT_EQ(session.outputVolume(), 0.25F);
  EXPECT_THAT(volumes, ElementsAre());
  session.setOutputVolume(7);
  loop.run(0);
  // The value can be read at once, but the posts wait for the loop. Each carries the volume of its
  // own change, and 7 is cut to 1.
  EXPECT_THAT(volumes, ElementsAre(0.25, 1));
}

TEST(FourierTransformTests, findsASineUnderAHannWindow) {
  constexpr double amplitude = 0.7;
  std::vector<float> samples(1024), real(1024), imaginary(1024);
  for (int n = 0; n < 1024; ++n) {
    const double angle = 2 * std::numbers::pi * n / 1024;
    samples[n] = static_cast<float>(amplitude * std::sin(angle * 32) * 0.5 * (1 - std::cos(angle)));
  }
  // An order of 11 means 2048 points, so the 1024 samples fill half and bins lie half a cycle
  // apart: 32 cycles peak at bin 64. Bins 63 and 65 are half a cycle off, where a Hann window
  // leaves 0.849 of the peak; 62 and 66 are a whole one off and keep 0.5.
  FourierTransform::make(11)->forward(samples, real, imaginary);
  // Results are twice the mathematical sum. The window halves the sine's 0.7 * 512 to 179.2,
  // doubling gives 358.4, and times 2 / 1024 that is 0.7 again.
  const auto magnitude = [&](int k) { return std::hypot<double>(real[k], imaginary[k]) * 2 / 1024; };
  EXPECT_THAT(magnitude(64), DoubleNear(amplitude, 1e-4));
  for (const int k : {63, 65}) EXPECT_THAT(magnitude(k), DoubleNear(0.849 * amplitude, 1e-3));
  for (const int k : {62, 66}) EXPECT_THAT(magnitude(k), DoubleNear(0.5 * amplitude, 1e-3));

  std::vector<float> alternating{1, 0, 1, 0};
  FourierTransform::make(2)->forward(alternating, real, imaginary);
  EXPECT_EQ(real[0], 4);
  // The first imaginary slot carries the highest frequency, as a real signal has no imaginary part
  // at zero. Both sums are 2 here, doubled to 4.
  EXPECT_EQ(imaginary[0], 4);
  EXPECT_EQ(FourierTransform::make(0), nullptr);
}

}

}
