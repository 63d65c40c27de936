// How the shelves of a page become what its collection view shows.
#pragma once

#include <vector>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Shelves/CollectionConverter.h"

namespace CorvinaKit::CorvinaStoreUI {

// Without empty shelves, and without what repeats an identifier: the first stays, the others are logged.
// Shelves that are the same as in the snapshot before are shared with it.
ShelfDataSource::Snapshot shelfSnapshot(const std::vector<ModernShelf>& shelves,
                                        const ShelfDataSource::Snapshot& previous);

// The Mac needs a section that scrolls sideways. Where no shelf does, an empty one stands at the end.
ModernShelf clearfixShelf();
bool isClearfix(const ModernShelf& shelf);
bool needsClearfix(const std::vector<ModernShelf>& shelves, const UITraitCollection& traits);

struct ShelfChange {
  bool isAny = false;  // only identifiers count
  bool hasNewHeaders = false;  // above shelves that were there before
  bool mayAnimate = true;  // a header that reaches under the navigation bar doesn't move
};
ShelfChange shelfChange(const ShelfDataSource::Snapshot& from, const ShelfDataSource::Snapshot& to);

}
