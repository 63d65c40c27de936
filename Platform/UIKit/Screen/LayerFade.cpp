#include "Platform/UIKit/Screen/LayerFade.h"

#include <algorithm>

#include "Platform/UIKit/Layers/CALayerPainter.h"
#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

std::optional<LayerFade> LayerFade::of(std::size_t layer, const FrameLayers& layers, std::size_t end) {
  const auto& fading = layers[layer];
  const auto whole = fading.whole.integral();
  if (fading.isIndivisible() || CALayerPainter::holdsWhatBlends(*fading.layer)) return std::nullopt;

  LayerFade fade{.layer = layer, .places = {whole}};
  for (std::size_t index = 0; index < end; ++index) {
    const auto& other = layers[index];
    const bool liesOverIt = index >= fading.end || (index < layer && other.end > layer);
    if (liesOverIt && other.mixesUnevenly() && placesOverlap(other.whole, whole))
      fade.uneven = fade.uneven.united(other.whole.integral());
  }
  constexpr CGFloat mostToPaint = 0.6;
  const auto painted = fade.uneven.intersection(whole);
  if (areaOf(painted) > mostToPaint * areaOf(whole)) return std::nullopt;
  if (!painted.isEmpty()) fade.places = placesWithout(painted, fade.places);
  return fade;
}
