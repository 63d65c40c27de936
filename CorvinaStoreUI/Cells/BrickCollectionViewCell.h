// Nothing but wide artwork that leads somewhere.
#pragma once

#include "AppFamily/MercatorKit/Models/Brick.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

// A cell whose artwork can be reached in two ways, by its container for hovering and by the view
// inside for loading. Both answers come from the one container below.
class BrickCollectionViewCell : public UICollectionViewCell,
                                public TypedShelfUIKitCell<Brick>,
                                public HoverableLegacyCellWithArtworkContainer,
                                public LegacyCellWithArtworkView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  void applyModel(const Ref<Brick>& model) override;
  void prepareForReuse() override;
  void layoutSubviews() override;

  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }
  // Goes through the container, so it must not be asked before init has made one.
  Ref<ArtworkView> artworkView() const override { return artworkContainer_->artworkView(); }
  // The artwork fills the cell, so a cell of 410 by 200 wants artwork of that size; the answer is
  // useful once the cell has its frame.
  CGSize preferredArtworkSize() const override { return bounds().size; }

 private:
  // Empty until init; reuse clears its image but keeps the container itself.
  Ref<ArtworkContainer> artworkContainer_{};
};

}
