/*
 * Decides whether a layer's fade can be shown by mixing two pictures, and where. `of` starts from
 * what is seen of the layer, takes out the places where mixing would look wrong and gives up if
 * too little painting would be saved. Those places go to `uneven`, to be painted with the real
 * opacity.
 */
#include "Platform/UIKit/Screen/LayerFade.h"

#include <algorithm>

#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

namespace {

// As long as a layer fades, filters in it only mix with what else is in there. That looks the same as before and after
// if there is something opaque below them.
bool liesOnGround(std::size_t filter, std::size_t fading, const FrameLayers& layers) {
  // The caller only asks about filters behind `fading`, so this can't fall below it. With `fading`
  // at 4 and a filter at 9, a fading layer at 6 that ends at 8 is passed over, but one at 5 that
  // ends at 12 is taken.
  auto group = filter - 1;  // the innermost one around it that fades
  while (group > fading && !(layers[group].isFading && layers[group].end > filter)) --group;
  for (auto ground = group; ground < filter; ++ground)
    if (covers(layers[ground].hidingPlace(layers[group].opacityWithAllAbove), layers[filter].whole)) return true;
  return false;
}

}

std::optional<LayerFade> LayerFade::of(std::size_t layer, const FrameLayers& layers, std::size_t end,
                                       const std::vector<CGRect>& changed, const std::vector<CGRect>& hidden,
                                       const std::vector<CGRect>& uneven) {
  const auto& fading = layers[layer];
  const auto whole = fading.whole.integral();
  const auto seen = [&](const CGRect& place) {
    std::vector<CGRect> parts{place};
    for (const auto& each : hidden) parts = placesWithout(each, parts);
    return parts;
  };
  if (fading.isIndivisible()) return std::nullopt;

  LayerFade fade{.layer = fading.layer, .opacity = fading.opacity, .places = seen(whole)};
  for (const auto& place : uneven) addApart(place, fade.uneven);
  // This is measured before the uneven places are taken out, so they count as not saved.
  CGFloat area = 0;
  for (const auto& place : fade.places) area += areaOf(place);
  for (std::size_t index = 0; index < end; ++index) {
    const auto& other = layers[index];
    // Either it is painted later, or it holds the fading layer and so affects how that looks.
    const bool liesOverIt = index >= fading.end || (index < layer && other.end > layer);
    const bool isFilterInIt = index > layer && index < fading.end && other.layer->compositingFilter();
    if (((liesOverIt && other.mixesUnevenly()) || (isFilterInIt && !liesOnGround(index, layer, layers))) &&
        placesOverlap(other.whole, whole))
      for (const auto& place : seen(other.whole.integral().intersection(whole))) addApart(place, fade.uneven);
  }
  for (const auto& place : fade.uneven) fade.places = placesWithout(place, fade.places);
  CGFloat saved = 0;
  for (const auto& place : fade.places) {
    saved += areaOf(place);
    for (const auto& each : placesWithin(place, changed)) saved -= areaOf(each);
  }
  constexpr CGFloat leastToSave = 0.4;
  // Of 1000 pixels seen, with 300 uneven and 350 of the others changed, 350 are saved, which is
  // less than 400 and not enough. If all is hidden, both sides are 0 and the fade has no places.
  if (saved < leastToSave * area) return std::nullopt;
  return fade;
}

}
