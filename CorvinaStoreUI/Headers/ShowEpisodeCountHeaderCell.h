/*
 * Declares a cell that takes a typed ShowEpisodeCountHeader from its shelf and also offers its
 * artwork through LegacyCellWithArtworkView. The artwork methods say which view to fill, at what
 * size, in which style and from which model, so the cell itself only sets texts and labels.
 */
#pragma once

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit {

class UIStackView;

namespace CorvinaStoreUI {

struct ShelfCell;
class DynamicTypeLabel;
class LegacyCachingArtworkView;

// Above the episodes of one show in the library: the show, which its artwork leads to, and how many there are.
class ShowEpisodeCountHeaderCell : public UICollectionViewCell,
                                   public TypedShelfUIKitCell<ShowEpisodeCountHeader>,
                                   public LegacyCellWithArtworkView {
 public:
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  // Has to run before applyModel; repeated calls change nothing.
  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<ShowEpisodeCountHeader>& model) override;
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

  // Null until the first configure.
  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  ContentMode contentMode(const ArtworkCrop& crop) const override;
  // configure reads this as well, so the view and those who ask share one style.
  std::optional<ArtworkStyle> artworkViewStyle() const override { return ArtworkStyle::roundedRect; }
  std::optional<ArtworkModel> artworkModel(const Ref<ExpressibleByJSON>& item) const override;

 private:
  void applySpacing();
  void artworkTapped();

  // Also serves as the sign that the views have been built.
  Ref<LegacyCachingArtworkView> artworkView_{};
  Ref<UIStackView> texts_{};
  Ref<DynamicTypeLabel> title_{}, episodesCount_{};
  // The model last applied, whose action a tap on the artwork runs.
  Ref<ShowEpisodeCountHeader> model_{};
};

}

}
