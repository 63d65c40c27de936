/*
 * Brings the kept picture from the last frame to this one. The layers are listed and compared with
 * those before; then the front of a scrolled page is taken off, pixels are moved, what has changed
 * or fades is painted, and the front is put on top again. The order counts, as each step works on
 * the picture that the one before has left. For each place a Part tells the layer painter which
 * layers to leave out, and notes what that painter reports about their ink.
 */
#include "Platform/UIKit/Screen/ScreenPainter.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Rounding.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layers/CALayerPainter.h"
#include "Platform/UIKit/Screen/FrameChanges.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

// A place on the screen, and which of the layers are painted there.
class ScreenPainter::Part : public CALayerPainter::Guide {
 public:
  // Those from `first` on, over whatever the screen shows.
  static Part onTop(FrameLayers& layers, const CGRect& place, std::size_t first, std::size_t end) {
    Part part(layers, place, end);
    part.first_ = first;
    // What lies below is on the screen already, so it is left out even if its ink isn't known yet.
    part.hidesNothing_ = true;
    return part;
  }
  // Those before `end`, but for what one of them hides.
  static Part below(FrameLayers& layers, const CGRect& place, std::size_t end) {
    Part part(layers, place, end);
    // None if no layer hides all below it at this place; paint then begins with white.
    part.first_ = layers.groundOf(place, end);
    return part;
  }
  // All fades get the same opacity instead of their own, but for the one left out, which opacityOf
  // tests first and gives 0.
  void setFades(const std::vector<LayerFade>& fades, CGFloat opacity, const CALayer* leftOut = nullptr) {
    for (const auto& fade : fades) fades_.push_back(fade.layer);
    opacityOfFades_ = opacity;
    leftOut_ = leftOut;
  }

  const CGRect& place() const { return place_; }
  bool hasGround() const { return first_ != FrameLayers::none; }

  bool isOutside(const CALayer& layer) const override {
    const auto index = layers_.find(layer);
    // A layer that ends at or before the ground is left out with all it holds. One that begins
    // before the ground but reaches past it is not, since something in it may still be seen.
    return index == FrameLayers::none || index >= end_ || (hasGround() && layers_[index].end <= first_) ||
           !placesOverlap(layers_[index].whole, place_);
  }
  bool isCovered(const CALayer& layer) const override {
    const auto index = layers_.find(layer);
    // Below the front, a layer of unknown ink doesn't count as covered, so that didPaint can still
    // learn what it paints.
    return hasGround() && index < first_ && (hidesNothing_ || layers_[index].ink != CALayerPainter::Ink::unknown);
  }
  CGFloat opacityOf(const CALayer& layer) const override {
    if (&layer == leftOut_) return 0;
    return std::ranges::find(fades_, &layer) == fades_.end() ? layer.opacity() : opacityOfFades_;
  }
  void didFill(const CALayer& layer) override {
    const auto index = layers_.find(layer);
    if (!layers_[index].isAnimating) layers_.setFilled(index);
  }
  void didPaint(const CALayer& layer, CALayerPainter::Ink ink) override {
    const auto index = layers_.find(layer);
    if (!layers_[index].isAnimating) layers_.setInk(index, ink);  // else it may be empty just now
  }

 private:
  Part(FrameLayers& layers, const CGRect& place, std::size_t end) : layers_(layers), place_(place), end_(end) {}

  FrameLayers& layers_;
  CGRect place_;
  std::size_t first_ = FrameLayers::none, end_;
  bool hidesNothing_ = false;
  std::vector<const CALayer*> fades_{};
  CGFloat opacityOfFades_ = 1;
  const CALayer* leftOut_ = nullptr;
};

// What KeptFades calls back to get its pictures painted. It gathers the places from paintPlaces,
// which the screen painter reports as changed.
struct ScreenPainter::Fades : KeptFades::Painter {
  Fades(ScreenPainter& screen, const FrameChanges& changes) : screen(screen), changes(changes) {}
  void paintPlaces(const std::vector<CGRect>& places, std::optional<CGFloat> opacity) override {
    screen.paintPlaces(places, changes, opacity);
    painted.insert(painted.end(), places.begin(), places.end());
  }
  void paintOver(const CGRect& place, const CALayer& layer, const CALayer* leftOut) override {
    const auto index = screen.layers_.find(layer);
    // Ends with the layer's own end, so only this layer and what it holds are painted, on what the
    // picture shows now.
    auto part = Part::onTop(screen.layers_, place, index, screen.layers_[index].end);
    part.setFades(changes.fades, 1, leftOut);
    screen.paint(part);
  }
  ScreenPainter& screen;
  const FrameChanges& changes;
  std::vector<CGRect> painted{};  // more than what has changed, where that costs less
};

void ScreenPainter::init(CGSize size, CGFloat scale, const Ref<ScreenPainter>& last) {
  picture_ = make<CGContext>(size, scale, true, last ? last->picture_.get() : nullptr);
  constexpr double rest = 0.3;  // a window that changes its size has a new painter for each frame
  // Holds the picture weakly: a painter that is replaced within the 0.3 seconds isn't kept alive,
  // and nothing is prepared for it.
  const auto prepare = [picture = Weak<CGContext>(picture_)] {
    if (const auto kept = picture.lock()) kept->prepareForMoves();
  };
  RunLoop::main().perform(prepare, rest);
  constexpr auto up = FloatingPointRoundingRule::up;
  // Rounded up, so that a pixel that is only partly filled at the right or lower edge belongs to
  // the screen.
  pixels_ = {pixelsIn(size.width, scale, up), pixelsIn(size.height, scale, up)};
  scale_ = scale;
}

std::vector<CGRect> ScreenPainter::paint() {
  time_ = CACurrentMediaTime();
  // After the swap, layersBefore_ is the last frame, and list fills the older one anew.
  std::swap(layers_, layersBefore_);
  layers_.list(pixels_, scale_, time_, layersBefore_);
  const auto changes = FrameChanges::between(layersBefore_, layers_, front_);
  scrolledPage_ = changes.scrolledPage;
  paintedShare_ = 0;
  std::vector<CGRect> places;
  // Must come before the moves, or the bars in front would be dragged along with the page. A front
  // can only have stayed if there was one, so front_ is set here.
  if (changes.front && changes.front->hasStayed) {
    takeOffFront(*front_);
    // Where the front was, its old pixels are gone now, so these places have changed even if
    // nothing else happens there.
    places = front_->places;
  } else if (front_) {
    fades_.forget(front_->places);  // they were kept without it
  }
  // One rectangle holds source and target, and the moves run in their given order, as a later one
  // may overwrite what an earlier one reads.
  for (const auto& move : changes.moves) picture_->movePixels(move.to.united(move.from()), move.right, move.down);
  Fades fades(*this, changes);
  fades_.paint(*picture_, changes, fades);
  // Cleared only now, because takeOffFront needed the pixels from the last frame; paintFront fills
  // it again.
  behindFront_.clear();
  if (changes.front) paintFront(*changes.front);
  front_ = changes.front;

  places.insert(places.end(), fades.painted.begin(), fades.painted.end());
  for (const auto& fade : changes.fades) places.insert(places.end(), fade.places.begin(), fade.places.end());
  for (const auto& move : changes.moves) places.push_back(move.to);
  if (changes.front) places.insert(places.end(), changes.front->places.begin(), changes.front->places.end());
  return places;
}

// The kept pixels are matched to the places by index, so both must come from the same frame.
void ScreenPainter::takeOffFront(const PageFront& front) {
  for (std::size_t i = 0; i < front.places.size(); ++i) picture_->setPixels(front.places[i], *behindFront_[i]);
}

void ScreenPainter::paintFront(const PageFront& front) {
  for (const auto& place : front.places) {
    // Taken before the front is painted over it, for takeOffFront in the next frame.
    behindFront_.push_back(picture_->pixels(place));
    paint(Part::onTop(layers_, place, front.first, layers_.size()));
  }
}

// On the page, without what stays in front of it.
void ScreenPainter::paintPlaces(const std::vector<CGRect>& places, const FrameChanges& changes,
                                std::optional<CGFloat> opacityOfFades) {
  const auto paintBelow = [&](const CGRect& place, std::size_t end) {
    auto part = Part::below(layers_, place, end);
    if (opacityOfFades) part.setFades(changes.fades, *opacityOfFades);
    paint(part);
  };
  for (const auto& place : places) {
    // A place that reaches beyond the page is painted with all layers first. Its part on the page
    // is then painted again without the front, which paintFront adds later.
    if (!changes.front || !covers(changes.front->page, place)) paintBelow(place, layers_.size());
    if (changes.front && placesOverlap(changes.front->page, place))
      paintBelow(place.intersection(changes.front->page), changes.front->first);
  }
}

void ScreenPainter::paint(Part part) {
  // Pictures between two pixels look different where they are cut. So more is painted, and put back. A page cuts them
  // anyway, and what lies beside it shall rest while it moves.
  const auto& place = part.place();
  // A place at (20, 20) of 200 x 200 is painted from (19, 19) with 202 x 202. The edges are the
  // ring of one pixel around it; where the place ends at the page or the screen, there is none.
  const auto cut =
      place.insetBy(-1, -1).intersection(covers(scrolledPage_, place) ? scrolledPage_ : CGRect({}, pixels_));
  const auto edges = placesWithout(place, {cut});
  std::vector<Ref<CGImage>> kept;
  for (const auto& edge : edges) kept.push_back(picture_->pixels(edge));

  CALayerPainter painter(*picture_, time_);
  painter.setGuide(part);
  picture_->saveGState();
  picture_->clipToPixels(cut);
  // Nothing at this place hides all below it, so without a fill the old picture would shine
  // through.
  if (!part.hasGround()) {
    picture_->setFillColor({1, 1, 1});
    picture_->fill(picture_->clipBounds());
  }
  const auto windows = UIApplication::shared()->windows();
  // From the last to the first, so the first window of the list ends up on top.
  for (auto window = windows.rbegin(); window != windows.rend(); ++window) painter.paint(*(*window)->layer());
  picture_->restoreGState();
  for (std::size_t i = 0; i < edges.size(); ++i) picture_->setPixels(edges[i], *kept[i]);
  // Places that are painted twice count twice, so the share may be more than 1; the edges that are
  // put back don't count.
  paintedShare_ += areaOf(place) / areaOf(CGRect({}, pixels_));
}
}
