#include "Platform/UIKit/Screen/KeptFades.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

// What is kept of it and still looks the same.
std::vector<KeptFades::Part> KeptFades::partsFor(const LayerFade& fade, const CALayer* layer,
                                                 const std::vector<CGRect>& changed) const {
  std::vector<Part> valid;
  const auto kept = std::ranges::find(kept_, layer, &Kept::layer);
  if (kept == kept_.end() || fade.isNew) return valid;
  for (const auto& part : kept->parts) {
    const auto now = part.place.offsetBy(fade.right, fade.down);
    auto same = placesWithin(now, fade.places);
    for (const auto& each : changed) same = placesWithout(each, same);
    for (const auto& place : same)
      valid.push_back({.place = place,
                       .start = {part.start.x + place.minX() - now.minX(), part.start.y + place.minY() - now.minY()},
                       .without = part.without,
                       .with = part.with});
  }
  return valid;
}

void KeptFades::forget(const std::vector<CGRect>& places) {
  for (auto& each : kept_)
    std::erase_if(each.parts, [&](const Part& part) {
      return std::ranges::any_of(places, [&](const CGRect& place) { return placesOverlap(place, part.place); });
    });
}

void KeptFades::paint(CGContext& picture, const FrameChanges& changes, const FrameLayers& layers, const Paint& paint) {
  std::vector<Kept> fades;
  std::vector<std::vector<CGRect>> missing;
  std::vector<CGRect> without, with = changes.places, uneven;
  for (const auto& fade : changes.fades) {
    const auto& layer = layers[fade.layer];
    fades.push_back({layer.layer, partsFor(fade, layer.layer, changes.places)});
    auto& places = missing.emplace_back(fade.places);
    for (const auto& part : fades.back().parts) places = placesWithout(part.place, places);
    for (const auto& place : fade.places) with = placesWithout(place, with);
    uneven.insert(uneven.end(), fade.uneven.begin(), fade.uneven.end());
    if (layer.opacity >= 1) continue;
    for (const auto& place : places) {
      const auto outdated = fade.isNew ? placesWithin(place, changes.places) : std::vector{place};
      without.insert(without.end(), outdated.begin(), outdated.end());
    }
  }
  for (const auto& places : missing) with.insert(with.end(), places.begin(), places.end());

  paint(joinedForPainting(without, changes.blocks), 0);
  for (std::size_t i = 0; i < fades.size(); ++i)
    if (layers[changes.fades[i].layer].opacity < 1)
      for (const auto& place : missing[i]) fades[i].parts.push_back({.place = place, .without = picture.pixels(place)});
  paint(joinedForPainting(with, changes.blocks), 1);
  for (std::size_t i = 0; i < fades.size(); ++i)
    for (auto& part : fades[i].parts) {
      if (!part.with) part.with = picture.pixels(part.place);
      picture.mixPixels(part.place, *part.without, *part.with, layers[changes.fades[i].layer].opacity, part.start);
    }
  paint(joinedForPainting(uneven, changes.blocks), std::nullopt);
  kept_ = std::move(fades);
}

}
