/*
 * Sets up a running app in the test process from the navigation's own containers, with simple
 * replacements for the library's pages and the search suggestions. TestApp::init builds the object
 * graph, the split view, the shared RootFlowController, the tabs and the window in that order, as
 * later steps use earlier ones. After that, run and resize act on the app and let the main run
 * loop turn, so that a test can look at stack() and page() when they return.
 */
#include "CorvinaStoreUI/Navigation/Testing.h"

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Actions/RootActionRunner.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/SidebarMenuController.h"
#include "CorvinaStoreUI/Navigation/TabItems.h"
#include "CorvinaStoreUI/Playback/DownloadsCVCLibraryActionControllerBridge.h"
#include "CorvinaStoreUI/Playback/MiniPlayerHostViewController.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

static Ref<UIViewController> titled(const std::string& title) {
  const auto controller = make<UIViewController>();
  controller->setTitle(title);
  return controller;
}

Ref<UIViewController> TestLibraryViewControllers::showSettingsViewController(const std::string& uuid) {
  // The argument becomes part of the title, so a test can check which show was asked for: "42"
  // gives "show settings 42".
  return titled("show settings " + uuid);
}
Ref<UIViewController> TestLibraryViewControllers::prototypeUpNextSettingsViewController() {
  return titled("up next settings");
}
Ref<UIViewController> TestLibraryViewControllers::notificationSettingsViewController(
    const std::optional<std::string>& podcast) {
  // Without a podcast the title keeps its trailing space, which a comparison has to include.
  return titled("notification settings " + podcast.value_or(""));
}
Ref<UIViewController> TestLibraryViewControllers::stationSettingsViewController(const std::string& uuid) {
  return titled("station settings " + uuid);
}
Ref<UIViewController> TestLibraryViewControllers::downloadingEpisodesViewController(
    Ref<DownloadsCVCLibraryActionControllerBridge>) {
  return titled("downloads");
}
Ref<NowPlayingIndicatorInlineProtocol> TestLibraryViewControllers::makeInlineNowPlayingIndicator() { return nullptr; }

void TestSearchSuggestions::init() {
  field_ = make<UITextField>();
  field_->setPlaceholder("Search");
  field_->setBorderStyle(UITextField::BorderStyle::bezel);
}
Ref<UIView> TestSearchSuggestions::searchFieldView() { return field_; }

static Ref<BaseObjectGraph> graphWithLibrary() {
  return testObjectGraph()->adding(
      Dependency::satisfying<LibraryViewControllerProviderProtocol>(make<TestLibraryViewControllers>()));
}
Ref<BaseObjectGraph> startServicesOfTestApp() {
  const auto graph = graphWithLibrary();
  // There is no split view here, hence the null. The controller is shared by the whole process,
  // and TestApp::init sets its own in its place.
  RootFlowController::setShared(make<RootFlowController>(nullptr, graph));
  return graph;
}

void TestApp::init(const Device& device) {
  device_ = device;
  // Comes before any view is made, so that everything built below finds this device.
  device_.becomeCurrent();
  UIApplication::shared()->setDelegate(weak(this));
  graph_ = graphWithLibrary();
  tabBar_ = make<FlowTabBarController>();
  searchSuggestions_ = make<TestSearchSuggestions>();
  splitView_ = make<RootSplitViewController>(make<MiniPlayerHostViewController>(make<UIViewController>()), tabBar_,
                                             searchSuggestions_);
  // The loop below makes its pages through the shared controller, so it has to be set by then.
  RootFlowController::setShared(make<RootFlowController>(splitView_, graph_));

  std::vector<Ref<UIViewController>> tabs;
  for (const auto& item : TabMenu::items(TabMenu::Group::main, InterfaceMode::tabBar)) {
    const auto stack = makeFlowNavigationController(graph_);
    // Each item of the main group has to lead to a page, as the result is used at once although
    // makeTabViewController can return null.
    const auto page = makeTabViewController(item, *RootFlowController::shared());
    // The tab bar holds the stack, not the page, so the stack needs the item with the tag by which
    // tabs are found.
    stack->setTabBarItem(page->tabBarItem());
    stack->setViewControllers({page});
    tabs.push_back(stack);
  }
  tabBar_->setViewControllers(tabs);
  const auto root = RootFlowController::shared();
  // The runner takes its pipeline and data provider from the shared controller. Both the tab bar
  // and the new flow controller then use this one runner.
  const auto runner = make<RootActionRunner>(splitView_, root->metricsPipeline(), root->libraryDataProvider());
  tabBar_->setFlowController(splitView_->createFlowController(graph_, runner));
  tabBar_->setActionRunner(runner);

  window_ = make<UIWindow>();
  window_->setRootViewController(splitView_);
  window_->makeKeyAndVisible();
  // Gives the window a second to appear and lay out before the test goes on.
  RunLoop::main().run(1);
}

TestApp::~TestApp() {
  // The window is null if init never got that far.
  if (window_) window_->setHidden(true);
}

// Each mode has its own container: the split view knows the selected stack beside the sidebar, the
// tab bar that of its selected tab. The result is null if the selected controller is no
// FlowNavigationController.
Ref<FlowNavigationController> TestApp::stack() const {
  return splitView_->interfaceMode() == InterfaceMode::sidebar
             ? splitView_->selectedNavigationController()
             : as<FlowNavigationController>(tabBar_->selectedViewController());
}

Ref<SidebarMenuController> TestApp::sidebar() const {
  return as<SidebarMenuController>(splitView_->viewController(UISplitViewController::Column::primary));
}

Ref<UIViewController> TestApp::page() const { return stack() ? stack()->topViewController() : nullptr; }

// Needs an open page, since the action starts from its view. The page is looked up before the
// action runs, so one that the action opens is not the source.
void TestApp::run(Ref<Action> action, Any from) {
  runAction(std::move(action), std::move(from), *page()->view());
  RunLoop::main().run(2);
}

// Only the width changes; the height stays as it was given to init. A shorter rest lets a test
// look at the app before a change has settled.
void TestApp::resize(CGFloat width, double rest) {
  device_.size.width = width;
  device_.becomeCurrent();
  RunLoop::main().run(rest);
}

}
