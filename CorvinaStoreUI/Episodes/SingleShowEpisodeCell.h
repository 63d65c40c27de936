#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "CorvinaStoreUI/Shelves/ShelfCellListSeparatorMode.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaStoreUI {

class CachingArtworkView;
class EpisodeInfoView;
class PlayControlsPresenter;
class PlayControlsStackView;

// An episode on the page of its show: its text, artwork if it has its own, and the play controls below both.
class SingleShowEpisodeCell : public UICollectionViewListCell,
                              public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                              public InteractionContextViewProviding {
 public:
  static constexpr ShelfCellListSeparatorMode listSeparatorMode{};

  const Ref<EpisodeInfoView>& episodeInfoView() const { return episodeInfoView_; }
  const Ref<PlayControlsStackView>& playControlsView() const { return playControlsView_; }
  const Ref<CachingArtworkView>& artworkView() const { return artworkView_; }  // hidden without artwork

  void configure(const ModernShelf::ItemPresentation& presentation, const Ref<BaseObjectGraph>& objectGraph) override;
  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::episodeRow; }

  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;
  void subviewDidInvalidateIntrinsicContentSize(UIView& subview) override;
  void layoutMarginsDidChange() override;
  void layoutSubviews() override;

 private:
  CGFloat placeSubviews();  // answers the height that they need

  Ref<CachingArtworkView> artworkView_{};
  Ref<EpisodeInfoView> episodeInfoView_{};
  Ref<PlayControlsPresenter> playControlsPresenter_{};
  Ref<PlayControlsStackView> playControlsView_{};
};

}
