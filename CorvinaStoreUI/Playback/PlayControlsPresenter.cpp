/*
 * Turns an episode into what its row shows and does. configure works out the action, hands the
 * episode to the view, and then follows the media type and the play state; changes in either lead
 * to updatePlayButtonState, which tells the view and the delegate. Hovering and selection of the
 * superview are kept by the badges' presenter and read back from it for the theme. The view has to
 * be attached before configure, since attaching arranges it but does not hand it an episode that
 * was set earlier.
 */
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"

#include <utility>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Playback/EpisodeStateControlsPresenter.h"
#include "CorvinaStoreUI/Playback/PlayControlsStackView.h"

namespace CorvinaKit::CorvinaStoreUI {

void PlayControlsPresenter::init(PlayControlsStyle style, const PlayControlsIconsSet& iconsSet,
                                 Ref<BaseObjectGraph> graph) {
  style_ = style;
  iconsSet_ = iconsSet;
  graph_ = std::move(graph);
  const bool badgesMove = style == PlayControlsStyle::full || style == PlayControlsStyle::oldFull;
  badges_ = make<EpisodeStateControlsPresenter>(
      badgesMove ? EpisodeStateControlsLayoutType::flexible : EpisodeStateControlsLayoutType::static_, graph_);
}

void PlayControlsPresenter::setPlayControlsView(Weak<PlayControlsStackView> view) {
  view_ = std::move(view);
  // The view is arranged from the style and graph that init stored, so init comes first.
  if (const auto row = view_.lock()) row->setUp(style_, graph_);
}

// The episode

void PlayControlsPresenter::configure(Ref<LegacyEpisodeLockup> episode) {
  episode_ = std::move(episode);
  // Comes before the view's apply, which hides the old button when there is no action.
  updatePlayPauseAction();
  if (const auto view = view_.lock()) view->apply(*episode_);
  updateMediaType();
  observePlaybackStatus();
  badges_->configure(episode_);
}

void PlayControlsPresenter::updatePlayPauseAction() {
  const auto action = episode_->playAction();
  // A model carries the action to run, and a FlowAction is run itself. Anything else, null
  // included, leaves no action and is logged.
  if (const auto model = as<PlayEpisodeActionModel>(action)) {
    playPauseAction_ = model->action();
  } else {
    playPauseAction_ = as<FlowAction>(action);
  }
  if (!playPauseAction_)
    MCRLog("We don't know how to handle this type of playAction " + describe(action), LogType::error);
}

void PlayControlsPresenter::updateMediaType() {
  const auto mediaType = episode_->mediaType();
  // Stores the new type and stops if it is the old one, so a reused row is updated only when the
  // type changes.
  if (std::exchange(mediaType_, mediaType) == mediaType) return;
  updatePlayButtonState();
  if (const auto view = view_.lock()) view->showOpenDocumentLabel(mediaType_ == EpisodeMediaType::document);
}

void PlayControlsPresenter::observePlaybackStatus() {
  // Lets go of the previous episode's presenter before the new one is looked at, also when the new
  // one has no identifier.
  playbackStatusPresenter_ = nullptr;
  const auto identifier = episodeStateIdentifier(*episode_);
  if (!identifier) {
    MCRLog("We can't establish the play status of LegacyEpisodeLockup " + episode_->description(), LogType::error);
    // An empty state, or the button would go on showing pause for the previous episode.
    return playStateDidChange({});
  }
  playbackStatusPresenter_ =
      make<PlaybackStatusPresenter>(*identifier, graph_->inject<EpisodeStateController<EpisodePlayState>>());
  playbackStatusPresenter_->setView(weak(this));
}

void PlayControlsPresenter::playStateDidChange(const EpisodePlayState& state) {
  const bool isPlaying = state.isEpisodePlaying();
  if (std::exchange(isPlaying_, isPlaying) != isPlaying) updatePlayButtonState();
}

PlayButtonState PlayControlsPresenter::playButtonState() const {
  // The media type wins: a document shows its own state even while isPlaying_ is true.
  if (mediaType_ == EpisodeMediaType::document) return PlayButtonState::document;
  return isPlaying_ ? PlayButtonState::pause : PlayButtonState::play;
}

void PlayControlsPresenter::updatePlayButtonState() {
  if (const auto view = view_.lock()) view->updatePlayButton(playButtonState(), isHoveringOverPlayButton_);
  if (const auto delegate = delegate_.lock()) delegate->playControlsPresenterDidUpdate(*this, playButtonState());
}

// Its row

void PlayControlsPresenter::setHoveringOverPlayButton(bool isHovering) {
  isHoveringOverPlayButton_ = isHovering;
  updatePlayButtonState();
}
bool PlayControlsPresenter::isHoveringOverSuperview() const { return badges_->isHoveringOverSuperview(); }
void PlayControlsPresenter::setHoveringOverSuperview(bool isHovering) {
  badges_->setHoveringOverSuperview(isHovering);
  // Follows the change in the badges, because the theme is taken from their cell state.
  updateTheme();
}
bool PlayControlsPresenter::isSuperviewSelected() const { return badges_->isSuperviewSelected(); }
void PlayControlsPresenter::setSuperviewSelected(bool isSelected) {
  badges_->setSuperviewSelected(isSelected);
  updateTheme();
}

void PlayControlsPresenter::updateTheme() {
  if (const auto view = view_.lock()) view->updatePlaybackStatusTheme(badges_->cellState(), style_);
}

}
