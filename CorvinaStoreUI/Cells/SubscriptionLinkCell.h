#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellListSeparatorMode.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaStoreUI {

class SubscriptionLinkCell : public UICollectionViewListCell, public TypedShelfUIKitCell<Action> {  // a quiet link
 public:
  static constexpr ShelfCellListSeparatorMode listSeparatorMode{ShelfCellListSeparatorMode::Placement::never()};
  static std::optional<Dimension> spacingAbove(const ModernShelf::ItemPresentation&, const UITraitCollection&);
  static std::optional<Dimension> spacingBelow(const ModernShelf::ItemPresentation&, const UITraitCollection&);

  void applyModel(const Ref<Action>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void showTitle();
  std::optional<std::string> title_{};
};

}
