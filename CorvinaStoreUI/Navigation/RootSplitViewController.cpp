/*
 * Shows a sidebar beside the pages where the width is regular, and a tab bar elsewhere. After init
 * has filled the columns, createFlowController makes the menu and the flow controller on which
 * selecting a tab depends. A change of size class reaches setInterfaceMode, which tells the flow
 * controller and moves the mini player. The sidebar keeps one stack for each tab in destinations_
 * and shows it through the host in the secondary column, while popping and searching act on the
 * stack of the current mode.
 */
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/SidebarMenuController.h"
#include "CorvinaStoreUI/Primitives/HostingViewController.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/UIInteraction.h"

namespace CorvinaKit::CorvinaStoreUI {

using Tab = NavigationTab::Kind;

InterfaceMode interfaceMode(const UITraitCollection& traits) {
  // An unspecified size class counts as narrow and gives the tab bar.
  const auto isWide = traits.horizontalSizeClass == UIUserInterfaceSizeClass::regular;
  return isWide ? InterfaceMode::sidebar : InterfaceMode::tabBar;
}

void RootSplitViewController::init(Ref<UIViewController> hostingViewController,
                                   Ref<UITabBarController> tabBarController,
                                   Ref<SearchSuggestionsController> searchSuggestionsController) {
  UISplitViewController::init();
  searchSuggestionsController_ = std::move(searchSuggestionsController);
  rootTabBarController_ = std::move(tabBarController);
  // A first value only: createFlowController and viewDidLoad work it out again from this
  // controller's own traits.
  interfaceMode_ = CorvinaStoreUI::interfaceMode(rootTabBarController_->traitCollection());
  setPrimaryBackgroundStyle(BackgroundStyle::sidebar);
  if (isMac(traitCollection())) {
    setMinimumPrimaryColumnWidth(200);
    setMaximumPrimaryColumnWidth(260);
    // UIKit keeps the preferred width within the two limits, so a stored width of 300 shows as
    // 260.
    setPreferredPrimaryColumnWidth(sidebarColumnWidth(*NSUserDefaults::standard()));
  }
  setViewController(rootTabBarController_, Column::compact);
  setViewController(std::move(hostingViewController), Column::secondary);
}

Ref<ParentFlowController> RootSplitViewController::createFlowController(Ref<BaseObjectGraph> graph,
                                                                        Ref<ActionRunner> actionRunner) {
  graph_ = std::move(graph);
  actionRunner_ = std::move(actionRunner);
  menuController_ = make<SidebarMenuController>(graph_);
  menuController_->setTitle(Bundle::main()->displayName());
  menuController_->setSearchSuggestionsController(searchSuggestionsController_);
  // Assigned directly, as there is no flow controller to tell yet; the new one is given the mode
  // when it is made.
  interfaceMode_ = isCompact(traitCollection()) ? InterfaceMode::tabBar : InterfaceMode::sidebar;
  flowController_ = make<ParentFlowController>(strong(this), rootTabBarController_, interfaceMode_, graph_);
  setViewController(menuController_, Column::primary);
  // Comes last, when the menu and the flow controller that selectTab draws on are in place.
  flowController_->change(Tab::listen, {}, false, false, false);
  return flowController_;
}

Ref<FlowController> RootSplitViewController::flowController() { return flowController_; }

void RootSplitViewController::viewDidLoad() {
  UISplitViewController::viewDidLoad();
  if (isMac(traitCollection())) view()->setBackgroundColor(Theme::splitDividerColor());
  setInterfaceMode(CorvinaStoreUI::interfaceMode(traitCollection()));
}

void RootSplitViewController::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UISplitViewController::traitCollectionDidChange(previous);  // the other columns show before the pages move there
  const auto traits = traitCollection();
  // Other trait changes, such as a switch to dark appearance, leave the mode alone.
  if (!previous || previous->horizontalSizeClass != traits.horizontalSizeClass)
    setInterfaceMode(CorvinaStoreUI::interfaceMode(traits));
}

void RootSplitViewController::setInterfaceMode(InterfaceMode mode) {
  // The new mode is stored before the flow controller hears of it, so whatever it calls here in
  // turn already sees the new one.
  const auto old = std::exchange(interfaceMode_, mode);
  if (old == mode) return;
  if (flowController_) flowController_->setInterfaceMode(mode);
  // With the fixed mini player enabled, nothing moves between the hosts.
  if (!isFeatureEnabled(Corvina::fixedMiniPlayer)) moveMiniPlayer(old, mode);
}

// Null if the controller in that place doesn't host a mini player.
Ref<MiniPlayerHostingViewController> RootSplitViewController::miniPlayerHost(InterfaceMode mode) const {
  if (mode == InterfaceMode::tabBar) return as<MiniPlayerHostingViewController>(rootTabBarController_);
  return as<MiniPlayerHostingViewController>(viewController(Column::secondary));
}

void RootSplitViewController::moveMiniPlayer(InterfaceMode from, InterfaceMode to) {
  const auto old = miniPlayerHost(from), next = miniPlayerHost(to);
  if (!old || !next) return;  // it would be lost for good
  // The interaction is handed from one host to the other: it is taken from the old one before the
  // next gets it. If the old host had none, the next isn't set up.
  if (const auto interaction = old->tearDown()) next->setUp(interaction);
}

void RootSplitViewController::selectTab(const NavigationTab& tab, bool) {
  const auto stack = navigationControllerFor(tab);
  // The root page is made only for an empty stack, so a tab that is chosen again comes back with
  // the pages it had.
  if (!stack->topViewController()) {
    const auto page = flowController_ ? flowController_->makeTabRoot(tab, interfaceMode_) : nullptr;
    // The shown pages and the menu's selection stay as they were. The empty stack remains in
    // destinations_, so the next attempt asks for a page again.
    if (!page) return MCRLog("There is no page for the tab " + tab.stringValue(), LogType::error);
    stack->setViewControllers({page});
  }
  if (const auto host = as<HostingViewController>(viewController(Column::secondary)))
    host->setContentViewController(stack);
  menuController_->select(tab);
  // The stack has just replaced any transient controller in the host.
  isShowingTransientController_ = false;
}

Ref<UIViewController> RootSplitViewController::selectedViewController() const { return selectedNavigationController(); }

Ref<FlowNavigationController> RootSplitViewController::selectedNavigationController() const {
  const auto host = as<HostingViewController>(viewController(Column::secondary));
  // Also null while a transient controller that isn't such a stack fills the host.
  return host ? as<FlowNavigationController>(host->contentViewController()) : nullptr;
}

std::vector<Ref<FlowNavigationController>> RootSplitViewController::navigationControllers() const {
  std::vector<Ref<FlowNavigationController>> stacks;
  // The map has no fixed order, so neither has the result, and stacks that are still empty are
  // included.
  for (const auto& [tab, stack] : destinations_) stacks.push_back(stack);
  return stacks;
}

Ref<FlowNavigationController> RootSplitViewController::navigationControllerFor(const NavigationTab& tab) {
  // Looking up a new tab inserts an empty entry, and the reference lets the new stack be stored in
  // it. The stack needs graph_, so createFlowController has to come first.
  auto& stack = destinations_[tab];
  if (!stack) stack = makeFlowNavigationController(graph_);
  return stack;
}

void RootSplitViewController::showTransientViewController(const Ref<UIViewController>& controller) {
  // Only the host's content changes. The tab's stack stays in destinations_ and returns when a tab
  // is selected.
  if (const auto host = as<HostingViewController>(viewController(Column::secondary)))
    host->setContentViewController(controller);
  isShowingTransientController_ = true;
}

Ref<FlowNavigationController> RootSplitViewController::shownNavigationController() const {
  // The two modes keep separate stacks, so asking the sidebar's host while the tab bar shows would
  // pop pages nobody sees.
  return interfaceMode_ == InterfaceMode::sidebar
             ? selectedNavigationController()
             : as<FlowNavigationController>(rootTabBarController_->selectedViewController());
}

void RootSplitViewController::makeSearchFieldFirstResponder() {
  if (menuController_) menuController_->makeSearchFieldFirstResponder();
}

void RootSplitViewController::popToRoot(bool animated) {
  if (const auto stack = shownNavigationController()) stack->popToRootViewController(animated);
}

void RootSplitViewController::pop(bool animated) {
  if (const auto stack = shownNavigationController()) stack->popViewController(animated);
}

void RootSplitViewController::perform(Ref<SearchAction> searchAction, Any sender) {
  const auto stack = shownNavigationController();
  if (!stack) return;
  // A visible page that can search does so in place, with nothing popped.
  if (const auto visible = as<SearchPerforming>(stack->visibleViewController()))
    return visible->perform(std::move(searchAction), std::move(sender));
  const auto bottom = as<SearchPerforming>(stack->bottomViewController());
  // Checked before popping, so a search that nobody can perform leaves the stack as it is.
  if (!bottom)
    return MCRLog("Search actions may only be performed while the SearchViewController is visible.", LogType::error);
  // The search page is brought to the front before it gets the action; bottom was fetched
  // beforehand.
  stack->popToRootViewController(true);
  bottom->perform(std::move(searchAction), std::move(sender));
}

}
