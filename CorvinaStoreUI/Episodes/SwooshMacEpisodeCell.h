/*
 * Declares a self-sizing collection view cell that joins an episode's artwork, text and ordinal
 * with two stacks of play controls. The presentation and the object graph come in through
 * configure, the episode itself through applyModel, and prepareForReuse stands between one episode
 * and the next. The bases for artwork, hovering and context menus ask this same cell for its views
 * and sizes through the overrides.
 */
#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/HoverableLegacyCellWithArtworkContainer.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeLabel;
class EpisodeInfoView;
class GradientView;
class LegacyArtworkWithPlaybackStatusView;
class PlayControlsPresenter;
class PlayControlsStackView;

// An episode in a sideways shelf of the Mac, in charts with its place. The pointer brings the badges over the text.
class SwooshMacEpisodeCell : public SelfSizingCell<UICollectionViewCell>,
                             public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                             public LegacyCellWithArtworkView,
                             public HoverableLegacyCellWithArtworkContainer,
                             public InteractionContextViewProviding {
 public:
  using Presentation = ModernShelf::ItemPresentation;
  // Static, so a shelf can learn from the presentation and the traits how to size such cells
  // before one exists.
  static ShelfCell shelfCell(const ModernShelf::ItemPresentation& of, const UITraitCollection& traits);

  using SelfSizingCell::init;
  // This override alone would hide the other overloads of init; the using-declaration above keeps
  // them callable.
  void init(CGRect frame) override;
  // These accessors return references to the members, so copy the Ref to hold a view longer than
  // the cell lives.
  const Ref<EpisodeInfoView>& episodeInfoView() const { return episodeInfoView_; }
  const Ref<DynamicTypeLabel>& ordinalLabel() const { return ordinalLabel_; }
  const Ref<PlayControlsStackView>& progressView() const { return progressView_; }
  const Ref<PlayControlsStackView>& badgesView() const { return badgesView_; }

  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;
  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  ContentMode contentMode(const ArtworkCrop& crop) const override;
  Ref<ArtworkContainer> artworkContainer() const override { return artworkContainer_; }
  InteractionContext::View interactionContextView() const override;

  void setHovering(bool isHovering) override;

  void layoutSubviews() override;

 protected:
  std::optional<CellLayout> cellLayout() override;

 private:
  void placeBadges();

  // False until set, so a new cell counts as standing outside a chart.
  bool isInChart_ = false;
  Ref<LegacyArtworkWithPlaybackStatusView> artworkView_{};
  Ref<ArtworkContainer> artworkContainer_{};
  Ref<DynamicTypeLabel> ordinalLabel_{};
  Ref<EpisodeInfoView> episodeInfoView_{};
  Ref<PlayControlsPresenter> progressPresenter_{}, badgesPresenter_{};
  Ref<PlayControlsStackView> progressView_{}, badgesView_{};
  Ref<GradientView> badgesGradient_{};
};

}
