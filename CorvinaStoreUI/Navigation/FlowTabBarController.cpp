/*
 * Tells metrics which tab is in view whenever the tab bar controller appears, and leaves the
 * allowed orientations to the selected page, or to the base class while no page is selected.
 */
#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"

#include "CorvinaStoreUI/Navigation/TabBarTabs.h"

namespace CorvinaKit::CorvinaStoreUI {

void FlowTabBarController::viewWillAppear(bool animated) {
  UITabBarController::viewWillAppear(animated);
  if (const auto tab = currentNavigationTab(*this)) setMetricsPageContext(*tab);
}

UIInterfaceOrientationMask FlowTabBarController::supportedInterfaceOrientations() const {
  const auto selected = selectedViewController();
  return selected ? selected->supportedInterfaceOrientations() : UITabBarController::supportedInterfaceOrientations();
}

}
