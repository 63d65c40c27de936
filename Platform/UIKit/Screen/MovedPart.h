// A part of the screen that has moved as a whole since the last frame: a page that scrolls, or one that slides, with
// all that it holds. Its pixels are moved; only what comes into sight is painted.
#pragma once

#include <cstddef>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

struct MovedPart {
  struct Layers {  // the one that moves, or in which all moves, and what it holds
    std::size_t begin = 0, end = 0;
    bool hold(std::size_t index) const { return index > begin && index < end; }
  };
  Layers before{}, now{};  // in the last frame, and in this one
  CGRect placeBefore{}, place{};  // where nothing shines through but one plain colour, in whole pixels
  int right = 0, down = 0;  // how far its pixels move
  bool hidesAllBelow = false;  // there; else that colour lies below it, and stays

  CGRect moved(const CGRect& pixels) const;  // where they are now, as far as they belong to it
};

// Pixels of the screen that are taken from another place on it.
struct PixelMove {
  CGRect to{};
  int right = 0, down = 0;
  CGRect from() const { return to.offsetBy(-right, -down); }
};

// For parts from the lowest to the uppermost, one after the other: none takes what another has overwritten.
std::vector<PixelMove> movesOf(const std::vector<MovedPart>& parts);

}
