/*
 * Declares the base of the rows that pair an episode's text with play controls. A subclass makes
 * the text view and the presenter, gives them to addViews() and describes their arrangement in
 * rowLayout(); models then arrive through applyModel(), and the layout is asked for through
 * cellLayout().
 */
#pragma once

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/SelfSizingCell.h"
#include "CorvinaStoreUI/Cells/ShelfUIKitCell.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"

namespace CorvinaKit::CorvinaStoreUI {

class EpisodeInfoView;
class PlayControlsPresenter;
class PlayControlsStackView;

// A row with the text of an episode and its play controls, as high as these need.
class EpisodeRowCell : public SelfSizingCell<UICollectionViewListCell>,
                       public TypedShelfUIKitCell<LegacyEpisodeLockup>,
                       public InteractionContextViewProviding {
 public:
  // Null until addViews() has run, as is playControlsView().
  const Ref<EpisodeInfoView>& episodeInfoView() const { return episodeInfoView_; }
  const Ref<PlayControlsStackView>& playControlsView() const { return playControlsView_; }

  void applyModel(const Ref<LegacyEpisodeLockup>& model) override;
  void prepareForReuse() override;
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::episodeRow; }

  UICollectionViewLayoutAttributes preferredLayoutAttributesFitting(
      const UICollectionViewLayoutAttributes& attributes) override;

 protected:
  void addViews(Ref<EpisodeInfoView> episodeInfoView, Ref<PlayControlsPresenter> playControlsPresenter,
                NSDirectionalEdgeInsets tapArea);
  // Final, so that a subclass cannot skip the check for missing views; it gives rowLayout()
  // instead. Empty as long as there is no episodeInfoView_.
  std::optional<CellLayout> cellLayout() final;
  virtual CellLayout rowLayout() = 0;  // called once the views are made
  const Ref<PlayControlsPresenter>& playControlsPresenter() const { return playControlsPresenter_; }

 private:
  Ref<EpisodeInfoView> episodeInfoView_{};
  // The same one that playControlsView_ was made with; applyModel() configures it and leaves the
  // stack view alone.
  Ref<PlayControlsPresenter> playControlsPresenter_{};
  Ref<PlayControlsStackView> playControlsView_{};
};

}
