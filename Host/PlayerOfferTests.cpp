/*
 * Runs the whole app to see when an offer comes, how often it is counted, and what buying or
 * declining does to it. Each test plays an episode by name, lets the main run loop turn so that
 * lookups and transitions can finish, and then looks at the controllers and views. Every app is
 * closed before the system is reset for the next one.
 */
#include "Host/PlayerOffer.h"

#include <gtest/gtest.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/RoundHeaderButton.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Upsell/UpsellInfoContainerView.h"
#include "CorvinaStoreUI/Upsell/UpsellViewController.h"
#include "Host/App.h"
#include "Host/NowPlayingViewController.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"

namespace Host {
namespace {

// Follows the first child of each controller down from the root until it meets an upsell page or a
// controller without children.
Ref<UpsellViewController> offerOnTop(App& app) {
  auto page = app.rootViewController();
  while (page && !as<UpsellViewController>(page)) page = page->children().empty() ? nullptr : page->children().front();
  return as<UpsellViewController>(page);
}

TEST(PlayerOffer, comesInsteadOfAnEpisodeForSubscribers) {
  resetSystem();
  Device::phone().becomeCurrent();
  const auto app = make<App>(Bundle::main()->folder());
  app->player()->play("tidewrack-7");
  RunLoop::main().run(3);
  EXPECT_TRUE(offerOnTop(*app));
  app->close();
  resetSystem();
}

TEST(PlayerOffer, isCountedEachTimeThatThePlayerShowsIt) {
  resetSystem();
  Device::phone().becomeCurrent();
  const auto app = make<App>(Bundle::main()->folder());
  const auto recorder = make<InMemoryMetricsRecorder>();
  as<CompoundMetricsRecorder>(ClientConfiguration::current()->metricsRecorder())->add(recorder);
  app->player()->play("the-2340-sleeper-10");
  // The recorder isn't emptied between the rounds, so the count has to be 1 after the first and 2
  // after the second. An event counts only if it is for this page and carries impressions.
  for (const int times : {1, 2}) {
    app->player()->presentNowPlaying(false);
    RunLoop::main().run(2);
    // Closes the player before counting; the second round then shows it anew.
    app->rootViewController()->dismiss(false);
    RunLoop::main().run(1);
    EXPECT_EQ(std::ranges::count_if(
                  recorder->events(),
                  [](const JSON& event) { return event["pageType"] == "NowPlaying" && event.contains("impressions"); }),
              times);
  }
  app->close();
  resetSystem();
}

TEST(PlayerOffer, canBeBoughtOrDeclined) {
  resetSystem();
  // PlayerOffer makes a different type of banner on the Mac, so both are tried.
  for (const auto& device : {Device::phone(), Device::mac()}) {
    SCOPED_TRACE(device.size.width);
    device.becomeCurrent();
    const auto app = make<App>(Bundle::main()->folder());
    // Opens the player on each call and searches its direct subviews, where viewDidLoad() puts the
    // offer. A hidden row counts as none.
    const auto offer = [&]() -> Ref<UIView> {  // null: there is none
      app->player()->presentNowPlaying(false);
      RunLoop::main().run(2);
      for (const auto& view : app->rootViewController()->view()->subviews())
        if (as<PlayerOffer>(view) && !view->isHidden()) return view;
      return nullptr;
    };
    // Without a point the tap is left to the dispatcher's own choice of place; the long wait lets
    // pages open or close.
    const auto tap = [](const Ref<UIView>& view, std::optional<CGPoint> at = {}) {
      InputDispatcher::shared().tap(view.get(), at);
      RunLoop::main().run(4);
    };
    app->player()->play("soup-weather-9");  // its maker sells nothing
    EXPECT_FALSE(offer());
    app->player()->play("the-2340-sleeper-10");
    ASSERT_TRUE(offer());
    // A press on the banner itself runs its primary action, which opens the upsell page.
    tap(offer());
    const auto page = offerOnTop(*app);
    ASSERT_TRUE(page);
    tap(page->infoContainerView()->subscribeButton());
    EXPECT_TRUE(as<NowPlayingViewController>(app->rootViewController())) << "the page closes after the purchase";
    EXPECT_FALSE(offer()) << "what was bought is offered to nobody";

    app->player()->play("tidewrack-6");
    ASSERT_TRUE(offer());
    tap(offer());
    // Skipping by a whole duration takes any position to the end or past it. It is repeated until
    // the player has no item left, because others may follow the first.
    while (const auto item = app->player()->item()->value()) {
      app->player()->skip(item->episode.duration);
      RunLoop::main().run(2);
    }
    // The empty item makes show() call close(), which dismisses from the presenter and so takes
    // along the page lying over the player.
    EXPECT_FALSE(app->rootViewController()->presentingViewController()) << "the player closes, and the offer with it";

    app->player()->play("tidewrack-6");
    ASSERT_TRUE(offer());
    // Aims at the corner with the button for declining: 24 points from the right edge and 32 from
    // the top.
    tap(offer(), CGPoint{offer()->bounds().maxX() - 24, 32});
    EXPECT_FALSE(offer());
    app->rootViewController()->dismiss(false);
    RunLoop::main().run(1);
    // The refusal is kept in PlayerOffer and not in the screen, so opening the screen again must
    // not bring the offer back.
    EXPECT_FALSE(offer()) << "also when the player opens again";
    app->close();
    resetSystem();
  }
}

}
}
