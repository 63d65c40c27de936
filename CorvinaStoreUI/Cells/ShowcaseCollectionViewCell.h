/*
 * Joins a card with a shelf cell for Showcase models: items arrive through TypedShelfUIKitCell,
 * while the main artwork and the other texts belong to the card. init has to run first, because
 * the thumbnail and the overlaying caption are null until then.
 */
#pragma once

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Models/Showcase.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/CardCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

// A large card. Over the lower edge of its artwork lie a few words and the small artwork of what can be played.
class ShowcaseCollectionViewCell : public CardCollectionViewCell, public TypedShelfUIKitCell<Showcase> {
 public:
  // Static, so that a shelf can be measured before a cell exists.
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using CardCollectionViewCell::init;
  // This override would hide the card's other init overloads, one of which it calls itself; the
  // using declaration keeps them visible.
  void init(CGRect frame) override;
  const Ref<ArtworkContainer>& thumbnailArtworkContainer() const { return thumbnailArtworkContainer_; }
  const Ref<DynamicTypeLabel>& overlayingCaptionLabel() const { return overlayingCaptionLabel_; }
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<Showcase>& model) override;
  void prepareForReuse() override;
  void layoutSubviews() override;
  void setHovering(bool isHovering) override;

 private:
  void showArtwork(const std::optional<ArtworkModel>& artwork, const Ref<ArtworkView>& in, CGSize size);
  void layoutOverlay(const CGRect& artwork);

  // Null until configure has run.
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<ArtworkContainer> thumbnailArtworkContainer_{};
  Ref<DynamicTypeLabel> overlayingCaptionLabel_{};
};

}

}
