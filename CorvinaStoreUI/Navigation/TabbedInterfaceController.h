// A container with one stack of pages for each tab: the tab bar or the sidebar.
#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIViewController;

namespace CorvinaStoreUI {

class FlowNavigationController;

class TabbedInterfaceController {
 public:
  virtual ~TabbedInterfaceController() = default;
  virtual void selectTab(const NavigationTab& tab, bool userInitiated) = 0;
  virtual Ref<UIViewController> selectedViewController() const = 0;
  virtual Ref<FlowNavigationController> selectedNavigationController() const = 0;
  virtual std::vector<Ref<FlowNavigationController>> navigationControllers() const = 0;
  virtual bool isShowingTransientController() const = 0;
  virtual Ref<FlowNavigationController> navigationControllerFor(const NavigationTab& tab) = 0;
  virtual void showTransientViewController(const Ref<UIViewController>& controller) = 0;  // until a tab is selected
};

}

}
