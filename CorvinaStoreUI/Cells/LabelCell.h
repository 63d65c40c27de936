// A row of text.
#pragma once

#include "AppFamily/MercatorKit/Models/Label.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class LabelCell : public UICollectionViewListCell, public TypedShelfUIKitCell<MercatorKit::Label> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
  void applyModel(const Ref<MercatorKit::Label>& model) override;
};

class LabelWithoutTopSeparatorCell : public LabelCell {  // nor one below
 public:
  // Hides the base's function and doesn't override it: a static is picked by the type named in the
  // call, so code that names LabelCell still gets separators from margin to margin.
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);
};

}
