/*
 * Keeps selection and open pages together while the window changes between tab bar and sidebar. A
 * stack's tab is read from its roots, the leading pages that carry tab identifiers, and equivalent
 * translates that tab for the other mode. On a change, setInterfaceMode picks one stack for each
 * target tab, rebuilds its pages for the new container and selects last. Two account subscriptions
 * close pages in the stacks of all containers, including the one that does not show. Containers
 * are held weakly, so each use copes with one that is gone.
 */
#include "CorvinaStoreUI/Navigation/TabManager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Tab = NavigationTab::Kind;
using Pages = std::vector<Ref<UIViewController>>;

// There and back need not give the same tab: shows becomes library in the tab bar, and library
// becomes recentlyUpdated in the sidebar. Tabs that are not named here stand for themselves in
// both modes.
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

// The page of a tab at the bottom, and above it those of its sections, which are tabs of their own in a wide window.
Pages tabRoots(const Pages& pages) {
  Pages roots;
  std::optional<NavigationTab> common;  // that stands for all of them in a narrow one
  for (const auto& page : pages) {
    const auto tab = tabOfPage(page);
    const auto narrow = tab ? std::optional(equivalent(*tab, InterfaceMode::tabBar)) : std::nullopt;
    // Ends at the first page that has no tab or belongs to another narrow one: library, shows,
    // episode gives library and shows, while shows, search gives only shows.
    if (!narrow || (common && common != narrow)) break;
    common = narrow;
    roots.push_back(page);
  }
  return roots;
}

// The last root is the most specific one, so library, shows, episode counts as shows.
std::optional<NavigationTab> tabOfStack(const Pages& pages) {
  const auto roots = tabRoots(pages);
  return roots.empty() ? std::nullopt : tabOfPage(roots.back());
}

}

void TabManager::init(Containers tabbedControllers, Ref<BaseObjectGraph> graph, InterfaceMode interfaceMode,
                      Generator generator) {
  tabbedControllers_ = std::move(tabbedControllers);
  interfaceMode_ = interfaceMode;
  generator_ = std::move(generator);
  loadingNavigationController_ = makeFlowNavigationController(std::move(graph));
  departureSubscription_ = ACAccountStore::departures().sink(weakly(this, &TabManager::listenerDidLeave));
  accountSubscription_ = ACAccountStore::changes().sink(weakly(this, &TabManager::accountDidChange));
}

std::vector<Ref<FlowNavigationController>> TabManager::stacks() const {
  std::vector<Ref<FlowNavigationController>> all;
  for (const auto& [mode, each] : tabbedControllers_)
    if (const auto container = each.lock())
      std::ranges::copy(container->navigationControllers(), std::back_inserter(all));
  return all;
}

void TabManager::listenerDidLeave() {  // nobody sees what the one before has opened
  for (const auto& stack : stacks()) stack->popToRootViewController(false);
}

// Whose session has ended stays where they are. A tab's own page never closes.
void TabManager::accountDidChange(const std::optional<std::string>& account) {
  if (account) return;
  const auto follows = [](const Ref<UIViewController>& page) {
    const auto following = as<AccountFollowing>(page);
    return following && following->followsAccount();
  };
  for (const auto& stack : stacks()) {
    // Stacks with nothing to close are left untouched. Empty ones are skipped here too, as all_of
    // holds for them, and the copy from begin() + 1 below needs at least one page.
    if (std::ranges::all_of(stack->viewControllers(), follows)) continue;
    stack->bringBackFirstPage();
    const auto pages = stack->viewControllers();
    // The first page stays whether or not it follows the account: of pages A, B, C where only B
    // follows, A and B are left.
    Pages left(pages.begin(), pages.begin() + 1);
    std::copy_if(pages.begin() + 1, pages.end(), std::back_inserter(left), follows);
    stack->setViewControllers(std::move(left));
  }
}

Ref<TabbedInterfaceController> TabManager::tabbedController() const {
  const auto found = tabbedControllers_.find(interfaceMode_);
  return found == tabbedControllers_.end() ? nullptr : found->second.lock();
}

// Asks the first page, not the last root as tabOfStack does: with library and shows open this is
// library.
std::optional<NavigationTab> TabManager::currentTab() const {
  const auto container = tabbedController();
  const auto stack = container ? container->selectedNavigationController() : nullptr;
  return stack ? tabOfPage(stack->firstPage()) : std::nullopt;
}

void TabManager::select(const NavigationTab& tab, bool userInitiated) {
  const auto container = tabbedController();
  // Loading returns early, so it is neither given a generated page nor recorded as the tab used
  // last.
  if (tab == Tab::loading) {
    loadingNavigationController_->setViewControllers({});
    if (container) container->showTransientViewController(loadingNavigationController_);
    return;
  }
  const auto standsForCurrent = tab == Tab::current || tab == Tab::unspecified;
  auto selected = standsForCurrent ? currentTab().value_or(Tab::listen) : tab;
  // The window may have become narrow since somebody asked for a tab that only a wide one has.
  if (interfaceMode_ == InterfaceMode::tabBar) selected = equivalent(selected, interfaceMode_);
  if (container) {
    // Selecting comes first, so that the stack asked for next is the new tab's. It gets a page
    // only when empty, which keeps pages that are already open.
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
  // In the sidebar, shows is stored under library, the tab that would stand for it in the bar.
  // Charts would share the key search, so leaving it out keeps the entry that is there.
  if (tab != Tab::charts) lastAccessed_.insert_or_assign(equivalent(tab, otherThan(interfaceMode_)), tab);
}

void TabManager::setInterfaceMode(InterfaceMode mode) {
  if (mode == interfaceMode_) return;
  // tabbedController() follows interfaceMode_, so the old container has to be fetched before the
  // mode changes. If either container is missing, only the mode changes.
  const auto old = tabbedController();
  interfaceMode_ = mode;
  const auto next = tabbedController();
  if (!old || !next) return;

  // Roots are counted from the front, so the first pages must be back before any tab is read from
  // a stack.
  for (const auto& stack : old->navigationControllers()) stack->bringBackFirstPage();
  const auto selected = old->selectedNavigationController();
  const auto tab = selected ? tabOfStack(selected->viewControllers()) : std::nullopt;
  // Selecting first would build pages that are about to come along.
  for (const auto& [to, stack] : stacksToMove(*old))
    if (const auto destination = next->navigationControllerFor(to))
      destination->setViewControllers(movedPages(stack->viewControllers(), destination->viewControllers()));
  if (tab) select(equivalent(*tab, mode), false);
}

// Where several stacks would become one tab, the selected one goes there, else the one that was used last.
std::vector<TabManager::MovedStack> TabManager::stacksToMove(const TabbedInterfaceController& from) const {
  std::vector<MovedStack> moved;
  const auto selected = from.selectedNavigationController();
  for (const auto& stack : from.navigationControllers()) {
    const auto tab = tabOfStack(stack->viewControllers());
    if (!tab) continue;
    // interfaceMode_ is already the new mode here, so this is the tab in the container that the
    // pages go to.
    const auto to = equivalent(*tab, interfaceMode_);
    const auto rival = std::ranges::find(moved, to, &MovedStack::to);
    if (rival == moved.end()) {
      moved.push_back({to, stack});
      continue;
    }
    const auto last = lastAccessed_.find(to);
    const auto wasUsedLast = last != lastAccessed_.end() && last->second == *tab;
    // With shows and bookmarks both going to library, shows is entered first. Bookmarks replaces
    // it if it is selected, or if it was used last and shows is not selected.
    if (stack == selected || (wasUsedLast && rival->stack != selected)) rival->stack = stack;
  }
  return moved;
}

// The pages keep their order. Only in front the new form has other tabs: roots that it lacks stay behind, and the one
// that it wants is the page that is open there already, or a new one.
Pages TabManager::movedPages(const Pages& old, const Pages& present) const {
  // Needs at least one root, or back() would be undefined; stacksToMove passes on only stacks that
  // have a tab.
  const auto roots = tabRoots(old);
  const auto wanted = std::optional(equivalent(*tabOfPage(roots.back()), interfaceMode_));
  const auto isNarrow = interfaceMode_ == InterfaceMode::tabBar;
  // In a narrow window the roots stay, except a recentlyUpdated in front: the comparison adds 1 to
  // skip it, else 0. In a wide one everything before the wanted root goes: library, shows, episode
  // becomes shows, episode.
  const auto first = isNarrow ? roots.begin() + (tabOfPage(roots.front()) == Tab::recentlyUpdated)
                              : std::ranges::find(roots, wanted, tabOfPage);
  // Roots are the first pages of old, so an index in one is valid in the other. If no root was
  // wanted, first is the end and only the pages above the roots move.
  Pages moved(old.begin() + (first - roots.begin()), old.end());
  if (!moved.empty() && tabOfPage(moved.front()) == wanted) return moved;
  const auto open = std::ranges::find(present, wanted, tabOfPage);
  // Shows, episode going narrow wants library, so the result is library, shows, episode. If the
  // generator returns null, the pages move without a new root.
  if (const auto root = open != present.end() ? *open : generator_(*wanted, interfaceMode_))
    moved.insert(moved.begin(), root);
  return moved;
}

}
