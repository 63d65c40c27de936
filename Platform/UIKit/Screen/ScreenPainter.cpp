#include "Platform/UIKit/Screen/ScreenPainter.h"

#include <cmath>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layers/CALayerPainter.h"
#include "Platform/UIKit/Screen/FrameChanges.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace {

class GuideToPlace : public CALayerPainter::Guide {
 public:
  GuideToPlace(FrameLayers& layers, const CGRect& place)
      : layers_(layers), place_(place), ground_(layers.groundOf(place)) {}
  bool hasGround() const { return ground_ != FrameLayers::none; }
  bool isOutside(const CALayer& layer) const override {
    const auto index = layers_.find(layer);
    return index == FrameLayers::none || (hasGround() && layers_[index].end <= ground_) ||
           layers_[index].whole.intersection(place_).isEmpty();
  }
  bool isCovered(const CALayer& layer) const override {
    const auto index = layers_.find(layer);
    return hasGround() && index < ground_ && layers_[index].ink != CALayerPainter::Ink::unknown;
  }
  void didPaint(const CALayer& layer, CALayerPainter::Ink ink) override {
    const auto index = layers_.find(layer);
    if (!layers_[index].isAnimating) layers_.setInk(index, ink);  // else it may be empty just now
  }

 private:
  FrameLayers& layers_;
  const CGRect& place_;
  std::size_t ground_;
};

}

void ScreenPainter::init(CGSize size, CGFloat scale) {
  picture_ = make<CGContext>(size, scale, true);
  pixels_ = {std::ceil(size.width * scale), std::ceil(size.height * scale)};
  scale_ = scale;
}

std::vector<CGRect> ScreenPainter::paint() {
  const auto time = CACurrentMediaTime();  // for comparing and painting: the clock goes on
  const auto before = std::exchange(layers_, FrameLayers(pixels_, scale_, time));
  auto [move, places] = changes(before, layers_);
  if (move) picture_->movePixels(move->within, move->right, move->down);
  const auto windows = UIApplication::shared()->windows();
  double painted = 0;
  for (const auto& place : places) {
    GuideToPlace guide(layers_, place);
    CALayerPainter painter(*picture_, time);
    painter.setGuide(guide);
    picture_->saveGState();
    picture_->clipToPixels(place);
    if (!guide.hasGround()) {
      picture_->setFillColor({1, 1, 1});
      picture_->fill(picture_->clipBounds());
    }
    for (auto window = windows.rbegin(); window != windows.rend(); ++window) painter.paint(*(*window)->layer());
    picture_->restoreGState();
    painted += place.width() * place.height();
  }
  paintedShare_ = painted / (pixels_.width * pixels_.height);
  if (move) places.push_back(move->within);
  return places;
}
