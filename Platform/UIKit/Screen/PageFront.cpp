/*
 * Finds the layers that stay in front of a moving page, and the places they paint there. The page
 * is measured from all moved parts and widened for blocks, then the first layer in front is looked
 * up, and the later layers that paint are gathered into places that don't overlap. At last the
 * result is compared with the front of the last frame. There must be at least one moved part,
 * since the uppermost decides how the front is found.
 */
#include "Platform/UIKit/Screen/PageFront.h"

#include <algorithm>

#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/LayerChanges.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

namespace {

CGRect placeOf(const FrameLayer& layer) { return layer.isIndivisible() ? layer.block() : layer.visible.integral(); }

// A page that scrolls itself holds the indicator, in front of all else.
std::size_t firstInFront(const LayerChanges& changes, const FrameLayers& layers) {
  const auto& page = changes.parts.back().now;
  if (changes.parts.back().hidesAllBelow) {
    auto first = page.end;
    for (auto index = first; index < layers.size(); ++index)  // another page has just begun to come in
      if (layers[index].isMoving && layers[index].isHeldOnScreenItself &&
          2 * areaOf(layers[index].box) > areaOf(layers[page.begin].box))
        first = layers[index].end;
    return first;
  }
  std::vector<std::size_t> held;
  // Steps from one layer to its next sibling, as `end` lies behind all that a layer holds.
  for (auto inside = page.begin + 1; inside < page.end; inside = layers[inside].end) held.push_back(inside);
  const auto staysInPlace = [&](std::size_t layer) {
    return changes.before[layer] != FrameLayers::none && changes.isChanged[layer] && layers[layer].end == layer + 1;
  };
  auto first = page.end;
  // Goes from the uppermost down and ends at the first that doesn't fit, because the front has to
  // be one unbroken run of layers.
  for (; !held.empty() && staysInPlace(held.back()); held.pop_back()) first = held.back();
  return first;
}

}

std::optional<PageFront> PageFront::of(const LayerChanges& changes, const FrameLayers& layers,
                                       const std::vector<CGRect>& blocks, const std::optional<PageFront>& last) {
  auto page = CGRect::null();
  for (const auto& part : changes.parts) page = page.united(part.placeBefore).united(part.place);
  const auto sticksOut = [&](const CGRect& block) { return placesOverlap(block, page) && !covers(page, block); };
  // A page that has grown may cut further blocks, so each search starts anew.
  if (changes.parts.back().hidesAllBelow)
    for (auto block = blocks.begin(); (block = std::ranges::find_if(blocks, sticksOut)) != blocks.end();)
      page = page.united(*block);
  if (std::ranges::any_of(blocks, sticksOut)) return std::nullopt;

  PageFront front{.first = firstInFront(changes, layers), .page = page};
  if (front.first >= layers.size()) return std::nullopt;
  for (auto index = front.first; index < layers.size(); ++index)
    if (layers[index].paints()) addApart(placeOf(layers[index]).intersection(page), front.places);
  if (!last || last->page != page) return front;
  // The pixels kept behind the front are right only if it begins with the same layer, and no layer
  // that is now behind it was part of it before.
  const auto found = changes.before[front.first];
  const auto isBefore = [&](std::size_t other) { return other == FrameLayers::none || other < found; };
  front.hasStayed = found == last->first &&
                    std::all_of(changes.before.begin(), changes.before.begin() + std::ptrdiff_t(front.first), isBefore);
  return front;
}

}
