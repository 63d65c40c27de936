/*
 * Compares the layers of two frames and works out which pixels to move, which to mix and which to
 * paint. FrameChanges::between matches the layers and measures the new ones; ChangedPlaces then
 * gathers places to paint in marks_, from new layers, old layers, the edges of moving parts and
 * lastly the fading layers that can't be mixed. Gone layers have to be offered to fades_ before
 * the others are added, and the moves have to be known before the edges are marked. At the end
 * joined merges the places, ground by ground.
 */
#include "Platform/UIKit/Screen/FrameChanges.h"

#include <algorithm>
#include <cstddef>

#include "Platform/UIKit/Screen/ChangedFades.h"
#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/LayerChanges.h"
#include "Platform/UIKit/Screen/MovedParts.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

namespace {

class ChangedPlaces {
 public:
  ChangedPlaces(const FrameLayers& before, const FrameLayers& now, const LayerChanges& layers,
                const std::optional<PageFront>& lastFront)
      : old_(before), new_(now), layers_(layers), lastFront_(lastFront), parts_(layers.parts) {}

  FrameChanges result() {
    blocks_ = blocksFrom(0);
    if (!parts_.isEmpty()) front_ = PageFront::of(layers_, new_, blocks_, lastFront_);
    // PageFront::of needs the blocks before there is a front. Once it is known, they are gathered
    // again without those that stay in front on the page.
    if (front_) blocks_ = blocksFrom(0);
    for (std::size_t index = 0; index < new_.size(); ++index)
      if (new_[index].paints()) markNew(new_[index].visible, index, layers_.isChanged[index] && !isHidden(new_, index));
    for (std::size_t index = 0; index < old_.size(); ++index) {
      if (fades_.addGone(index)) {
        // Skips what the gone layer held: with layer 4 and an end of 9, the loop goes on at 9.
        index = old_[index].end - 1;
      } else if (old_[index].paints()) {
        markOld(old_[index].visible, index, layers_.isOutdated[index] && !isHidden(old_, index));
      }
    }
    const auto moves = movesOf(layers_.parts);
    for (std::size_t part = 0; part < parts_.size(); ++part) markWhatComesIntoSight(part, moves);
    // marks_ is passed by reference, so places marked for one refused layer already count as
    // painted for the next ones tried.
    fades_.add(front_, marks_, [this](std::size_t layer) { markFading(layer); });
    FrameChanges changes{.moves = moves, .fades = fades_.result(), .front = front_, .grounds = grounds()};
    if (!parts_.isEmpty() && !parts_[0].hidesAllBelow) changes.scrolledPage = parts_[0].place;
    changes.places = changes.joined(marks_);
    return changes;
  }

 private:
  // What stays in front of the page isn't painted together with it.
  std::vector<CGRect> blocksFrom(std::size_t first) const {
    std::vector<CGRect> blocks;
    for (auto index = first; index < new_.size(); ++index) {
      const auto block = new_[index].isIndivisible() ? new_[index].block() : CGRect();
      // A block in front that reaches beyond the page stays in the list, since beside the page it
      // is painted with the rest.
      if (!block.isEmpty() && !(isInFront(index) && covers(front_->page, block))) blocks.push_back(block);
    }
    return blocks;
  }

  std::vector<FrameChanges::Ground> grounds() const {
    std::vector<FrameChanges::Ground> grounds;
    for (auto part = parts_.size(); part-- > 0;)
      if (parts_[part].hidesAllBelow) grounds.push_back({parts_[part].place, blocksFrom(parts_[part].now.begin)});
    grounds.push_back({CGRect::null(), blocks_});
    // The null place stands for the screen. It comes last and takes whatever the sliding pages
    // have left over.
    return grounds;
  }

  void mark(const CGRect& place) {
    if (!place.isEmpty() && std::ranges::none_of(marks_, [&](const CGRect& each) { return covers(each, place); }))
      marks_.push_back(place);
  }
  void mark(const std::vector<CGRect>& places) {
    for (const auto& place : places) mark(place);
  }

  void markNew(const CGRect& place, std::size_t layer, bool isChanged) {
    const auto above = parts_.firstAbove(layer, &MovedPart::now);
    if (isInFront(layer)) {
      if (isChanged) mark(placesWithout(front_->page, parts_.seen(place, above)));  // on the page it is painted anyway
      if (!front_->hasStayed) mark(parts_.beside(place.intersection(front_->page)));  // once it has been taken off
    } else if (isChanged) {
      mark(parts_.seen(place, above));
    } else if (!parts_.holding(layer, &MovedPart::now)) {
      // An unchanged layer that lies over a moving part is painted again where they overlap,
      // because the pixels moved there come from other places.
      for (const auto& part : parts_)
        if (layer >= part.now.end) mark(parts_.seen(place.intersection(part.place), above));
    }
  }

  // Where its pixels are now. What lay over a part went along, if it wasn't taken off before.
  void markOld(const CGRect& place, std::size_t layer, bool isOutdated) {
    // lastFront_ is read only if the front has stayed, so hasStayed must imply that the last frame
    // had one.
    const bool wasTakenOff = front_ && front_->hasStayed && layer >= lastFront_->first;
    if (const auto* part = parts_.holding(layer, &MovedPart::before)) {
      // The old pixels have travelled with the part: what was at 100 in a page that moves up by 30
      // is to be painted over at 70.
      if (isOutdated && !wasTakenOff)
        mark(parts_.seen(part->moved(place), parts_.firstAbove(layer, &MovedPart::before)));
      return;
    }
    if (isOutdated && !place.isEmpty()) {
      std::vector<CGRect> left{place.integral()};
      // Leaves out parts that hide the layer or that it lay over; for the latter the loop below
      // marks the shifted copy.
      for (const auto& part : parts_)
        if (part.hidesAllBelow || layer >= part.before.end) left = placesWithout(part.place, left);
      mark(wasTakenOff ? placesWithout(front_->page, left) : left);
    }
    // This also applies to unchanged layers: a bar over a list that moves by 30 leaves a copy of
    // itself 30 further on.
    for (std::size_t part = 0; part < parts_.size() && !wasTakenOff; ++part)
      if (layer >= parts_[part].before.end) mark(parts_.seen(parts_[part].moved(place), part + 1));
  }

  void markWhatComesIntoSight(std::size_t index, const std::vector<PixelMove>& moves) {
    const auto& part = parts_[index];
    auto missing = parts_.seen(part.place, index + 1);
    // What no move fills is new. If a page 800 high moves up by 50, its pixels fill 0 to 750 and
    // the strip from 750 to 800 is marked.
    for (const auto& move : moves) missing = placesWithout(move.to, missing);
    mark(missing);
    if (!part.hidesAllBelow) return;
    // Its rim, where others are seen beside it or through it.
    const auto whole = new_[part.now.begin].whole, wholeBefore = old_[part.before.begin].whole;
    mark(placesWithout(part.place, parts_.seen(whole, index + 1)));
    mark(parts_.seen(wholeBefore, 0));  // what it has left
    if (wholeBefore.isEmpty()) return;
    // The old rim lay over the parts below, and their moves carried a copy of it along.
    for (const auto& rim : placesWithout(part.placeBefore, {wholeBefore.integral()}))
      for (std::size_t below = 0; below < index; ++below) mark(parts_.seen(parts_[below].moved(rim), below + 1));
  }

  // While something moves or fades, it may come into sight in a picture that was kept.
  bool isHidden(const FrameLayers& layers, std::size_t index) const {
    return parts_.isEmpty() && layers_.fading.empty() && layers.isHidden(index);
  }

  bool isInFront(std::size_t layer) const { return front_ && layer >= front_->first; }

  // Marks the layer where it is and where it was, as changed in both frames, so that its old look
  // goes too.
  void markFading(std::size_t layer) {
    markNew(new_[layer].whole, layer, true);
    const auto before = layers_.before[layer];
    if (before != FrameLayers::none) markOld(old_[before].whole, before, true);
  }

  const FrameLayers& old_;
  const FrameLayers& new_;
  const LayerChanges& layers_;
  const std::optional<PageFront>& lastFront_;
  MovedParts parts_;
  // Holds references to parts_ and to what the members above refer to. It has to be declared after
  // them, and a copy of this object would go on reading the first one's parts.
  ChangedFades fades_{old_, new_, layers_, parts_};
  std::optional<PageFront> front_{};
  std::vector<CGRect> blocks_{}, marks_{};
};

}

std::vector<CGRect> FrameChanges::joined(const std::vector<CGRect>& places) const {
  std::vector<CGRect> result, left = places;
  for (const auto& [ground, blocks] : grounds) {
    const auto isBeside = [&](const CGRect& place) { return !ground.isNull() && !covers(ground, place); };
    // The partition returns its second half, the places that lie wholly on this ground. For the
    // null ground that is everything.
    const auto inside = std::ranges::partition(left, isBeside);
    const auto onGround = joinedForPainting({inside.begin(), inside.end()}, blocks);
    left.erase(inside.begin(), inside.end());
    // Joining may make a place grow beyond its ground. It then goes back to be joined on a lower
    // one.
    for (const auto& place : onGround) (isBeside(place) ? left : result).push_back(place);
  }
  return result;
}

FrameChanges FrameChanges::between(const FrameLayers& before, FrameLayers& now,
                                   const std::optional<PageFront>& lastFront) {
  const auto layers = LayerChanges::between(before, now);
  // LayerChanges works without the measures, but ChangedPlaces reads `whole` in both frames, so
  // `before` must have been measured in its turn.
  now.measure();
  return ChangedPlaces(before, now, layers, lastFront).result();
}

}
