/*
 * Builds the menu of tabs in three groups: fixed main tabs, library tabs in the user's order, and
 * stations. TabMenu answers from fixed lists, while TabMenuProvider joins the saved order, the
 * storage tip and the library's stations into a stream of whole menus. Changes go through the
 * defaults: save() and show() write there, and the notification of that write leads to a new menu.
 * The provider needs init() before anything else.
 */
#include "AppFamily/MercatorKit/Navigation/TabMenu.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/NotificationCenter.h"

namespace CorvinaKit::MercatorKit {

using Kind = NavigationTab::Kind;
using Items = std::vector<TabMenu::Item>;

// "shows" for a fixed tab, "station.s" for the station with uuid "s". Saved library items are
// found again by this text, so renaming a case loses its saved place.
std::string TabMenu::Item::uniqueID() const {
  return tab.stringValue() + (tab.stationDetail ? "." + tab.stationDetail->uuid() : "");
}

std::string TabMenu::Item::accessibilityIdentifier() const { return "tab." + uniqueID(); }

std::string TabMenu::title(Group group) {
  switch (group) {
    case Group::main:
      return localizedString("TAB_GROUP_MAIN");
    case Group::library:
      return localizedString("TAB_LIBRARY");
    case Group::stations:
      return localizedString("TAB_GROUP_STATIONS");
  }
  return {};
}

static TabMenu::Item makeItem(Kind tab, const Glyph& glyph, const std::string& key) {
  return {.glyph = glyph, .title = localizedString(key), .tab = tab};
}

// The sidebar lists the charts where the tab bar has one tab for the whole library, as the sidebar
// has a group for that.
static Items mainItems(InterfaceMode mode) {
  Items items{makeItem(Kind::listen, Glyph::Sidebar::listen, "TAB_LISTEN"),
              makeItem(Kind::browse, Glyph::Sidebar::browse, "BROWSE")};
  if (mode == InterfaceMode::sidebar) {
    items.push_back(makeItem(Kind::charts, Glyph::Sidebar::charts, "TAB_CHARTS"));
  } else {
    items.push_back(makeItem(Kind::library, Glyph::Sidebar::library, "TAB_LIBRARY"));
  }
  // On a Mac the sidebar has its own field to search in, so a search tab would be a second way to
  // the same.
  const auto hasSearchField = mode == InterfaceMode::sidebar && isMac();
  if (!hasSearchField) items.push_back(makeItem(Kind::search, Glyph::Sidebar::search, "TAB_SEARCH"));
  return items;
}

static Items libraryItems() {
  Items items{makeItem(Kind::recentlyUpdated, Glyph::Sidebar::recentlyUpdated, "TAB_RECENTLY_UPDATED"),
              makeItem(Kind::shows, Glyph::Sidebar::shows, "TAB_SHOWS"),
              makeItem(Kind::channels, Glyph::Sidebar::channels, "TAB_CHANNELS"),
              makeItem(Kind::bookmarks, Glyph::Sidebar::bookmarks, "TAB_BOOKMARKS"),
              makeItem(Kind::downloadedEpisodes, Glyph::Sidebar::downloadedEpisodes, "TAB_DOWNLOADED"),
              makeItem(Kind::latestEpisodes, Glyph::Sidebar::latestEpisodes, "TAB_LATEST_EPISODES")};
  // Index 4 is the tab of downloaded episodes; reordering the list above means changing it too.
  // Having an alternate glyph is what lets the storage tip mark an item.
  items[4].alternateGlyph = Glyph::Sidebar::downloadedEpisodesFilled;
  return items;
}

Items TabMenu::items(Group group, InterfaceMode mode) {
  switch (group) {
    case Group::main:
      return mainItems(mode);
    case Group::library:
      return libraryItems();
    case Group::stations:
      return {};  // the user's own
  }
  return {};
}

static TabMenu::Item stationItem(const Ref<StationDetail>& station) {
  return {.glyph = Glyph::Sidebar::station,
          .title = station->title().value_or(""),
          .tab = NavigationTab(Kind::station, station)};
}

// None when the mode doesn't offer the tab: charts are found in the sidebar but not in the tab
// bar.
std::optional<TabMenu::Item> TabMenu::item(const NavigationTab& tab, InterfaceMode mode) {
  // Stations are in none of the fixed lists, so the item is made from the detail. A station tab
  // without one finds nothing below.
  if (tab.stationDetail) return stationItem(tab.stationDetail);
  for (const auto group : allCases<Group>())
    for (auto& item : items(group, mode))
      if (item.tab == tab) return std::move(item);
  return std::nullopt;
}

// Another key would no longer find the order that people have saved.
static const std::string libraryItemsKey = "tabMenuLibraryItems";

// In the user's order; those that were never saved come last.
static Items savedLibraryItems(const NSUserDefaults& userDefaults) {
  // Starts from the full list, so that a tab added later appears even if the saved order doesn't
  // know it.
  auto items = libraryItems();
  // Everything before this point has its final place.
  auto next = items.begin();
  for (const auto& saved : userDefaults.object(libraryItemsKey).value_or(JSON::array())) {
    // Searches only what isn't placed yet, so a tab that was saved twice keeps its first place.
    const auto found =
        std::find_if(next, items.end(), [&](const auto& item) { return item.uniqueID() == stringAt(saved, "tab"); });
    // Skips tabs that no longer exist and entries of another shape.
    if (found == items.end()) continue;
    found->isShown = numberAt(saved, "isShown") != 0;
    // Moves the found item to the front of the rest and keeps the others in order: with downloaded
    // episodes saved first, the list goes from 0 1 2 3 4 5 to 4 0 1 2 3 5.
    std::rotate(next, found, found + 1);
    ++next;
  }
  return items;
}

void TabMenuProvider::init(Ref<BaseObjectGraph> graph, Ref<NSUserDefaults> userDefaults,
                           Combine::AnyPublisher<bool> storageTipPublisher, InterfaceMode interfaceMode) {
  library_ = graph->inject<LibraryActionControllerProtocol>();
  userDefaults_ = std::move(userDefaults);
  storageTip_ = std::move(storageTipPublisher);
  interfaceMode_ = interfaceMode;
}

// The stream holds the defaults and the mode, not the provider, and so works on after the provider
// is gone.
Combine::AnyPublisher<std::vector<TabMenu::Section>> TabMenuProvider::sections() {
  // The single empty notification gives a first list without waiting for a change. The defaults
  // report a change of any key, hence the removal of duplicates: an unrelated setting sends no new
  // menu.
  const auto libraryItems =
      NotificationCenter::defaultCenter()
          .publisher(NSUserDefaultsDidChangeNotification, userDefaults_.get())
          .merge(Combine::AnyPublisher<Notification>::just({}))
          .map([userDefaults = userDefaults_](const Notification&) { return savedLibraryItems(*userDefaults); })
          .removeDuplicates();
  // The first menu waits until the storage tip and the stations have each sent a value.
  return libraryItems.combineLatest(*storageTip_)
      .combineLatest(*library_->stations())
      .map([mode = interfaceMode_](const auto& parts) {
        // A copy, as the items are changed below and the parts are const.
        auto [library, showsStorageTip] = parts.first;
        // With the tip showing, this marks the items that have a second glyph, which is only that
        // of the downloads.
        for (auto& item : library) item.usesAlternateGlyph = showsStorageTip && item.alternateGlyph;
        Items stations;
        std::transform(parts.second.begin(), parts.second.end(), std::back_inserter(stations), stationItem);
        return std::vector<TabMenu::Section>{{TabMenu::Group::main, mainItems(mode)},
                                             {TabMenu::Group::library, std::move(library)},
                                             {TabMenu::Group::stations, std::move(stations)}};
      });
}

// Stores just the identifier and whether it is shown; titles and glyphs come afresh from
// libraryItems() at each reading.
void TabMenuProvider::save(const Items& libraryItems) {
  auto saved = JSON::array();
  for (const auto& item : libraryItems) saved.push_back({{"tab", item.uniqueID()}, {"isShown", item.isShown}});
  userDefaults_->set(libraryItemsKey, std::move(saved));
}

// Shows a hidden library tab again in its old place. A tab from another group matches nothing, and
// the list is saved as it was.
void TabMenuProvider::show(const NavigationTab& tab) {
  auto items = savedLibraryItems(*userDefaults_);
  for (auto& item : items)
    if (item.tab == tab) item.isShown = true;
  save(items);
}

}

std::size_t std::hash<CorvinaKit::MercatorKit::TabMenu::ActionItem>::operator()(
    const CorvinaKit::MercatorKit::TabMenu::ActionItem& item) const {
  // The action counts by its address, not by what it contains.
  return CorvinaKit::hashOf(item.title, item.action.get());
}
