// The tabs of a tab bar controller by what they stand for, which the tags of their items say.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/TabbedInterfaceController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UITabBarController;

namespace KestrelEngine {
class MetricsPipeline;
}

namespace CorvinaStoreUI {

std::optional<NavigationTab> tabOf(UIViewController& controller);
std::optional<NavigationTab> currentNavigationTab(const UITabBarController& tabBar);  // without tabs the loading tab
void selectTabIfPossible(UITabBarController& tabBar, const NavigationTab& tab);  // if exactly one stands for it

class TabBarTabs : public Object, public TabbedInterfaceController {  // of any tab bar controller, also the host's
 public:
  void init(Weak<UITabBarController> tabBar) { tabBar_ = std::move(tabBar); }
  void selectTab(const NavigationTab& tab, bool userInitiated) override;
  Ref<UIViewController> selectedViewController() const override;
  Ref<FlowNavigationController> selectedNavigationController() const override;
  std::vector<Ref<FlowNavigationController>> navigationControllers() const override;
  bool isShowingTransientController() const override;
  Ref<FlowNavigationController> navigationControllerFor(const NavigationTab& tab) override;
  void showTransientViewController(const Ref<UIViewController>& controller) override;

 private:
  Weak<UITabBarController> tabBar_;
};

void setMetricsPageContext(const NavigationTab& tab);  // events name the tab that they come from
void setUserActivity(UIViewController& shown, const NavigationTab& tab);  // where the user is, for the next start
void recordTabChange(MetricsPipeline& pipeline, const NavigationTab& from, const NavigationTab& to, NSInteger at);

}

}
