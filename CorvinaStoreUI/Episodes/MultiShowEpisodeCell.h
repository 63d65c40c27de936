#pragma once

#include <optional>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCellWithArtwork.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Shelves/ShelfCellHeight.h"
#include "CorvinaStoreUI/Shelves/ShelfCellListSeparatorMode.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaStoreUI {

class EpisodeInfoView;
class LegacyCachingArtworkView;
class PlayControlsPresenter;
class PlayControlsStackView;
struct ShelfGridRowSpacing;

// An episode of any show: artwork, its text, and the play controls below that. A row of a list, or an item of a grid.
class MultiShowEpisodeCell : public UICollectionViewListCell,
                             public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                             public LegacyCellWithArtworkView,
                             public InteractionContextViewProviding {
 public:
  using Presentation = ModernShelf::ItemPresentation;
  static bool usesListLayout(const Presentation& of, const UITraitCollection& traits);
  static ShelfCellHeight cellHeight(const Presentation& of, const UITraitCollection& traits);
  static constexpr ShelfCellListSeparatorMode listSeparatorMode{};
  static ShelfGridRowSpacing rowSpacing(const Presentation& of, const UITraitCollection& traits);
  static constexpr bool showsRowSeparators = true;

  const Ref<EpisodeInfoView>& episodeInfoView() const { return episodeInfoView_; }
  const Ref<PlayControlsStackView>& playControlsView() const { return playControlsView_; }

  void configure(const Presentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyShelfAttributes(const ShelfAttributes& shelfAttributes) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;

  Ref<ArtworkView> artworkView() const override;
  CGSize preferredArtworkSize() const override;
  ContentMode contentMode(const ArtworkCrop& crop) const override;
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::episodeRow; }

  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;
  void layoutMarginsDidChange() override;
  void layoutSubviews() override;

 protected:
  virtual CGFloat spaceBesideText() const { return 0; }  // that something else takes of the content's trailing edge

 private:
  void setUpViews(const Ref<BaseObjectGraph>& objectGraph);
  CGFloat placeSubviews();  // answers the height that they need

  bool isListRow_ = false;
  CGFloat extraTrailingPadding_ = 0;
  Ref<LegacyCachingArtworkView> artworkView_{};
  Ref<EpisodeInfoView> episodeInfoView_{};
  Ref<PlayControlsPresenter> playControlsPresenter_{};
  Ref<PlayControlsStackView> playControlsView_{};
};

}
