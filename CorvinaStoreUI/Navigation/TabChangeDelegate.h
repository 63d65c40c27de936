/*
 * Turns the callbacks of a tab bar and of navigation stacks into two optional handlers for the
 * host. One object can be the delegate of both, which keeps the metrics pipeline and the handlers
 * in one place. Taps reach tabDidChange through the tab bar callbacks, and it is public so that
 * other code can report a change as well.
 */
#pragma once

#include <functional>
#include <vector>

#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"

namespace CorvinaKit {

namespace KestrelEngine {
class MetricsPipeline;
}
namespace MercatorKit {
class Action;
}

namespace CorvinaStoreUI {

// Notes which tab the user goes to, and tells the host. It also serves the tabs' stacks.
class TabChangeDelegate : public Object, public UITabBarControllerDelegate, public UINavigationControllerDelegate {
 public:
  using StackUpdateHandler = std::function<void(UINavigationController& stack, bool animated)>;
  using TabChangeHandler = std::function<void(const NavigationTab& tab, const std::vector<Ref<Action>>& actions)>;
  // Has to run before the first tap, which dereferences the pipeline without a check.
  void init(Ref<MetricsPipeline> metricsPipeline) { metricsPipeline_ = std::move(metricsPipeline); }
  const StackUpdateHandler& navigationStackUpdateHandler() const { return stackUpdateHandler_; }
  // An empty function switches the notification off, as the handler is tested before each call.
  void setNavigationStackUpdateHandler(StackUpdateHandler handler) { stackUpdateHandler_ = std::move(handler); }
  const TabChangeHandler& tabChangeUpdateHandler() const { return tabChangeHandler_; }
  void setTabChangeUpdateHandler(TabChangeHandler handler) { tabChangeHandler_ = std::move(handler); }
  // Taps pass no actions; those of other callers go to the handler unchanged.
  void tabDidChange(const NavigationTab& to, const std::vector<Ref<Action>>& execute);

  bool tabBarControllerShouldSelect(UITabBarController& tabBar, UIViewController& controller) override;
  void tabBarControllerDidSelect(UITabBarController& tabBar, UIViewController& controller) override;
  void navigationControllerWillShow(UINavigationController& stack, UIViewController& controller,
                                    bool animated) override;

 private:
  Ref<MetricsPipeline> metricsPipeline_;
  StackUpdateHandler stackUpdateHandler_;
  TabChangeHandler tabChangeHandler_;
};

}

}
