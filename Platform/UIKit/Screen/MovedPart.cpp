/*
 * Works out which pixels of the last frame can be copied to new places, and in which order, so
 * that only the rest has to be painted.
 */
#include "Platform/UIKit/Screen/MovedPart.h"

#include <algorithm>
#include <iterator>

#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

CGRect MovedPart::moved(const CGRect& pixels) const {
  return pixels.intersection(placeBefore).offsetBy(right, down).intersection(place);
}

std::vector<PixelMove> movesOf(const std::vector<MovedPart>& parts) {
  std::vector<PixelMove> waiting, moves;
  for (std::size_t i = 0; i < parts.size(); ++i) {
    const auto& part = parts[i];
    std::vector<CGRect> places{part.moved(part.placeBefore)};
    for (auto above = i + 1; above < parts.size(); ++above) {
      places = placesWithout(parts[above].place, places);
      // A higher part lay over these pixels in the last frame, so a copy would bring that part's
      // picture along with them.
      places = placesWithout(parts[above].placeBefore.offsetBy(part.right, part.down), places);
    }
    for (const auto& place : places)
      if (!place.isEmpty()) waiting.push_back({place, part.right, part.down});
  }
  // Each round takes a move whose target no other waiting move still has to read from; a move may
  // overlap its own source.
  while (!waiting.empty()) {
    const auto isFree = [&](const PixelMove& move) {
      return std::ranges::none_of(
          waiting, [&](const PixelMove& other) { return &other != &move && placesOverlap(move.to, other.from()); });
    };
    const auto next = std::ranges::find_if(waiting, isFree);
    if (next == waiting.end()) break;  // what is left moves in a circle, and is painted
    moves.push_back(*next);
    waiting.erase(next);
  }
  return moves;
}

}
