/*
 * A cell that takes a shelf item as such, through the untyped ShelfUIKitCell, and not one type of
 * model.
 */
#pragma once

#include <string>

#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaStoreUI {

class PlaceholderCell : public UICollectionViewListCell,
                        public ShelfUIKitCell {  // names an item whose kind has no cell yet
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfItem(const ModernShelf::Item& shelfItem) override;

 private:
  // Kept from configure() for applyShelfItem(), which is handed the item without its kind.
  ModernShelf::ItemPresentation presentation_{};
};

}
