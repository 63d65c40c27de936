/*
 * Turns play states into a style and a progress, and these into an overlay on the artwork. follow
 * and setPlayState only store values; the overlay is made, replaced or removed in layOut, so a new
 * state shows after the next layout.
 */
#include "CorvinaStoreUI/Artwork/ArtworkPlaybackStatus.h"

#include <utility>

#include "CorvinaStoreUI/Artwork/PlaybackStatusOverlays.h"

namespace CorvinaKit::CorvinaStoreUI {

void ArtworkPlaybackStatus::follow(const std::optional<EpisodeStateIdentifier>& episode,
                                   Weak<PlaybackStatusViewProtocol> artworkView) {
  playState_ = {};
  set(Style::none, 0);  // no longer that of another episode
  presenter_ = followPlayState(episode, std::move(artworkView));
}

void ArtworkPlaybackStatus::setPlayState(const EpisodePlayState& state) {
  playState_ = state;
  const auto setPart = [this](const auto& playing) {
    // A position of 30 in 120 gives a bar at 0.25, and 120 in 120 a checkmark. At position 0, or
    // with no duration, there is no overlay.
    const auto part = playing.duration > 0 ? float(playing.position / playing.duration) : 0;
    if (!(part > 0)) return set(Style::none, 0);
    if (part >= 1) return set(Style::checkmark, 1);
    set(Style::progressBar, part);
  };
  match<void>(
      state.value, [&](const EpisodePlayState::Started& started) { setPart(started); },
      [&](const EpisodePlayState::Current& current) { setPart(current); },
      [&](const EpisodePlayState::Played&) { set(Style::checkmark, 1); },
      [&](const auto&) { set(Style::none, progress_); });
}

void ArtworkPlaybackStatus::set(Style style, float progress) {
  style_ = style;
  progress_ = progress;
}

void ArtworkPlaybackStatus::setHidden(bool isHidden) {
  isHidden_ = isHidden;
  if (overlay_) overlay_->setAlpha(isHidden ? 0 : 1);
}

void ArtworkPlaybackStatus::layOut(UIView& artworkView, const MakeOverlay& makeOverlay) {
  // An overlay serves one style only. Clearing the member as it is removed lets the code below
  // make one for the new style.
  if (overlay_ && overlay_->progressStyle() != style_) std::exchange(overlay_, nullptr)->removeFromSuperview();
  if (style_ == Style::none) return;
  if (!overlay_) {
    overlay_ = makeOverlay(style_);
    overlay_->setAlpha(isHidden_ ? 0 : 1);
    artworkView.addSubview(overlay_);
  }
  overlay_->setCornerRadius(artworkView.cornerRadius(), artworkView.cornerCurve());
  overlay_->setFrame(artworkView.bounds());
  overlay_->setProgress(progress_);
  overlay_->setPlaying(playState_.isEpisodePlaying());
}

}
