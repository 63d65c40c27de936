#pragma once

#include "AppFamily/CorvinaUI/SizeClass.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellHeight.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"

namespace CorvinaStoreUI {

struct Dimension;
class ShowHeaderView;

class ShowUberCollectionViewCell : public UberCollectionViewCell, public TypedShelfUIKitCell<ShowHeader> {  // narrow
 public:
  static ShelfCellHeight cellHeight(const Presentation& of, const UITraitCollection& traits);
  static ShelfCellHeight cellHeight(const Presentation& of, const UITraitCollection& traits,
                                    const ModernShelf::Item& item);  // a first guess
  static std::optional<Dimension> spacingBelow(const Presentation& of, const UITraitCollection& traits);
  static bool hidesNextHeaderSeparator(const Presentation&) { return true; }
  static constexpr bool usesEstimatedHeight = true, ignoresLayoutMargins = true;

  using UberCollectionViewCell::init;
  void init(CGRect frame) override;
  bool animateBackground() const override { return true; }
  const Ref<ShowHeaderView>& showPageHeader() const { return showPageHeader_; }
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<ShowHeader>& model) override;

 private:
  Ref<ShowHeaderView> showPageHeader_{};
  Ref<BaseObjectGraph> objectGraph_{};
  Ref<ShowHeader> showHeader_{};
};

}
