#include "Platform/UIKit/Screen/FrameChanges.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <iterator>
#include <utility>

#include "Platform/UIKit/Screen/FrameLayers.h"

namespace {

using Ink = FrameLayer::Ink;

constexpr CGFloat leastDifference = 1e-4;  // in pixels
bool isSame(CGFloat a, CGFloat b) { return std::abs(a - b) < leastDifference; }
bool isSame(const CGRect& a, const CGRect& b) {
  return isSame(a.minX(), b.minX()) && isSame(a.minY(), b.minY()) && isSame(a.maxX(), b.maxX()) &&
         isSame(a.maxY(), b.maxY());
}
bool isWhole(CGFloat value) { return isSame(value, std::round(value)); }
bool overlap(const CGRect& a, const CGRect& b) { return !a.intersection(b).isEmpty(); }
bool contains(const CGRect& outer, const CGRect& inner) { return outer.united(inner) == outer; }
CGFloat areaOf(const CGRect& rect) { return rect.width() * rect.height(); }

class Comparison {
 public:
  Comparison(const FrameLayers& from, FrameLayers& to) : old_(from), new_(to), isOutdated_(from.size(), true) {}

  FrameChanges result() {
    for (std::size_t index = 0; index < new_.size(); index = new_[index].end) compare(index, {});
    for (std::size_t index = 0; index < old_.size(); ++index)
      if (isOutdated_[index] && old_[index].paints()) mark(placeToday(index));
    if (move_) markWhatWasMovedWrongly();
    new_.measure();
    return {move_, joined()};
  }

 private:
  struct Above {  // what a layer has from those that it lies in
    CGPoint moved{};  // since the last frame, with all of its pixels
    bool isNew = false;  // whatever it holds looks different because of it
  };
  struct Layers {
    std::size_t begin = 0, end = 0;
  };

  void compare(std::size_t index, Above above) {
    const auto& now = new_[index];
    const auto found = old_.find(*now.layer);
    const auto* before = found == FrameLayers::none ? nullptr : &old_[found];
    if (before && before->version == now.version && before->versionOfView == now.versionOfView && !now.isAnimating)
      new_.setInk(index, before->ink);

    bool isKept = before && !above.isNew && found >= furthest_ && isUnchanged(*before, now, above.moved);
    if (before) furthest_ = std::max(furthest_, found);
    if (isKept) {
      const CGPoint scrolled{now.place.tx - before->place.tx - above.moved.x,
                             now.place.ty - before->place.ty - above.moved.y};
      if (!isSame(scrolled.x, 0) || !isSame(scrolled.y, 0)) {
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
      if (now.paints()) mark(now.visible);
      above.isNew = above.isNew || now.changesWhatItHolds || (before && before->changesWhatItHolds);
    }
    for (auto inside = index + 1; inside < now.end; inside = new_[inside].end) compare(inside, above);
  }

  static bool isUnchanged(const FrameLayer& before, const FrameLayer& now, CGPoint moved) {
    const auto transform = [](const FrameLayer& layer) {
      return std::array{layer.place.a, layer.place.b, layer.place.c, layer.place.d};
    };
    const auto isAt = [&](const CGRect& old, const CGRect& today) {
      return isSame(old.offsetBy(moved.x, moved.y), today);
    };
    return before.version == now.version && before.versionOfView == now.versionOfView && before.above == now.above &&
           before.opacity == now.opacity && !before.isAnimating && !now.isAnimating &&
           transform(before) == transform(now) && isAt(before.box, now.box) &&
           (!now.showsWhatLiesBehind || isAt(before.visible, now.visible));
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
    for (const auto& part : without(moved(move_->within), {move_->within})) mark(part);  // what comes into sight
  }

  CGRect moved(const CGRect& place) const {
    return place.intersection(move_->within).offsetBy(move_->right, move_->down).intersection(move_->within);
  }
  CGRect placeToday(std::size_t before) const {
    const bool isMoved = move_ && before > movedBefore_.begin && before < movedBefore_.end;
    return isMoved ? moved(old_[before].visible) : old_[before].visible;
  }

  // What lay over it went along, and what lies over it now has to be painted on what came.
  void markWhatWasMovedWrongly() {
    for (auto index = movedBefore_.end; index < old_.size(); ++index)
      if (old_[index].paints()) mark(moved(old_[index].visible));
    for (auto index = movedNow_.end; index < new_.size(); ++index)
      if (new_[index].paints()) mark(new_[index].visible.intersection(move_->within));
  }

  void mark(const CGRect& place) {
    if (place.isEmpty()) return;
    const auto pixels = place.integral();
    if (std::ranges::none_of(marks_, [&](const CGRect& each) { return contains(each, pixels); }))
      marks_.push_back(pixels);
  }

  // The places to paint, all in all. What is made from whatever lies behind it is in one of them as a whole, or in
  // none.
  std::vector<CGRect> joined() {
    for (std::size_t index = 0; index < new_.size(); ++index)
      if (new_[index].showsWhatLiesBehind && !new_[index].whole.isEmpty())
        indivisible_.push_back(new_[index].whole.integral());
    std::vector<CGRect> places;
    for (const auto& each : indivisible_)
      if (std::ranges::any_of(marks_, [&](const CGRect& mark) { return overlap(mark, each); }))
        add(withWhatItCuts(each), places);
    const auto blocks = places;
    for (const auto& mark : marks_) {
      std::vector<CGRect> parts{mark};
      for (const auto& block : blocks) parts = without(block, parts);
      for (const auto& part : parts) add(part, places);
    }
    return places;
  }

  CGRect withWhatItCuts(CGRect place) const {
    for (auto before = CGRect::null(); before != place;) {
      before = place;
      for (const auto& each : indivisible_)
        if (overlap(each, place)) place = place.united(each);
    }
    return place;
  }

  // Two places cost less as one if the way through all layers costs more than the pixels between them.
  void add(CGRect place, std::vector<CGRect>& to) const {
    constexpr CGFloat wayThroughAllLayers = 60'000;  // in pixels that could be painted meanwhile
    for (std::size_t i = 0; i < to.size();) {
      const auto both = withWhatItCuts(place.united(to[i]));
      if (areaOf(both) > areaOf(place) + areaOf(to[i]) + wayThroughAllLayers) {
        ++i;
      } else {
        place = both;
        to.erase(to.begin() + std::ptrdiff_t(i));
        i = 0;
      }
    }
    to.push_back(place);
  }

  static std::vector<CGRect> without(const CGRect& block, const std::vector<CGRect>& places) {
    std::vector<CGRect> rest;
    for (const auto& place : places) {
      const auto cut = place.intersection(block);
      if (cut.isEmpty()) {
        rest.push_back(place);
        continue;
      }
      const CGRect parts[] = {{place.minX(), place.minY(), place.width(), cut.minY() - place.minY()},
                              {place.minX(), cut.maxY(), place.width(), place.maxY() - cut.maxY()},
                              {place.minX(), cut.minY(), cut.minX() - place.minX(), cut.height()},
                              {cut.maxX(), cut.minY(), place.maxX() - cut.maxX(), cut.height()}};
      std::ranges::copy_if(parts, std::back_inserter(rest), [](const CGRect& part) { return !part.isEmpty(); });
    }
    return rest;
  }

  const FrameLayers& old_;
  FrameLayers& new_;
  std::vector<bool> isOutdated_;  // of the old ones: their pixels must go
  std::size_t furthest_ = 0;  // of those that were found: one before it has changed places with another
  std::optional<FrameChanges::Move> move_{};
  Layers movedBefore_{}, movedNow_{};
  std::vector<CGRect> marks_{}, indivisible_{};
};

}

FrameChanges changes(const FrameLayers& from, FrameLayers& to) { return Comparison(from, to).result(); }
