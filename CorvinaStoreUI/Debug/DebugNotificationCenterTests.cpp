/*
 * Runs the cards through windows, touches and the run loop, as an app would see them. The fixture
 * enables the notifications, puts up an app window and finds cards by collecting the visible
 * labels of all other windows. Two tests cover the cards' number, time and touches; the other two
 * go through MercatorDiagnostics, to see which reports become cards and under which categories
 * they are logged.
 */
#include "CorvinaStoreUI/Debug/DebugNotificationCenter.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "CorvinaStoreUI/Controls/Presentation/KeyWindowProvider.h"
#include "CorvinaStoreUI/Debug/MercatorDiagnostics.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UIPasteboard.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Level = DebugNotificationCenter::Level;

// Acts as its own provider, so that an alert opened from a card can be found on this page.
struct Page : UIViewController, RootViewControllerProvider {
  Ref<UIViewController> rootViewController() override { return strong(this); }
};

class DebugNotificationCenterTest : public testing::Test {
 protected:
  DebugNotificationCenterTest() {
    resetSystem();
    setDebugNotificationsEnabled(*NSUserDefaults::standard(), true);
    window->setRootViewController(page);
    window->makeKeyAndVisible();
  }
  ~DebugNotificationCenterTest() override { resetSystem(); }
  static void post(const std::string& message, Block tapAction = {}, TimeInterval duration = 3) {
    DebugNotificationCenter::shared()->post(Level::info, message, std::move(tapAction), duration);
  }
  static void collect(const UIView& view, std::vector<Ref<UILabel>>& labels) {
    for (const auto& subview : view.subviews()) {
      // A card is hidden from the moment it starts to close, so it drops out here though it is
      // still in its window.
      if (subview->isHidden()) continue;
      if (const auto label = as<UILabel>(subview)) labels.push_back(label);
      collect(*subview, labels);
    }
  }
  std::vector<Ref<UILabel>> labels() const {  // of the cards that stay
    std::vector<Ref<UILabel>> found;
    for (const auto& each : UIApplication::shared()->windows())
      if (each != window) collect(*each, found);
    return found;
  }
  std::vector<std::string> cards() const {
    std::vector<std::string> texts;
    for (const auto& label : labels()) texts.push_back(label->text().value_or(""));
    return texts;
  }
  static void tap(const Ref<UIView>& view) {
    InputDispatcher::shared().tap(view.get());
    // Half a second outlasts the closing animation of 0.3 seconds, so the card is removed by the
    // time this returns.
    RunLoop::main().run(0.5);
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<Page> page = make<Page>();
};

TEST_F(DebugNotificationCenterTest, keepsTheThreeNewestCardsForTheirTime) {
  // "four" pushes out "one" and "five" pushes out "two", each while earlier cards are still
  // opening.
  for (const auto* message : {"one", "two", "three", "four", "five"}) post(message);
  EXPECT_THAT(cards(), ElementsAre("three", "four", "five")) << "those that leave don't count";
  RunLoop::main().run(1);
  // As a fourth card it pushes out "three" at once.
  post("sticky", {}, DebugNotificationCenter::untilTapped);
  // "four" and "five" opened for 0.3 seconds and then stay for 3, so they go at about 3.3; the
  // clock stands at 3.5 here.
  RunLoop::main().run(2.5);
  EXPECT_THAT(cards(), ElementsAre("sticky"));
  // Shows that no timer was set: only the tap below closes this card.
  RunLoop::main().run(100);
  EXPECT_TRUE(window->isKeyWindow());
  tap(labels()[0]);
  // The overlay has hidden itself with its last card, which leaves the app's window alone in the
  // list.
  EXPECT_THAT(UIApplication::shared()->windows(), ElementsAre(window));

  setDebugNotificationsEnabled(*NSUserDefaults::standard(), false);
  post("unseen");
  EXPECT_THAT(cards(), IsEmpty());
}

TEST_F(DebugNotificationCenterTest, leavesTheAppItsTouches) {
  int taps = 0, actions = 0;
  const auto below = make<UIControl>(window->bounds());
  below->addAction(make<UIAction>("", [&](UIAction&) { ++taps; }), UIControl::Event::touchUpInside);
  page->view()->addSubview(below);
  post("card", [&] { ++actions; });
  RunLoop::main().run(0.5);
  // This point lies below the card, so the touch has to reach the control through the overlay.
  InputDispatcher::shared().tap(below.get(), CGPoint{200, 600});
  EXPECT_EQ(taps, 1);
  tap(labels()[0]);
  // The tap on the card must not reach the control under it as well, so the count stays at 1.
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(actions, 1);
  EXPECT_THAT(cards(), IsEmpty());
}

TEST_F(DebugNotificationCenterTest, showsWhatIsWrongWithTheStoresData) {
  // Without this the alert that the tap opens would have no page to appear on.
  keyWindowProvider() = weak(page.get());
  const auto diagnostics = make<MercatorDiagnostics>();
  diagnostics->report({{"Missing Key", "A show has no title", "shelves[2].items[0]"}});
  diagnostics->report(make<Error>("No script"), LogType::info);
  EXPECT_THAT(cards(), IsEmpty()) << "may come from anywhere in the middle of something";
  // Reports turn into cards only once the run loop turns.
  RunLoop::main().run(0.5);
  EXPECT_THAT(cards(), ElementsAre("A show has no title", "No script"));

  tap(labels()[0]);
  const auto alert = as<UIAlertController>(page->presentedViewController());
  ASSERT_TRUE(alert);
  EXPECT_EQ(alert->title(), "Missing Key");
  // The alert's first action copies the path of the faulty item.
  alert->tap(*alert->actions()[0]);
  RunLoop::main().run(1);
  EXPECT_EQ(UIPasteboard::general().string(), "shelves[2].items[0]");
}

TEST_F(DebugNotificationCenterTest, reportsErrorsByTheirKind) {
  // Has to exist before the reports, to catch their lines.
  const LogCapture log;
  const auto diagnostics = make<MercatorDiagnostics>();
  diagnostics->report(make<JSONError>("a"), LogType::error);
  diagnostics->report(make<JSError>("b"), LogType::fault);
  diagnostics->report(make<Error>("c"), LogType::error);
  diagnostics->report(make<Error>("d"), LogType::debug);
  std::vector<std::string> recorded;
  for (const auto& line : log.lines())
    if (line.category == "json" || line.category == "js" || line.category == "diagnostics")
      recorded.push_back(line.category);
  // Four reports give three lines: the debug one leaves none in these categories.
  EXPECT_THAT(recorded, ElementsAre("json", "js", "diagnostics"));
  // "a" and "c" are the two errors; "b" is logged as a fault and doesn't count.
  EXPECT_EQ(std::ranges::count(log.lines(), LogType::error, &LogLine::type), 2) << "each is shown once";
}

}
}
