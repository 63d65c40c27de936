// A row with a spinner, in place of what is still loading.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/EmptyModel.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit {

class UIActivityIndicatorView;

namespace CorvinaStoreUI {

class LoadingCell : public UICollectionViewListCell, public TypedShelfUIKitCell<EmptyModel> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewListCell::init;
  void init(CGRect frame) override;
  void prepareForReuse() override;
  void applyModel(const Ref<EmptyModel>&) override {}  // there is nothing to show

 private:
  Ref<UIActivityIndicatorView> spinner_;
};

}

}
