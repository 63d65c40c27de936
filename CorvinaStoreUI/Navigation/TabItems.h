// The first page of each tab, and its place in the tab bar.
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Navigation/TabMenu.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UITabBarItem;

namespace CorvinaStoreUI {

std::optional<FlowDestination> flowDestination(const NavigationTab& tab);  // none for tabs that are no place
std::optional<NavigationTab> navigationTab(const InteractionContext::Page& page);  // of pages that always are a tab's
Ref<UITabBarItem> tabBarItem(const TabMenu::Item& item);
Ref<UIViewController> makeTabViewController(const TabMenu::Item& item, FlowController& flowController);  // may be null
Ref<UIViewController> makeTabViewController(const NavigationTab& tab, FlowController& flowController);  // without item

}

}
