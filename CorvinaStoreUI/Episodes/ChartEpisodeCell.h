/*
 * Declares a collection view cell that answers to several parties at once: the shelf that sizes
 * and fills it, the loading of its artwork, and the button that asks it for a menu. The shelf's
 * side has an order: configure() before applyModel(), and both before a menu or a full layout can
 * be had.
 */
#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Controls/ContextMenuButton.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeLabel;
class EpisodeInfoView;
class LegacyCachingArtworkView;

// An episode of a chart: artwork, its place, title and length, and a button for its menu.
class ChartEpisodeCell : public SelfSizingCell<UICollectionViewCell>,
                         public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                         public LegacyCellWithArtworkView,
                         public ContextMenuConfigurationProvider,
                         public InteractionContextViewProviding {
 public:
  // Static, since it describes the layout from the traits alone, without a cell.
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  // These three are null until the first configure().
  const Ref<DynamicTypeLabel>& ordinalLabel() const { return ordinalLabel_; }
  const Ref<EpisodeInfoView>& episodeInfoView() const { return episodeInfoView_; }
  const Ref<DynamicContextMenuButton>& moreButton() const { return moreButton_; }

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;
  // Null as long as there is no episode or no controller to ask.
  Ref<UIContextMenuConfiguration> contextMenuConfiguration(const PresentationSource& presentationSource,
                                                           const InteractionContext& interactionContext) override;

  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  ContentMode contentMode(const ArtworkCrop& crop) const override;
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::chartRow; }

 protected:
  // Answers no layout before the views exist.
  std::optional<CellLayout> cellLayout() override;

 private:
  // Also tells whether the cell has been configured, so it must be set together with the other
  // views.
  Ref<LegacyCachingArtworkView> artworkView_{};
  Ref<DynamicTypeLabel> ordinalLabel_{};
  Ref<EpisodeInfoView> episodeInfoView_{};
  Ref<DynamicContextMenuButton> moreButton_{};
  Ref<EpisodeControllerProtocol> episodeController_{};
  // Kept for the menu, which is requested long after the model was applied. Reuse doesn't clear
  // it; the next applyModel() replaces it.
  Ref<LegacyEpisodeLockup> episode_{};
};

}
