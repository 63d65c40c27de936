// The narrow header of a show's page. The wide one is HorizontalShowHeaderCollectionViewCell.
#pragma once

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ShelfCell;
class ShowHeaderView;

class ShowUberCollectionViewCell : public UberCollectionViewCell, public TypedShelfUIKitCell<ShowHeader> {
 public:
  // The height is worked out for each item, but as an estimate, so layout can start before a cell
  // exists.
  static ShelfCell shelfCell(const Presentation& of, const UITraitCollection& traits);

  using UberCollectionViewCell::init;
  void init(CGRect frame) override;
  bool animateBackground() const override { return true; }
  const Ref<ShowHeaderView>& showPageHeader() const { return showPageHeader_; }
  // Keeps just the object graph; call it before applyModel, which does nothing without one.
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<ShowHeader>& model) override;

 private:
  Ref<ShowHeaderView> showPageHeader_{};
  Ref<BaseObjectGraph> objectGraph_{};
  // The header applied last. Its identifier and version decide whether another model brings
  // anything new.
  Ref<ShowHeader> showHeader_{};
};

}
