// A page that has scrolled since the last frame. Its pixels are moved; only what comes into sight is painted.
#pragma once

#include <cstddef>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

struct ScrolledPage {
  struct Layers {  // the one that cuts the page to its place, and what it holds
    std::size_t begin = 0, end = 0;
    bool hold(std::size_t index) const { return index > begin && index < end; }
  };
  Layers before{}, now{};  // in the last frame, and in this one
  CGRect place{};
  int right = 0, down = 0;  // how far its pixels move

  CGRect moved(const CGRect& pixels) const;  // where they are now, as far as they are seen
  std::vector<CGRect> comesIntoSight() const;
};

}
