/*
 * Tests the services through their public calls, with real timers and the main run loop where time
 * matters. The fixture resets the family's state before each test, since accounts, rules and the
 * like are shared in the process. Several tests collect what they hear in a list and compare it in
 * order, so they also fix the sequence of notices.
 */
#include <gmock/gmock.h>

#include "AppFamily/Services/ACAccountStore.h"
#include "AppFamily/Services/AXDurationString.h"
#include "AppFamily/Services/HMSURLParser.h"
#include "AppFamily/Services/LPTTestRunner.h"
#include "AppFamily/Services/MMAttributionView.h"
#include "AppFamily/Services/QVCProcessAudioTap.h"
#include "AppFamily/Services/ScopeBar.h"
#include "AppFamily/Services/WLPrivacyLinkController.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/Testing.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::Services {
namespace {

using testing::ElementsAre;

struct ServicesTest : testing::Test {
  ServicesTest() { resetFamily(); }
};

TEST_F(ServicesTest, whoseSessionHasEndedHasNotLeft) {
  using Account = std::optional<std::string>;
  std::vector<std::string> heard;
  const auto change = ACAccountStore::changes().sink([&](const Account& now) { heard.push_back(now.value_or("-")); });
  // Notes the active account at the time of the departure, which proves that the new one is set
  // before anyone is told.
  const auto departure = ACAccountStore::departures().sink([&](const std::string& who) {
    heard.push_back(who + " leaves to " + ACAccountStore::activeAccount().value_or("-"));
  });
  const auto expect = [&](const Account& next, const std::vector<std::string>& told) {
    heard.clear();
    ACAccountStore::setActiveAccount(next);
    EXPECT_EQ(heard, told);
  };
  const auto endSession = [&] {
    heard.clear();
    ACAccountStore::sessionDidEnd();
    EXPECT_EQ(ACAccountStore::activeAccount(), std::nullopt);
    return heard;
  };
  expect("ida", {"ida"});
  EXPECT_THAT(endSession(), ElementsAre("-"));
  // A second end finds no active account and tells nobody.
  EXPECT_THAT(endSession(), ElementsAre());
  // The same name in other letters is a return: the change is told, but nobody has left.
  expect("Ida", {"Ida"});
  endSession();
  // The departure names who was remembered from the ended session, and comes before the change.
  expect("ada", {"Ida leaves to ada", "ada"});
  expect("eva", {"ada leaves to eva", "eva"});
  expect(std::nullopt, {"eva leaves to -", "-"});
  expect("ida", {"ida"});
  endSession();
  // The account was already gone when the session ended, so there is a departure but no further
  // change.
  expect(std::nullopt, {"ida leaves to -"});
  // The remembered name was used up by the call before, so nobody leaves a second time.
  expect("ada", {"ada"});
}

TEST_F(ServicesTest, onlyPagesOfTheWebHaveAType) {
  std::vector<int> types;
  const auto ask = [&](const char* url) {
    HMSURLParser::typeForURL(*URL::parse(url))->then([&](const auto& type) {
      // Stands for a rejected promise, as the rule's own types here are 0 and 2.
      types.push_back(type ? type.value() : -1);
    });
  };
  ask("https://store.example/offer");
  ask("http://store.example/offer");
  ask("ftp://store.example/offer");
  // Replaces the rule for the whole process, so even ftp has a type from here on.
  HMSURLParser::answer() = [](const URL&) { return 2; };
  ask("ftp://store.example/offer");
  // Lets the promises' callbacks run before the list is read.
  RunLoop::main().run(0);
  EXPECT_THAT(types, ElementsAre(0, 0, -1, 2));
}

TEST_F(ServicesTest, attributionCanBeHidden) {
  // Without a text there is no item to hide anything with.
  EXPECT_TRUE(make<MMAttributionView>()->contextMenuItems().empty());
  const auto items = make<MMAttributionView>(Any("From Nadia"))->contextMenuItems();
  ASSERT_EQ(items.size(), 1u);
  std::string hidden;
  const auto token = NotificationCenter::defaultCenter().addObserver(
      MMHighlightHiddenNotification,
      [&](const Notification& note) { hidden = stringAt(note.userInfo, "highlight").value_or(""); });
  // Performing the item is enough, as the notification arrives before the call returns.
  items.front()->perform(nullptr);
  NotificationCenter::defaultCenter().removeObserver(token.get());
  EXPECT_EQ(hidden, "From Nadia");
}

class Listener : public Object, public QVCProcessAudioTapDelegate {
 public:
  void didReceiveAudioSamples(std::span<const float> samples) override {
    ++runs;
    total += samples.size();
    // Keeps the highest level of either sign, to show that the samples hold the tone and not
    // silence.
    for (const float sample : samples) loudest = std::max(loudest, std::abs(sample));
  }
  int runs = 0;
  std::size_t total = 0;
  float loudest = 0;
};

TEST_F(ServicesTest, audioTapRunsWhileEnabledAndStarted) {
  const ToneFile tone(10);
  const auto player = make<AVPlayer>(tone.url());
  player->play();
  const auto listener = make<Listener>();
  const auto tap = make<QVCProcessAudioTap>(15, listener);
  // Started but not enabled, so nothing may arrive in the first second.
  tap->start();
  RunLoop::main().run(1);
  EXPECT_EQ(listener->runs, 0);
  tap->setEnabled(true);
  // Starting again mustn't add a second timer, which would double the runs below.
  tap->start();
  RunLoop::main().run(1);
  EXPECT_EQ(listener->runs, 15);
  // 15 runs of 3200 samples make exactly one second of sound.
  EXPECT_EQ(listener->total, 48000u);
  EXPECT_GT(listener->loudest, 0.3f);
  EXPECT_LE(listener->loudest, 1.0f);
  tap->stop();
  RunLoop::main().run(1);
  // The count stays where it was once the tap is stopped.
  EXPECT_EQ(listener->runs, 15);
}

TEST_F(ServicesTest, scopeBarReportsPicksOnly) {
  const auto bar = make<ScopeBar>(CGRect(0, 0, 200, 44));
  std::vector<int> picks;
  bar->setSelectionHandler([&](int scope) { picks.push_back(scope); });
  bar->setScopes({"All Results", "Shows", "Episodes", "Channels"});
  bar->select(3, false);
  // Four buttons don't fit into 200, so selecting the last has to scroll.
  EXPECT_GT(bar->contentOffset().x, 0) << "the selected one is in sight";
  bar->setScopes({"All Results", "Shows", "Episodes", "Places"});
  // The fourth title is another now, but the selection goes by index.
  EXPECT_EQ(bar->selectedScope(), 3);
  as<UIControl>(bar->subviews()[1])->sendActions(UIControl::Event::primaryActionTriggered);
  EXPECT_EQ(bar->selectedScope(), 1);
  // One pick from the tap; the earlier call of select isn't reported.
  EXPECT_THAT(picks, ElementsAre(1));
  bar->setScopes({"All Results"});
  // Index 3 doesn't exist among one scope, so the selection is dropped.
  EXPECT_EQ(bar->selectedScope(), std::nullopt);
}

TEST_F(ServicesTest, scrollTestEndsWhereItBegan) {
  const auto view = make<UIScrollView>(CGRect(0, 0, 100, 100));
  view->setContentSize({100, 1000});
  view->setContentOffset({0, 50});
  bool isFinished = false;
  LPTTestRunner::scroll(view, [&] { isFinished = true; });
  RunLoop::main().run(1);
  // Halfway the view is farthest down. There is room for 1000 - 100 - 50 = 850, limited to two
  // screens of 100, so it stands near 50 + 200 = 250; the tolerance allows for a frame or two.
  EXPECT_NEAR(view->contentOffset().y, 250, 5);
  EXPECT_FALSE(isFinished);
  // Slightly more than the second that is left, so the last frame surely falls within it.
  RunLoop::main().run(1.1);
  EXPECT_EQ(view->contentOffset().y, 50);
  EXPECT_TRUE(isFinished);
}

TEST(AXDurationString, isSpokenInFull) {
  // 3905 seconds are 3600 + 300 + 5; the 5 are left out unless seconds are asked for.
  EXPECT_EQ(AXDurationStringForDurationWithSeconds(3905, false), "1 hour, 5 minutes");
  EXPECT_EQ(AXDurationStringForDurationWithSeconds(3905, true), "1 hour, 5 minutes, 5 seconds");
  EXPECT_EQ(UIAXFormatFloatWithPercentage(0.42), "42%");
}

}
}
