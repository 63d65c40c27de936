/*
 * Drives the debug settings through the root flow controller with taps and key presses, then
 * checks user defaults, the navigation stack and the windows. The fixture opens the screen for a
 * build type, finds rows by their titles and taps them. Its host and recorder belong to the
 * fixture and not to the app, so they outlast a reopening within one test. A test must call open
 * before it uses screen, stack or the row helpers; the last two tests do without them. Taps are
 * followed by a run of the main loop, which gives transitions and delayed work time to happen.
 */
#include "CorvinaStoreUI/Debug/DebugSettingsViewController.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "CorvinaStoreUI/Debug/DebugActionsProvider.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/URL.h"
#include "Platform/UIKit/Collections/UITableViewCell.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UISwitch.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// An action as a host might add it. Running it appends its title to a log shared with the other
// cases, so a test can read which ran and in what order.
struct HostTestCase : Object, DebugActionTestCaseProtocol {
  DebugActionTestCategory belongsTo{};
  std::string name{};
  // Points into HostTestCases::runs, which must outlive the case. It is a pointer because it stays
  // unset until init.
  std::vector<std::string>* runs = nullptr;
  void init(DebugActionTestCategory category, std::string title, std::vector<std::string>& log) {
    belongsTo = std::move(category);
    name = std::move(title);
    runs = &log;
  }
  DebugActionTestCategory category() const override { return belongsTo; }
  std::string title() const override { return name; }
  void run() override { runs->push_back(name); }
};
struct HostTestCases : Object, DebugActionsProvider {
  std::vector<std::string> runs{};
  // Makes new cases at each call, but all write to the one log. They come as sync, player, sync,
  // while the test expects one section for each category with Player before Sync, so neither
  // grouping nor order may simply follow this list.
  std::vector<Ref<DebugActionTestCaseProtocol>> debugTestCases() override {
    return {make<HostTestCase>(DebugActionTestCategory{"sync", "Sync"}, "Lose the Server", runs),
            make<HostTestCase>(DebugActionTestCategory{"player", "Player"}, "Skip", runs),
            make<HostTestCase>(DebugActionTestCategory{"sync", "Sync"}, "Find It Again", runs)};
  }
};

class DebugSettingsTest : public testing::Test {
 protected:
  // The initialisers of host and recorder run before this body, so both already exist when the
  // system is reset.
  DebugSettingsTest() { resetSystem(); }

  // Can be called again within a test to change the build type, which has to be set first because
  // the list of sections depends on it.
  void open(const std::string& buildType) {
    MCRBuildTypeGetCurrent() = buildType;
    screen = nullptr;
    // Lets go of the old app before the next is made. With the assignment below alone, the new
    // TestApp would be built while the old one still existed.
    app = nullptr;
    app = make<TestApp>(Device::phone());
    const auto root = RootFlowController::shared();
    // The provider and the recorder are handed over before the screen is shown, so that their
    // sections can be part of it.
    root->setDebugActionsProvider(host);
    root->setDebugMetricsRecorder(recorder);
    root->show({FlowDestination::Debug{}}, {}, {});
    RunLoop::main().run(1);
    screen = as<DebugSettingsViewController>(stack()->topViewController());
    ASSERT_TRUE(screen);
  }
  // The debug screen stands in a navigation controller presented over the split view. It is looked
  // up at each call and so follows a reopened app.
  Ref<UINavigationController> stack() const {
    return as<UINavigationController>(app->splitView()->presentedViewController());
  }
  // Asks the screen and not the laid out table, so sections out of sight count too. Each section
  // needs a header title, as the optional is dereferenced.
  std::vector<std::string> sections() const {
    std::vector<std::string> titles;
    for (NSInteger i = 0; i < screen->numberOfSections(*screen->tableView()); ++i)
      titles.push_back(*screen->titleForHeaderInSection(*screen->tableView(), i));
    return titles;
  }
  // The first match wins, so a title used in two sections finds the earlier one. A missing row is
  // recorded as a failure and answered with an empty cell, which lets the caller go on without a
  // null check.
  Ref<UITableViewCell> row(const std::string& title) const {
    const auto table = screen->tableView();
    for (NSInteger section = 0; section < screen->numberOfSections(*table); ++section)
      for (NSInteger i = 0; i < screen->numberOfRowsInSection(*table, section); ++i)
        if (const auto cell = table->cellForRow({i, section}); cell && cell->textLabel()->text() == title) return cell;
    ADD_FAILURE() << "There is no row " << title;
    return make<UITableViewCell>();
  }
  void tap(const std::string& title) {  // the switch of a row that has one
    const auto cell = row(title);
    const auto table = screen->tableView();
    // The row is brought to about 200 points below the top, within what the table can scroll. With
    // content 1500 high, bounds 800 and a top inset of 60, the offset stays between -60 and 700: a
    // row at 600 gives 400, one at 50 gives -60 and one at 1400 gives 700. std::clamp needs the
    // lower bound not to exceed the upper, so the content must be at least as high as the bounds
    // less the inset.
    const auto lowest = table->contentSize().height - table->bounds().height();
    table->setContentOffset({0, std::clamp(cell->frame().minY() - 200, -table->adjustedContentInset().top, lowest)});
    // Lets the scrolling take effect before the tap looks for the cell's place.
    RunLoop::main().run(0.1);
    InputDispatcher::shared().tap(cell->accessoryView() ? cell->accessoryView().get() : cell.get());
    RunLoop::main().run(1);
  }
  // Fetches the row again at each call, so it sees the switch as now shown. Use it just for rows
  // that have a switch.
  bool isOn(const std::string& title) const { return as<UISwitch>(row(title)->accessoryView())->isOn(); }

  Ref<HostTestCases> host = make<HostTestCases>();
  Ref<InMemoryMetricsRecorder> recorder = make<InMemoryMetricsRecorder>();
  Ref<TestApp> app;
  Ref<DebugSettingsViewController> screen;
};

TEST_F(DebugSettingsTest, offerDevelopersMoreThanListeners) {
  open("release");
  EXPECT_THAT(sections(), ElementsAre("Settings"));
  open(MCRBuildTypeDebug);
  EXPECT_THAT(sections(), ElementsAre("Settings", "Demo", "Internal Tests", "Debugging", "Errors",
                                      "Header Scroll Configuration", "Storage Tip", "UI Debugging", "Player", "Sync"));
  tap("Find It Again");
  tap("Skip");
  EXPECT_THAT(host->runs, ElementsAre("Find It Again", "Skip"));
  open(MCRBuildTypeInternal);
  EXPECT_EQ(sections()[8], "Metrics");
}

TEST_F(DebugSettingsTest, keepWhatIsSwitched) {
  open(MCRBuildTypeInternal);
  const auto standard = NSUserDefaults::standard();
  // The switch has to read a text that is no number as off, which is checked below.
  standard->set(DefaultsKeys::demoMode, "yes");  // no number
  tap("Enable Debug Screen Gesture");
  EXPECT_TRUE(debugGestureEnabled(*standard));
  EXPECT_TRUE(isOn("Enable Debug Screen Gesture"));
  EXPECT_FALSE(isOn("Demo Mode"));
  tap("Enable Debug Screen Gesture");
  EXPECT_FALSE(debugGestureEnabled(*standard));

  InputDispatcher::shared().keyPressed({Key::tab});  // to the Done button
  // This second tab reaches the first switch, Enable Debug Notifications. Each space in the loop
  // then flips it, on in the first pass and off in the second.
  InputDispatcher::shared().keyPressed({Key::tab});
  for (const bool isOn : {true, false}) {
    InputDispatcher::shared().type(" ");
    RunLoop::main().run(1);
    EXPECT_EQ(debugNotificationsEnabled(*standard), isOn);
  }

  const auto tip = [] { return settingsUserDefaults()->boolForKey(kZTShouldPromptStorageCleanupKey); };
  tap("Increase MediaLibrary size to 15%");
  EXPECT_TRUE(tip());
  // The flag was changed by another row, so this holds only if the switch follows user defaults.
  EXPECT_TRUE(isOn("Storage tip visibility"));
  tap("Ignore storage tip");
  EXPECT_FALSE(tip());
  // Works as a check of the switch as well: had it stayed on after the tip was ignored, this tap
  // would turn it off and the next line would fail.
  tap("Storage tip visibility");
  EXPECT_TRUE(tip());
  // The flag must have gone to the settings store alone.
  EXPECT_FALSE(standard->object(kZTShouldPromptStorageCleanupKey));
}

TEST_F(DebugSettingsTest, leadToPagesAndBack) {
  // The array holds a text and an object, so the pages below can be followed into nested values.
  recorder->record({{"eventType", "click"}, {"targets", JSON::array({"play", JSON{{"id", 7}}})}});
  recorder->record({{"eventType", "exit"}});
  open(MCRBuildTypeInternal);
  for (const auto* title : {"Show Header", "Loading", "Empty Station", "Empty Search", "Show Metrics Events"}) {
    SCOPED_TRACE(title);
    tap(title);
    ASSERT_EQ(stack()->viewControllers().size(), 2u);
    EXPECT_THAT(cutTexts(*stack()->topViewController()->view()), IsEmpty());
    // Goes back to the list, as the next tap needs the debug screen on top and the next size check
    // expects two controllers.
    stack()->popViewController(false);
    RunLoop::main().run(1);
  }
  const auto key = "roomConfigBaseKey";
  NSUserDefaults::standard()->set(key, {{"tintColorStart", 0.5}});
  tap("Reset Scroll Configs");
  EXPECT_FALSE(NSUserDefaults::standard()->object(key));

  tap("Show Metrics Events");
  // Taps a row in the first section of the top page and returns the table of the page that is on
  // top afterwards.
  const auto tapRow = [&](NSInteger item) {
    const auto table = as<UITableViewController>(stack()->topViewController())->tableView();
    InputDispatcher::shared().tap(table->cellForRow({item, 0}).get());
    RunLoop::main().run(1);
    return as<UITableViewController>(stack()->topViewController())->tableView();
  };
  // Row 0 of the list is the click event. Its elements are eventType and targets, so row 1 is
  // targets and shows the type name of its value. Tapping that opens the array, where row 1 is the
  // object.
  EXPECT_EQ(tapRow(0)->cellForRow({1, 0})->detailTextLabel()->text(), "array");
  EXPECT_EQ(tapRow(1)->cellForRow({1, 0})->textLabel()->text(), R"({"id":7})");
}

TEST_F(DebugSettingsTest, showWhatTheyPost) {
  open(MCRBuildTypeInternal);
  const auto windows = [] { return UIApplication::shared()->windows().size(); };
  tap("Debug Notifications");
  EXPECT_EQ(windows(), 1u) << "they are off";
  tap("Enable Debug Notifications");
  tap("Debug Notifications");
  // The tap has already let one second pass. This makes two, enough for the last sample card,
  // which is posted after 1.5 seconds.
  RunLoop::main().run(1);
  ASSERT_EQ(windows(), 2u);
  const auto cards = UIApplication::shared()->windows().front();
  // The newest card is the last subview, and it alone among the samples has a tap action. Tapping
  // it also pops the older cards, after which the cards' window has to be gone.
  const auto last = cards->rootViewController()->view()->subviews().front()->subviews().back();
  InputDispatcher::shared().tap(last.get());
  RunLoop::main().run(1);
  EXPECT_EQ(windows(), 1u);
  // Either the stack or the screen may be the one that presents the alert.
  EXPECT_TRUE(as<UIAlertController>(stack()->presentedViewController() ? stack()->presentedViewController()
                                                                       : screen->presentedViewController()));
}

TEST_F(DebugSettingsTest, areReadable) {
  // Set by hand, since this test does not go through open. An internal build gives the long list
  // with all default rows.
  MCRBuildTypeGetCurrent() = MCRBuildTypeInternal;
  const auto show = [](const Ref<UIWindow>& window) {
    const auto stack = make<UINavigationController>();
    stack->setViewControllers({make<DebugSettingsViewController>(DebugSettingsViewController::makeDefaultSettings())});
    window->setRootViewController(stack);
  };
  showInEachForm("debug settings", show, [](const Ref<UIWindow>& window, const std::string& form) {
    EXPECT_THAT(cutTexts(*window), IsEmpty()) << form;
  });
}

TEST_F(DebugSettingsTest, openByTheirAddress) {
  const auto opens = [](const char* address) {
    return DebugSettingsViewController::isActivation(URL::parse(address).value());
  };
  // The host is compared with regard to case. Without the two slashes debugmenu would be a path
  // and no host, so the last address is refused.
  EXPECT_TRUE(opens("corvina://debugmenu"));
  EXPECT_FALSE(opens("corvina://debugMenu"));
  EXPECT_FALSE(opens("corvina:debugmenu"));
}

}
}
