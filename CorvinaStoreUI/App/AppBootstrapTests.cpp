/*
 * Starts the app on recording services and checks what its host and its user notice. The first
 * test supplies containers and a delegate that logs the calls it gets; the second reads the
 * messages for missing services; the last two use PlainApp, with the fewest services a host may
 * give, as a phone and as a Mac. The application, the defaults and the root flow controller are
 * shared between tests, so resetSystem() comes first in each, and tests that show a window take it
 * down again.
 */
#include "CorvinaStoreUI/App/AppBootstrap.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"
#include "CorvinaStoreUI/Actions/RootActionRunner.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/TabBarFlowController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;

// Doubles as the application's delegate later in the test, where window() hands out what the test
// has put in shown.
struct PlainHost : Object, AppBootstrapDelegate, UIWindowProviding {  // notes how many tabs there are at each call
  Ref<FlowTabBarController> tabBar = make<FlowTabBarController>();
  Ref<UIWindow> shown{};
  std::vector<std::string> calls{};

  // Gives entries such as "flow 0", which show whether a call came before or after the tabs were
  // filled.
  void note(const std::string& call) { calls.push_back(call + " " + std::to_string(tabBar->viewControllers().size())); }
  Ref<UIWindow> window() override { return shown; }
  void didCreateArtworkLoader(const Ref<ArtworkLoader>&) override { note("artwork"); }
  void didCreateRootFlowController(const Ref<RootFlowController>&) override { note("flow"); }
  void didCreateRootActionRunner(const Ref<RootActionRunner>&) override { note("runner"); }
  bool shouldPreparePerformanceTesting() override {
    note("asks");
    // A yes leads on to preparePerformanceTesting(), which needs the bar to be a flow tab bar with
    // its flow controller set.
    return true;
  }
  void preparePerformanceTesting(const QPTViewControllerProxy&) override { note("prepare"); }
  void didFinishLoadingViewControllers() override { note("finished"); }
};

TEST(AppBootstrapTest, tellsItsHostInOrderAndThenOfEachChangeOfTab) {
  resetSystem();
  Device::phone().becomeCurrent();
  const LogCapture log;
  const auto services = testObjectGraph();
  const auto catalogue = services->inject<FileStoreDataProvider>();
  // Ignores the configuration, so the bootstrap's factory gives out the very catalogue that the
  // test's services hold.
  StoreDataProviderFactory::setMaker([catalogue](const auto&) { return catalogue; });
  const auto library = services->inject<RecordingLibrary>();
  const auto host = make<PlainHost>();
  const auto root =
      make<RootSplitViewController>(make<UIViewController>(), host->tabBar, make<TestSearchSuggestions>());
  const auto bootstrap = make<AppBootstrap>(
      weak<AppBootstrapDelegate>(host.get()),
      AppBootstrap::Services{.notificationManager = services->inject<ZTNotificationManagerProtocol>(),
                             .libraryDataProvider = library,
                             .episodeController = services->inject<EpisodeControllerProtocol>(),
                             .bookmarksController = library,
                             .syncController = services->inject<SyncControllerProtocol>(),
                             .libraryViewControllerProvider = make<TestLibraryViewControllers>()},
      host->tabBar, root);
  bootstrap->loadViewControllers();
  // Repeated on purpose: a second load would add its calls to the list below.
  bootstrap->loadViewControllers();
  // The count stays at 0 through five calls, because the tabs go in as a whole just before the
  // last one.
  EXPECT_THAT(host->calls, ElementsAre("artwork 0", "flow 0", "runner 0", "asks 0", "prepare 0", "finished 4"));
  EXPECT_THAT(log.printed(), testing::IsEmpty());

  std::vector<std::string> tabs;
  // Set after loading, so the report of the first tab is not among those collected.
  bootstrap->tabBarFlowController()->setTabChangeUpdateHandler(
      [&](const NavigationTab& tab, const auto&) { tabs.push_back(tab.description()); });
  UIApplication::shared()->setDelegate(weak<Object>(host.get()));
  host->shown = make<UIWindow>();
  host->shown->setRootViewController(root);
  host->shown->makeKeyAndVisible();
  RunLoop::main().run(1);
  // The place is a share of the bar's width. With four equal tabs, 0.4 lies between 0.25 and 0.5
  // and hits the second, and 0.9 lies beyond 0.75 and hits the fourth.
  const auto tapTab = [&](double place) {
    const auto bar = host->tabBar->tabBar();
    InputDispatcher::shared().tap(bar.get(), CGPoint{place * bar->bounds().width(), 20});
    RunLoop::main().run(1);
  };
  tapTab(0.4);
  tapTab(0.4);  // leads back within it
  tapTab(0.9);
  // Three taps give two entries, since tapping the selected tab again is no change.
  EXPECT_THAT(tabs, ElementsAre("browse", "search"));
  // The last change has also been written to the defaults.
  EXPECT_EQ(mostRecentTabIdentifier(*NSUserDefaults::standard()), StoreTab::Identifier::search);
  host->shown->setHidden(true);
  host->shown->setRootViewController(nullptr);
  // The shared pointer is static and would carry this controller, and what it holds, into the next
  // test.
  RootFlowController::setShared(nullptr);
}

TEST(AppBootstrapTest, namesWhatTheHostHasLeftOut) {
  resetSystem();
  // Complete but for one service, so the check has to get past the library itself to find the gap.
  struct HalfLibrary : RecordingLibrary {
    Ref<ShowStateController> showStateController() override { return nullptr; }
  };
  const auto player = make<RecordingEpisodeController>();
  const auto start = [&](const Ref<RecordingLibrary>& library) {
    // makeWindow() is what brings on the check; init() accepts missing services.
    make<AppBootstrap>(AppBootstrap::Services{
                           .libraryDataProvider = library, .episodeController = player, .bookmarksController = library})
        ->makeWindow();
  };
  // The null library is passed as the bookmarks controller too, yet the message names the library,
  // which is checked first. The death tests run in a child process, so the fatal error does not
  // end the run.
  EXPECT_DEATH(start(nullptr), "The host has no libraryDataProvider");
  // The two dots match the "()" of the message, as bare parentheses would form a group in the
  // pattern.
  EXPECT_DEATH(start(make<HalfLibrary>()), "The host has no showStateController.. in its library");
}

struct PlainApp {  // on nothing but a library and a player
  explicit PlainApp(const Device& device) {
    resetSystem();
    device.becomeCurrent();
    const auto library = make<RecordingLibrary>();
    // The player works on the library's own play states, so pages and player see the same ones.
    const auto player = make<RecordingEpisodeController>(library->episodePlayStateController());
    app = make<AppBootstrap>(AppBootstrap::Services{
        .libraryDataProvider = library, .episodeController = player, .bookmarksController = library});
    window = app->makeWindow();
    window->makeKeyAndVisible();
    // Gives the first page time to load before a test looks at it.
    RunLoop::main().run(1);
  }
  // A copy would take the shared window down a second time.
  PlainApp(const PlainApp&) = delete;
  ~PlainApp() {
    window->setHidden(true);
    window->setRootViewController(nullptr);
    RootFlowController::setShared(nullptr);
  }
  Ref<AppBootstrap> app{};
  Ref<UIWindow> window{};
};

TEST(AppBootstrapTest, needsNoMoreThanALibraryAndAPlayer) {
  const PlainApp plain(Device::phone());
  // No delegate was set, so makeWindow() has made the bootstrap the delegate, and its window is
  // the one found.
  EXPECT_EQ(UIApplication::shared()->delegateWindow(), plain.window);  // where alerts and pages from outside go
  const auto tabs = as<UITabBarController>(plain.app->rootViewController());
  EXPECT_THAT(tabs->viewControllers(), testing::SizeIs(4));

  // The first tab is selected after loading, and its page sits at the bottom of a navigation
  // stack.
  const auto stack = as<UINavigationController>(tabs->selectedViewController());
  // Runs the action from the view of the top page, as a tap there would, and returns the depth of
  // the stack afterwards.
  const auto open = [&](FlowPage page) {
    runAction(make<FlowAction>(page), {}, *stack->topViewController()->view());
    RunLoop::main().run(1);
    return stack->viewControllers().size();
  };
  // The depth stays at 1 because nothing is pushed. The next line goes from 1 to 2, which shows
  // that the stack does take pages.
  EXPECT_EQ(open(FlowPage::notificationSettings), 1u);  // a screen of the host, which has none
  EXPECT_EQ(open(FlowPage::shows), 2u);
}

TEST(AppBootstrapTest, searchesOnAMacAndShowsNoButtonsForMenusThatAreNotThere) {
  const PlainApp plain(Device::mac());
  const auto root = as<RootSplitViewController>(plain.window->rootViewController());
  // Puts the focus in the field, so that the keys below are typed into it.
  root->makeSearchFieldFirstResponder();
  InputDispatcher::shared().keyPressed({.text = "lantern"});
  InputDispatcher::shared().keyPressed({Key::enter});
  RunLoop::main().run(2);
  std::vector<std::string> names;  // of all that shows, and of what can be done with it
  const auto note = [&](const AccessibleElement& element) {
    names.push_back(element.name);
    for (const auto& action : element.actions()) names.push_back(action.name);
  };
  for (const auto& element : accessibleElements()) {
    note(element);
    // Elements can hold others, whose names and actions count as well; this goes one level down.
    std::ranges::for_each(element.inner, note);
  }
  // Shows that results are on screen. Without this, the next check would also pass on an empty
  // page.
  EXPECT_THAT(names, testing::Contains(testing::HasSubstr("The 23:40 Sleeper")));
  // PlainApp gives no menu bar provider, so no element or action may carry the label of the menu
  // button.
  EXPECT_THAT(names, testing::Not(testing::Contains(localizedString("AX_CONTEXT_MENU_BUTTON_LABEL"))));
}

}
}
