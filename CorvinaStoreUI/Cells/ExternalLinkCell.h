#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit {

class UIImageView;

namespace CorvinaStoreUI {

// A link that leads out of the app. In compact width its glyph stands at the end of the row, else behind the text.
class ExternalLinkCell : public SelfSizingCell<UICollectionViewListCell>, public TypedShelfUIKitCell<Action> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using SelfSizingCell::init;
  void init(CGRect frame) override;
  const Ref<UIListContentView>& listContent() const { return listContent_; }
  const Ref<UIImageView>& iconView() const { return iconView_; }
  void applyModel(const Ref<Action>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 protected:
  std::optional<CellLayout> cellLayout() override;

 private:
  void showContent();

  std::optional<std::string> title_{};
  Ref<UIListContentView> listContent_{};
  Ref<UIImageView> iconView_{};
};

}

}
