/*
 * Puts settings screens into real windows and lets a player run on a small library made from JSON,
 * then checks what they leave behind. A tap goes the whole way, from InputDispatcher through the
 * switch to the stored value or the state of a show. The tests share the dispatcher, the defaults
 * and the main run loop, so each one resets the system first.
 */
#include "Host/Controllers.h"

#include <gtest/gtest.h>

#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {

// Searches depth first and returns the first switch in the order of the subviews, or null if there
// is none. In a table of several rows it finds only one of them.
static Ref<UISwitch> switchIn(const Ref<UIView>& view) {
  if (const auto found = as<UISwitch>(view)) return found;
  for (const auto& each : view->subviews())
    if (const auto found = switchIn(each)) return found;
  return nullptr;
}

TEST(ControllersTest, settingsAreKeptByTheirSwitches) {
  CorvinaStoreUI::resetSystem();
  const auto window = make<UIWindow>();
  window->setRootViewController(
      make<SettingsViewController>("Downloads", std::vector<SettingRow>{{"Only over Wi-Fi", "downloads.wifi"}}));
  window->makeKeyAndVisible();
  // The table needs turns of the run loop to make its cells; before that there may be no switch to
  // find.
  RunLoop::main().run(1);
  const auto toggle = switchIn(window);
  ASSERT_TRUE(toggle);
  InputDispatcher::shared().tap(toggle.get());
  EXPECT_TRUE(NSUserDefaults::standard()->boolForKey("downloads.wifi"));
  window->setHidden(true);
}

TEST(ControllersTest, aShowsSwitchTurnsItsDownloadsOff) {
  CorvinaStoreUI::resetSystem();
  const auto contents = parseJSON(R"({"shows": [{"uuid": "a", "orrinId": "1", "title": "One"}]})");
  const auto library = make<SampleLibrary>(make<FileStoreDataProvider>("none"), contents.value());
  // Reads the state anew at each call, so that it can be compared before and after the tap.
  // std::get throws if the show isn't in the library.
  const auto downloads = [&] {
    const auto& state = library->showStateController()->stateMachine(OrrinId{"1"})->currentState();
    return std::get<ShowState::InLibrary>(state.value).episodeLimit.allowsAutomaticDownloads();
  };
  const auto window = make<UIWindow>();
  window->setRootViewController(make<SampleScreens>(library)->showSettingsViewController("a"));
  window->makeKeyAndVisible();
  RunLoop::main().run(1);
  ASSERT_TRUE(switchIn(window)->isOn());
  EXPECT_TRUE(downloads());
  InputDispatcher::shared().tap(switchIn(window).get());
  EXPECT_FALSE(downloads());
  window->setHidden(true);
}

TEST(ControllersTest, theNextEpisodeFollowsWithoutAGap) {
  CorvinaStoreUI::resetSystem();
  const auto contents = parseJSON(R"({"episodes": [
      {"uuid": "a", "orrinId": "1", "title": "One", "duration": 3},
      {"uuid": "b", "orrinId": "2", "title": "Two", "duration": 60}
  ]})");
  const auto library = make<SampleLibrary>(make<FileStoreDataProvider>("none"), contents.value());
  const auto player = make<SamplePlayer>(library);
  std::vector<std::string> shown;
  const auto subscription = player->item()->sink([&](const std::optional<PlayingItem>& item) {
    const auto title = item ? item->title : "nothing";
    // Updates that keep the title are dropped, so the list holds only changes from one episode to
    // another.
    if (shown.empty() || shown.back() != title) shown.push_back(title);
  });
  const auto offer = make<EpisodeOffer>();
  offer->setOrrinId({"1"});
  player->playOffer(offer, std::vector<OrrinId>{{"2"}}, {});
  // 6 outlasts the 3 of "One" but not the 60 of "Two", so exactly one change of episode falls into
  // it.
  RunLoop::main().run(6);
  EXPECT_EQ(shown, (std::vector<std::string>{"nothing", "One", "Two"}));
  const auto first = library->episodePlayStateController()->stateMachine(OrrinId{"1"})->currentState();
  EXPECT_TRUE(std::holds_alternative<EpisodePlayState::Played>(first.value));
}

}
