// A card that the editors wrote, with a line above it.
#pragma once

#include "AppFamily/MercatorKit/Models/EditorialCard.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/CardCollectionViewCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// Joins three roles: the card base owns the labels and the artwork container, the typed shelf cell
// delivers the model, and the artwork interface tells how the picture is wanted.
class EditorialCardCollectionViewCell : public CardCollectionViewCell,
                                        public TypedShelfUIKitCell<EditorialCard>,
                                        public LegacyCellWithArtworkView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using CardCollectionViewCell::init;
  void init(CGRect frame) override;
  void applyModel(const Ref<EditorialCard>& model) override { applyTexts(*model); }
  void prepareForReuse() override;
  void layoutSubviews() override;
  // Hides the separator by its alpha while the menu is open; prepareForReuse() calls it with false
  // as a reset.
  void setInContextMenu(bool isIn) override;

  Ref<ArtworkView> artworkView() const override { return artworkContainer()->artworkView(); }
  CGSize preferredArtworkSize() const override;
  ContentMode contentMode(const ArtworkCrop& crop) const override;

 private:
  // Expects the y of the last text baseline, so the texts must be laid out before.
  void layoutArtwork(CGFloat lastBaseline);

  // Null until init(frame) has run, and dereferenced without a check afterwards.
  Ref<UIView> separatorView_{};
};

}
