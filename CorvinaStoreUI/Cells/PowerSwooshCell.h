#pragma once

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeLabel;
class RoundedCornerView;
class ShadowView;

// A card with square artwork and, below it, a band in its colour with the texts.
class PowerSwooshCell : public UICollectionViewCell,
                        public TypedShelfUIKitCell<Action>,
                        public LegacyCellWithArtworkView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  void applyModel(const Ref<Action>& model) override;
  void layoutSubviews() override;

  Ref<ArtworkView> artworkView() const override { return artworkView_; }
  std::optional<ArtworkModel> artworkModel(const Ref<ExpressibleByJSON>& item) const override {
    return artworkOfAction(item);
  }
  CGSize preferredArtworkSize() const override { return {bounds().width(), bounds().width()}; }
  ContentMode contentMode(const ArtworkCrop& crop) const override;

 private:
  Ref<ShadowView> shadowView_{};
  Ref<RoundedCornerView> background_{};  // in the colour of the band, which is what the artwork leaves of it
  Ref<ArtworkView> artworkView_{};
  Ref<DynamicTypeLabel> titleLabel_{}, subtitleLabel_{};
};

}
