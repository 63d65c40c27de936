#include "Platform/UIKit/Screen/KeptFades.h"

#include <algorithm>
#include <cstddef>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Screen/FrameLayers.h"

void KeptFades::addDifferences(const Covers& from, const Covers& to, std::vector<CGRect>& places) {
  for (const auto& [layer, place] : from) {
    std::vector<CGRect> rest{place};
    for (const auto& [other, covered] : to)
      if (other == layer) rest = placesWithout(covered, rest);
    places.insert(places.end(), rest.begin(), rest.end());
  }
}

std::vector<KeptFades::Part> KeptFades::partsFor(const FrameChanges::Fade& fade, const Kept& now,
                                                 const std::vector<CGRect>& places) const {
  const auto kept = std::ranges::find(kept_, now.layer, &Kept::layer);
  if (kept == kept_.end() || fade.isNew) return {};
  auto changed = places;
  auto covers = kept->covers;
  for (auto& each : covers) each.second = each.second.offsetBy(fade.right, fade.down);
  addDifferences(covers, now.covers, changed);
  addDifferences(now.covers, covers, changed);
  std::vector<Part> valid;
  for (const auto& part : kept->parts) {
    const auto today = part.place.offsetBy(fade.right, fade.down);
    auto same = placesWithin(fade.place, {today});
    for (const auto& each : changed) same = placesWithout(each, same);
    for (const auto& place : same)
      valid.push_back({place,
                       {part.start.x + place.minX() - today.minX(), part.start.y + place.minY() - today.minY()},
                       part.without,
                       part.with});
  }
  return valid;
}

void KeptFades::paint(CGContext& picture, const FrameChanges& changes, const FrameLayers& layers, const Paint& paint) {
  std::vector<Kept> fades;
  std::vector<CGRect> withoutThem, withThem = changes.places;
  std::vector<std::vector<CGRect>> missing;
  for (const auto& fade : changes.fades) {
    Kept now{.layer = layers[fade.layer].layer};
    for (const auto& each : fade.onTop) now.covers.emplace_back(layers[each.layer].layer, each.place);
    now.parts = partsFor(fade, now, changes.places);
    fades.push_back(std::move(now));
    auto& places = missing.emplace_back(std::vector{fade.place});
    for (const auto& part : fades.back().parts) places = placesWithout(part.place, places);
    withThem = placesWithout(fade.place, withThem);
    if (layers[fade.layer].opacity >= 1) continue;
    for (const auto& place : places) {
      auto outdated = fade.isNew ? placesWithin(place, changes.places) : std::vector{place};
      if (fade.isNew)
        for (const auto& each : fade.onTop)
          if (placesOverlap(place, each.place)) outdated.push_back(place.intersection(each.place));
      withoutThem.insert(withoutThem.end(), outdated.begin(), outdated.end());
    }
  }
  for (const auto& places : missing) withThem.insert(withThem.end(), places.begin(), places.end());

  if (!withoutThem.empty()) paint(joinedForPainting(withoutThem, changes.blocks), 0);
  for (std::size_t i = 0; i < fades.size(); ++i)
    if (layers[changes.fades[i].layer].opacity < 1)
      for (const auto& place : missing[i]) fades[i].parts.push_back({.place = place, .without = picture.pixels(place)});
  paint(joinedForPainting(withThem, changes.blocks), 1);
  for (std::size_t i = 0; i < fades.size(); ++i) {
    const auto opacity = layers[changes.fades[i].layer].opacity;
    for (auto& part : fades[i].parts) {
      if (!part.with) part.with = picture.pixels(part.place);
      picture.mixPixels(part.place, *part.without, *part.with, opacity, part.start);
    }
  }
  kept_ = std::move(fades);
}
