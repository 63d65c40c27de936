/*
 * Drives the player with a simulated video of eight seconds and then with real files, turning the
 * main run loop by hand so that loop.run(1) is one second of playback. The fixture feeds
 * AVURLAsset from its own media source, and VideoReports puts state changes and ends into one
 * list, so the tests check order as well as outcome. take() empties that list, so an expectation
 * covers what came since the last one.
 */
#include "CorvinaStoreUI/Video/VideoPlayerView.h"

#include <gmock/gmock.h>

#include <cmath>
#include <filesystem>
#include <string>
#include <vector>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVURLAsset.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using State = VideoPlaybackState;
using testing::ElementsAre;

struct VideoReports : Object, VideoPlayerViewDelegate {
  void videoPlayerViewDidChangeState(VideoPlayerView&, State to) override { lines.push_back(caseName(to)); }
  void videoPlayerViewDidReachTime(VideoPlayerView&, double seconds) override { time = seconds; }
  void videoPlayerViewDidPlayToEnd(VideoPlayerView&) override { lines.push_back("end"); }
  void videoPlayerViewWillEnd(VideoPlayerView&, double inSeconds) override {
    lines.push_back("ends in " + describe(inSeconds));
  }
  std::vector<std::string> take() { return std::exchange(lines, {}); }
  std::vector<std::string> lines;
  double time = 0;
};

struct VideoPlayerViewTest : testing::Test {
  VideoPlayerViewTest() {
    resetSystem();
    AVURLAsset::setMediaSource([this](const URL& url) {
      ++openings;
      if (url == *URL::parse("https://example.com/broken"))
        return AVMediaDescription{.isPlayable = false, .error = "?"};
      return AVMediaDescription{.duration = 8};
    });
    view->setDelegate(weak<VideoPlayerViewDelegate>(reports.get()));
    view->setVideoUrl(URL::parse("https://example.com/video"));
  }
  // The media source holds a pointer to this fixture, so it mustn't stay behind after it.
  ~VideoPlayerViewTest() override { AVURLAsset::setMediaSource({}); }

  RunLoop& loop = RunLoop::main();
  LogCapture log;
  int openings = 0;
  const Ref<VideoReports> reports = make<VideoReports>();
  const Ref<VideoPlayerView> view = make<VideoPlayerView>();
};

TEST_F(VideoPlayerViewTest, playsToItsEndAndOnceMore) {
  view->play();
  loop.run(1);
  EXPECT_THAT(reports->take(),
              ElementsAre("preloading", "playbackLikelyToKeepUpButNotPlaying", "readyToPlay", "playing"));
  EXPECT_NEAR(reports->time, 1, 0.05);
  // Ten seconds in all, past the end at 8 s. The warning falls at 3 s; paused comes before ended
  // because the drop of the player's rate is heard first.
  loop.run(9);
  EXPECT_THAT(reports->take(), ElementsAre("ends in 5.0", "paused", "ended", "end"));
  view->setShouldLoopPlayback(true);
  view->play();
  // Eight seconds of the first round and one of the second, hence a time near 1. Nothing is loaded
  // again, as the item is still there.
  loop.run(9);
  EXPECT_THAT(reports->take(), ElementsAre("playing", "ends in 5.0", "paused", "playing", "end"));
  EXPECT_NEAR(reports->time, 1, 0.05);
}

TEST_F(VideoPlayerViewTest, aPauseHoldsWhateverIsUnderWay) {
  view->play();
  // The load goes on, but the item it brings isn't attached, so it doesn't get ready and
  // preloading stays the last state.
  view->pause();
  loop.run(1);
  EXPECT_THAT(reports->take(), ElementsAre("preloading"));
  view->play();
  while (view->state() != State::readyToPlay) loop.turn();  // the start is a turn away
  // Lands between readyToPlay and the queued start, which then finds the wish to play gone.
  view->pause();
  loop.run(1);
  EXPECT_FALSE(view->isPlaying());
  view->play();
  loop.run(1);
  EXPECT_TRUE(view->isPlaying());
}

TEST_F(VideoPlayerViewTest, canBePausedWhileDataIsLate) {
  view->play();
  loop.run(1);
  const auto item = view->player()->currentItem();
  // Ignored while playing; the empty buffer after it is what changes the state to loading. The
  // rate is still above zero, so isPlaying() holds.
  item->playbackLikelyToKeepUp()->send(false);
  item->playbackBufferEmpty()->send(true);
  EXPECT_EQ(view->state(), State::loading);
  EXPECT_TRUE(view->isPlaying());
  view->pause();
  EXPECT_EQ(view->state(), State::paused);
  item->playbackBufferEmpty()->send(false);
  item->playbackLikelyToKeepUp()->send(true);
  loop.run(1);
  EXPECT_FALSE(view->isPlaying());
}

TEST_F(VideoPlayerViewTest, goesOnWhereItWasReleasedAndBeginsAnotherVideoAtItsStart) {
  view->play();
  loop.run(3);
  view->pause();
  view->releaseAssets();
  EXPECT_EQ(view->state(), State::unknown);
  view->play();
  loop.run(1);
  EXPECT_NEAR(reports->time, 4, 0.05);
  view->setVideoUrl(URL::parse("https://example.com/other"));
  EXPECT_EQ(view->state(), State::unknown);
  view->loadAsset(*view->videoUrl());
  loop.run(1);
  EXPECT_FALSE(view->isPlaying()) << "nobody has started this one";
  view->play();
  // Also takes back the play() just before, so another is needed.
  view->setVideoUrl(URL::parse("https://example.com/third"));  // while that one loads
  view->play();
  loop.run(1);
  EXPECT_NEAR(reports->time, 1, 0.05);
  EXPECT_EQ(view->player()->currentItem()->asset()->url(), view->videoUrl());
}

TEST_F(VideoPlayerViewTest, aBrokenFileIsTriedThreeTimesThenAtEachTap) {
  view->setVideoUrl(URL::parse("https://example.com/broken?key=secret"));
  AVURLAsset::setMediaSource([this](const URL&) {
    ++openings;
    return AVMediaDescription{.isPlayable = false, .error = "damaged"};
  });
  view->play();
  loop.run(1);
  // The first load and two reloads. The next play() gets one attempt, since the earlier failures
  // still count.
  EXPECT_EQ(openings, 3);
  EXPECT_EQ(view->state(), State::unknown);
  view->play();
  loop.run(1);
  EXPECT_EQ(openings, 4);
  // The asset isn't playable either, but a failed key goes before that.
  EXPECT_THAT(log.printed(), testing::Each("VideoPlayerView failure: failedKey(keyName: duration)"));
  for (const auto& line : log.lines()) EXPECT_THAT(line.message, Not(testing::HasSubstr("secret")));
}

// With real files.
struct VideoFileTest : VideoPlayerViewTest {
  VideoFileTest() {
    // Takes away the simulated source that the base fixture has just set, so that files are read.
    AVURLAsset::setMediaSource({});
    view->setVideoUrl(URL::file(sample));
  }
  const std::string sample = Bundle::main()->folder() + "/Catalogue/video/rain-indoors.webm";
};

TEST_F(VideoFileTest, showsTheSamePictureAtTheSameTime) {
  const auto picture = [&] { return view->player()->currentItem()->picture({180, 320})->cgImage(); };
  view->play();
  loop.run(0.5);
  const auto early = picture();
  EXPECT_EQ(early->width(), 180);
  EXPECT_EQ(early->height(), 320);
  loop.run(5.5);
  const auto late = picture();
  EXPECT_FALSE(std::ranges::equal(early->pixels(), late->pixels()));
  // Times are fractions: {1, 2} is 0.5 s, where early was taken, and {6, 1} is 6 s, where late
  // was.
  view->player()->seek({1, 2});
  EXPECT_TRUE(std::ranges::equal(picture()->pixels(), early->pixels()));
  view->player()->seek({6, 1});
  EXPECT_TRUE(std::ranges::equal(picture()->pixels(), late->pixels()));
  view->player()->seek({1000, 1});
  EXPECT_TRUE(picture()) << "the last one";
}

TEST_F(VideoFileTest, saysWhenAnotherPictureIsDue) {
  const auto player = view->player();
  const auto picture = [&] { return player->currentItem()->picture({180, 320})->cgImage(); };
  view->play();
  loop.run(0.5);
  auto told = picture();
  // From here on told changes only in the observer, so a picture it wasn't called for shows as a
  // difference in one of the 200 steps, about 3.3 s of video.
  const auto observer = player->addPictureObserver([&] { told = picture(); });
  for (int frame = 0; frame < 200; ++frame) {
    loop.run(1 / 60.);
    EXPECT_TRUE(picture() == told) << frame;
  }
  player->seek({0, 1});
  EXPECT_TRUE(picture() == told) << "as when it begins again";
}

TEST_F(VideoFileTest, aVideoThatBreaksOffCanBeStartedAgain) {
  const auto cut = std::filesystem::temp_directory_path() / "cut-off-video.webm";
  std::filesystem::copy_file(sample, cut, std::filesystem::copy_options::overwrite_existing);
  std::filesystem::resize_file(cut, std::filesystem::file_size(cut) / 2);
  view->setVideoUrl(URL::file(cut));
  view->play();
  loop.run(20);
  // The break releases the item, which is why the state is unknown rather than ended.
  EXPECT_EQ(reports->take().back(), "unknown") << "neither ended nor playing";
  EXPECT_LT(reports->time, 15);
  view->play();
  // The position was dropped too, so one second of playing reports 1 s, not the place of the
  // break.
  loop.run(1);
  EXPECT_TRUE(view->isPlaying());
  EXPECT_NEAR(reports->time, 1, 0.05);
  std::filesystem::remove(cut);
}

}
}
