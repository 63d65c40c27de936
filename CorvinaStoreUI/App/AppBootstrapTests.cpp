#include "CorvinaStoreUI/App/AppBootstrap.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreServices.h"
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
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

using testing::ElementsAre;

struct PlainHost : Object, AppBootstrapDelegate, UIWindowProviding {  // notes how many tabs there are at each call
  Ref<FlowTabBarController> tabBar = make<FlowTabBarController>();
  Ref<UIWindow> shown{};
  std::vector<std::string> calls{};

  void note(const std::string& call) { calls.push_back(call + " " + std::to_string(tabBar->viewControllers().size())); }
  Ref<UIWindow> window() override { return shown; }
  void didCreateArtworkLoader(const Ref<ArtworkLoader>&) override { note("artwork"); }
  void didCreateRootFlowController(const Ref<RootFlowController>&) override { note("flow"); }
  void didCreateRootActionRunner(const Ref<RootActionRunner>&) override { note("runner"); }
  bool shouldPreparePerformanceTesting() override {
    note("asks");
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
  bootstrap->loadViewControllers();
  EXPECT_THAT(host->calls, ElementsAre("artwork 0", "flow 0", "runner 0", "asks 0", "prepare 0", "finished 4"));
  EXPECT_THAT(log.printed(), testing::IsEmpty());

  std::vector<std::string> tabs;
  bootstrap->tabBarFlowController()->setTabChangeUpdateHandler(
      [&](const NavigationTab& tab, const auto&) { tabs.push_back(tab.description()); });
  UIApplication::shared()->setDelegate(weak<Object>(host.get()));
  host->shown = make<UIWindow>();
  host->shown->setRootViewController(root);
  host->shown->makeKeyAndVisible();
  RunLoop::main().run(1);
  const auto tapTab = [&](double place) {
    const auto bar = host->tabBar->tabBar();
    InputDispatcher::shared().tap(bar.get(), CGPoint{place * bar->bounds().width(), 20});
    RunLoop::main().run(1);
  };
  tapTab(0.4);
  tapTab(0.4);  // leads back within it
  tapTab(0.9);
  EXPECT_THAT(tabs, ElementsAre("browse", "search"));
  EXPECT_EQ(mostRecentTabIdentifier(*NSUserDefaults::standard()), StoreTab::Identifier::search);
  host->shown->setHidden(true);
  host->shown->setRootViewController(nullptr);
  RootFlowController::setShared(nullptr);
}

TEST(AppBootstrapTest, namesWhatTheHostHasLeftOut) {
  resetSystem();
  struct HalfLibrary : RecordingLibrary {
    Ref<ShowStateController> showStateController() override { return nullptr; }
  };
  const auto player = make<RecordingEpisodeController>();
  const auto start = [&](const Ref<RecordingLibrary>& library) {
    make<AppBootstrap>(AppBootstrap::Services{
                           .libraryDataProvider = library, .episodeController = player, .bookmarksController = library})
        ->makeWindow();
  };
  EXPECT_DEATH(start(nullptr), "The host has no libraryDataProvider");
  EXPECT_DEATH(start(make<HalfLibrary>()), "The host has no showStateController.. in its library");
}

TEST(AppBootstrapTest, needsNoMoreThanALibraryAndAPlayer) {
  resetSystem();
  Device::phone().becomeCurrent();
  const auto library = make<RecordingLibrary>();
  const auto player = make<RecordingEpisodeController>(library->episodePlayStateController());
  const auto app = make<AppBootstrap>(AppBootstrap::Services{
      .libraryDataProvider = library, .episodeController = player, .bookmarksController = library});
  const auto window = app->makeWindow();
  window->makeKeyAndVisible();
  RunLoop::main().run(1);
  EXPECT_EQ(UIApplication::shared()->delegateWindow(), window);  // where alerts and pages from outside go
  const auto tabs = as<UITabBarController>(app->rootViewController());
  EXPECT_THAT(tabs->viewControllers(), testing::SizeIs(4));

  const auto stack = as<UINavigationController>(tabs->selectedViewController());
  const auto open = [&](FlowPage page) {
    runAction(make<FlowAction>(page), {}, *stack->topViewController()->view());
    RunLoop::main().run(1);
    return stack->viewControllers().size();
  };
  EXPECT_EQ(open(FlowPage::notificationSettings), 1u);  // a screen of the host, which has none
  EXPECT_EQ(open(FlowPage::shows), 2u);
  window->setHidden(true);
  window->setRootViewController(nullptr);
  RootFlowController::setShared(nullptr);
}

}
}
