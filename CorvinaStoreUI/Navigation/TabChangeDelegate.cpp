/*
 * Follows a tap in the tab bar through two callbacks: before the selection changes it records the
 * click, and afterwards it passes the new tab to metrics, user defaults and the host's handler.
 */
#include "CorvinaStoreUI/Navigation/TabChangeDelegate.h"

#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "CorvinaStoreUI/Navigation/PopProviding.h"
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "Platform/Foundation/NSUserDefaults.h"

namespace CorvinaKit::CorvinaStoreUI {

bool TabChangeDelegate::tabBarControllerShouldSelect(UITabBarController& tabBar, UIViewController& controller) {
  // The bar still has its old selection here, so both from and the recorded index belong to the
  // tab being left. A tap on the selected tab is recorded too, with from equal to to, and then
  // pops its stack.
  const auto from = currentNavigationTab(tabBar), to = tabOf(controller);
  if (from && to) recordTabChange(*metricsPipeline_, *from, *to, tabBar.selectedIndex());
  if (tabBar.selectedViewController().get() == &controller) popToRoot(controller, true);
  return true;
}

void TabChangeDelegate::tabBarControllerDidSelect(UITabBarController& tabBar, UIViewController&) {
  if (const auto tab = currentNavigationTab(tabBar)) tabDidChange(*tab, {});
}

void TabChangeDelegate::navigationControllerWillShow(UINavigationController& stack, UIViewController&, bool animated) {
  if (const auto handler = stackUpdateHandler_) handler(stack, animated);
}

void TabChangeDelegate::tabDidChange(const NavigationTab& to, const std::vector<Ref<Action>>& execute) {
  setMetricsPageContext(to);
  if (to == NavigationTab::Kind::search)
    setMostRecentTabIdentifier(*NSUserDefaults::standard(), StoreTab::Identifier::search);
  // Calls a copy, so the handler may set another one while it runs.
  if (const auto handler = tabChangeHandler_) handler(to, execute);
}

}
