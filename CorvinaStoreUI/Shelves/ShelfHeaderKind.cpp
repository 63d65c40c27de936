/*
 * Derives a string key from the look of a header and keeps one registration per key in a table
 * shared by the whole process. ShelfHeaderKind::of adds a missing entry, while find only looks.
 */
#include "CorvinaStoreUI/Shelves/ShelfHeaderKind.h"

#include <map>
#include <tuple>

#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaStoreUI {

static std::map<std::string, ShelfHeaderKind>& knownKinds() {
  // Never deleted, so no destructor runs at exit. A map's entries stay where they are when others
  // are added, so what of and find hand out stays valid.
  static auto& kinds = *new std::map<std::string, ShelfHeaderKind>;
  return kinds;
}

const ShelfHeaderKind& ShelfHeaderKind::of(bool forceHideButton, ModernTitleHeaderView::SeparatorOptions separator,
                                           const ModernTitleHeaderView::Style& style) {
  auto elementKind =
      "ShelfHeader." + describe(forceHideButton) + "." + caseName(separator) + "." + style.id.uuidString();
  if (const auto* known = find(elementKind)) return *known;
  // Style and flags are captured by value, since the registration outlives the arguments.
  Registration registration(elementKind, [=](ModernTitleHeaderView& view, const std::string&, const IndexPath&) {
    view.setStyle(style);
    view.setSeparatorOptions(separator);
    view.setForceHideButton(forceHideButton);
  });
  return knownKinds().emplace(elementKind, ShelfHeaderKind{elementKind, std::move(registration)}).first->second;
}

const ShelfHeaderKind* ShelfHeaderKind::find(const std::string& elementKind) {
  const auto found = knownKinds().find(elementKind);
  return found == knownKinds().end() ? nullptr : &found->second;
}

}
