/*
 * Builds the app's interface from the containers and services of a host. An init() stores these;
 * makeWindow(), rootViewController() and installDebugGesture() then lead to loadViewControllers(),
 * which does its work once. It checks the services, builds the object graph, puts the flow
 * controllers and the root action runner on top of it, and fills the tab bar near the end. The
 * delegate is told between these steps, so their order is part of what a host relies on.
 */
#include "CorvinaStoreUI/App/AppBootstrap.h"

#include <utility>
#include <vector>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Actions/RootActionRunner.h"
#include "CorvinaStoreUI/Debug/QPTViewControllerProxy.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Navigation/LibraryViewControllerProviderProtocol.h"
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/SidebarSearch.h"
#include "CorvinaStoreUI/Navigation/TabBarFlowController.h"
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"
#include "CorvinaStoreUI/Navigation/TabItems.h"
#include "CorvinaStoreUI/Playback/MiniPlayerHostViewController.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "CorvinaStoreUI/Upsell/EpisodeUpsellBannerDataProvider.h"
#include "Platform/Foundation/AppDependencyManager.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Lets the graph hold a provider even when the host has no library screens of its own.
struct NoLibraryScreens : Object, LibraryViewControllerProviderProtocol {};

class DebugGestureRecognizer : public UIScreenEdgePanGestureRecognizer {  // takes no swipe from a shelf while it is off
 protected:
  // The setting is read at each touch, so a change works without installing the gesture again. The
  // base class goes first, so that nothing it does with the touch can undo the failure.
  void touchesBegan(UITouch& touch, UIEvent& event) override {
    UIScreenEdgePanGestureRecognizer::touchesBegan(touch, event);
    if (!debugGestureEnabled(*NSUserDefaults::standard())) setState(State::failed);
  }
};

}

void AppBootstrap::init(Weak<AppBootstrapDelegate> delegate, Services services, Ref<UITabBarController> tabController,
                        Ref<RootSplitViewController> splitViewController) {
  delegate_ = std::move(delegate);
  services_ = std::move(services);
  if (!services_.libraryViewControllerProvider) services_.libraryViewControllerProvider = make<NoLibraryScreens>();
  tabController_ = std::move(tabController);
  splitViewController_ = std::move(splitViewController);
  // Starts empty and is made here, not with the pages, so that a debug recorder can be added
  // before or after they load.
  compoundMetricsRecorder_ = make<CompoundMetricsRecorder>(std::vector<Ref<MetricsRecorder>>());
  networkObserver_ = make<NetworkObserver>();
}

void AppBootstrap::init(Services services) {
  const auto tabBar = make<FlowTabBarController>();
  const auto pages = make<MiniPlayerHostViewController>(make<UIViewController>());
  // The same tab bar goes in twice, once to be filled with tabs and once inside the split view.
  // With two different ones the window would show a bar without pages.
  init({}, std::move(services), tabBar, make<RootSplitViewController>(pages, tabBar, make<SidebarSearch>()));
}

Ref<UIWindow> AppBootstrap::makeWindow() {
  const auto window = make<UIWindow>();
  // Held weakly: the caller has to keep the returned window, or window() gives null.
  window_ = weak(window.get());
  // A delegate set by the host stays. Otherwise the bootstrap takes the part, as it can name its
  // window; the reference is weak, so the host must keep the bootstrap alive.
  if (!UIApplication::shared()->delegate()) UIApplication::shared()->setDelegate(weak(this));
  window->setTintColor(Theme::appTintColor());
  window->setBackgroundColor(Theme::backgroundColor());  // for pages without one, such as those of the host
  window->setRootViewController(splitViewController_);
  loadViewControllers();
  return window;
}

Ref<UIViewController> AppBootstrap::rootViewController() {
  loadViewControllers();
  return tabController_;
}

void AppBootstrap::installDebugGesture(TargetAction action) {
  const auto recognizer = make<DebugGestureRecognizer>(std::move(action));
  recognizer->setEdges(UIRectEdge::right);
  // Loads the pages if that has not happened yet, so whatever must be set before loading must be
  // set before this call too.
  loadViewControllers();
  splitViewController_->view()->addGestureRecognizer(recognizer);  // around the tab bar and the sidebar
}

void AppBootstrap::setStoreDataProvider(Ref<StoreDataProvider> provider) {
  storeDataProvider_ = std::move(provider);
  // Needs a library with a store component. makeGraph() calls this after expectServices() has
  // checked for both, and puts its own provider in place of one set earlier.
  services_.libraryDataProvider->storeComponent()->storeDataProvider = storeDataProvider_;
}

Ref<NetworkObserverDelegate> AppBootstrap::networkObserverDelegate() const { return networkObserver_->delegate(); }
void AppBootstrap::setNetworkObserverDelegate(Weak<NetworkObserverDelegate> delegate) {
  networkObserver_->setDelegate(std::move(delegate));
}

void AppBootstrap::setDebugMetricsRecorder(Ref<InMemoryMetricsRecorder> recorder) {
  debugMetricsRecorder_ = std::move(recorder);
  // makeGraph() gives this same compound recorder to the store's configuration, so a recorder
  // added after loading is still reached.
  if (debugMetricsRecorder_) compoundMetricsRecorder_->add(debugMetricsRecorder_);
}
void AppBootstrap::setDebugActionsProvider(Ref<DebugActionsProvider> provider) {
  debugActionsProvider_ = std::move(provider);
}

void AppBootstrap::loadViewControllers() {
  // The flag goes up before the work starts: a delegate that asks for rootViewController() in one
  // of its calls gets the tab bar back and does not start a second load.
  if (std::exchange(hasLoadedViewControllers_, true)) return;
  expectServices();
  const auto delegate = delegate_.lock();
  const auto& library = services_.libraryDataProvider;
  const auto graph = makeGraph(delegate);
  // Has to follow makeGraph(), which fills in storeDataProvider_ and artworkLoader_.
  bannerDataProvider_ =
      make<EpisodeUpsellBannerDataProvider>(library->libraryActionController(), library->episodePlayStateController(),
                                            storeDataProvider_, artworkLoader_, graph);
  const auto pipeline = graph->inject<MetricsPipeline>();

  const auto rootFlowController = make<RootFlowController>(splitViewController_, graph);
  // Both debug objects are handed over once, before the controller is shared and shown to the
  // delegate. Setting them on the bootstrap later does not reach it.
  rootFlowController->setDebugMetricsRecorder(debugMetricsRecorder_);
  rootFlowController->setDebugActionsProvider(debugActionsProvider_);
  RootFlowController::setShared(rootFlowController);
  if (delegate) delegate->didCreateRootFlowController(rootFlowController);
  tabBarFlowController_ = make<TabBarFlowController>(tabController_, makeFlowNavigationController(graph), graph);

  const auto rootActionRunner =
      make<RootActionRunner>(splitViewController_, pipeline, rootFlowController->libraryDataProvider());
  // Another kind of tab bar controller gets neither flow controller nor runner here. This comes
  // before the delegate is asked about performance testing, which reads the flow controller back
  // from the bar.
  if (const auto tabBar = as<FlowTabBarControllerProtocol>(tabController_)) {
    const auto flowController = splitViewController_->createFlowController(graph, rootActionRunner);
    flowController->setTabChangeDelegate(tabBarFlowController_->tabChangeDelegate());
    tabBar->setFlowController(flowController);
    tabBar->setActionRunner(rootActionRunner);
  }
  if (delegate) {
    delegate->didCreateRootActionRunner(rootActionRunner);
    if (delegate->shouldPreparePerformanceTesting()) preparePerformanceTesting(*delegate);
  }

  // Pages are made last, when the bar has its flow controller and runner. Until then the delegate
  // sees an empty bar.
  fillTabBar(graph);
  if (delegate) delegate->didFinishLoadingViewControllers();
  PendingAppLaunch::didFinishLaunch(pipeline);
  auto& intents = AppDependencyManager::shared();
  // The closures hold strong references, so the runner and the graph live as long as these entries
  // do.
  intents.add(rootActionRunnerAppIntentDependencyKey, [rootActionRunner] { return Any(rootActionRunner); });
  intents.add(objectGraphAppIntentDependencyKey, [graph] { return Any(graph); });
  // Set at the very end, so graph() is still null during the delegate's calls,
  // didFinishLoadingViewControllers() included.
  graph_ = graph;
}

void AppBootstrap::preparePerformanceTesting(AppBootstrapDelegate& delegate) {
  const auto tabBar = as<FlowTabBarControllerProtocol>(tabController_);
  if (!tabBar) fatalError("Couldn't find flow tab bar controller");
  const auto flowController = tabBar->flowController();
  if (!flowController) fatalError("Couldn't find flow controller");
  delegate.preparePerformanceTesting({tabController_, flowController});
}

void AppBootstrap::fillTabBar(const Ref<BaseObjectGraph>& graph) {
  const auto& tabChanges = tabBarFlowController_->tabChangeDelegate();
  std::vector<Ref<UIViewController>> tabs;
  for (const auto& item : TabMenu::items(TabMenu::Group::main, InterfaceMode::tabBar)) {
    const auto page = makeTabViewController(item, *tabBarFlowController_);
    // An item without a page leaves no empty tab, so a tab's index can differ from its place in
    // the menu.
    if (!page) continue;
    // Goes in bare, because UIKit does not let a split view controller be pushed on a navigation
    // stack.
    if (as<UISplitViewController>(page)) {
      tabs.push_back(page);
      continue;
    }
    const auto stack = makeFlowNavigationController(graph);
    stack->setDelegate(tabChanges);
    // The bar shows the items of its direct children, so the stack has to carry the item of the
    // page inside it.
    stack->setTabBarItem(page->tabBarItem());
    stack->pushViewController(page, false);
    tabs.push_back(stack);
  }
  // Asked before the move on the next line, which leaves the vector with nothing to tell.
  const bool hasTabs = !tabs.empty();
  tabController_->setViewControllers(std::move(tabs));
  if (hasTabs) tabController_->setSelectedIndex(0);
  // No tap has chosen the first tab, so it is reported by hand.
  if (const auto tab = currentNavigationTab(*tabController_)) tabChanges->tabDidChange(*tab, {});
}

}
