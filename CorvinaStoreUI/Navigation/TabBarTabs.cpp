/*
 * Ties the tabs of a tab bar controller to NavigationTab values through the integer tag on each
 * controller's tab bar item. Selecting a tab, finding its stack and naming the current one all go
 * through tabOf, so a tag that is no NavigationTab value matches no tab. TabBarTabs holds the bar
 * weakly and locks it on each call: once the bar is gone, queries give null, false or an empty
 * list, and commands do nothing. The free functions at the end carry the tab into metrics and into
 * the scene's user activity.
 */
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"

#include <algorithm>

#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Text.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

std::optional<NavigationTab> tabOf(UIViewController& controller) {
  return NavigationTab::fromIntValue(controller.tabBarItem()->tag());
}

// Nothing selected gives the loading tab, but a selected controller whose tag is unknown gives
// nullopt, so callers still have to check.
std::optional<NavigationTab> currentNavigationTab(const UITabBarController& tabBar) {
  const auto selected = tabBar.selectedViewController();
  if (selected) return tabOf(*selected);
  Logger().debug("Requested currentNavigationTab while selectedIndex = %{public}d", tabBar.selectedIndex());
  return NavigationTab::Kind::loading;
}

void selectTabIfPossible(UITabBarController& tabBar, const NavigationTab& tab) {
  // Goes before the checks, so the transient controller disappears even if no tab can be selected
  // below.
  if (tabBar.transientViewController()) tabBar.setTransientViewController(nullptr, false);
  const auto tabs = tabBar.viewControllers();
  if (tabs.empty()) return;  // while the app starts; it selects the first tab that it gets
  const auto standsForIt = [&](const Ref<UIViewController>& controller) {
    const auto itsTab = tabOf(*controller);
    return itsTab && itsTab->intValue() == tab.intValue();
  };
  // Counts first, so that an ambiguous tag never selects the wrong tab: with tags 1, 2, 2 and a
  // tab of value 2 the count is 2 and the selection stays, with 1, 2, 3 it is 1 and index 1 is
  // selected.
  const auto count = std::ranges::count_if(tabs, standsForIt);
  if (count != 1)
    return Logger().error("Found %{public}d tabs with tag = %{public}d, expecting exactly one.", count, tab.intValue());
  tabBar.setSelectedIndex(std::ranges::find_if(tabs, standsForIt) - tabs.begin());
}

void TabBarTabs::selectTab(const NavigationTab& tab, bool) {
  if (const auto tabBar = tabBar_.lock()) selectTabIfPossible(*tabBar, tab);
}
Ref<UIViewController> TabBarTabs::selectedViewController() const {
  const auto tabBar = tabBar_.lock();
  return tabBar ? tabBar->selectedViewController() : nullptr;
}
Ref<FlowNavigationController> TabBarTabs::selectedNavigationController() const {
  return as<FlowNavigationController>(selectedViewController());
}
// Other kinds of controllers are left out, so a position in this list need not be the index in the
// tab bar.
std::vector<Ref<FlowNavigationController>> TabBarTabs::navigationControllers() const {
  std::vector<Ref<FlowNavigationController>> stacks;
  if (const auto tabBar = tabBar_.lock())
    for (const auto& controller : tabBar->viewControllers())
      if (auto stack = as<FlowNavigationController>(controller)) stacks.push_back(std::move(stack));
  return stacks;
}
bool TabBarTabs::isShowingTransientController() const {
  const auto tabBar = tabBar_.lock();
  return tabBar && tabBar->transientViewController();
}
Ref<FlowNavigationController> TabBarTabs::navigationControllerFor(const NavigationTab& tab) {
  const auto stacks = navigationControllers();
  const auto found = std::ranges::find_if(stacks, [&](const auto& stack) { return tabOf(*stack) == tab; });
  return found == stacks.end() ? nullptr : *found;
}
void TabBarTabs::showTransientViewController(const Ref<UIViewController>& controller) {
  if (const auto tabBar = tabBar_.lock()) tabBar->setTransientViewController(controller, false);
}

void setMetricsPageContext(const NavigationTab& tab) {
  MetricsActivity::current().pageContext = capitalized(tab.description());
}

void setUserActivity(UIViewController& shown, const NavigationTab& tab) {
  // Asking for the view of a controller that has not loaded it would load it, hence the check
  // before.
  const auto window = shown.isViewLoaded() ? shown.view()->window() : nullptr;
  if (window) window->windowScene()->setUserActivity(stateRestorationActivity(tab));
}

void recordTabChange(MetricsPipeline& pipeline, const NavigationTab& from, const NavigationTab& to, NSInteger at) {
  const ClickMetricsEvent event{
      "tabEvent", {{"named", capitalized(to.description())}, {"at", at}, {"from", capitalized(from.description())}}};
  pipeline.processAsync(event.metricsData());
}

}
