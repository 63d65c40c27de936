// How far an episode was played, reduced to what rows tell in words.
#pragma once

#include <optional>
#include <variant>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Date.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace CorvinaFoundation {
struct EpisodePlayState;
}

namespace CorvinaStoreUI {

struct PlayState {
  struct Partial {
    double progress = 0, remaining = 0;  // a fraction, and seconds; neither is clamped
    bool operator==(const Partial&) const = default;
  };
  struct Played {
    std::optional<Date> at{};
    bool downloadWillBeRemoved = false;
    bool operator==(const Played&) const = default;
  };
  struct Undefined {  // before anything is known
    bool operator==(const Undefined&) const = default;
  };
  struct Unplayed {
    bool operator==(const Unplayed&) const = default;
  };
  std::variant<Partial, Played, Undefined, Unplayed> value = Undefined{};
  bool operator==(const PlayState&) const = default;

  static PlayState from(const EpisodePlayState& state, const PlayState& previous);  // which stays while it prepares
};

}

}
