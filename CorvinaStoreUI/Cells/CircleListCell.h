#pragma once

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class ArtworkView;
class DynamicTypeLabel;

// A row with round artwork, the place in a chart, and texts.
class CircleListCell : public UICollectionViewListCell, public TypedShelfUIKitCell<LegacyLockup> {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewListCell::init;
  void init(CGRect frame) override;
  const Ref<ArtworkView>& artworkView() const { return artworkView_; }
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyLockup>& model) override;
  void prepareForReuse() override;
  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;
  void layoutSubviews() override;

 private:
  void showArtwork(const ArtworkModel& artwork);
  CGFloat placeSubviews();  // answers the height that they need

  Ref<ArtworkLoader> artworkLoader_{};
  Ref<ArtworkView> artworkView_{};
  Ref<DynamicTypeLabel> ordinalLabel_{}, eyebrowLabel_{}, titleLabel_{}, subtitleLabel_{};
};

}
