// What stays in place in front of a page that scrolls: bars, the scroll indicator, floating buttons. It is taken off
// before the pixels of the page move, and painted on top again.
#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class FrameLayers;
struct LayerChanges;

struct PageFront {
  // None if there is nothing, or if it can't be painted apart from what lies beside the page.
  static std::optional<PageFront> of(const LayerChanges& changes, const FrameLayers& layers,
                                     const std::vector<CGRect>& blocks, const std::optional<PageFront>& last);

  std::size_t first = 0;  // of its layers. All that are painted later belong to it.
  CGRect page{};
  std::vector<CGRect> places{};  // where it paints on the page; no two overlap
  bool hasStayed = false;  // since the last frame: what lies behind it is known from there
};

}
