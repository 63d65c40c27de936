#include "Platform/UIKit/Screen/FrameChanges.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <utility>

#include "Platform/UIKit/Screen/FrameLayers.h"

namespace {

using Ink = FrameLayer::Ink;
using Overlay = FrameChanges::Overlay;
using Fade = FrameChanges::Fade;
constexpr auto none = FrameLayers::none;

constexpr CGFloat leastDifference = 1e-4;  // in pixels
bool isSame(CGFloat a, CGFloat b) { return std::abs(a - b) < leastDifference; }
bool isSame(const CGRect& a, const CGRect& b) {
  return isSame(a.minX(), b.minX()) && isSame(a.minY(), b.minY()) && isSame(a.maxX(), b.maxX()) &&
         isSame(a.maxY(), b.maxY());
}
bool isWhole(CGFloat value) { return isSame(value, std::round(value)); }

class Comparison {
 public:
  Comparison(const FrameLayers& from, FrameLayers& to)
      : old_(from), new_(to), isOutdated_(from.size(), true), isInOrder_(from.size(), false) {}

  FrameChanges result() {
    for (std::size_t index = 0; index < new_.size(); index = new_[index].end) compare(index, {});
    new_.measure();
    findOverlays();
    chooseFades();
    for (std::size_t index = 0; index < old_.size(); ++index)
      if (isOutdated_[index] && old_[index].paints()) markOld(old_[index].visible, index, isMoved(index));
    if (move_) markWhatWasMovedWrongly();
    return {move_, placesToPaint(), fades_, overlays_, blockPlaces_};
  }

 private:
  struct Above {  // what a layer has from those that it lies in
    CGPoint moved{};  // since the last frame, with all of its pixels
    bool isNew = false;  // whatever it holds looks different because of it
  };
  struct Layers {
    std::size_t begin = 0, end = 0;
    bool hold(std::size_t index) const { return index > begin && index < end; }
  };
  struct Mark {
    CGRect place{};
    std::size_t layer = 0;  // which it comes from; what lies below it looks as before
  };
  struct Candidate {  // for a fade
    std::size_t before = none, layer = 0;
    CGPoint moved{};
  };

  void compare(std::size_t index, Above above) {
    const auto& now = new_[index];
    const auto found = old_.find(*now.layer);
    const auto* before = found == none ? nullptr : &old_[found];
    if (before && before->version == now.version && before->versionOfView == now.versionOfView && !now.isAnimating)
      new_.setInk(index, before->ink);
    if (!before && now.isFading && now.fadesAsOne && !above.isNew) {
      candidates_.push_back({.layer = index});
      return;
    }

    const bool isInPlace =
        before && !above.isNew && found >= furthest_ && isUnchangedButForOpacity(*before, now, above.moved);
    bool isKept = isInPlace && before->opacity == now.opacity;
    if (before) isInOrder_[found] = found >= std::exchange(furthest_, std::max(furthest_, found));
    if (isInPlace) {
      const CGPoint scrolled{now.place.tx - before->place.tx - above.moved.x,
                             now.place.ty - before->place.ty - above.moved.y};
      const bool isScrolled = !isSame(scrolled.x, 0) || !isSame(scrolled.y, 0);
      if (!isScrolled && (now.isFading || before->isFading) && now.fadesAsOne) {
        candidates_.push_back({found, index, above.moved});
        isKept = true;
      } else if (isScrolled && isKept) {
        if (mayMove(found, index, scrolled)) {
          move({found, before->end}, {index, now.end}, scrolled);
          above.moved = scrolled;
        } else {
          isKept = now.ink == Ink::nothing || now.ink == Ink::plainColor;
        }
      }
    }
    if (isKept) {
      isOutdated_[found] = false;
    } else {
      if (now.paints()) mark(now.visible, index);
      above.isNew = above.isNew || now.changesWhatItHolds || (before && before->changesWhatItHolds);
    }
    for (auto inside = index + 1; inside < now.end; inside = new_[inside].end) compare(inside, above);
  }

  static bool isUnchangedButForOpacity(const FrameLayer& before, const FrameLayer& now, CGPoint moved) {
    const auto transform = [](const FrameLayer& layer) {
      return std::array{layer.place.a, layer.place.b, layer.place.c, layer.place.d};
    };
    const auto isAt = [&](const CGRect& old, const CGRect& today) {
      return isSame(old.offsetBy(moved.x, moved.y), today);
    };
    return before.version == now.version && before.versionOfView == now.versionOfView && before.above == now.above &&
           !before.isAnimating && !now.isAnimating && transform(before) == transform(now) &&
           isAt(before.box, now.box) && (!now.isIndivisible() || isAt(before.visible, now.visible));
  }

  // Only what lies on one plain colour looks the same in another place, and only whole pixels can be moved.
  bool mayMove(std::size_t before, std::size_t index, CGPoint by) const {
    const auto& now = new_[index];
    return !move_ && now.cutsToRectangle && now.isOnScreenItself && old_[before].isOnScreenItself && isWhole(by.x) &&
           isWhole(by.y) && isSame(now.visible, now.visible.integral()) && new_.isPlainBelow(index, now.visible) &&
           old_.isPlainBelow(before, now.visible);
  }

  void move(Layers before, Layers now, CGPoint by) {
    const auto within = new_[now.begin].visible;
    move_ = {
        {std::round(within.minX()), std::round(within.minY()), std::round(within.width()), std::round(within.height())},
        int(std::lround(by.x)),
        int(std::lround(by.y))};
    movedBefore_ = before;
    movedNow_ = now;
    for (const auto& part : placesWithout(moved(move_->within), {move_->within}))
      mark(part, now.begin);  // comes into sight
  }

  bool isMoved(std::size_t before) const { return move_ && movedBefore_.hold(before); }
  CGRect moved(const CGRect& place) const {
    return place.intersection(move_->within).offsetBy(move_->right, move_->down).intersection(move_->within);
  }

  // What lay over it went along, and what lies over it now has to be painted on what came.
  void markWhatWasMovedWrongly() {
    for (auto index = movedBefore_.end; index < old_.size(); ++index)
      if (old_[index].paints()) markOld(old_[index].visible, index, true);
    for (auto index = movedNow_.end; index < new_.size(); ++index)
      if (new_[index].paints()) mark(new_[index].visible.intersection(move_->within), index);
  }

  // Where the pixels of an old layer are today, if they are not gone with the overlay that they lay on.
  void markOld(const CGRect& place, std::size_t before, bool wentAlong) {
    std::vector<CGRect> places{place};
    for (auto& overlay : overlays_) {
      if (!overlay.before || before < layerBefore(overlay)) continue;
      overlay.isOutdated = overlay.isOutdated || placesOverlap(place, *overlay.before);
      places = placesWithout(*overlay.before, places);
    }
    for (const auto& each : places) mark(wentAlong ? moved(each) : each, 0);
  }

  void mark(const CGRect& place, std::size_t layer) {
    if (place.isEmpty()) return;
    const auto pixels = place.integral();
    if (std::ranges::none_of(marks_,
                             [&](const Mark& each) { return each.layer <= layer && covers(each.place, pixels); }))
      marks_.push_back({pixels, layer});
  }

  // Overlays

  CGRect wholeOf(std::size_t layer) const { return new_[layer].whole.integral(); }
  CGRect blockOf(std::size_t layer) const {
    return (new_[layer].isMadeOfWhatItHolds ? new_[layer].whole : new_[layer].visible).integral();
  }
  std::size_t layerBefore(const Overlay& overlay) const { return old_.find(*new_[overlay.layer].layer); }
  static bool holds(const Overlay& overlay, std::size_t layer, const CGRect& place) {
    return overlay.layer <= layer && covers(overlay.place, place);
  }

  void findOverlays() {
    for (std::size_t index = 0; index < new_.size(); ++index)
      if (new_[index].isIndivisible() && !blockOf(index).isEmpty()) blocks_.push_back(index);
    if (move_) addOverlays();
    for (const auto& old : old_.overlays())
      if (std::ranges::none_of(overlays_, [&](const Overlay& each) { return each.before == old.place; }))
        mark(old.place, 0);
    std::erase_if(blocks_, [&](std::size_t block) {
      return std::ranges::any_of(overlays_, [&](const Overlay& each) { return holds(each, block, blockOf(block)); });
    });
    for (auto cut = cuttingOverlay(); cut != overlays_.end(); cut = cuttingOverlay()) {
      if (new_[cut->layer].isIndivisible()) blocks_.push_back(cut->layer);
      mark(cut->place, 0);
      overlays_.erase(cut);
    }
  }

  // Only while a page moves under them: they cut what is painted into parts, and a picture that lies between pixels, as
  // in pages that slide in, looks a little different then.
  void addOverlays() {
    for (const auto block : blocks_) {
      const auto layer = new_[block].group;
      if (!new_[block].isScrolled)
        add({.layer = layer, .place = layer == block ? blockOf(block) : wholeOf(layer)}, false);
    }
    for (const auto& each : whatStaysInPlace()) add(each, true);
  }

  // What lies behind an overlay and partly beside it, and can't be painted in part, is painted without the overlay.
  // That takes a place where nothing else would be missing.
  std::vector<Overlay>::iterator cuttingOverlay() {
    const auto mayNotBeCut = [&](std::size_t block) {
      const auto place = blockOf(block);
      return !FrameChanges::commonEnd(new_, overlays_, place) || std::ranges::any_of(blocks_, [&](std::size_t other) {
        return other != block && placesOverlap(blockOf(other), place);
      });
    };
    return std::ranges::find_if(overlays_, [&](const Overlay& overlay) {
      return std::ranges::any_of(blocks_, [&](std::size_t block) {
        return placesOverlap(blockOf(block), overlay.place) && !covers(overlay.place, blockOf(block)) &&
               mayNotBeCut(block);
      });
    });
  }

  // Over what is scrolled: lines at the edges of bars, the indicators, floating buttons.
  std::vector<Overlay> whatStaysInPlace() const {
    auto first = movedNow_.end;
    std::vector<std::size_t> scrolled;
    for (auto inside = movedNow_.begin + 1; inside < movedNow_.end; inside = new_[inside].end)
      scrolled.push_back(inside);
    for (; !scrolled.empty(); scrolled.pop_back()) {
      const auto before = old_.find(*new_[scrolled.back()].layer);
      if (before == none || !isOutdated_[before]) break;
      first = scrolled.back();
    }
    std::vector<Overlay> all;
    for (auto index = first; index < new_.size(); ++index) {
      const auto& layer = new_[index];
      if (!layer.paints() || !placesOverlap(layer.visible, move_->within)) continue;
      Overlay next{.layer = layer.group, .place = wholeOf(layer.group)};
      if (layer.group == index) next.place = layer.visible.integral();
      if (std::ranges::any_of(overlays_, [&](const Overlay& each) { return holds(each, next.layer, next.place); }))
        continue;
      for (std::size_t i = 0; i < all.size();) {
        if (placesOverlap(all[i].place, next.place)) {
          next = {.layer = std::min(all[i].layer, next.layer), .place = all[i].place.united(next.place)};
          all.erase(all.begin() + std::ptrdiff_t(i));
          i = 0;
        } else {
          ++i;
        }
      }
      all.push_back(next);
    }
    return all;
  }

  // One that stays while what lies behind it moves may have another place than before: it was taken away.
  void add(Overlay overlay, bool staysInPlace) {
    const auto& place = overlay.place;
    const auto isSameLayer = [&](const Overlay& each) { return each.layer == overlay.layer; };
    const auto isInTheWay = [&](std::size_t block) {
      return block >= overlay.layer && placesOverlap(blockOf(block), place) && !covers(place, blockOf(block));
    };
    const auto& layer = new_[overlay.layer];
    if (place.isEmpty() || !layer.liesOnScreen || layer.place.b != 0 || layer.place.c != 0 ||
        std::ranges::any_of(overlays_, isSameLayer) || std::ranges::any_of(blocks_, isInTheWay) ||
        std::ranges::any_of(overlays_, [&](const Overlay& each) { return placesOverlap(each.place, place); }))
      return;
    if (overlay.layer < movedNow_.begin && placesOverlap(place, move_->within)) return;  // it lies below
    const bool wentAlong = !staysInPlace && movedNow_.hold(overlay.layer);
    const bool isFree = staysInPlace && covers(move_->within, place);
    for (const auto& old : old_.overlays()) {
      const auto today = wentAlong ? old.place.offsetBy(move_->right, move_->down) : old.place;
      if (old_[old.layer].layer == new_[overlay.layer].layer && isInOrder_[old.layer] &&
          (today == place || (isFree && covers(move_->within, old.place))))
        overlay.before = old.place;
    }
    if (!overlay.before && !isFree) mark(place, 0);
    overlay.keepsBehind = true;
    overlay.isOutdated = !overlay.before || (!wentAlong && placesOverlap(place, move_->within));
    overlays_.push_back(overlay);
  }

  // Fades

  void chooseFades() {
    std::erase_if(candidates_, [&](const Candidate& each) {
      const auto place = wholeOf(each.layer);
      const bool isOnOther =
          std::ranges::any_of(overlays_, [&](const Overlay& overlay) { return holds(overlay, each.layer, place); });
      if (isOnOther) mark(place, each.layer);
      return isOnOther;
    });
    for (const auto& each : candidates_) {
      const auto place = wholeOf(each.layer);
      const bool isAlone = std::ranges::all_of(candidates_, [&](const Candidate& other) {
        return &other == &each || !placesOverlap(wholeOf(other.layer), place);
      });
      if (place.isEmpty() || (isAlone && addFade(each, place))) continue;
      mark(place, each.layer);
      if (each.before != none) markOld(old_[each.before].whole, each.before, isMoved(each.before));
    }
  }

  // With those of both that it touches.
  static Overlay joined(Overlay overlay, std::vector<Overlay>& some, std::vector<Overlay>& others) {
    for (bool isComplete = false; !isComplete;) {
      isComplete = true;
      for (auto* each : {&some, &others})
        std::erase_if(*each, [&](const Overlay& other) {
          if (!placesOverlap(other.place, overlay.place)) return false;
          overlay.layer = std::min(other.layer, overlay.layer);
          overlay.place = overlay.place.united(other.place);
          isComplete = false;
          return true;
        });
    }
    return overlay;
  }

  bool addFade(const Candidate& candidate, const CGRect& place) {
    const auto layer = candidate.layer;
    const auto end = new_[layer].end;
    // What lies over it and mixes unevenly has to be painted onto each mix, with all that comes after it.
    std::vector<Overlay> onTop;
    auto others = overlays_;
    if (new_[layer].isIndivisible() || CALayerPainter::holdsWhatBlends(*new_[layer].layer)) return false;
    for (const auto& each : others)
      if (each.layer < end && placesOverlap(each.place, place)) return false;
    for (std::size_t index = 0; index < new_.size(); ++index) {
      const auto& each = new_[index];
      if (index >= layer && index < end) continue;
      if (!each.mixesUnevenly && !each.isMadeOfWhatItHolds && !each.mayHoldLetters()) continue;
      if (!placesOverlap(wholeOf(index), place)) continue;
      if (each.end <= layer && !each.isIndivisible()) continue;
      if (std::ranges::any_of(others, [&](const Overlay& other) { return holds(other, index, wholeOf(index)); }))
        continue;
      if (each.group < end) return false;
      onTop.push_back(joined({.layer = each.group, .place = wholeOf(each.group), .isOutdated = true}, onTop, others));
      if (!covers(place, onTop.back().place)) return false;
    }
    for (const auto& overlay : onTop) {
      const auto isOnIt = [&](std::size_t block) { return holds(overlay, block, blockOf(block)); };
      if (std::ranges::any_of(blocks_, [&](std::size_t block) {
            return placesOverlap(blockOf(block), overlay.place) && !isOnIt(block);
          }))
        return false;
    }
    for (const auto& overlay : onTop)
      std::erase_if(blocks_, [&](std::size_t block) { return holds(overlay, block, blockOf(block)); });
    overlays_ = std::move(others);
    overlays_.insert(overlays_.end(), onTop.begin(), onTop.end());
    fades_.push_back({.layer = layer,
                      .place = place,
                      .right = int(std::lround(candidate.moved.x)),
                      .down = int(std::lround(candidate.moved.y)),
                      .onTop = onTop,
                      .isNew = candidate.before == none});
    return true;
  }

  std::vector<CGRect> placesToPaint() {
    for (const auto block : blocks_) blockPlaces_.push_back(blockOf(block));
    std::vector<CGRect> places;
    for (const auto& [place, layer] : marks_) {
      std::vector<CGRect> parts{place};
      for (auto& overlay : overlays_) {
        if (!placesOverlap(overlay.place, place)) continue;
        overlay.isOutdated = true;
        if (layer >= overlay.layer) parts = placesWithout(overlay.place, parts);
      }
      places.insert(places.end(), parts.begin(), parts.end());
    }
    places = joinedForPainting(places, blockPlaces_);
    auto changed = places;
    for (const auto& fade : fades_) changed.push_back(fade.place);
    for (auto& overlay : overlays_)
      overlay.isOutdated = overlay.isOutdated || std::ranges::any_of(changed, [&](const CGRect& place) {
                             return placesOverlap(overlay.place, place);
                           });
    return places;
  }

  const FrameLayers& old_;
  FrameLayers& new_;
  std::vector<bool> isOutdated_;  // of the old ones: their pixels must go
  std::vector<bool> isInOrder_;  // of the old ones
  std::size_t furthest_ = 0;  // of those that were found: one before it has changed places with another
  std::optional<FrameChanges::Move> move_{};
  Layers movedBefore_{}, movedNow_{};
  std::vector<Mark> marks_{};
  std::vector<Candidate> candidates_{};
  std::vector<Fade> fades_{};
  std::vector<Overlay> overlays_{};
  std::vector<std::size_t> blocks_{};  // the layers of which no part can be painted alone
  std::vector<CGRect> blockPlaces_{};
};

}

std::optional<std::size_t> FrameChanges::commonEnd(const FrameLayers& layers, const std::vector<Overlay>& overlays,
                                                   const CGRect& place) {
  auto end = none;
  for (const auto& overlay : overlays)
    if (placesOverlap(overlay.place, place)) end = std::min(end, overlay.layer);
  for (auto index = end; index < layers.size(); ++index) {
    if (!layers[index].paints() || !placesOverlap(layers[index].visible, place)) continue;
    std::vector<CGRect> rest{layers[index].visible.integral().intersection(place)};
    for (const auto& overlay : overlays)
      if (overlay.layer <= index) rest = placesWithout(overlay.place, rest);
    if (!rest.empty()) return std::nullopt;
  }
  return end;
}

FrameChanges changes(const FrameLayers& from, FrameLayers& to) { return Comparison(from, to).result(); }
