#pragma once

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfCellHeight.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"

class NSLayoutConstraint;

namespace CorvinaStoreUI {

struct Dimension;

class RoomUberCollectionViewCell : public UberCollectionViewCell, public TypedShelfUIKitCell<RoomUber> {  // a picture
 public:
  static ShelfCellHeight cellHeight(const Presentation& of, const UITraitCollection& traits);
  static std::optional<Dimension> spacingBelow(const Presentation& of, const UITraitCollection& traits);
  static bool hidesNextHeaderSeparator(const Presentation&) { return true; }
  static constexpr bool usesEstimatedHeight = true, ignoresLayoutMargins = true;

  using UberCollectionViewCell::init;
  void init(CGRect frame) override;
  UberStyle uberStyle() const override { return UberStyle::room; }
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<RoomUber>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<NSLayoutConstraint> fixedHeightConstraint_{};
};

}
