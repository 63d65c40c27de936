// Changes the tabs of a tab bar controller that stands alone, without a sidebar beside it.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/BaseFlowController.h"
#include "CorvinaStoreUI/Navigation/TabChangeDelegate.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class FlowNavigationController;

// Call init before anything else: the handler setters use the tab change delegate unchecked, and
// it is created there. Later calls tolerate a target that is no tab bar controller by doing
// nothing.
class TabBarFlowController : public BaseFlowController {
 public:
  void init(const Ref<UITabBarController>& tabBarController, Ref<FlowNavigationController> loadingNavigationController,
            Ref<BaseObjectGraph> graph);
  const Ref<TabChangeDelegate>& tabChangeDelegate() const { return tabChangeDelegate_; }
  // For the host, which follows the navigation through them.
  void setNavigationStackUpdateHandler(TabChangeDelegate::StackUpdateHandler handler);
  void setTabChangeUpdateHandler(TabChangeDelegate::TabChangeHandler handler);

  void show(const FlowDestination& destination, const FlowPresentationHints& hints, const Referrer& referrer) override;
  // Actions run in the tab that is selected afterwards. With preserveTransientView, a page
  // covering the tabs stays on top while the selection changes beneath it.
  void change(const NavigationTab& tab, const Actions& execute, bool popToRoot, bool preserveTransientView,
              bool userInitiated) override;
  void pop(FlowAnimationBehavior animate) override;

 private:
  Ref<UITabBarController> tabBarController() const;
  void select(const NavigationTab& tab, bool preserveTransientView);

  // Shown over the tabs rather than as one of them.
  Ref<FlowNavigationController> loadingNavigationController_;
  // Kept here because UIKit controllers don't keep their delegates alive.
  Ref<TabChangeDelegate> tabChangeDelegate_;
};

}
