/*
 * Declares a list cell for an Information model that keeps the item kind, the model and a reload
 * block as fields, so that later calls such as selectionAction() can use what earlier ones stored.
 */
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/Information.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// A title and its value. A value that is too long for its line unfolds when it is tapped.
class InformationCell : public UICollectionViewListCell, public TypedShelfUIKitCell<Information> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<Information>& model) override;
  void setReloadHandler(const ModernShelf::ItemPresentation& presentation, Block handler) override;
  Ref<Action> selectionAction() override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  void updateChevron();
  bool isCut() const;

  // Has a valid kind even before configure() has run.
  ModernShelf::ItemKind kind_ = ModernShelf::ItemKind::information;
  // Null until a model is applied, so code that reads it has to allow for a cell without one.
  Ref<Information> information_{};
  Block reload_{};
};

}
