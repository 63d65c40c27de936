/*
 * Turns a page's shelves into the snapshot that its data source shows, and tells how two snapshots
 * differ. Empty shelves are dropped, as are shelves and items whose identifier has come before, so
 * identifiers in a snapshot are unique. Items that haven't changed take their identifiers over
 * from the previous snapshot. The clearfix shelf, an empty one for the Mac, is made and recognised
 * here as well.
 */
#include "CorvinaStoreUI/Pages/ShelfSnapshot.h"

#include <algorithm>
#include <unordered_set>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/Foundation/Logger.h"

namespace CorvinaStoreUI {
namespace {

using DiffableItem = Diffable<ModernShelf::Item>;

// Order and length count too. If a duplicate was dropped last time, a, b, a is compared with a, b,
// so the identifiers are worked out afresh.
bool areSame(const std::vector<DiffableItem>& identifiers, const std::vector<ModernShelf::Item>& items) {
  return std::equal(
      identifiers.begin(), identifiers.end(), items.begin(), items.end(),
      [](const DiffableItem& identifier, const ModernShelf::Item& item) { return identifier.value == item; });
}

std::vector<DiffableItem> identifiers(const ModernShelf& of) {
  std::vector<DiffableItem> items;
  items.reserve(of.items.size());
  std::unordered_set<std::string> identifiers;
  for (const auto& item : of.items) {
    auto identifier = of.identifierFor(item);
    // insert() is given a copy, so the identifier is still whole to be moved into the item or
    // written to the log.
    if (identifiers.insert(identifier).second) {
      items.push_back({item, std::move(identifier)});
    } else {
      Loggers::shelfSystem().fault("item (%{public}s) in section (%{public}s) is duplicated, dropping", identifier,
                                   of.identifier);
    }
  }
  return items;
}

}

ShelfDataSource::Snapshot shelfSnapshot(const std::vector<ModernShelf>& shelves,
                                        const ShelfDataSource::Snapshot& previous) {
  ShelfDataSource::Snapshot snapshot;
  for (const auto& shelf : shelves) {
    if (shelf.items.empty()) continue;
    const Diffable section{std::make_shared<const ModernShelf>(shelf), DiffableIdentifier(shelf.identifier)};
    // The first shelf with an identifier wins; a second would otherwise be appended under a
    // section that exists already.
    if (snapshot.indexOfSection(section)) {
      Loggers::shelfSystem().fault("section (%{public}s) is duplicated, dropping", shelf.identifier);
      continue;
    }
    snapshot.appendSections({section});
    const auto& before = previous.itemIdentifiers(section);
    snapshot.appendItems(areSame(before, shelf.items) ? before : identifiers(shelf));
  }
  return snapshot;
}

// It has no items, so shelfSnapshot() would drop it: it has to be put into a snapshot in another
// way.
ModernShelf clearfixShelf() {
  ModernShelf shelf;
  shelf.identifier = "clearfix";
  shelf.itemPresentation = {.itemKind = ModernShelf::ItemKind::loading,
                            .orientation = ModernShelf::ItemPresentation::Orientation::horizontal};
  return shelf;
}

bool isClearfix(const ModernShelf& shelf) { return shelf.items.empty(); }  // no other empty shelf is shown

// Empty horizontal shelves don't count, since they never reach the snapshot. With no shelves at
// all the answer on a Mac is therefore yes.
bool needsClearfix(const std::vector<ModernShelf>& shelves, const UITraitCollection& traits) {
  using Orientation = ModernShelf::ItemPresentation::Orientation;
  return CorvinaUI::isMac(traits) && std::none_of(shelves.begin(), shelves.end(), [](const ModernShelf& shelf) {
           return shelf.itemPresentation.orientation == Orientation::horizontal && !shelf.items.empty();
         });
}

ShelfChange shelfChange(const ShelfDataSource::Snapshot& from, const ShelfDataSource::Snapshot& to) {
  // Comparing the lists of sections catches those that were removed or moved, which the loop over
  // the new snapshot can't tell.
  ShelfChange change{.isAny = from.sectionIdentifiers() != to.sectionIdentifiers()};
  for (const auto& section : to.sectionIdentifiers()) {
    if (from.indexOfSection(section) && from.itemIdentifiers(section) == to.itemIdentifiers(section)) continue;
    change.isAny = true;
    // Only a page header that is new or has other items rules out animation; one that was removed
    // doesn't come up in this loop.
    if (section.value->showsPageHeader()) change.mayAnimate = false;
  }
  return change;
}

}
