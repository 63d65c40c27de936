#include "Platform/UIKit/Screen/ScreenPainter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layers/CALayerPainter.h"
#include "Platform/UIKit/Screen/FrameChanges.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

// A place on the screen, and which of the layers are painted there.
class ScreenPainter::Part : public CALayerPainter::Guide {
 public:
  // On whatever the screen shows.
  static Part on(FrameLayers& layers, const FrameChanges::Overlay& overlay) {
    return Part(layers, overlay.place, overlay.layer, true, FrameLayers::none);
  }
  static Part below(FrameLayers& layers, const CGRect& place, std::size_t end) {
    return Part(layers, place, layers.groundOf(place, end), false, end);
  }
  Part& fading(const std::vector<FrameChanges::Fade>& fades, CGFloat opacity) {
    fades_ = &fades;
    opacityOfFades_ = opacity;
    return *this;
  }

  const CGRect& place() const { return place_; }
  bool hasGround() const { return ground_ != FrameLayers::none; }
  bool isOutside(const CALayer& layer) const override {
    const auto index = layers_.find(layer);
    return index == FrameLayers::none || index >= end_ || (hasGround() && layers_[index].end <= ground_) ||
           !placesOverlap(layers_[index].whole, place_);
  }
  bool isCovered(const CALayer& layer) const override {
    const auto index = layers_.find(layer);
    return hasGround() && index < ground_ && (isPainted_ || layers_[index].ink != CALayerPainter::Ink::unknown);
  }
  CGFloat opacityOf(const CALayer& layer) const override {
    const auto fades = [&](const FrameChanges::Fade& fade) { return layers_[fade.layer].layer == &layer; };
    return fades_ && std::ranges::any_of(*fades_, fades) ? opacityOfFades_ : layer.opacity();
  }
  void didPaint(const CALayer& layer, CALayerPainter::Ink ink) override {
    const auto index = layers_.find(layer);
    if (!layers_[index].isAnimating) layers_.setInk(index, ink);  // else it may be empty just now
  }

 private:
  Part(FrameLayers& layers, const CGRect& place, std::size_t ground, bool isPainted, std::size_t end)
      : layers_(layers), place_(place), ground_(ground), isPainted_(isPainted), end_(end) {}

  FrameLayers& layers_;
  CGRect place_;
  std::size_t ground_;  // the first of them
  bool isPainted_;  // what lies below the ground
  std::size_t end_;
  const std::vector<FrameChanges::Fade>* fades_ = nullptr;
  CGFloat opacityOfFades_ = 1;
};

void ScreenPainter::init(CGSize size, CGFloat scale) {
  picture_ = make<CGContext>(size, scale, true);
  picture_->prepareForMoves();
  pixels_ = {std::ceil(size.width * scale), std::ceil(size.height * scale)};
  scale_ = scale;
}

std::vector<CGRect> ScreenPainter::paint() {
  time_ = CACurrentMediaTime();
  const auto before = std::exchange(layers_, FrameLayers(pixels_, scale_, time_, layers_.size()));
  auto changes = ::changes(before, layers_);
  paintedShare_ = 0;
  uncover(changes);
  if (changes.move) picture_->movePixels(changes.move->within, changes.move->right, changes.move->down);
  fades_.paint(*picture_, changes, layers_, [&](const std::vector<CGRect>& places, CGFloat opacityOfFades) {
    paint(places, changes, opacityOfFades);
  });
  paintOverlays(changes);

  auto places = changes.places;
  for (const auto& fade : changes.fades) {
    places.push_back(fade.place);
    paintedShare_ += shareOf(fade.place);
  }
  for (const auto& overlay : changes.overlays)
    if (overlay.isOutdated) places.push_back(overlay.place);
  if (changes.move) places.push_back(changes.move->within);
  return places;
}

// What lies behind the overlays is moved and painted without them.
void ScreenPainter::uncover(const FrameChanges& changes) {
  std::vector<Behind> behind;
  for (const auto& overlay : changes.overlays) {
    if (!overlay.before) continue;
    const auto* layer = layers_[overlay.layer].layer;
    const auto kept = std::ranges::find(behind_, layer, &Behind::overlay);
    if (overlay.isOutdated) {
      picture_->setPixels(kept->place, *kept->picture);
    } else {
      behind.push_back({layer, overlay.place, kept->picture});
    }
  }
  behind_ = std::move(behind);
}

void ScreenPainter::paint(const std::vector<CGRect>& places, FrameChanges& changes, CGFloat opacityOfFades) {
  const auto paintBelow = [&](const CGRect& place, std::size_t end) {
    paint(Part::below(layers_, place, end).fading(changes.fades, opacityOfFades));
  };
  for (const auto& place : places) {
    for (auto& overlay : changes.overlays) {
      if (overlay.isOutdated || !placesOverlap(overlay.place, place)) continue;
      const auto kept = std::ranges::find(behind_, layers_[overlay.layer].layer, &Behind::overlay);
      picture_->setPixels(kept->place, *kept->picture);
      behind_.erase(kept);
      overlay.isOutdated = true;
    }
    if (const auto end = FrameChanges::commonEnd(layers_, changes.overlays, place)) {
      paintBelow(place, *end);
      continue;
    }
    // A place that reaches under an overlay is only cut where that leaves one part: else the way is longer.
    std::vector<CGRect> beside{place};
    for (const auto& overlay : changes.overlays)
      if (const auto rest = placesWithout(overlay.place, beside); rest.size() < 2) beside = rest;
    for (const auto& part : beside) paintBelow(part, FrameLayers::none);
    for (const auto& overlay : changes.overlays)
      if (placesOverlap(overlay.place, place)) paintBelow(place.intersection(overlay.place), overlay.layer);
    for (const auto& block : changes.blocks)
      if (placesOverlap(block, place) && std::ranges::any_of(changes.overlays, [&](const auto& overlay) {
            return placesOverlap(overlay.place, block) && !covers(overlay.place, block);
          }))
        if (const auto end = FrameChanges::commonEnd(layers_, changes.overlays, block)) paintBelow(block, *end);
  }
}

void ScreenPainter::paintOverlays(const FrameChanges& changes) {
  std::vector<FrameLayers::Overlay> kept;
  for (const auto& overlay : changes.overlays) {
    if (overlay.keepsBehind) kept.push_back({overlay.layer, overlay.place});
    if (!overlay.isOutdated) continue;
    if (overlay.keepsBehind)
      behind_.push_back({layers_[overlay.layer].layer, overlay.place, picture_->pixels(overlay.place)});
    paint(Part::on(layers_, overlay));
  }
  layers_.setOverlays(std::move(kept));
}

void ScreenPainter::paint(Part part) {
  const auto& place = part.place();
  CALayerPainter painter(*picture_, time_);
  painter.setGuide(part);
  picture_->saveGState();
  picture_->clipToPixels(place);
  if (!part.hasGround()) {
    picture_->setFillColor({1, 1, 1});
    picture_->fill(picture_->clipBounds());
  }
  const auto windows = UIApplication::shared()->windows();
  for (auto window = windows.rbegin(); window != windows.rend(); ++window) painter.paint(*(*window)->layer());
  picture_->restoreGState();
  paintedShare_ += shareOf(place);
}
