/*
 * Drives the player screen through real windows, once as the root controller with invented media
 * and once presented by a page. After each action the main run loop runs for a while, so that
 * painting, taps and transitions are done before anything is expected.
 */
#include "Platform/Media/AVPlayerViewController.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVURLAsset.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

// Eight bars of 20 fill the width of 160. The first has hue 0, a red of 0.9, which the test looks
// for at the left edge.
Ref<UIImage> stripes(double) {
  const auto context = make<CGContext>(CGSize{160, 90}, 1);
  for (int i = 0; i < 8; ++i) {
    context->setFillColor(CGColor::hsb(i / 8.0, 0.7, 0.9, 1));
    context->fill({i * 20.0, 0, 20, 90});
  }
  return make<UIImage>(context->image(), 1);
}

TEST(AVPlayerViewControllerTests, playsAndPausesWithItsButton) {
  resetUIKit();
  // Set before the player is made, since an asset asks for its description when it is created.
  AVURLAsset::setMediaSource([](const URL&) { return AVMediaDescription{.duration = 10, .frame = stripes}; });
  const auto controller = make<AVPlayerViewController>();
  controller->setPlayer(make<AVPlayer>(*URL::parse("https://example.com/video.mp4")));
  const auto window = make<UIWindow>(CGRect(0, 0, 390, 300));
  window->setRootViewController(controller);
  window->makeKeyAndVisible();
  auto& loop = RunLoop::main();
  loop.run(0.1);
  const Painting painting("player screen", {390, 300}, [&](CGContext& context) { window->paint(context); });
  // Fitted to a width of 390, the picture is about 219 high and leaves some 40 black points above
  // and below.
  EXPECT_EQ(painting.color({2, 2}), (CGColor{0, 0, 0, 1}));
  EXPECT_GT(painting.color({5, 150}).red, 0.8);

  const auto player = controller->player();
  const auto tap = [&] {
    InputDispatcher::shared().tap(controller->playButton().get());
    loop.run(1);  // two clicks on it in one go would only play
  };
  tap();
  EXPECT_EQ(player->rate()->value(), 1);
  tap();
  EXPECT_EQ(player->rate()->value(), 0);
  // Ten seconds is the whole duration, so the next tap has to go back to the beginning.
  player->seek({10, 1});
  tap();
  EXPECT_EQ(player->rate()->value(), 1) << "starts again after the end";
  EXPECT_TRUE(controller->doneButton()->isHidden()) << "nobody presented it";
  // The source is shared by the whole process and would otherwise answer for the assets of later
  // tests.
  AVURLAsset::setMediaSource({});
}

TEST(AVPlayerViewControllerTests, coversTheScreenUntilItIsDone) {
  resetUIKit();
  const auto page = make<UIViewController>();
  const auto window = make<UIWindow>(CGRect(0, 0, 390, 600));
  window->setRootViewController(page);
  window->makeKeyAndVisible();
  const auto player = make<AVPlayerViewController>();
  // Used twice with the same controller, which must open again after it was closed.
  const auto open = [&] {
    page->present(player, true);
    RunLoop::main().run(1);
    EXPECT_EQ(player->view()->convertTo(player->view()->bounds(), nullptr), window->bounds());
  };
  open();
  InputDispatcher::shared().tap(player->doneButton().get());
  RunLoop::main().run(1);
  EXPECT_FALSE(page->presentedViewController());
  open();
  InputDispatcher::shared().keyPressed({Key::escape});
  RunLoop::main().run(1);
  EXPECT_FALSE(page->presentedViewController());
}

}

}
