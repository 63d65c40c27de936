/*
 * Reduces an episode's playback state to the value rows display. Started and Current become a
 * fraction and the seconds left, while a state that can't be judged yet keeps the previous value.
 */
#include "CorvinaStoreUI/Playback/PlayState.h"

#include "AppFamily/CorvinaFoundation/EpisodeStates.h"

namespace CorvinaKit::CorvinaStoreUI {

PlayState PlayState::from(const EpisodePlayState& state, const PlayState& previous) {
  const auto partial = [&](const auto& playing) -> PlayState {
    // A duration of 0 allows no fraction, so the last known value stays.
    if (playing.duration == 0) return previous;
    const auto progress = playing.duration > 0 ? playing.position / playing.duration : 0;
    return {Partial{progress, playing.duration - playing.position}};
  };
  // The last handler catches each remaining state as Unplayed.
  return match<PlayState>(
      state.value, [&](const EpisodePlayState::Preparing&) { return previous; },
      [&](const EpisodePlayState::Started& started) { return partial(started); },
      [&](const EpisodePlayState::Current& current) { return partial(current); },
      [](const EpisodePlayState::Played& played) {
        return PlayState{Played{played.date, played.downloadWillBeRemoved}};
      },
      [](const auto&) { return PlayState{Unplayed{}}; });
}

}
