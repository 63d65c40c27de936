/*
 * Tells sidebar rows apart, compares how they look and puts tabs in a given order. A tab's
 * identity is its unique ID alone, in equality and in the hash, so two copies of one tab that
 * differ in other fields are still one row. looksLike() covers what equality passes over, and
 * episodeCountText() supplies the number that it compares besides the item.
 */
#include "CorvinaStoreUI/Navigation/OutlineItem.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

std::string OutlineItem::description() const {
  return match(
      content, [](TabMenu::Group group) { return TabMenu::title(group); },
      [](const TabMenu::Item& item) { return item.title; }, [](const TabMenu::ActionItem& item) { return item.title; });
}

bool OutlineItem::operator==(const OutlineItem& other) const {
  const auto *own = tabItem(), *others = other.tabItem();
  return own && others ? own->uniqueID() == others->uniqueID() : content == other.content;
}

bool isInLibrary(const NavigationTab& tab) {
  const auto items = TabMenu::items(TabMenu::Group::library, InterfaceMode::sidebar);
  return std::ranges::find(items, tab, &TabMenu::Item::tab) != items.end();
}

// Group headers and action rows have no tab item and so stay where they are.
bool isReorderable(const OutlineItem& item) {
  const auto* tab = item.tabItem();
  return tab && (tab->tab.kind == NavigationTab::Kind::station || isInLibrary(tab->tab));
}

std::optional<std::string> episodeCountText(const OutlineItem& item) {
  const auto station = item.tabItem() ? item.tabItem()->tab.stationDetail : nullptr;
  if (!station || station->episodeCount() <= 0) return std::nullopt;
  return digitsText(station->episodeCount());
}

// Meant for items that are already equal: rows other than tabs count as alike without being
// compared.
bool looksLike(const OutlineItem& item, const OutlineItem& other) {
  if (!item.tabItem() || !other.tabItem()) return true;
  // The copy takes over the other's isShown, so a difference in that flag alone doesn't count.
  auto own = *item.tabItem();
  own.isShown = other.tabItem()->isShown;
  return own == *other.tabItem() && episodeCountText(item) == episodeCountText(other);
}

// With items A, B, C, D and the order C, A, the first loop gives C, A. B then goes behind A and D
// behind C, which makes C, D, A, B. Entries of the order that aren't among the items are dropped.
std::vector<TabMenu::Item> arranged(const std::vector<TabMenu::Item>& items, const std::vector<TabMenu::Item>& order) {
  std::vector<TabMenu::Item> arranged;
  for (const auto& next : order)
    if (const auto found = std::ranges::find(items, next.tab, &TabMenu::Item::tab); found != items.end())
      arranged.push_back(*found);
  for (auto item = items.begin(); item != items.end(); ++item) {
    if (std::ranges::find(arranged, item->tab, &TabMenu::Item::tab) != arranged.end()) continue;
    // The item before this one has been placed by now, so only the very first item can lack a
    // predecessor; it goes to the front.
    const auto before =
        item == items.begin() ? arranged.end() : std::ranges::find(arranged, std::prev(item)->tab, &TabMenu::Item::tab);
    arranged.insert(before == arranged.end() ? arranged.begin() : before + 1, *item);
  }
  return arranged;
}

}

// Must agree with operator==: hashing more of a tab than its unique ID would give equal rows
// different hashes.
std::size_t std::hash<CorvinaKit::CorvinaStoreUI::OutlineItem>::operator()(
    const CorvinaKit::CorvinaStoreUI::OutlineItem& item) const {
  return CorvinaKit::match(
      item.content,
      [](CorvinaKit::MercatorKit::TabMenu::Group group) {
        return std::hash<CorvinaKit::MercatorKit::TabMenu::Group>()(group);
      },
      [](const CorvinaKit::MercatorKit::TabMenu::Item& tab) { return std::hash<std::string>()(tab.uniqueID()); },
      [](const CorvinaKit::MercatorKit::TabMenu::ActionItem& action) {
        return std::hash<CorvinaKit::MercatorKit::TabMenu::ActionItem>()(action);
      });
}
