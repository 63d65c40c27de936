/*
 * Compares the layers of two frames and sorts the new ones into kept, changed, fading and moved
 * along. It walks down the new layers in painting order, finds each one in the old frame by its
 * address, and hands down in `Above` how far the pixels around it have moved and whether they look
 * different anyway. A layer that is just where this movement takes it keeps its pixels. Sliding
 * and scrolling are tried on the way, since what lies inside can only be judged once the movement
 * is known.
 */
#include "Platform/UIKit/Screen/LayerChanges.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <optional>
#include <utility>

#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

namespace {

using Ink = FrameLayer::Ink;
constexpr auto none = FrameLayers::none;

constexpr CGFloat leastDifference = 1e-4;  // in pixels
// Places come from multiplied transforms, so equal ones may differ by a rounding error.
bool isSame(CGFloat a, CGFloat b) { return std::abs(a - b) < leastDifference; }
bool isSame(const CGRect& a, const CGRect& b) {
  return isSame(a.minX(), b.minX()) && isSame(a.minY(), b.minY()) && isSame(a.maxX(), b.maxX()) &&
         isSame(a.maxY(), b.maxY());
}
bool isWhole(CGFloat value) { return isSame(value, std::round(value)); }

class LayerComparison {
 public:
  LayerComparison(const FrameLayers& before, FrameLayers& now) : old_(before), new_(now) {
    // Everything old counts as outdated until `compare` finds it again and keeps it. A layer that
    // is gone is never reached and stays so.
    changes_.before.assign(now.size(), none);
    changes_.isChanged.assign(now.size(), false);
    changes_.isOutdated.assign(before.size(), true);
  }

  LayerChanges result() {
    // `end` leads past all that a layer holds: from one at 3 with its end at 7, the next beside it
    // is 7. `compare` goes through 4 to 6 itself.
    for (std::size_t index = 0; index < new_.size(); index = new_[index].end) compare(index, {});
    return std::move(changes_);
  }

 private:
  struct Above {  // what a layer has from those that it lies in
    CGPoint moved{};  // since the last frame, with all of its pixels
    bool isNew = false;  // whatever it holds looks different because of it
    bool slides = false;
  };

  // `above` is a copy, so what is set in it here reaches only the layers inside this one, not
  // those beside it.
  void compare(std::size_t index, Above above) {
    const auto& now = new_[index];
    const auto found = old_.find(*now.layer);
    changes_.before[index] = found;
    const auto* before = found == none ? nullptr : &old_[found];
    // The ink has to be known before `mayMove` and the check for a plain colour below ask for it.
    if (before) new_.learn(index, *before);
    if (!before && now.isFading && now.fadesAsOne && !above.isNew) return addFading(index);

    if (before && !above.isNew && !above.slides && found >= furthest_)
      if (const auto slid = slidPart(found, index)) {
        above.moved = {CGFloat(slid->right), CGFloat(slid->down)};
        above.slides = true;
        changes_.parts.push_back(*slid);
      }
    // If the layer has just slid, `above.moved` is its own shift, so it counts as being in place.
    // If the old order was A, B and is now B, A, then B sets `furthest_` to 1 and A, found at 0,
    // counts as changed.
    const bool isInPlace =
        before && !above.isNew && found >= furthest_ && isUnchangedButForOpacity(*before, now, above.moved);
    bool isKept = isInPlace && before->opacity == now.opacity;
    if (before) furthest_ = std::max(furthest_, found);
    if (isInPlace) {
      // A page that scrolls keeps its box while its coordinates shift. If `place.ty` goes from 200
      // to 160 and nothing around it has moved, `scrolled.y` is -40.
      const CGPoint scrolled{now.place.tx - before->place.tx - above.moved.x,
                             now.place.ty - before->place.ty - above.moved.y};
      const bool isScrolled = !isSame(scrolled.x, 0) || !isSame(scrolled.y, 0);
      const bool isFading = (now.isFading || before->isFading) && std::min(now.opacity, before->opacity) < 1;
      if (!isScrolled && isFading && now.fadesAsOne) {
        changes_.fading.push_back(index);
        isKept = true;
      } else if (isScrolled && isKept) {
        if (mayMove(found, index, scrolled)) {
          changes_.parts.push_back(scrolledPage(found, index, scrolled));
          // Nothing is added up here: `mayMove` demands that there is no other part yet, so
          // nothing around this page has moved.
          above.moved = scrolled;
        } else {
          // A page that can't be moved still looks the same by itself if it paints nothing or one
          // colour. What it holds is compared without the shift and so counts as changed.
          isKept = now.ink == Ink::nothing || now.ink == Ink::plainColor;
        }
      }
    }
    if (isKept) {
      changes_.isOutdated[found] = false;
    } else {
      changes_.isChanged[index] = true;
      // A changed layer doesn't make its contents new unless it cuts, masks, fades or mixes them,
      // or did so in the last frame.
      above.isNew = above.isNew || now.changesWhatItHolds || (before && before->changesWhatItHolds);
    }
    for (auto inside = index + 1; inside < now.end; inside = new_[inside].end) compare(inside, above);
  }

  void addFading(std::size_t index) {  // with those in it that fade, too
    for (auto inside = index; inside < new_[index].end; ++inside)
      if (new_[inside].isFading && new_[inside].fadesAsOne) changes_.fading.push_back(inside);
  }

  static bool isUnchangedButForOpacity(const FrameLayer& before, const FrameLayer& now, CGPoint moved) {
    const auto transform = [](const FrameLayer& layer) {
      return std::array{layer.place.a, layer.place.b, layer.place.c, layer.place.d};
    };
    const auto isAt = [&](const CGRect& old, const CGRect& today) {
      return isSame(old.offsetBy(moved.x, moved.y), today);
    };
    // `tx` and `ty` are left out, as `compare` measures their change as scrolling. What is
    // indivisible must also be visible in the same place, because it can't be painted in parts.
    return before.version == now.version && before.versionOfView == now.versionOfView && before.above == now.above &&
           !before.isAnimating && !now.isAnimating && transform(before) == transform(now) &&
           isAt(before.box, now.box) && (!now.isIndivisible() || isAt(before.visible, now.visible));
  }

  // Only what lies on one plain colour looks the same in another place, and only whole pixels can be moved. One page a
  // frame is enough.
  bool mayMove(std::size_t before, std::size_t index, CGPoint by) const {
    const auto& now = new_[index];
    // Both frames are asked about the same place, since the page stays where it is and only its
    // contents move in it.
    return changes_.parts.empty() && now.cutsToRectangle && now.isOnScreenItself && old_[before].isOnScreenItself &&
           isWhole(by.x) && isWhole(by.y) && isSame(now.visible, now.visible.integral()) &&
           new_.isPlainBelow(index, now.visible) && old_.isPlainBelow(before, now.visible);
  }

  MovedPart scrolledPage(std::size_t before, std::size_t index, CGPoint by) const {
    const auto& [origin, size] = new_[index].visible;
    // `mayMove` has made sure that the edges are whole but for the tolerance, so this only takes
    // 99.99995 to 100.
    const CGRect place{std::round(origin.x), std::round(origin.y), std::round(size.width), std::round(size.height)};
    return {.before = {before, old_[before].end},
            .now = {index, new_[index].end},
            .placeBefore = place,
            .place = place,
            .right = int(std::lround(by.x)),
            .down = int(std::lround(by.y))};
  }

  // With its own ground, which has to move along.
  std::optional<MovedPart> slidPart(std::size_t before, std::size_t index) const {
    constexpr CGFloat smallestPage = 100'000;  // pixels: painting less takes no longer
    const auto &then = old_[before], &now = new_[index];
    const CGPoint by{now.box.minX() - then.box.minX(), now.box.minY() - then.box.minY()};
    // A box of 400 by 250 is just large enough. Several layers may slide in one frame, but none
    // beside a page that scrolls, which is the one kind of part that doesn't hide all below it.
    if ((isSame(by.x, 0) && isSame(by.y, 0)) || !isWhole(by.x) || !isWhole(by.y) || areaOf(now.box) < smallestPage ||
        now.opacity != then.opacity || !now.isOnScreenItself || !then.isOnScreenItself ||
        !isUnchangedButForOpacity(then, now, by) ||
        std::ranges::any_of(changes_.parts, [](const MovedPart& part) { return !part.hidesAllBelow; }))
      return std::nullopt;
    const auto groundBefore = old_.largestGroundIn(before);
    const auto ground = groundBefore == none ? none : new_.find(*old_[groundBefore].layer);
    // The same ground must still lie in this layer, or be the layer itself. Otherwise there is
    // nothing to cover what is behind it at the new place.
    if (ground == none || ground < index || ground >= now.end) return std::nullopt;
    // `compare` hasn't come to the layers inside yet, so the ground must learn what it paints
    // before it is asked what it hides.
    new_.learn(ground, old_[groundBefore]);
    const MovedPart part{.before = {before, then.end},
                         .now = {index, now.end},
                         .placeBefore = old_[groundBefore].hidingPlace(),
                         .place = new_[ground].hidingPlace(),
                         .right = int(std::lround(by.x)),
                         .down = int(std::lround(by.y)),
                         .hidesAllBelow = true};
    return part.place.isEmpty() ? std::nullopt : std::optional(part);
  }

  const FrameLayers& old_;
  FrameLayers& new_;
  LayerChanges changes_{};
  std::size_t furthest_ = 0;  // of the old ones that were found: one before it has changed places with another
};

}

LayerChanges LayerChanges::between(const FrameLayers& before, FrameLayers& now) {
  return LayerComparison(before, now).result();
}

}
