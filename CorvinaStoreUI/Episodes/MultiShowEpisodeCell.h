#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class LegacyCachingArtworkView;

// An episode of any show: artwork, its text, and the play controls below that. A row of a list, or an item of a grid.
class MultiShowEpisodeCell : public EpisodeRowCell, public LegacyCellWithArtworkView {
 public:
  using Presentation = ModernShelf::ItemPresentation;
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;

  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  ContentMode contentMode(const ArtworkCrop& crop) const override;

 protected:
  CellLayout rowLayout() override;
  virtual CGFloat spaceBesideText() const { return 0; }  // that something else takes of the content's trailing edge

 private:
  void setUpViews(const Ref<BaseObjectGraph>& objectGraph);

  bool isListRow_ = false;
  CGFloat extraTrailingPadding_ = 0;
  Ref<LegacyCachingArtworkView> artworkView_{};
};

}
