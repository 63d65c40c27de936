/*
 * Runs the conversion over a table of states, each from the same previous value.
 */
#include "CorvinaStoreUI/Playback/PlayState.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/EpisodeStates.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using State = EpisodePlayState;

TEST(PlayState, tellsWhatRowsSay) {
  // Equals no computed result in the table, so a case that expects it proves the old value was
  // kept.
  const PlayState before{PlayState::Partial{0.5, 10}};
  // Current at 130 of 120 expects a fraction above 1 and -10 seconds, which pins down that nothing
  // is clamped.
  const std::pair<State, PlayState> cases[] = {{{State::Preparing{1, 2}}, before},
                                               {{State::Started{30, 120}}, {PlayState::Partial{0.25, 90}}},
                                               {{State::Started{30, 0}}, before},
                                               {{State::Current{130, 120}}, {PlayState::Partial{130.0 / 120, -10}}},
                                               {{State::Played{{}, true}}, {PlayState::Played{{}, true}}},
                                               {{State::NotStarted{}}, {PlayState::Unplayed{}}},
                                               {{State::Unknown{}}, {PlayState::Unplayed{}}}};
  for (const auto& [state, expected] : cases) EXPECT_EQ(PlayState::from(state, before), expected);
}

}
}
