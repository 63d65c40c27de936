/*
 * Switches between tabs for links, taps and dismissed pages, in whichever container the tab
 * manager has in use. show(), dismiss() and outside callers meet in change(), which selects the
 * tab, runs the actions in its stack and then brings metrics, the delegate and the user activity
 * up to date. Destinations that aren't tabs go to BaseFlowController. The split view and the
 * container are fetched anew on each call, since either can be gone by then.
 */
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"

#include <utility>

#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/MakeActionRunner.h"
#include "CorvinaStoreUI/Navigation/PresentedControllers.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/RootTabBarControllerDelegate.h"
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"
#include "CorvinaStoreUI/Navigation/TabChangeDelegate.h"
#include "CorvinaStoreUI/Navigation/TabItems.h"
#include "CorvinaStoreUI/Navigation/TabManager.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/InputTime.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

namespace CorvinaKit::CorvinaStoreUI {

void ParentFlowController::init(const Ref<RootSplitViewController>& splitViewController,
                                const Ref<UITabBarController>& tabBarController, InterfaceMode interfaceMode,
                                Ref<BaseObjectGraph> graph) {
  // The base gets its copy of the graph first, because the graph is moved into the tab manager
  // below. The manager also needs tabBarTabs_ to exist. Its callback to makeTabRoot is weak, as
  // this controller owns the manager and a strong one would make a cycle.
  BaseFlowController::init(splitViewController, graph);
  tabBarTabs_ = make<TabBarTabs>(tabBarController);
  tabManager_ = make<TabManager>(
      TabManager::Containers{{InterfaceMode::tabBar, tabBarTabs_}, {InterfaceMode::sidebar, splitViewController}},
      std::move(graph), interfaceMode, weakly(this, &ParentFlowController::makeTabRoot));
  tabBarControllerDelegate_ = make<RootTabBarControllerDelegate>(makeActionRunner(tabBarController));
  tabBarController->setDelegate(tabBarControllerDelegate_);
}

Ref<RootSplitViewController> ParentFlowController::splitViewController() const {
  return as<RootSplitViewController>(target());
}

InterfaceMode ParentFlowController::interfaceMode() const { return tabManager_->interfaceMode(); }
void ParentFlowController::setInterfaceMode(InterfaceMode mode) { tabManager_->setInterfaceMode(mode); }

void ParentFlowController::initializePageContextForMetrics() {
  if (const auto tab = tabManager_->currentTab()) setMetricsPageContext(*tab);
}

// The item is looked up for the mode; a tab without one there is built from the tab alone.
Ref<UIViewController> ParentFlowController::makeTabRoot(const NavigationTab& tab, InterfaceMode mode) {
  const auto item = TabMenu::item(tab, mode);
  return item ? makeTabViewController(*item, *this) : makeTabViewController(tab, *this);
}

// Whether one of the tabs that there are now is that very place, and no page that only belongs to it.
static bool isTab(const FlowDestination& destination, TabbedInterfaceController& container) {
  // The destination is turned into a tab and back. If that yields another kind of destination, the
  // page merely belongs to the tab and has to be opened as a page. Only the kinds are compared,
  // not their contents, and the tab needs a stack in the container.
  const auto tab = destination.navigationTab();
  const auto ofTab = tab ? flowDestination(*tab) : std::nullopt;
  return ofTab && ofTab->value.index() == destination.value.index() && container.navigationControllerFor(*tab);
}

// A link to a tab, as to the search, from wherever it was tapped.
void ParentFlowController::show(const FlowDestination& destination, const FlowPresentationHints& hints,
                                const Referrer& referrer) {
  const auto splitView = splitViewController();
  const auto container = tabManager_->tabbedController();
  if (!splitView || !container) return;
  const auto context = hints.contextFor(destination, splitView->traitCollection());
  if (context != FlowPresentationContext::select || !isTab(destination, *container))
    return BaseFlowController::show(destination, hints, referrer);
  // What lies over the split view goes first, or it would cover the newly selected tab. The change
  // doesn't count as the user's tap, so it records no tab change in the metrics and can't pop the
  // stack of a tab that is already selected.
  dismissPresentedController(*splitView, hints.animate != FlowAnimationBehavior::never);
  change(*destination.navigationTab(), {}, false, false, false);
}

void ParentFlowController::change(const NavigationTab& tab, const Actions& execute, bool popToRoot,
                                  bool preserveTransientView, bool userInitiated) {
  const auto splitView = splitViewController();
  const auto container = tabManager_->tabbedController();
  if (!splitView || !container) return;  // the host was slow to close its player, and the window has gone
  const auto isCovered = container->isShowingTransientController();
  // The caller asked to keep the view that covers the tabs, so nothing changes, not even the
  // selection.
  if (isCovered && preserveTransientView) return;

  if (userInitiated) {
    splitView->hide(UISplitViewController::Column::primary);  // if it lies over the page
    const auto current = tabManager_->currentTab();
    const auto stack = container->selectedNavigationController();
    const auto now = inputTime();
    const bool isItsStack = current == tab || stack == container->navigationControllerFor(tab);  // whatever it shows
    // A tap on the tab that is already open goes back to its first page instead of selecting it
    // again. While a transient view covers the stack, the tap goes on to the selection below.
    if (isItsStack && stack && !isCovered) {
      // Measured from the tap that changed the tab, as lastTap_ isn't updated here. The second
      // click of a double click on another tab therefore leaves the pages of that tab open, while
      // a later tap pops them.
      const bool isDoubleClick = now - lastTap_ < UITapGestureRecognizer::longestPause;
      if (!isDoubleClick) stack->popToRootViewController(true);
      return;
    }
    lastTap_ = now;
    // Has to come before the selection, while the tab manager still names the tab that is being
    // left.
    if (current) recordTabChange(*metricsPipeline(), *current, tab, tab.intValue());
  }

  setMetricsPageContext(tab);  // of the page that appears at once
  tabManager_->select(tab, userInitiated);
  // Read after the selection, so that the actions run in the stack of the new tab and not in the
  // one before.
  const auto stack = container->selectedNavigationController();
  if (stack) runInside(stack, execute);
  // Set once more from what the tab manager now reports, which needn't be the tab that was asked
  // for. The delegate and the user activity go by that tab too.
  initializePageContextForMetrics();
  if (const auto shown = tabManager_->currentTab(); shown && tabChangeDelegate_)
    tabChangeDelegate_->tabDidChange(*shown, execute);
  if (popToRoot && stack) stack->popToRootViewController(true);
  if (const auto shown = tabManager_->currentTab(); shown && stack) setUserActivity(*stack, *shown);
}

// The first page of a stack has nothing beneath it to go back to, so dismissing it leads to the
// listen tab. Any other page, or a missing stack, is left to the base class.
void ParentFlowController::dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) {
  const auto container = tabManager_->tabbedController();
  const auto stack = container ? container->selectedNavigationController() : nullptr;
  if (!stack || stack->bottomViewController() != controller) return BaseFlowController::dismiss(controller, animate);
  change(NavigationTab::Kind::listen, {}, false, false, false);
}

// Passed on to the flow controller of the selected stack; without a stack or a flow controller
// nothing happens.
void ParentFlowController::pop(FlowAnimationBehavior animate) {
  const auto container = tabManager_->tabbedController();
  const auto stack = container ? container->selectedNavigationController() : nullptr;
  if (const auto flow = stack ? stack->flowController() : nullptr) flow->pop(animate);
}

}
