// A row of the sidebar: the header of a group, a tab, or something to do.
#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <variant>
#include <vector>

#include "AppFamily/MercatorKit/Navigation/TabMenu.h"
#include "AppFamily/Names.h"

namespace CorvinaKit::CorvinaStoreUI {

struct OutlineItem {
  std::variant<TabMenu::Group, TabMenu::Item, TabMenu::ActionItem> content{};
  const TabMenu::Item* tabItem() const { return std::get_if<TabMenu::Item>(&content); }  // null for the others
  std::string description() const;  // the title
  bool operator==(const OutlineItem& other) const;  // tabs: the same one, whatever it looks like
};

bool isInLibrary(const NavigationTab& tab);  // one of the places of the library group
bool isReorderable(const OutlineItem& item);
std::optional<std::string> episodeCountText(const OutlineItem& item);  // for a station that has episodes
bool looksLike(const OutlineItem& item, const OutlineItem& other);  // two equal items

// The items in the order of others. Those that aren't among these stay behind the one that they followed.
std::vector<TabMenu::Item> arranged(const std::vector<TabMenu::Item>& items, const std::vector<TabMenu::Item>& order);

}

template <> struct std::hash<CorvinaKit::CorvinaStoreUI::OutlineItem> {
  std::size_t operator()(const CorvinaKit::CorvinaStoreUI::OutlineItem& item) const;
};
