// What has changed on the screen from one frame to the next.
#pragma once

#include <optional>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"

class FrameLayers;

struct FrameChanges {  // in whole pixels
  struct Move {  // of what was scrolled: its pixels are there already
    CGRect within{};
    int right = 0, down = 0;
  };
  std::optional<Move> move{};  // comes first
  std::vector<CGRect> places{};  // to be painted; they don't overlap
};

// The new layers learn from the old ones what paints. Nobody has to say which places have changed.
FrameChanges changes(const FrameLayers& from, FrameLayers& to);
