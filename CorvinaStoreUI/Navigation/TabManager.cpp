#include "CorvinaStoreUI/Navigation/TabManager.h"

#include <algorithm>
#include <utility>

#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"

namespace CorvinaStoreUI {
namespace {

using Tab = NavigationTab::Kind;
using Pages = std::vector<Ref<UIViewController>>;

NavigationTab equivalent(const NavigationTab& tab, InterfaceMode in) {
  if (in == InterfaceMode::sidebar) return tab == Tab::library ? Tab::recentlyUpdated : tab;
  switch (tab.kind) {
    case Tab::station:
    case Tab::shows:
    case Tab::channels:
    case Tab::downloadedEpisodes:
    case Tab::latestEpisodes:
    case Tab::bookmarks:
    case Tab::recentlyUpdated:
      return Tab::library;
    case Tab::topCharts:
    case Tab::charts:
      return Tab::search;
    default:
      return tab;
  }
}

std::optional<NavigationTab> tabOfPage(const Ref<UIViewController>& page) {
  const auto identifiable = as<NavigationTabIdentifiable>(page);
  return identifiable ? identifiable->navigationTabIdentifier() : std::nullopt;
}

// The tabs that the pages are the roots of, in order. Pages of the store are roots only at the beginning.
std::vector<NavigationTab> tabPath(const Pages& pages) {
  std::vector<NavigationTab> path;
  for (const auto& page : pages)
    if (const auto tab = tabOfPage(page); tab && (path.empty() || tab != Tab::browse)) path.push_back(*tab);
  return path;
}

std::vector<NavigationTab> rootTabs(std::vector<NavigationTab> path, InterfaceMode mode) {
  const auto target = equivalent(path.back(), mode);
  if (mode == InterfaceMode::tabBar) std::erase(path, NavigationTab(Tab::recentlyUpdated));
  const auto found = std::ranges::find(path, target);
  if (mode == InterfaceMode::sidebar) return found == path.end() ? std::vector{target} : std::vector(found, path.end());
  if (found == path.end()) path.insert(path.begin(), target);
  return path;
}

bool isPushedPage(const Ref<UIViewController>& page, bool isFirst) {
  if (!as<NavigationTabIdentifiable>(page)) return true;
  const auto tab = tabOfPage(page);
  return !isFirst && (!tab || tab == Tab::browse);
}

}

void TabManager::init(Containers tabbedControllers, Ref<BaseObjectGraph> graph, InterfaceMode interfaceMode,
                      Generator generator) {
  tabbedControllers_ = std::move(tabbedControllers);
  interfaceMode_ = interfaceMode;
  generator_ = std::move(generator);
  loadingNavigationController_ = makeFlowNavigationController(std::move(graph));
}

Ref<TabbedInterfaceController> TabManager::tabbedController() const {
  const auto found = tabbedControllers_.find(interfaceMode_);
  return found == tabbedControllers_.end() ? nullptr : found->second.lock();
}

std::optional<NavigationTab> TabManager::currentTab() const {
  const auto container = tabbedController();
  const auto stack = container ? container->selectedNavigationController() : nullptr;
  return stack ? tabOfPage(stack->bottomViewController()) : std::nullopt;
}

void TabManager::select(const NavigationTab& tab, bool userInitiated) {
  const auto container = tabbedController();
  if (tab == Tab::loading) {
    loadingNavigationController_->setViewControllers({});
    if (container) container->showTransientViewController(loadingNavigationController_);
    return;
  }
  const auto standsForCurrent = tab == Tab::current || tab == Tab::unspecified;
  const auto selected = standsForCurrent ? currentTab().value_or(Tab::listen) : tab;
  if (container) {
    container->selectTab(selected, userInitiated);
    const auto stack = container->selectedNavigationController();
    if (stack && !stack->topViewController())
      if (const auto page = generator_(selected, interfaceMode_)) stack->setViewControllers({page});
  }
  recordLastAccessed(selected);
}

static InterfaceMode otherThan(InterfaceMode mode) {
  return mode == InterfaceMode::sidebar ? InterfaceMode::tabBar : InterfaceMode::sidebar;
}

void TabManager::recordLastAccessed(const NavigationTab& tab) {
  if (tab != Tab::charts) lastAccessed_.insert_or_assign(equivalent(tab, otherThan(interfaceMode_)), tab);
}

void TabManager::setInterfaceMode(InterfaceMode mode) {
  if (mode == interfaceMode_) return;
  const auto old = tabbedController();
  interfaceMode_ = mode;
  const auto next = tabbedController();
  if (!old || !next) return;

  const auto selected = old->selectedNavigationController();
  const auto path = selected ? tabPath(selected->viewControllers()) : std::vector<NavigationTab>();
  // Selecting first would build pages that are about to come along.
  for (const auto& [to, stack] : stacksToMove(*old))
    if (const auto destination = next->navigationControllerFor(to))
      destination->setViewControllers(movedPages(stack->viewControllers(), destination->viewControllers()));
  if (!path.empty()) select(equivalent(path.back(), mode), false);
}

// Where several stacks would become one tab, the selected one goes there, else the one that was used last.
std::vector<TabManager::MovedStack> TabManager::stacksToMove(const TabbedInterfaceController& from) const {
  std::vector<MovedStack> moved;
  const auto selected = from.selectedNavigationController();
  for (const auto& stack : from.navigationControllers()) {
    const auto path = tabPath(stack->viewControllers());
    if (path.empty()) continue;
    const auto to = equivalent(path.back(), interfaceMode_);
    const auto rival = std::ranges::find(moved, to, &MovedStack::to);
    if (rival == moved.end()) {
      moved.push_back({to, stack});
      continue;
    }
    const auto last = lastAccessed_.find(to);
    const auto wasUsedLast = last != lastAccessed_.end() && last->second == path.back();
    if (stack == selected || (wasUsedLast && rival->stack != selected)) rival->stack = stack;
  }
  return moved;
}

// The roots of the tabs first, then what was pushed. Pages that are open in either stack aren't made again, and none is
// used twice: several of them may stand for the same tab.
Pages TabManager::movedPages(const Pages& old, const Pages& present) const {
  auto roots = old, moved = Pages();
  roots.insert(roots.end(), present.begin(), present.end());
  for (const auto& tab : rootTabs(tabPath(old), interfaceMode_)) {
    const auto found = std::ranges::find(roots, std::optional(tab), tabOfPage);
    if (found != roots.end()) {
      moved.push_back(*found);
      roots.erase(found);
    } else if (const auto page = generator_(tab, interfaceMode_)) {
      moved.push_back(page);
    }
  }
  for (const auto& page : old)
    if (isPushedPage(page, page == old.front()) && std::ranges::find(moved, page) == moved.end()) moved.push_back(page);
  return moved;
}

}
