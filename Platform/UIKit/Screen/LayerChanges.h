// Which layers look different than in the last frame: by themselves, or because of what they lie in. Nobody has to say
// what has changed.
#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/ScrolledPage.h"

namespace CorvinaKit {

struct LayerChanges {
  // The new layers learn from the old ones what paints.
  static LayerChanges between(const FrameLayers& before, FrameLayers& now);

  std::optional<ScrolledPage> page{};  // what it holds only counts as changed if it hasn't moved along
  std::vector<std::size_t> before{};  // for each layer: its index in the last frame, or none
  std::vector<bool> isChanged{};  // for each layer
  std::vector<bool> isOutdated{};  // for each layer of the last frame: its pixels must go
  std::vector<std::size_t> fading{};  // layers that only become more or less opaque. They don't count as changed.
};

}
