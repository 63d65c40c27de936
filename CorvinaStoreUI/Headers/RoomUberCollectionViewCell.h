// The header of a room: a large picture.
#pragma once

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Headers/UberCollectionViewCell.h"

namespace CorvinaKit {

class NSLayoutConstraint;

namespace CorvinaStoreUI {

struct ShelfCell;

// The fixed height belongs to the cell and to shelfCell alike, so both must keep using the same
// source.
class RoomUberCollectionViewCell : public UberCollectionViewCell, public TypedShelfUIKitCell<RoomUber> {
 public:
  static ShelfCell shelfCell(const Presentation& of, const UITraitCollection& traits);

  using UberCollectionViewCell::init;
  void init(CGRect frame) override;
  UberStyle uberStyle() const override { return UberStyle::room; }
  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<RoomUber>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 protected:
  CGSize backgroundSize() const override;

 private:
  // Null until configure has run; applyModel then sets only the colours and the label, without
  // loading a picture.
  Ref<ArtworkLoader> artworkLoader_{};
  // Made in init and used unchecked when traits change, so init must come first.
  Ref<NSLayoutConstraint> fixedHeightConstraint_{};
};

}

}
