/*
 * Answers questions about layers and places from one list of moved parts, which has to be ordered
 * from the lowest to the uppermost. Layers are looked up by their index in the frame that the
 * caller names, and places are cut down by what the parts cover. The list is only referred to, so
 * it must outlive the object.
 */
#include "Platform/UIKit/Screen/MovedParts.h"

#include <algorithm>

#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

namespace {

std::vector<CGRect> inPixels(const CGRect& place) {
  return place.isEmpty() ? std::vector<CGRect>() : std::vector{place.integral()};
}

}

// Gives the number of parts if none begins above the layer, and hiddenFrom then finds nothing.
std::size_t MovedParts::firstAbove(std::size_t layer, Frame frame) const {
  const auto isAbove = [&](const MovedPart& part) { return (part.*frame).begin > layer; };
  return std::size_t(std::ranges::find_if(parts_, isAbove) - parts_.begin());
}

const MovedPart* MovedParts::holding(std::size_t layer, Frame frame) const {
  const auto holds = [&](const MovedPart& part) {
    // A part's own first layer counts only if it hides all below; else its colour stays, and just
    // what it holds moves along.
    return (part.*frame).hold(layer) || (part.hidesAllBelow && (part.*frame).begin == layer);
  };
  const auto found = std::ranges::find_if(parts_, holds);
  return found == parts_.end() ? nullptr : &*found;
}

std::vector<CGRect> MovedParts::hiddenFrom(std::size_t index) const {
  std::vector<CGRect> hidden;
  for (; index < parts_.size(); ++index)
    if (parts_[index].hidesAllBelow) hidden.push_back(parts_[index].place);
  return hidden;
}

std::vector<CGRect> MovedParts::seen(const CGRect& place, std::size_t firstAbove) const {
  auto places = inPixels(place);
  for (const auto& hidden : hiddenFrom(firstAbove)) places = placesWithout(hidden, places);
  return places;
}

std::vector<CGRect> MovedParts::beside(const CGRect& place) const {
  auto places = inPixels(place);
  for (const auto& part : parts_) places = placesWithout(part.place, places);
  return places;
}

}
