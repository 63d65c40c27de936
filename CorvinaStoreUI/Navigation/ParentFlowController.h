// Changes tabs, whether they lie in the tab bar or in the sidebar.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/BaseFlowController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UITabBarController;

namespace CorvinaStoreUI {

class RootSplitViewController;
class RootTabBarControllerDelegate;
class TabBarTabs;
class TabChangeDelegate;
class TabManager;

class ParentFlowController : public BaseFlowController {
 public:
  void init(const Ref<RootSplitViewController>& splitViewController, const Ref<UITabBarController>& tabBarController,
            InterfaceMode interfaceMode, Ref<BaseObjectGraph> graph);
  InterfaceMode interfaceMode() const;
  void setInterfaceMode(InterfaceMode mode);  // the open pages move to the other container
  const Ref<TabManager>& tabManager() const { return tabManager_; }
  void initializePageContextForMetrics();
  void setTabChangeDelegate(Ref<TabChangeDelegate> delegate) { tabChangeDelegate_ = std::move(delegate); }  // is told
  Ref<UIViewController> makeTabRoot(const NavigationTab& tab, InterfaceMode mode);  // null if the tab is no place

  void show(const FlowDestination& destination, const FlowPresentationHints& hints, const Referrer& referrer) override;
  void change(const NavigationTab& tab, const Actions& execute, bool popToRoot, bool preserveTransientView,
              bool userInitiated) override;
  void dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) override;
  void pop(FlowAnimationBehavior animate) override;

 private:
  Ref<RootSplitViewController> splitViewController() const;

  Ref<TabBarTabs> tabBarTabs_;
  Ref<TabManager> tabManager_;
  Ref<RootTabBarControllerDelegate> tabBarControllerDelegate_;
  Ref<TabChangeDelegate> tabChangeDelegate_;
  TimeInterval lastTap_ = 0;  // the time of the last tap that led to another tab
};

}

}
