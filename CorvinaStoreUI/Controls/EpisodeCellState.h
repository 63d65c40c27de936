// How an episode's row looks, for the controls in it: each has its colours for the selected row and the one under the
// pointer.
#pragma once

#include <cstdint>

namespace CorvinaKit::CorvinaStoreUI {

enum class EpisodeCellState : std::uint8_t { regular, selected, hovering };

}
