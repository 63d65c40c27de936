/*
 * Declares a self-sizing list cell for a LegacyLockup. The shelf side supplies the loader through
 * configure() and the content through applyModel(), while the sizing side asks cellLayout() for
 * frames and height together.
 */
#pragma once

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class ArtworkView;
class DynamicTypeLabel;

// A row with round artwork, the place in a chart, and texts.
class CircleListCell : public SelfSizingCell<UICollectionViewListCell>, public TypedShelfUIKitCell<LegacyLockup> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using SelfSizingCell::init;
  // Makes the artwork view and the labels; before it has run, the members below are null.
  void init(CGRect frame) override;
  const Ref<ArtworkView>& artworkView() const { return artworkView_; }
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyLockup>& model) override;
  void prepareForReuse() override;

 protected:
  std::optional<CellLayout> cellLayout() override;

 private:
  // Null until configure() injects it, so configure() comes before applyModel().
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<ArtworkView> artworkView_{};
  // An absent ordinal hides its label, whereas the other labels stay in the layout with whatever
  // text they were given.
  Ref<DynamicTypeLabel> ordinalLabel_{}, eyebrowLabel_{}, titleLabel_{}, subtitleLabel_{};
};

}

}
