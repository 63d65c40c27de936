/*
 * Builds the first page of a tab: flowDestination says where the tab leads, the flow controller
 * makes the view controller for that, and a page that can hold a tab identifier is given one. The
 * overload for menu items calls the one for plain tabs, then adds the bar item and, if needed, a
 * title. A tab without a destination ends in null in both.
 */
#include "CorvinaStoreUI/Navigation/TabItems.h"

#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

using Tab = NavigationTab::Kind;
using ListKind = EpisodeListType::Kind;

// A station tab has no destination without its detail or without a page URL. The flow action is
// made only to ask it for that URL.
static std::optional<FlowDestination> stationDestination(const Ref<StationDetail>& station) {
  if (!station) return std::nullopt;
  const auto url = FlowAction::station(station, FlowPresentationContext::infer, false)->pageUrl();
  if (!url) return std::nullopt;
  return FlowDestination{FlowDestination::Station{*url, station}};
}

std::optional<FlowDestination> flowDestination(const NavigationTab& tab) {
  using D = FlowDestination;
  // Without a default label the compiler can warn when a new kind is not handled; the return below
  // the switch covers values outside the enumeration.
  switch (tab.kind) {
    case Tab::station:
      return stationDestination(tab.stationDetail);
    case Tab::shows:
      return D{D::Shows{}};
    case Tab::channels:
      return D{D::Channels{}};
    case Tab::downloadedEpisodes:
      return D{D::Episodes{{ListKind::downloaded}}};
    case Tab::latestEpisodes:
      return D{D::Episodes{{ListKind::latest}}};
    case Tab::bookmarks:
      return D{D::Episodes{{ListKind::bookmarks}}};
    case Tab::recentlyUpdated:
      return D{D::RecentlyUpdated{}};
    case Tab::topCharts:
    case Tab::charts:
      return D{D::ModernTopCharts{nullptr, URL::parse(MCRConstants::PodcastModernTopChartsUrl)}};
    case Tab::library:
      return D{D::Library{}};
    case Tab::listen:
      return D{D::Listen{}};
    case Tab::browse:
      return D{D::TopLevelPage{nullptr, URL::parse(MCRConstants::PodcastCatalogUrl)}};
    case Tab::search:
      return D{D::SearchResults{}};
    case Tab::current:
    case Tab::unspecified:
    case Tab::loading:
    case Tab::none:
      return std::nullopt;
  }
  return std::nullopt;
}

std::optional<NavigationTab> navigationTab(const InteractionContext::Page& page) {
  return page.name == "charts" ? std::optional(NavigationTab(Tab::charts)) : std::nullopt;
}

Ref<UITabBarItem> tabBarItem(const TabMenu::Item& item) {
  // The tab's integer value becomes the item's tag, which tabOf reads back to tell which tab a
  // controller stands for.
  return make<UITabBarItem>(item.title, item.glyph.image(), item.tab.intValue());
}

Ref<UIViewController> makeTabViewController(const TabMenu::Item& item, FlowController& flowController) {
  auto controller = makeTabViewController(item.tab, flowController);
  if (!controller) return nullptr;
  const auto barItem = tabBarItem(item);
  setAutomationSemantics(*barItem, AutomationSemantics::tabBar(item.tab.stringValue()));
  controller->setTabBarItem(barItem);
  if (!controller->title()) controller->setTitle(item.title);  // "Back" may lead there before it has been seen
  return controller;
}

Ref<UIViewController> makeTabViewController(const NavigationTab& tab, FlowController& flowController) {
  const auto destination = flowDestination(tab);
  auto controller = destination ? flowController.viewControllerFor(*destination, "") : nullptr;
  // TabManager recognizes the pages that belong to a tab by this identifier when it moves stacks
  // between tab bar and sidebar.
  if (const auto identifiable = as<NavigationTabIdentifiable>(controller))
    identifiable->setNavigationTabIdentifier(tab);
  return controller;
}

}
