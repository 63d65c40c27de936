/*
 * Turns the layer trees of the windows into one list from back to front, in pixels, in which each
 * layer is followed by what it holds, up to its `end`. If only animations can have changed
 * anything, list copies the last frame and has follow replace the moving branches; otherwise add
 * and addAsShown walk the trees and pass clip, opacity and transform down in Above. Afterwards
 * measure fills in `whole`, and learn takes over what was found out about unchanged layers. The
 * questions about grounds rest on isFilled, so they find nothing before it is known.
 */
#include "Platform/UIKit/Screen/FrameLayers.h"

#include <algorithm>
#include <bit>
#include <cmath>

#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layers/CAReplicatorLayer.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

// The rows in which a layer cuts no round corners off what it holds.
CGRect withoutCorners(const CALayer& layer, const CGRect& box, CGFloat scale) {
  constexpr CGFloat reach = 1.3;  // of the widest curves, in radii
  // Whole rows are given up, even if just one of the two corners is round. A radius of 8 at a
  // scale of 2 gives 20.8, so 22 rows go; with round corners above and below, a box 100 high keeps
  // 56.
  const auto rows = std::ceil(layer.cornerRadius() * reach * scale) + 1;
  const auto cutsOff = [&](CACornerMask corners) { return layer.maskedCorners() & corners ? rows : 0; };
  const auto top = cutsOff(UIRectCorner::topLeft | UIRectCorner::topRight);
  const auto bottom = cutsOff(UIRectCorner::bottomLeft | UIRectCorner::bottomRight);
  return {box.minX(), box.minY() + top, box.width(), std::max<CGFloat>(box.height() - top - bottom, 0)};
}

}

// The whole pixels that the layer covers for certain, rounded inwards: from 10.4 to 20.7 only 11
// to 20 count. It is empty for a layer that is turned, too transparent or shows what lies behind.
CGRect FrameLayer::hidingPlace(CGFloat opacity) const {
  if (!isFilled || !isPaintedStraight || opacityWithAllAbove < opacity || showsWhatLiesBehind) return {};
  const auto area = box.intersection(visible).intersection(unrounded);
  const auto x = std::ceil(area.minX()), y = std::ceil(area.minY());
  return {x, y, std::max<CGFloat>(std::floor(area.maxX()) - x, 0), std::max<CGFloat>(std::floor(area.maxY()) - y, 0)};
}

void FrameLayers::list(CGSize pixels, CGFloat scale, double time, const FrameLayers& before) {
  time_ = time;
  paintVersion_ = UIApplication::paintVersion();
  if (paintVersion_ == before.paintVersion_ && follow(before)) return;
  // When follow gives up, it leaves copied and appended entries behind, so the lists start empty
  // again.
  layers_.clear();
  moving_.clear();
  const auto windows = UIApplication::shared()->windows();
  // Later entries lie over earlier ones, so the windows are taken from the last to the first.
  for (auto window = windows.rbegin(); window != windows.rend(); ++window)
    add(*(*window)->layer(),
        {.place = CGAffineTransform::scale(scale, scale), .clip = CGRect({}, pixels), .unrounded = CGRect({}, pixels)});
  makeTable();
  indivisible_.clear();
  for (std::size_t index = 0; index < layers_.size(); ++index)
    if (layers_[index].isIndivisible()) indivisible_.push_back(index);
}

bool FrameLayers::follow(const FrameLayers& before) {
  layers_ = before.layers_;
  indivisible_ = before.indivisible_;
  moving_ = before.moving_;
  table_ = before.table_;
  const auto count = layers_.size(), countOfMoving = moving_.size();
  for (const auto& [layer, above, begin, end] : before.moving_) {
    add(*layer, above);  // behind the others, to take the place of what was there
    const auto isSame = [](const FrameLayer& now, const FrameLayer& then) { return now.layer == then.layer; };
    // A branch is replaced only by the same layers in the same order. Otherwise the indexes in
    // table_, indivisible_ and the other branches would no longer fit, and the whole list is made
    // anew.
    if (!std::equal(layers_.begin() + count, layers_.end(), layers_.begin() + begin, layers_.begin() + end, isSame))
      return false;
    for (auto index = begin; index < end; ++index) {
      layers_[index] = layers_[count + index - begin];
      // Appended entries count from the back of the list. If a branch from 4 was appended at 20,
      // an end of 22 becomes 6.
      layers_[index].end -= count - begin;
    }
    layers_.resize(count);
    // add has noted the branch once more, though the copied list already has it.
    moving_.resize(countOfMoving);
  }
  return true;
}

void FrameLayers::add(CALayer& layer, const Above& above) {
  const auto begin = layers_.size(), inside = moving_.size();
  const bool isMoving = addAsShown(layer, above);
  const bool cutsWhatMoves = layer.mask() && moving_.size() > inside;  // and is cut to it
  if (!isMoving && !cutsWhatMoves) return;
  // The whole branch is redone from this layer on, so the entries for moving layers inside it are
  // dropped. With a mask that is needed too, as its clip depends on where the contents are.
  moving_.resize(inside);
  moving_.push_back({&layer, above, begin, layers_.size()});
}

bool FrameLayers::addAsShown(CALayer& layer, const Above& above) {
  const CALayer::Moment moment(layer, time_);
  const auto opacity = above.opacity * layer.opacity();
  // Even unseen, an animating layer reports it, so add notes an empty branch. Once the layer
  // appears, follow finds the lengths unequal and gives up.
  if (layer.isHidden() || opacity <= 0) return moment.isAnimating;

  const auto mask = layer.mask();
  const bool cuts = layer.masksToBounds(), castsShadowOfContents = layer.castsShadowOfContents();
  const bool isCopied = above.isCopied || dynamic_cast<const CAReplicatorLayer*>(&layer);
  const auto place = layer.transformToSuperlayer().concatenating(above.place);
  const auto box = place.apply(layer.bounds());
  const bool isPaintedStraight = !mask && !moment.oldLook && !layer.compositingFilter() && !castsShadowOfContents &&
                                 !isCopied && place.b == 0 && place.c == 0;

  auto area = layer.bounds();
  auto reach = above.reach;
  if (!cuts) area = area.united(layer.drawnArea()).united(layer.modelBounds());  // texts are laid out for the last
  if (layer.castsShadow()) {
    const auto [right, down] = layer.shadowOffset();
    const auto path = layer.shadowPath();
    // With a radius of 4 and an offset of 2 downwards, the shadow reaches 12 beyond the left and
    // right, 10 above and 14 below.
    const auto spread = 3 * layer.shadowRadius();
    area = area.united((path ? path->boundingBox() : area).offsetBy(right, down).insetBy(-spread, -spread));
    // If the contents cast the shadow, the layers inside need the extra room as well. It is passed
    // down in pixels, hence the scale.
    if (castsShadowOfContents)
      reach += (spread + std::max(std::abs(right), std::abs(down))) * std::max(std::abs(place.a), std::abs(place.d));
  }
  // Turned, it also takes in what lies beside it.
  const bool showsAllBehind = layer.showsWhatLiesBehind() && (place.b != 0 || place.c != 0);
  // Copies may turn up anywhere within the clip, so the place of the original says nothing about
  // them.
  auto visible =
      isCopied || showsAllBehind ? above.clip : place.apply(area).insetBy(-reach, -reach).intersection(above.clip);
  if (visible.isEmpty()) visible = {};
  // Nothing inside can be seen either if the layer cuts. Without cutting, sublayers may still
  // stick out into sight, so the walk goes on.
  if (visible.isEmpty() && cuts) return moment.isAnimating;

  const bool isEmpty =
      layer.drawnArea().isEmpty() && !layer.backgroundColor() && layer.borderWidth() <= 0 && !layer.castsShadow();
  // Kept as an index, since a reference would be lost when the sublayers make the vector grow.
  const auto index = layers_.size();
  layers_.push_back({.layer = &layer,
                     .above = above.layer,
                     .version = layer.version(),
                     .versionOfView = layer.isLoose() ? above.versionOfView : 0,
                     .opacity = layer.opacity(),
                     .opacityWithAllAbove = opacity,
                     .place = place,
                     .box = box,
                     .visible = visible,
                     .unrounded = layer.cornerRadius() > 0
                                      ? above.unrounded.intersection(withoutCorners(layer, box, std::abs(place.d)))
                                      : above.unrounded,
                     .ink = isEmpty ? FrameLayer::Ink::nothing : FrameLayer::Ink::unknown,
                     .isFading = moment.isFading,
                     .isMoving = moment.isMoving,
                     .isAnimating = moment.isAnimating && !moment.isFading && !moment.isMoving,
                     .fadesAsOne = layer.allowsGroupBlending() && !layer.compositingFilter() && !isCopied,
                     .showsWhatLiesBehind = layer.showsWhatLiesBehind(),
                     .isMadeOfWhatItHolds = castsShadowOfContents,
                     .drawsAlone = !layer.hasSublayers(),
                     .hasBorder = layer.borderWidth() > 0,
                     .addsLight = layer.compositingFilter() == CAFilter::plusLighter,
                     .cutsToRectangle = cuts && layer.cornerRadius() <= 0,
                     .changesWhatItHolds = cuts || !isPaintedStraight || opacity < 1,
                     .isPaintedStraight = above.isPaintedStraight && isPaintedStraight,
                     .isOnScreenItself = above.isOnScreenItself && isPaintedStraight && opacity >= 1,
                     .isHeldOnScreenItself = above.isOnScreenItself});

  // Only a layer that cuts narrows the clip and the unrounded rows for what it holds. Loose layers
  // inherit the version of the nearest layer above that isn't loose.
  Above below{.layer = &layer,
              .place = place,
              .clip = cuts ? above.clip.intersection(box) : above.clip,
              .unrounded = cuts ? layers_[index].unrounded : above.unrounded,
              .opacity = opacity,
              .reach = reach,
              .versionOfView = layer.isLoose() ? above.versionOfView : layer.version(),
              .isPaintedStraight = layers_[index].isPaintedStraight,
              .isOnScreenItself = layers_[index].isOnScreenItself && !(cuts && layer.cornerRadius() > 0) &&
                                  layer.borderWidth() <= 0,  // a border lies over everything inside
              .isCopied = isCopied};
  layer.visitSublayersByDepth([&](CALayer& each) { add(each, below); });
  if (mask) {  // only cuts what is there
    auto contents = CGRect::null();
    for (auto inside = index; inside < layers_.size(); ++inside)
      if (!layers_[inside].visible.isEmpty()) contents = contents.united(layers_[inside].visible);
    below.clip = below.clip.intersection(contents);
    add(*mask, below);
  }
  // Set after the mask has been added, so the mask belongs to the layer's range.
  layers_[index].end = layers_.size();
  if (visible.isEmpty() && layers_.size() == index + 1) layers_.pop_back();  // nothing of it is seen
  return moment.isAnimating;
}

void FrameLayers::makeTable() {
  // The size is a power of two, so that `& last` wraps around, and at least half the slots stay
  // free, so that each search ends: 5 layers get 16 slots.
  table_.assign(std::bit_ceil(2 * layers_.size() + 1), none);
  for (std::size_t index = 0; index < layers_.size(); ++index) table_[slotOf(*layers_[index].layer)] = index;
}

// Returns the slot of the layer or, if it isn't in the table, the free one where the search ended.
// makeTable fills that one, and find reads `none` from it. The table mustn't be empty.
std::size_t FrameLayers::slotOf(const CALayer& layer) const {
  constexpr std::uint64_t spread = 0x9E3779B97F4A7C15;
  const auto last = table_.size() - 1;
  auto slot = std::size_t(reinterpret_cast<std::uintptr_t>(&layer) * spread >> 32) & last;
  while (table_[slot] != none && layers_[table_[slot]].layer != &layer) slot = (slot + 1) & last;
  return slot;
}

std::size_t FrameLayers::find(const CALayer& layer) const { return table_.empty() ? none : table_[slotOf(layer)]; }

void FrameLayers::measure() {
  // Runs backwards, so that what a layer holds is measured before it. The inner loop jumps from
  // one direct child to the next by their ends, and null adds nothing to a union.
  for (auto index = layers_.size(); index-- > 0;) {
    auto& layer = layers_[index];
    layer.whole = layer.paints() && !layer.visible.isEmpty() ? layer.visible : CGRect::null();
    for (auto inside = index + 1; inside < layer.end; inside = layers_[inside].end)
      layer.whole = layer.whole.united(layers_[inside].whole);
  }
}

// Finds the uppermost layer below index `before` that hides the place completely, or `none`.
std::size_t FrameLayers::groundOf(const CGRect& place, std::size_t before) const {
  for (auto i = std::min(before, layers_.size()); i-- > 0;)
    if (layers_[i].isFilled && covers(layers_[i].hidingPlace(), place)) return i;
  return none;
}

bool FrameLayers::isHidden(std::size_t index) const {
  const auto& layer = layers_[index];
  const auto ground = groundOf(layer.visible, layers_.size());
  // A border is painted over what the layer holds, so with one the ground has to come after all of
  // that. For layer 4 with an end of 9, a ground at 5 is enough only without a border.
  if (ground == none || ground < (layer.hasBorder ? layer.end : index + 1)) return false;
  const auto hiding = layers_[ground].hidingPlace();
  auto seenIn = layer.visible;
  for (const auto above : indivisible_) {  // a blur in between may show it beside the ground
    const auto block = above > index && above < ground ? layers_[above].block() : CGRect();
    if (!placesOverlap(block, seenIn)) continue;
    if (!covers(hiding, block)) return false;
    // The blurred block may itself be spread by the next one above, so the area to be hidden grows
    // along the way.
    seenIn = seenIn.united(block);
  }
  return true;
}

std::size_t FrameLayers::largestGroundIn(std::size_t index) const {
  auto found = none;
  CGFloat largest = 0;
  for (auto i = index; i < layers_[index].end; ++i) {
    const auto area = layers_[i].isFilled ? areaOf(layers_[i].hidingPlace()) : 0;
    // Among equal areas the lowest layer wins, and without a filled one the result is `none`.
    if (area <= largest) continue;
    largest = area;
    found = i;
  }
  return found;
}

void FrameLayers::learn(std::size_t index, const FrameLayer& before) {
  auto& now = layers_[index];
  // Here isAnimating leaves out layers that merely fade or move, so these keep what is known about
  // them.
  if (before.version != now.version || before.versionOfView != now.versionOfView || now.isAnimating) return;
  now.ink = before.ink;
  now.isFilled = before.isFilled;
}

bool FrameLayers::isPlainBelow(std::size_t index, const CGRect& place) const {
  for (auto i = index + 1; i-- > 0;) {
    const auto& layer = layers_[i];
    // The first layer from the top that paints in the place decides: it has to be plain and cover
    // the place entirely. If none paints there, the answer is false.
    if (layer.paints() && !layer.visible.intersection(place).isEmpty())
      return layer.isPlain() && layer.visible.united(place) == layer.visible;
  }
  return false;
}

}
