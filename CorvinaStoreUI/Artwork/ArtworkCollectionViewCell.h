// A cell with nothing but artwork.
#pragma once

#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class ArtworkCollectionViewCell : public UICollectionViewCell, public LegacyCellWithArtworkView {
 public:
  using UICollectionViewCell::init;
  void init(CGRect frame) override;
  Ref<ArtworkView> artworkView() const override { return artworkView_; }
  // The whole cell, because layoutSubviews gives the artwork all of the content view.
  CGSize preferredArtworkSize() const override { return frame().size; }
  void layoutSubviews() override;
  void prepareForReuse() override;

 private:
  // Null until init(CGRect) has run; layoutSubviews and prepareForReuse use it unchecked.
  Ref<ArtworkView> artworkView_{};
};

}
