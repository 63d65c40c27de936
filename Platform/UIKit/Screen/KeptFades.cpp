/*
 * Shows fading layers by mixing kept pictures, so that they needn't be painted anew in each frame.
 * For a place of a fade there is a picture without the layer and one with it at full opacity, and
 * a third, `withOuter`, if it lies in another layer that fades. `partsFor` takes over from `kept_`
 * what is still valid. The rest is read from the canvas between passes that paint it at opacity 0
 * and then 1, so the order of the passes in `paint` matters.
 */
#include "Platform/UIKit/Screen/KeptFades.h"

#include <algorithm>
#include <cstddef>
#include <functional>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

// What is kept of it and still looks the same.
std::vector<KeptFades::Part> KeptFades::partsFor(const LayerFade& fade, const std::vector<CGRect>& changed) const {
  std::vector<Part> valid;
  const auto kept = std::ranges::find(kept_, fade.layer, &Kept::layer);
  if (kept == kept_.end() || fade.isNew) return valid;
  const auto isFit = [&](const Part& part) {
    // With an outer fade, `without` lacks the outer layer too, so pictures taken with one don't
    // fit a fade without one. The start must be zero there because the second step of `mix` passes
    // none. A layer that is gone only needs `without`.
    return fade.isGone || (fade.outer ? part.withOuter && part.start == CGPoint() : !part.withOuter);
  };
  for (const auto& part : kept->parts) {
    const auto now = part.place.offsetBy(fade.right, fade.down);
    auto same = placesWithin(now, fade.places);
    for (const auto& each : changed) same = placesWithout(each, same);
    // What remains shares the old pictures and only reads them further in. A part from x = 100
    // that moves right by 10 is now at 110; if 120 onwards is left of it, its start grows by 10.
    for (const auto& place : same)
      valid.push_back({.place = place,
                       .start = {part.start.x + place.minX() - now.minX(), part.start.y + place.minY() - now.minY()},
                       .without = part.without,
                       .withOuter = part.withOuter,
                       .with = part.with});
  }
  std::erase_if(valid, std::not_fn(isFit));
  return valid;
}

void KeptFades::forget(const std::vector<CGRect>& places) {
  for (auto& each : kept_)
    std::erase_if(each.parts, [&](const Part& part) {
      return std::ranges::any_of(places, [&](const CGRect& place) { return placesOverlap(place, part.place); });
    });
}

void KeptFades::paint(CGContext& picture, const FrameChanges& changes, Painter& painter) {
  std::vector<Kept> fades;
  std::vector<std::vector<CGRect>> missing;
  std::vector<CGRect> without, with = changes.places, uneven;
  const auto isMixed = [](const LayerFade& fade) { return (fade.opacity < 1 || fade.outer) && !fade.isGone; };
  for (const auto& fade : changes.fades) {
    fades.push_back({fade.layer, partsFor(fade, changes.places)});
    auto& places = missing.emplace_back(fade.places);
    for (const auto& part : fades.back().parts) places = placesWithout(part.place, places);
    // Changed places inside a fade aren't lost: `partsFor` has cut them out of the kept parts, so
    // they are among the missing ones.
    for (const auto& place : fade.places) with = placesWithout(place, with);
    uneven.insert(uneven.end(), fade.uneven.begin(), fade.uneven.end());
    if (!isMixed(fade)) continue;
    for (const auto& place : places) {
      const auto changed = placesWithin(place, changes.places);
      // The canvas still shows the last frame, which had no such layer if the fade is new. Then
      // only what else has changed must be painted without it.
      const auto outdated = fade.isNew ? changed : std::vector{place};
      without.insert(without.end(), outdated.begin(), outdated.end());
      fades.back().parts.push_back({.place = place});
      // This has to be read before the pass at opacity 0 paints over it.
      if (fade.wasOpaque && changed.empty()) fades.back().parts.back().with = picture.pixels(place);
    }
  }
  painter.paintPlaces(changes.joined(without), 0);

  for (std::size_t i = 0; i < fades.size(); ++i) {
    for (auto& part : fades[i].parts) {
      if (part.without) continue;
      part.without = picture.pixels(part.place);
      // `with` is either there already or will be painted over `without` in `complete`, so the
      // pass at opacity 1 can leave this place out.
      if (part.with || changes.fades[i].isOnTop) std::erase(missing[i], part.place);
    }
    with.insert(with.end(), missing[i].begin(), missing[i].end());
  }
  painter.paintPlaces(changes.joined(with), 1);

  // All pictures are completed before the first is mixed, as `complete` may read the canvas, which
  // must not show half opaque results yet.
  for (std::size_t i = 0; i < fades.size(); ++i)
    for (auto& part : fades[i].parts) complete(part, changes.fades[i], picture, painter);
  for (std::size_t i = 0; i < fades.size(); ++i)
    for (auto& part : fades[i].parts) mix(part, changes.fades[i], picture);
  painter.paintPlaces(changes.joined(uneven), std::nullopt);
  // Layers without a fade in this frame lose their pictures here.
  kept_ = std::move(fades);
}

void KeptFades::complete(Part& part, const LayerFade& fade, CGContext& picture, Painter& painter) {
  const auto pictureOver = [&](const CALayer& layer, const CALayer* leftOut) {
    picture.setPixels(part.place, *part.without);  // painting beside it may have changed some
    painter.paintOver(part.place, layer, leftOut);
    return picture.pixels(part.place);
  };
  if (fade.outer && !part.withOuter) part.withOuter = pictureOver(*fade.outer, fade.layer);
  if (part.with) return;
  part.with = fade.isOnTop ? pictureOver(fade.outer ? *fade.outer : *fade.layer, nullptr) : picture.pixels(part.place);
}

void KeptFades::mix(const Part& part, const LayerFade& fade, CGContext& picture) {
  // Both pictures are the same, so this puts back what lies behind the layer.
  if (fade.isGone) return picture.mixPixels(part.place, *part.without, *part.without, 0, part.start);
  picture.mixPixels(part.place, fade.outer ? *part.withOuter : *part.without, *part.with, fade.opacity, part.start);
  if (!fade.outer) return;
  const auto inside = picture.pixels(part.place);
  // `inside` was read at the place itself, so it begins at zero, as the parts with an outer layer
  // do.
  picture.mixPixels(part.place, *part.without, *inside, fade.outerOpacity);
}

}
