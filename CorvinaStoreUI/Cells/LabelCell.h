#pragma once

#include "AppFamily/MercatorKit/Models/Label.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellListSeparatorMode.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaStoreUI {

class LabelCell : public UICollectionViewListCell, public TypedShelfUIKitCell<MercatorKit::Label> {  // a row of text
 public:
  static constexpr ShelfCellListSeparatorMode listSeparatorMode{.layout =
                                                                    ShelfCellListSeparatorMode::Layout::marginToMargin};
  void applyModel(const Ref<MercatorKit::Label>& model) override;
};

class LabelWithoutTopSeparatorCell : public LabelCell {  // nor one below
 public:
  static constexpr ShelfCellListSeparatorMode listSeparatorMode{ShelfCellListSeparatorMode::Placement::never()};
};

}
