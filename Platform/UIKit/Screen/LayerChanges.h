// Which layers look different than in the last frame: by themselves, or because of what they lie in. Nobody has to say
// what has changed.
#pragma once

#include <cstddef>
#include <vector>

#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/MovedPart.h"

namespace CorvinaKit {

struct LayerChanges {
  // The new layers learn from the old ones what paints.
  static LayerChanges between(const FrameLayers& before, FrameLayers& now);

  // Either a page that scrolls, or those that slide, from the lowest to the uppermost. What they hold only counts as
  // changed if it hasn't moved along.
  std::vector<MovedPart> parts{};
  std::vector<std::size_t> before{};  // for each layer: its index in the last frame, or none
  std::vector<bool> isChanged{};  // for each layer
  std::vector<bool> isOutdated{};  // for each layer of the last frame: its pixels must go
  std::vector<std::size_t> fading{};  // layers that only become more or less opaque. They don't count as changed.
};

}
