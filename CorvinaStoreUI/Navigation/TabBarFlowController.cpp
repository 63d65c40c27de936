/*
 * Carries out navigation on a bare tab bar controller. A change of tab first resolves relative
 * tabs such as "current" against what is on screen, then informs the delegate, selects the tab and
 * runs the actions that follow inside it. Pages that belong to no tab, and the loading stack,
 * cover the tabs as a transient view controller while the selection beneath stays as it was.
 * Destinations that aren't to be selected go to the base class.
 */
#include "CorvinaStoreUI/Navigation/TabBarFlowController.h"

#include <algorithm>
#include <utility>

#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/PopProviding.h"
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"

namespace CorvinaKit::CorvinaStoreUI {

using Tab = NavigationTab::Kind;

void TabBarFlowController::init(const Ref<UITabBarController>& tabBarController,
                                Ref<FlowNavigationController> loadingNavigationController, Ref<BaseObjectGraph> graph) {
  // The base receives the tab bar controller as its target, which tabBarController() later reads
  // back and casts.
  BaseFlowController::init(tabBarController, std::move(graph));
  tabChangeDelegate_ = make<TabChangeDelegate>(metricsPipeline());
  tabBarController->setDelegate(tabChangeDelegate_);
  loadingNavigationController_ = std::move(loadingNavigationController);
  loadingNavigationController_->tabBarItem()->setTag(NavigationTab(Tab::loading).intValue());
}

Ref<UITabBarController> TabBarFlowController::tabBarController() const { return as<UITabBarController>(target()); }

void TabBarFlowController::setNavigationStackUpdateHandler(TabChangeDelegate::StackUpdateHandler handler) {
  tabChangeDelegate_->setNavigationStackUpdateHandler(std::move(handler));
}
void TabBarFlowController::setTabChangeUpdateHandler(TabChangeDelegate::TabChangeHandler handler) {
  tabChangeDelegate_->setTabChangeUpdateHandler(std::move(handler));
}

void TabBarFlowController::show(const FlowDestination& destination, const FlowPresentationHints& hints,
                                const Referrer& referrer) {
  const auto tabBar = tabBarController();
  if (!tabBar) return;
  const auto context = hints.contextFor(destination, tabBar->traitCollection());
  // Only the select context is handled here: a tab that can reuse the destination is selected, the
  // first match winning, and otherwise a new page covers the tabs.
  if (context != FlowPresentationContext::select) return BaseFlowController::show(destination, hints, referrer);

  for (const auto& controller : tabBar->viewControllers()) {
    const auto reusable = as<ReusableFlowViewController>(controller);
    if (reusable && reusable->canReuse(destination)) return tabBar->setSelectedViewController(controller);
  }
  const auto page = viewControllerFor(destination, referrer);
  if (!page) return;
  // Done before the page is put on top, so that it learns which tab was selected until then.
  if (const auto returning = as<ResetsSelectedTab>(page))
    returning->setPreviouslySelectedTab(int(tabBar->selectedIndex()));
  tabBar->setTransientViewController(page, hints.animate == FlowAnimationBehavior::always);
}

// Which tab "current" means while `onScreen` shows. For searching and loading it is the store.
static NavigationTab resolved(const NavigationTab& tab, const std::optional<NavigationTab>& onScreen) {
  // Unlike "current", this keeps search: with search on screen, unspecified gives search but
  // current gives browse. With nothing on screen both give browse.
  if (tab == Tab::unspecified) return onScreen.value_or(Tab::browse);
  if (tab != Tab::current) return tab;
  return onScreen == Tab::search || onScreen == Tab::loading ? Tab::browse : onScreen.value_or(Tab::browse);
}

void TabBarFlowController::select(const NavigationTab& tab, bool preserveTransientView) {
  const auto tabBar = tabBarController();
  // Loading is no tab in the bar, so it covers the selected one, and its stack is emptied of
  // earlier pages.
  if (tab == Tab::loading) {
    tabBar->setTransientViewController(loadingNavigationController_, false);
    return loadingNavigationController_->setViewControllers({});
  }
  // Remembered before the next line clears it, then put back once the tab beneath has changed. The
  // tab bar isn't checked for null here because change has already done so.
  const auto transient = preserveTransientView ? tabBar->transientViewController() : nullptr;
  tabBar->setTransientViewController(nullptr, false);
  selectTabIfPossible(*tabBar, tab);
  if (transient) tabBar->setTransientViewController(transient, false);
}

void TabBarFlowController::change(const NavigationTab& tab, const Actions& execute, bool popToRoot,
                                  bool preserveTransientView, bool) {
  const auto tabBar = tabBarController();
  // Without tabs nothing happens at all: the actions aren't run and the delegate isn't told.
  if (!tabBar || tabBar->viewControllers().empty()) return;
  const auto onScreen = currentNavigationTab(*tabBar);
  const auto shown = resolved(tab, onScreen);
  // Going from browse to search, for example, turns off the animation of the flow actions that
  // follow; within the same tab they keep their own.
  if (shown != onScreen)
    for (const auto& action : execute)
      if (const auto flowAction = as<FlowAction>(action))
        flowAction->setAnimationBehavior(FlowAnimationBehavior::never);

  // The delegate hears of the change before the selection and before any action runs, an order the
  // tests rely on.
  tabChangeDelegate_->tabDidChange(shown, execute);
  select(shown, preserveTransientView);
  const auto selected = tabBar->selectedViewController();
  runInside(selected, execute);
  if (const auto stack = as<UINavigationController>(selected))
    if (const auto handler = tabChangeDelegate_->navigationStackUpdateHandler()) handler(*stack, false);
  // Qualified because the parameter of the same name hides the function.
  if (popToRoot) CorvinaStoreUI::popToRoot(*selected, true);
  if (as<FlowNavigationController>(selected)) setUserActivity(*selected, shown);
}

void TabBarFlowController::pop(FlowAnimationBehavior animate) {
  const auto tabBar = tabBarController();
  // Anything but never animates, whereas show animates a new page only for always. The
  // qualification is needed since this method hides the free function.
  if (tabBar) CorvinaStoreUI::pop(*tabBar, animate != FlowAnimationBehavior::never);
}

}
