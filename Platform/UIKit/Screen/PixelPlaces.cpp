/*
 * Calculates with lists of rectangles in whole pixels: cuts them, keeps them apart, and joins them
 * into fewer ones for painting. Joining takes the blocks that are touched first, each of them
 * whole, and then adds what is left of the places beside them. Its result may still overlap, while
 * addApart keeps a list without overlaps.
 */
#include "Platform/UIKit/Screen/PixelPlaces.h"

#include <algorithm>
#include <cstddef>
#include <iterator>

namespace CorvinaKit {

namespace {

class JoinedPlaces {
 public:
  explicit JoinedPlaces(const std::vector<CGRect>& blocks) : blocks_(blocks) {}

  std::vector<CGRect> of(const std::vector<CGRect>& places) {
    for (const auto& block : blocks_)
      if (std::ranges::any_of(places, [&](const CGRect& place) { return placesOverlap(place, block); }))
        add(withWhatItCuts(block));
    // A copy, because add changes the list while the places are still being cut by it.
    const auto withBlocks = joined_;
    for (const auto& place : places) {
      std::vector<CGRect> parts{place};
      for (const auto& block : withBlocks) parts = placesWithout(block, parts);
      for (const auto& part : parts) add(part);
    }
    return joined_;
  }

 private:
  CGRect withWhatItCuts(CGRect place) const {
    // Grows until nothing changes, as each block that is taken in may make the place cut another.
    for (auto before = CGRect::null(); before != place;) {
      before = place;
      for (const auto& block : blocks_)
        if (placesOverlap(block, place)) place = place.united(block);
    }
    return place;
  }

  // Two places cost less as one if the way through all layers costs more than the pixels between them.
  void add(CGRect place) {
    if (std::ranges::any_of(joined_, [&](const CGRect& each) { return covers(each, place); })) return;
    constexpr CGFloat wayThroughAllLayers = 60'000;  // in pixels that could be painted meanwhile
    for (std::size_t i = 0; i < joined_.size();) {
      // Two places of 100 x 100 with a gap of 100 between them become one, as 30,000 is less than
      // 20,000 + 60,000. If one begins 400 further right and 400 further down than the other,
      // 250,000 is more than 80,000, and they stay two.
      const auto both = withWhatItCuts(place.united(joined_[i]));
      if (areaOf(both) > areaOf(place) + areaOf(joined_[i]) + wayThroughAllLayers) {
        ++i;
      } else {
        place = both;
        joined_.erase(joined_.begin() + std::ptrdiff_t(i));
        // The place has grown, so it may now pay to join one that was passed over before.
        i = 0;
      }
    }
    joined_.push_back(place);
  }

  const std::vector<CGRect>& blocks_;
  std::vector<CGRect> joined_{};
};

}

CGFloat areaOf(const CGRect& place) { return place.isEmpty() ? 0 : place.width() * place.height(); }

// Strict, so places that only share an edge don't overlap, and an empty one overlaps nothing.
bool placesOverlap(const CGRect& a, const CGRect& b) {
  return std::max(a.minX(), b.minX()) < std::min(a.maxX(), b.maxX()) &&
         std::max(a.minY(), b.minY()) < std::min(a.maxY(), b.maxY());
}

bool covers(const CGRect& outer, const CGRect& inner) {
  return outer.minX() <= inner.minX() && outer.minY() <= inner.minY() && outer.maxX() >= inner.maxX() &&
         outer.maxY() >= inner.maxY();
}

std::vector<CGRect> placesWithout(const CGRect& block, const std::vector<CGRect>& places) {
  std::vector<CGRect> rest;
  for (const auto& place : places) {
    if (!placesOverlap(place, block)) {
      rest.push_back(place);
      continue;
    }
    const auto cut = place.intersection(block);
    // The strips above and below take the whole width, those at the sides only the height of the
    // cut, so no two overlap. A block of 20 x 20 at (40, 40) in a place of 100 x 100 leaves 100 x
    // 40 twice and 40 x 20 twice: 9,600 of 10,000 pixels.
    const CGRect parts[] = {{place.minX(), place.minY(), place.width(), cut.minY() - place.minY()},
                            {place.minX(), cut.maxY(), place.width(), place.maxY() - cut.maxY()},
                            {place.minX(), cut.minY(), cut.minX() - place.minX(), cut.height()},
                            {cut.maxX(), cut.minY(), place.maxX() - cut.maxX(), cut.height()}};
    std::ranges::copy_if(parts, std::back_inserter(rest), [](const CGRect& part) { return !part.isEmpty(); });
  }
  return rest;
}

std::vector<CGRect> placesWithin(const CGRect& frame, const std::vector<CGRect>& places) {
  std::vector<CGRect> inside;
  for (const auto& place : places)
    if (placesOverlap(place, frame)) inside.push_back(place.intersection(frame));
  return inside;
}

void addApart(CGRect place, std::vector<CGRect>& places) {
  if (place.isEmpty()) return;
  for (std::size_t i = 0; i < places.size();) {
    if (placesOverlap(places[i], place)) {
      place = place.united(places[i]);
      places.erase(places.begin() + std::ptrdiff_t(i));
      // The joined place may reach some that were passed before.
      i = 0;
    } else {
      ++i;
    }
  }
  places.push_back(place);
}

std::vector<CGRect> joinedForPainting(const std::vector<CGRect>& places, const std::vector<CGRect>& blocks) {
  return JoinedPlaces(blocks).of(places);
}

}
