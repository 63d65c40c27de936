#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// What could be searched for, offered while somebody types; what has been typed stands out.
class SearchHintCell : public UICollectionViewListCell, public TypedShelfUIKitCell<SearchAction> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void applyModel(const Ref<SearchAction>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void showContent();

  Ref<SearchAction> hint_{};
};

}
