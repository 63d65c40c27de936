// The root of the interface: beside a sidebar the pages of the chosen tab, and where there is no room for both, the tab
// bar.
#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "CorvinaStoreUI/Navigation/PopProviding.h"
#include "CorvinaStoreUI/Navigation/SearchSuggestionsController.h"
#include "CorvinaStoreUI/Navigation/TabbedInterfaceController.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"

namespace CorvinaKit {

class UITabBarController;

namespace KestrelEngine {
class BaseObjectGraph;
}

namespace CorvinaStoreUI {

class MiniPlayerHostingViewController;
class ParentFlowController;
class SidebarMenuController;

// Depends on the horizontal size class alone, so a window on iPad that is narrowed to compact
// width changes to the tab bar.
InterfaceMode interfaceMode(const UITraitCollection& traits);

// Keeps the sidebar's stacks itself, while those of the tab bar belong to the tab bar controller.
// The members from TabbedInterfaceController therefore speak of the sidebar's side, and popping
// and searching choose by mode.
class RootSplitViewController : public UISplitViewController,
                                public virtual FlowControllerProvider,
                                public PopProviding,
                                public SearchFieldProvider,
                                public SearchPerforming,
                                public TabbedInterfaceController {
 public:
  // The tab bar controller must not be null, because its traits are read at once.
  void init(Ref<UIViewController> hostingViewController,  // a HostingViewController
            Ref<UITabBarController> tabBarController,
            Ref<SearchSuggestionsController> searchSuggestionsController = {});
  // Has to run before a tab is selected: it sets the graph from which stacks are made and the menu
  // that marks the tab.
  Ref<ParentFlowController> createFlowController(Ref<BaseObjectGraph> graph, Ref<ActionRunner> actionRunner);  // once
  InterfaceMode interfaceMode() const { return interfaceMode_; }
  // Null until createFlowController has run, as is the action runner.
  Ref<FlowController> flowController() override;
  Ref<ActionRunner> actionRunner() override { return actionRunner_; }

  // Ignores userInitiated. A tab for which no page can be made is logged and not shown.
  void selectTab(const NavigationTab& tab, bool userInitiated) override;
  Ref<UIViewController> selectedViewController() const override;
  // The sidebar's stack even while the tab bar shows; shownNavigationController is the one that
  // heeds the mode.
  Ref<FlowNavigationController> selectedNavigationController() const override;
  std::vector<Ref<FlowNavigationController>> navigationControllers() const override;
  // Set by showTransientViewController and cleared once a tab has been selected.
  bool isShowingTransientController() const override { return isShowingTransientController_; }
  // Makes the stack on first request. It has no pages until selectTab gives it a root.
  Ref<FlowNavigationController> navigationControllerFor(const NavigationTab& tab) override;
  void showTransientViewController(const Ref<UIViewController>& controller) override;

  void popToRoot(bool animated) override;
  void pop(bool animated) override;
  void perform(Ref<SearchAction> searchAction, Any sender) override;  // by the search page of the shown stack

  void makeSearchFieldFirstResponder() override;  // the sidebar's

  void viewDidLoad() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  // Does nothing if the mode is unchanged, so it may be called repeatedly.
  void setInterfaceMode(InterfaceMode mode);
  void moveMiniPlayer(InterfaceMode from, InterfaceMode to);
  // Null if the controller there can't host the player, in which case the player stays where it
  // is.
  Ref<MiniPlayerHostingViewController> miniPlayerHost(InterfaceMode mode) const;
  Ref<FlowNavigationController> shownNavigationController() const;  // in either mode

  Ref<BaseObjectGraph> graph_;
  Ref<UITabBarController> rootTabBarController_;
  Ref<SearchSuggestionsController> searchSuggestionsController_;
  Ref<SidebarMenuController> menuController_;
  Ref<ParentFlowController> flowController_;
  Ref<ActionRunner> actionRunner_;
  // Filled on demand. Entries aren't removed, so each tab keeps its pages while others show.
  std::unordered_map<NavigationTab, Ref<FlowNavigationController>> destinations_;
  // Stored rather than worked out on each call, so that a change can be noticed and the old mode
  // is known when the mini player moves.
  InterfaceMode interfaceMode_ = InterfaceMode::tabBar;
  bool isShowingTransientController_ = false;
};

}

}
