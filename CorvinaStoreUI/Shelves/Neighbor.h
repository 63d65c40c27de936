#pragma once

#include <cstdint>

namespace CorvinaStoreUI {

enum class Neighbor : std::uint8_t { above, me, below };  // of a row
enum class NeighborBackgroundState : std::uint8_t {
  selected,
  hovered
};  // why it has a background, which may join ours

}
