/*
 * Turns the shelves of a page into the snapshot that its collection view shows, and tells how two
 * snapshots differ. shelfSnapshot walks the shelves alongside the previous snapshot and takes over
 * the groups that haven't changed, so that shelfChange can pass over a shared group without
 * comparing it. Empty shelves are dropped on the way, which is why emptiness is enough to
 * recognise the clearfix shelf.
 */
#include "CorvinaStoreUI/Shelves/ShelfSnapshot.h"

#include <algorithm>
#include <string_view>
#include <unordered_set>
#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Logger.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Group = ShelfDataSource::Snapshot::Group;

bool isSame(const ModernShelf& shelf, const ModernShelf& other) {
  return shelf.identifier == other.identifier && shelf.items == other.items &&
         shelf.itemPresentation == other.itemPresentation && shelf.header == other.header &&
         shelf.impressionMetrics == other.impressionMetrics;
}

Group group(const ModernShelf& shelf) {
  Group group{{std::make_shared<const ModernShelf>(shelf), shelf.identifier}};
  group.items.reserve(shelf.items.size());
  std::unordered_set<std::string_view> identifiers;
  for (const auto& item : shelf.items) {
    auto element = diffable(item, shelf);
    if (identifiers.insert(element.id.text()).second) {
      group.items.push_back(std::move(element));
    } else {
      Loggers::shelfSystem().fault("item (%{public}s) in section (%{public}s) is duplicated, dropping",
                                   element.id.text(), shelf.identifier);
    }
  }
  return group;
}

}

ShelfDataSource::Snapshot shelfSnapshot(const std::vector<ModernShelf>& shelves,
                                        const ShelfDataSource::Snapshot& previous) {
  const auto& before = previous.groups();
  ShelfDataSource::Snapshot::Groups groups;
  groups.reserve(shelves.size() + 1);
  std::vector<bool> isFound(before.size());
  std::unordered_set<std::string> added;
  std::size_t next = 0;  // most shelves stand where they stood
  for (const auto& shelf : shelves) {
    if (shelf.items.empty()) continue;
    // The place after the last match is tried before the search by identifier. With A, B, C before
    // and B, C now, B is searched for and found at 1, and C then matches at 2 without a search. A
    // new shelf gets before.size(), which means not found.
    if (next >= before.size() || before[next]->section.value->identifier != shelf.identifier)
      next = previous.indexOfSection({nullptr, shelf.identifier}).value_or(before.size());
    const bool isOld = next < before.size();
    // Repeats of an old shelf show in isFound, by its old place. A new shelf has no such place, so
    // its identifier is remembered in added.
    if (isOld ? isFound[next] : !added.insert(shelf.identifier).second) {
      Loggers::shelfSystem().fault("section (%{public}s) is duplicated, dropping", shelf.identifier);
      continue;
    }
    if (isOld) isFound[next] = true;
    // A group that lost a duplicate has fewer items than its shelf, so it is built again even if
    // the shelf is the same.
    const bool isUnchanged =
        isOld && before[next]->items.size() == shelf.items.size() && isSame(*before[next]->section.value, shelf);
    groups.push_back(isUnchanged ? before[next] : group(shelf));
    next++;
  }
  return previous.with(std::move(groups));
}

ModernShelf clearfixShelf() {
  ModernShelf shelf;
  shelf.identifier = "clearfix";
  shelf.itemPresentation = {.itemKind = ModernShelf::ItemKind::loading,
                            .orientation = ModernShelf::ItemPresentation::Orientation::horizontal};
  return shelf;
}

bool isClearfix(const ModernShelf& shelf) { return shelf.items.empty(); }  // no other empty shelf is shown

bool needsClearfix(const std::vector<ModernShelf>& shelves, const UITraitCollection& traits) {
  using Orientation = ModernShelf::ItemPresentation::Orientation;
  // Empty shelves don't count, because shelfSnapshot drops them. A page without shelves needs the
  // clearfix too.
  return CorvinaUI::isMac(traits) && std::none_of(shelves.begin(), shelves.end(), [](const ModernShelf& shelf) {
           return shelf.itemPresentation.orientation == Orientation::horizontal && !shelf.items.empty();
         });
}

ShelfChange shelfChange(const ShelfDataSource::Snapshot& from, const ShelfDataSource::Snapshot& to) {
  const auto& before = from.groups();
  const auto& now = to.groups();
  ShelfChange change{.isAny = before.size() != now.size()};
  for (std::size_t i = 0; i < now.size(); i++) {
    if (i < before.size() && now[i].isSharedWith(before[i])) continue;
    const auto& [section, items] = *now[i];
    const auto index = from.indexOfSection(section);
    // A section that is new has no index, which also differs from i.
    change.isAny |= index != NSInteger(i);
    change.hasNewHeaders |= index && before[*index]->section.value->header != section.value->header;
    if (index && before[*index]->items == items) continue;
    change.isAny = true;
    // Not reached by a section that has only moved: its items are equal, so the loop has gone on.
    if (section.value->showsPageHeader()) change.mayAnimate = false;
  }
  return change;
}

}
