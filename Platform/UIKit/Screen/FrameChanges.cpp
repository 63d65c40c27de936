#include "Platform/UIKit/Screen/FrameChanges.h"

#include <algorithm>
#include <cstddef>

#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/LayerChanges.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

namespace CorvinaKit {

namespace {

class ChangedPlaces {
 public:
  ChangedPlaces(const FrameLayers& before, const FrameLayers& now, const LayerChanges& layers,
                const std::optional<PageFront>& lastFront)
      : old_(before), new_(now), layers_(layers), lastFront_(lastFront), page_(layers.page) {}

  FrameChanges result() {
    for (std::size_t index = 0; index < new_.size(); ++index)
      if (new_[index].isIndivisible() && !new_[index].block().isEmpty()) blocks_.push_back(new_[index].block());
    if (page_) front_ = PageFront::of(layers_, new_, blocks_, lastFront_);
    for (std::size_t index = 0; index < new_.size(); ++index)
      if (new_[index].paints()) markNew(new_[index].visible, index, layers_.isChanged[index]);
    for (std::size_t index = 0; index < old_.size(); ++index)
      if (old_[index].paints()) markOld(old_[index].visible, index, layers_.isOutdated[index]);
    if (page_)
      for (const auto& place : page_->comesIntoSight()) mark(place);
    for (const auto layer : layers_.fading)
      if (!mayFade(layer) || !addFade(layer)) markFading(layer);
    return {page_, joinedForPainting(marks_, blocks_), fades_, front_, blocks_};
  }

 private:
  void mark(const CGRect& place) {
    const auto pixels = place.integral();
    if (!place.isEmpty() && std::ranges::none_of(marks_, [&](const CGRect& each) { return covers(each, pixels); }))
      marks_.push_back(pixels);
  }
  void markBesidePage(const CGRect& place) {
    if (place.isEmpty()) return;
    for (const auto& part : placesWithout(page_->place, {place.integral()})) mark(part);
  }

  void markNew(const CGRect& place, std::size_t layer, bool isChanged) {
    if (isInFront(layer)) {
      if (isChanged) markBesidePage(place);  // on the page it is painted anyway
    } else if (isChanged) {
      mark(place);
    } else if (page_ && layer >= page_->now.end) {
      mark(place.intersection(page_->place));
    }
  }

  // Where its pixels are now. What lay over the page went along, if it wasn't taken off before.
  void markOld(const CGRect& place, std::size_t layer, bool isOutdated) {
    const bool wasTakenOff = front_ && front_->hasStayed && layer >= lastFront_->first;
    if (!page_ || layer <= page_->before.begin) {
      if (isOutdated) mark(place);
    } else if (page_->before.hold(layer)) {
      if (isOutdated && !wasTakenOff) mark(page_->moved(place));
    } else {
      if (isOutdated) markBesidePage(place);
      if (!wasTakenOff) mark(page_->moved(place));
    }
  }

  bool isInFront(std::size_t layer) const { return front_ && layer >= front_->first; }
  CGRect placeOf(std::size_t layer) const { return new_[layer].whole.integral(); }

  // It has to lie on the page or beside it, and no other one may fade there.
  bool mayFade(std::size_t layer) const {
    const auto place = placeOf(layer);
    if (place.isEmpty() || isInFront(layer) ||
        (page_ && placesOverlap(place, page_->place) && !covers(page_->place, place)))
      return false;
    return std::ranges::none_of(layers_.fading, [&](std::size_t other) {
      return other != layer && !isInFront(other) && placesOverlap(placeOf(other), place);
    });
  }

  bool addFade(std::size_t layer) {
    auto fade = LayerFade::of(layer, new_, front_ ? front_->first : new_.size(), marks_);
    if (!fade) return false;
    if (page_ && page_->now.hold(layer)) {
      fade->right = page_->right;
      fade->down = page_->down;
    }
    fade->isNew = layers_.before[layer] == FrameLayers::none;
    fades_.push_back(*fade);
    return true;
  }

  void markFading(std::size_t layer) {
    markNew(new_[layer].whole, layer, true);
    const auto before = layers_.before[layer];
    if (before != FrameLayers::none) markOld(old_[before].whole, before, true);
  }

  const FrameLayers& old_;
  const FrameLayers& new_;
  const LayerChanges& layers_;
  const std::optional<PageFront>& lastFront_;
  const std::optional<ScrolledPage>& page_;
  std::optional<PageFront> front_{};
  std::vector<CGRect> blocks_{}, marks_{};
  std::vector<LayerFade> fades_{};
};

}

FrameChanges FrameChanges::between(const FrameLayers& before, FrameLayers& now,
                                   const std::optional<PageFront>& lastFront) {
  const auto layers = LayerChanges::between(before, now);
  now.measure();
  return ChangedPlaces(before, now, layers, lastFront).result();
}

}
