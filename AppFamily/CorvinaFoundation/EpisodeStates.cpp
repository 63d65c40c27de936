/*
 * Answers questions about play, download and show states by looking at which alternative the
 * variant holds, and hashes play states so that they can serve as keys in unordered containers.
 */
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"

#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaFoundation {

bool EpisodePlayState::isEpisodePlayed() const { return std::holds_alternative<Played>(value); }

// Without a current state the first test fails and nothing is dereferenced. A paused episode is
// current but doesn't count as playing.
bool EpisodePlayState::isEpisodePlaying() const { return current() && !current()->isPaused; }

bool EpisodePlayState::isPending() const { return std::holds_alternative<Preparing>(value); }

bool EpisodePlayState::isNotStarted() const { return std::holds_alternative<NotStarted>(value); }

bool EpisodeDownloadState::isDownloadingOrDownloaded() const {
  return std::holds_alternative<Downloading>(value) || isDownloadedEpisode();
}

bool EpisodeDownloadState::isDownloadedEpisode() const { return std::holds_alternative<Downloaded>(value); }

// Only the flag inside InLibrary counts, so a show in FollowPending isn't subscribed yet.
bool ShowState::isSubscribed() const {
  auto* library = std::get_if<InLibrary>(&value);
  return library && library->isFollowed;
}

}

std::size_t std::hash<CorvinaKit::CorvinaFoundation::EpisodePlayState>::operator()(
    const CorvinaKit::CorvinaFoundation::EpisodePlayState& state) const {
  using State = CorvinaKit::CorvinaFoundation::EpisodePlayState;
  const std::size_t content = CorvinaKit::match<std::size_t>(
      state.value, [](const State::Preparing& it) { return CorvinaKit::hashOf(it.position, it.duration); },
      [](const State::Started& it) { return CorvinaKit::hashOf(it.position, it.duration); },
      [](const State::Played& it) {
        // A missing date hashes like second 0 of 1970. The two then share a hash, which a hash
        // table allows.
        return CorvinaKit::hashOf(it.date ? it.date->secondsSince1970 : 0, it.downloadWillBeRemoved);
      },
      [](const State::Current& it) {
        return CorvinaKit::hashOf(it.position, it.duration, it.isPaused, it.isBuffering, it.isPlayingRemotely);
      },
      [](const auto&) { return 0; });
  // The index keeps apart alternatives with equal content, such as Preparing and Started at the
  // same position and duration. For those that gave 0 above it is the only difference.
  return CorvinaKit::hashOf(state.value.index(), content);
}
