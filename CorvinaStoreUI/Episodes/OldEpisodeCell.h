/*
 * Declares the cell that hosts an EpisodeView for search results. A model reaches the view through
 * applyModel, and cellLayout tells the self-sizing base where the view goes and how high the cell
 * should be.
 */
#pragma once

#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class EpisodeView;

// An episode that a search found, as a row of a list or an item of a grid.
class OldEpisodeCell : public SelfSizingCell<UICollectionViewListCell>,
                       public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                       public LegacyCellWithArtworkView {
 public:
  using Presentation = ModernShelf::ItemPresentation;
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  // Null until configure has run.
  const Ref<EpisodeView>& episodeView() const { return episodeView_; }

  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;
  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;

 protected:
  // Empty before configure, when there is no view to place.
  std::optional<CellLayout> cellLayout() override;

 private:
  // Set once, together with the view, so a cell stays a row or a tile.
  bool isListRow_ = false;
  Ref<EpisodeView> episodeView_{};
};

}
