/*
 * Turns the choice of a tab into a tab change action and refuses the selection itself. A
 * controller that tabOf can't assign to a tab is refused without an action.
 */
#include "CorvinaStoreUI/Navigation/RootTabBarControllerDelegate.h"

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"

namespace CorvinaKit::CorvinaStoreUI {

bool RootTabBarControllerDelegate::tabBarControllerShouldSelect(UITabBarController&, UIViewController& controller) {
  if (const auto tab = tabOf(controller))
    actionRunner_->perform(make<TabChangeAction>(*tab, std::vector<Ref<Action>>(), true), strong(this),
                           ActionRunner::Origin::interaction, nullptr);
  return false;
}

}
