/*
 * Declares a cell with three roles: a collection view cell, a shelf cell filled from a typed
 * model, and one that names its artwork and the view for it. The layout comes from a static
 * function and needs no cell; the views exist only after init, which has to run before a model is
 * applied.
 */
#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Models/EpisodeUpsellBannerModel.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

namespace CorvinaUI {
class EpisodeUpsellBannerView;
}

namespace CorvinaStoreUI {

// A declaration will do for a return type, but whoever calls shelfCell needs the full type.
struct ShelfCell;

// A row on the page of an episode, which offers the channel of its show.
class EpisodeUpsellBannerCell : public UICollectionViewCell,
                                public TypedShelfUIKitCell<EpisodeUpsellBannerModel>,
                                public LegacyCellWithArtworkView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  // The using above keeps the inherited overloads of init visible, which this one would hide.
  void init(CGRect frame) override;
  void applyModel(const Ref<EpisodeUpsellBannerModel>& model) override;
  Ref<ArtworkView> artworkView() const override { return artworkView_; }
  CGSize preferredArtworkSize() const override;
  std::optional<ArtworkModel> artworkModel(const Ref<ExpressibleByJSON>& item) const override;

 private:
  Ref<ArtworkView> artworkView_{};
  Ref<EpisodeUpsellBannerView> episodeUpsellBannerView_{};
};

// The picture of the channel, square.
std::optional<ArtworkModel> channelArtwork(const EpisodeUpsellBannerModel& model, CGFloat side);

}

}
