// What is heard and seen in the app, with the files of its catalogue.
#include "Host/VideosViewController.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Video/VideoControlButton.h"
#include "Host/App.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AudioMixer.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

// The app starts from a reset system and gets one second of the run loop, so that its start is
// over before a test begins.
struct MediaOfTheAppTest : testing::Test {
  MediaOfTheAppTest() {
    resetSystem();
    app = make<App>(Bundle::main()->folder());
    wait();
  }
  ~MediaOfTheAppTest() override { app->close(); }
  static void wait(double seconds = 1) { RunLoop::main().run(seconds); }
  // One sample above 0.05 in what was asked for is enough, so a quiet passage within it doesn't
  // count as silence.
  static bool isLoud() {
    return std::ranges::any_of(AudioMixer::shared().justHeard(24000), [](float sample) { return sample > 0.05F; });
  }
  // Searches depth first, because the page may lie below other controllers; null means that it
  // isn't in the tree.
  static Ref<VideosViewController> videosPage(const Ref<UIViewController>& in) {
    if (const auto page = as<VideosViewController>(in)) return page;
    for (const auto& child : in->children())
      if (const auto page = videosPage(child)) return page;
    return nullptr;
  }

  // Declared before the app, so it exists when the app starts and goes after the reference to the
  // app is released.
  LogCapture log;
  Ref<App> app;
};

TEST_F(MediaOfTheAppTest, anEpisodeIsHeardUntilAVideoIs) {
  // Asks the player anew at each call, so the same check holds before and after the tap.
  const auto isPaused = [&] { return app->player()->item()->value()->isPaused; };
  app->player()->playEpisode({"1006001"}, {});
  wait();
  EXPECT_TRUE(isLoud());
  wait(100);
  // Speech may pause just then: up to five more waits of half a second, ended by the first sound.
  for (int pause = 0; pause < 5 && !isLoud(); ++pause) wait(0.5);
  EXPECT_TRUE(isLoud()) << "again and again";
  app->player()->pause();
  wait();
  EXPECT_FALSE(isLoud());
  app->player()->resume();

  ASSERT_TRUE(app->open("videos"));
  wait(3);
  const auto page = videosPage(app->window()->rootViewController());
  ASSERT_TRUE(page);
  const auto video = page->videos().front();
  EXPECT_TRUE(video->videoPlayerView()->isPlaying());
  EXPECT_TRUE(video->image()) << "the picture before it plays";
  // The video is already playing here, yet the episode goes on until the tap turns the video's
  // sound on.
  EXPECT_FALSE(isPaused()) << "it begins without a sound";
  InputDispatcher::shared().tap(video->audioToggleButton().get());
  wait();
  EXPECT_TRUE(isPaused());
  app->player()->resume();
  wait();
  EXPECT_FALSE(isPaused());
}

TEST(VideosViewControllerTest, fitsEachForm) {
  resetSystem();
  const LogCapture log;
  const auto contents = tableIn(Bundle::main()->folder() + "/Videos.json");
  showInEachForm(
      "videos",
      [&](const Ref<UIWindow>& window) {
        window->setRootViewController(make<VideosViewController>(contents, nullptr));
      },
      [](const Ref<UIWindow>& window, const std::string& form) {
        const auto page = as<VideosViewController>(window->rootViewController());
        EXPECT_TRUE(cutTexts(*page->view()).empty()) << form;
        for (const auto& video : page->videos()) {
          // The videos may be nested, so their bounds are brought into the coordinates of the page
          // before they are compared with the window's middle.
          const auto frame = page->view()->convertFrom(video->bounds(), video.get());
          EXPECT_NEAR(frame.midX(), window->bounds().midX(), 1) << form;
          EXPECT_GT(frame.width(), 150) << form;
        }
      });
}

}
}
