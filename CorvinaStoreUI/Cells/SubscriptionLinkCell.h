// A link in small grey text.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Text/Dimension.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// An item that is not an Action is logged by the base and leaves the row as it was.
class SubscriptionLinkCell : public UICollectionViewListCell, public TypedShelfUIKitCell<Action> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void applyModel(const Ref<Action>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void showTitle();
  // Kept so that the content can be built again after a change of traits.
  std::optional<std::string> title_{};
};

}
