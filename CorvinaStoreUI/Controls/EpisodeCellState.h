#pragma once

#include <cstdint>

namespace CorvinaStoreUI {

enum class EpisodeCellState : std::uint8_t { regular, selected, hovering };  // for which a control in the cell is drawn

}
