/*
 * Sorts fading layers into those that can be mixed and those that have to be painted. The layers
 * of the last frame are offered to addGone first; then add tries those of the new frame from the
 * inside out with mayMix and addMixed, and passes the refused ones to the callback. That order
 * counts, because mayMix compares places with those in gone_, and addMixed looks in fades_ for
 * inner layers accepted before. Finally result returns both lists, the gone layers last.
 */
#include "Platform/UIKit/Screen/ChangedFades.h"

#include <algorithm>

#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/LayerChanges.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

namespace {

bool overlapAnywhere(const std::vector<CGRect>& places, const std::vector<CGRect>& others) {
  return std::ranges::any_of(places, [&](const CGRect& place) { return !placesWithin(place, others).empty(); });
}

}

bool ChangedFades::addGone(std::size_t layer) {
  const auto& gone = old_[layer];
  // A layer still found in the new frame isn't gone, even if it has changed.
  if (!gone.isFading || !layers_.isOutdated[layer] || !parts_.isEmpty() || new_.find(*gone.layer) != FrameLayers::none)
    return false;
  LayerFade fade{.layer = gone.layer, .opacity = 0, .isGone = true};
  if (!gone.whole.isEmpty()) fade.places.push_back(gone.whole.integral());
  // Fading layers inside a gone one get entries of their own, and their places are cut out of the
  // outer one's, so that its pixels aren't mixed for both.
  for (auto inside = layer + 1; inside < gone.end; ++inside)
    if (old_[inside].isFading && !old_[inside].whole.isEmpty()) {
      const auto place = old_[inside].whole.integral();
      gone_.push_back({.layer = old_[inside].layer, .opacity = 0, .places = {place}, .isGone = true});
      fade.places = placesWithout(place, fade.places);
    }
  gone_.push_back(fade);
  return true;
}

void ChangedFades::add(const std::optional<PageFront>& front, const std::vector<CGRect>& changed,
                       const std::function<void(std::size_t layer)>& mark) {
  // Set before the first test, since isInFront and endOfPaintingFor read it.
  front_ = front;
  for (auto layer = layers_.fading.rbegin(); layer != layers_.fading.rend(); ++layer)  // from inside out
    if (!mayMix(*layer) || !addMixed(*layer, changed)) mark(*layer);
}

std::vector<LayerFade> ChangedFades::result() const {
  auto all = fades_;
  all.insert(all.end(), gone_.begin(), gone_.end());
  return all;
}

bool ChangedFades::holds(std::size_t layer, std::size_t other) const {
  // What a layer holds follows it directly in the list: layer 3 with an end of 7 holds 4, 5 and 6.
  return other > layer && other < new_[layer].end;
}

std::size_t ChangedFades::outerOf(std::size_t layer) const {  // which fades, too
  // The list runs from the outside in, so the first match is the outermost.
  const auto found = std::ranges::find_if(layers_.fading, [&](std::size_t other) { return holds(other, layer); });
  return found == layers_.fading.end() ? FrameLayers::none : *found;
}

std::vector<CGRect> ChangedFades::placesOf(std::size_t layer) const {
  return parts_.seen(new_[layer].whole, parts_.firstAbove(layer, &MovedPart::now));
}

// It has to lie on the moving parts or beside them, and no other one may fade there, but for one in it or around it.
bool ChangedFades::mayMix(std::size_t layer) const {
  const auto places = placesOf(layer);
  // A moving part may cover a place wholly or miss it. One that covers half of it would shift that
  // half and leave the other.
  const auto isCut = [&](const CGRect& place) {
    return std::ranges::any_of(
        parts_, [&](const MovedPart& part) { return placesOverlap(place, part.place) && !covers(part.place, place); });
  };
  const auto isInTheWay = [&](std::size_t other) {
    // Only the outermost fading layer around this one is excused. With three inside each other,
    // the middle one is in the way of the innermost if their places overlap.
    return other != layer && !isInFront(other) && !holds(layer, other) && outerOf(layer) != other &&
           overlapAnywhere(places, placesOf(other));
  };
  return !places.empty() && !isInFront(layer) && std::ranges::none_of(places, isCut) &&
         std::ranges::none_of(gone_, [&](const LayerFade& gone) { return overlapAnywhere(places, gone.places); }) &&
         std::ranges::none_of(layers_.fading, isInTheWay);
}

// Beside the page, what stays in front of it is painted together with all else.
std::size_t ChangedFades::endOfPaintingFor(const std::vector<CGRect>& places) const {
  const bool isOnPage =
      front_ && std::ranges::all_of(places, [&](const CGRect& place) { return covers(front_->page, place); });
  return isOnPage ? front_->first : new_.size();
}

// True if nothing painted after the layer and what it holds touches the places, and no indivisible
// block inside is cut by their edges. Such a block has to lie within one place or beside them all.
bool ChangedFades::isOnTop(std::size_t layer, const std::vector<CGRect>& places) const {
  const auto isCut = [&](const CGRect& block) {
    return overlapAnywhere({block}, places) &&
           std::ranges::none_of(places, [&](const CGRect& place) { return covers(place, block); });
  };
  if (!new_[layer].isHeldOnScreenItself) return false;
  for (auto index = layer; index < endOfPaintingFor(places); ++index)
    if (index < new_[layer].end ? new_[index].isIndivisible() && isCut(new_[index].block())
                                : new_[index].paints() && overlapAnywhere({new_[index].visible}, places))
      return false;
  return true;
}

bool ChangedFades::addMixed(std::size_t layer, const std::vector<CGRect>& changed) {
  auto hidden = parts_.hiddenFrom(parts_.firstAbove(layer, &MovedPart::now));
  std::vector<CGRect> uneven;
  std::vector<const CALayer*> inner;
  for (const auto other : layers_.fading)
    if (holds(layer, other)) {
      // Inner layers that are mixed already count as hidden here, the refused ones as uneven.
      const bool isMixed = std::ranges::find(fades_, new_[other].layer, &LayerFade::layer) != fades_.end();
      (isMixed ? hidden : uneven).push_back(new_[other].whole.integral());
      inner.push_back(new_[other].layer);
    }
  auto fade = LayerFade::of(layer, new_, endOfPaintingFor(placesOf(layer)), changed, hidden, uneven);
  const auto outer = outerOf(layer);
  // Judged for the outer fading layer where there is one, because its opacity goes into the mix
  // too.
  if (fade) fade->isOnTop = isOnTop(outer == FrameLayers::none ? layer : outer, fade->places);
  if (!fade || (outer != FrameLayers::none && !fade->isOnTop)) {
    // Inner layers accepted earlier are withdrawn, since the refused layer gets marked as a whole,
    // with them in it.
    std::erase_if(fades_, [&](const LayerFade& each) { return std::ranges::find(inner, each.layer) != inner.end(); });
    return false;
  }
  if (outer != FrameLayers::none) {
    fade->outer = new_[outer].layer;
    fade->outerOpacity = new_[outer].opacity;
  }
  // Inside a moving part the fade takes over the part's shift.
  if (const auto* part = parts_.holding(layer, &MovedPart::now)) {
    fade->right = part->right;
    fade->down = part->down;
  }
  const auto before = layers_.before[layer];
  fade->isNew = before == FrameLayers::none;
  fade->wasOpaque = !fade->isNew && old_[before].opacityWithAllAbove >= 1;
  fades_.push_back(*fade);
  return true;
}

}
