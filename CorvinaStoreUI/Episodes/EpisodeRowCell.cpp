/*
 * Holds what the episode rows share: a subclass hands its views to addViews(), after which
 * applyModel() passes each episode to the text view and to the presenter of the play controls. The
 * layout comes from the subclass through rowLayout(), which cellLayout() asks only when the views
 * exist.
 */
#include "CorvinaStoreUI/Episodes/EpisodeRowCell.h"

#include <utility>

#include "CorvinaStoreUI/Episodes/EpisodeInfoView.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

void EpisodeRowCell::addViews(Ref<EpisodeInfoView> episodeInfoView, Ref<PlayControlsPresenter> playControlsPresenter,
                              NSDirectionalEdgeInsets tapArea) {
  episodeInfoView_ = std::move(episodeInfoView);
  playControlsPresenter_ = std::move(playControlsPresenter);
  // Uses the member, since the parameter has been moved from by now.
  playControlsView_ = make<PlayControlsStackView>(playControlsPresenter_, tapArea);
  contentView()->addSubview(episodeInfoView_);
  contentView()->addSubview(playControlsView_);
}

void EpisodeRowCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  // There is no null check here: addViews() has to come first.
  episodeInfoView_->apply(model);
  playControlsPresenter_->configure(model);
  setNeedsLayout();
}

void EpisodeRowCell::prepareForReuse() {
  UICollectionViewListCell::prepareForReuse();
  // Reuse may be asked of a cell that has no views yet.
  if (episodeInfoView_) episodeInfoView_->prepareForReuse();
}

UICollectionViewLayoutAttributes EpisodeRowCell::preferredLayoutAttributesFitting(
    const UICollectionViewLayoutAttributes& attributes) {
  if (!episodeInfoView_)
    MCRLog(
        "It is an error to not have a layoutArea at this point and will definitelly lead to wrong layout and other "
        "problems.",
        LogType::error);
  return SelfSizingCell::preferredLayoutAttributesFitting(attributes);
}

std::optional<CellLayout> EpisodeRowCell::cellLayout() {
  return episodeInfoView_ ? std::optional(rowLayout()) : std::nullopt;
}

}
