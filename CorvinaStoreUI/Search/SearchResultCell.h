// What a search found, as rows of a page: shows with a menu, channels that lead on, episodes with a play button.
#pragma once

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCell.h"
#include "CorvinaStoreUI/Primitives/EnvironmentKeys.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::CorvinaStoreUI {

struct SearchResultCell {
  using ModelType = LegacyLockup;
  SearchResultCell(const ModernShelf::ItemPresentation& itemPresentation, Ref<LegacyLockup> model);
  Vellum::View body() const;
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
  static InteractionContext::View interactionContextView(const ModernShelf::ItemPresentation& itemPresentation,
                                                         const Ref<LegacyLockup>& model);

 protected:
  Vellum::Environment<CellSizeKey> cellSize_{};
  Ref<LegacyLockup> model_;
};

struct TopResultCell : SearchResultCell {  // also says what it is; on the Mac it stands by itself
  using SearchResultCell::SearchResultCell;
  Vellum::View body() const;
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
};

}
