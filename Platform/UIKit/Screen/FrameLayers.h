// The layers that one frame of the screen shows, as they looked at its time: what the next frame is compared with.
#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Layers/CALayerPainter.h"

namespace CorvinaKit {

class CALayer;

struct FrameLayer {  // all places are in pixels of the screen
  using Ink = CALayerPainter::Ink;
  const CALayer* layer = nullptr;  // only to be found again
  const CALayer* above = nullptr;  // which it lies in
  std::uint64_t version = 0;
  std::uint64_t versionOfView = 0;  // of a loose layer: its colours change with the view that it lies in
  CGFloat opacity = 1, opacityWithAllAbove = 1;
  CGAffineTransform place{};  // of its own coordinates
  CGRect box{};  // its bounds
  CGRect visible{};  // where it may paint by itself
  CGRect unrounded{};  // where neither its own round corners cut it nor those of what holds it
  CGRect whole{};  // that and all that it holds
  std::size_t end = 0;  // of what it holds, which begins behind it
  Ink ink = Ink::unknown;
  bool isFilled = false;  // with an opaque colour, all over its bounds, whatever it draws on that
  bool isFading = false;  // nothing but its opacity changes by itself
  bool isMoving = false;  // nothing but its place
  bool isAnimating = false;  // anything else
  bool fadesAsOne = true;  // half opaque, it shows half of itself and half of what lies behind
  bool showsWhatLiesBehind = false;  // so that no part of it can be painted alone
  bool isMadeOfWhatItHolds = false;  // likewise
  bool drawsAlone = false;  // it holds nothing
  bool hasBorder = false;  // over what it holds
  bool addsLight = false;  // to what lies behind
  bool cutsToRectangle = false;  // what it holds
  bool changesWhatItHolds = false;  // cuts, masks, fades or mixes it
  bool isPaintedStraight = true;  // onto the screen, as all above are; but for its opacity
  bool isOnScreenItself = true;  // likewise, cut by nothing but rectangles, and under no border
  bool isHeldOnScreenItself = true;  // so is what it lies in

  bool isIndivisible() const { return showsWhatLiesBehind || isMadeOfWhatItHolds; }
  bool paints() const { return ink != Ink::nothing || isIndivisible(); }
  CGRect block() const { return (isMadeOfWhatItHolds ? whole : visible).integral(); }  // if it is indivisible
  // Half of what lies behind it doesn't give half of the result.
  bool mixesUnevenly() const {
    return isIndivisible() || addsLight || ink == Ink::letters || (ink == Ink::unknown && drawsAlone);
  }
  bool isPlain() const { return ink == Ink::plainColor && isOnScreenItself && opacityWithAllAbove >= 1; }
  // Where nothing below it is seen. Of a layer that fades, what lies in it has the same opacity.
  CGRect hidingPlace(CGFloat opacity = 1) const;
};

class FrameLayers {
 public:
  static constexpr std::size_t none = SIZE_MAX;
  // Those of all shown windows, instead of the last ones. Where nothing has changed since `before` but by itself, only
  // what moves is looked at.
  void list(CGSize pixels, CGFloat scale, double time, const FrameLayers& before);
  std::size_t size() const { return layers_.size(); }
  const FrameLayer& operator[](std::size_t index) const { return layers_[index]; }
  std::size_t find(const CALayer& layer) const;
  void setInk(std::size_t index, FrameLayer::Ink ink) { layers_[index].ink = ink; }
  void setFilled(std::size_t index) { layers_[index].isFilled = true; }
  void learn(std::size_t index, const FrameLayer& before);  // what it paints, if it still looks the same
  void measure();  // what each layer covers with all that it holds, once it is known what paints
  // Whether what lies at the place is of one colour, looking down from that layer.
  bool isPlainBelow(std::size_t index, const CGRect& place) const;
  // The uppermost layer before that one which hides all below it there, or none.
  std::size_t groundOf(const CGRect& place, std::size_t before) const;
  bool isHidden(std::size_t index) const;  // all that it paints by itself
  // The layer that hides most below that one and all that it holds, or none.
  std::size_t largestGroundIn(std::size_t index) const;

 private:
  struct Above {  // what a layer has from those that it lies in
    const CALayer* layer = nullptr;
    CGAffineTransform place{};
    CGRect clip{}, unrounded{};
    CGFloat opacity = 1;
    CGFloat reach = 0;  // of the shadows that are made of everything inside, in pixels
    std::uint64_t versionOfView = 0;
    bool isPaintedStraight = true, isOnScreenItself = true, isCopied = false;
  };
  struct Moving {  // by itself, with all that it holds
    CALayer* layer = nullptr;
    Above above{};
    std::size_t begin = 0, end = 0;
  };
  void add(CALayer& layer, const Above& above);
  bool addAsShown(CALayer& layer, const Above& above);  // whether it moves by itself
  bool follow(const FrameLayers& before);  // false: there are others now
  void makeTable();
  std::size_t slotOf(const CALayer& layer) const;  // where its index is, or would be

  double time_ = 0;
  std::uint64_t paintVersion_ = 0;
  std::vector<FrameLayer> layers_{};  // in painting order
  std::vector<std::size_t> indivisible_{};  // the indexes of those that are
  std::vector<Moving> moving_{};
  // Their indexes by address; where a slot is taken, the next free one. With a `std::unordered_map`, a frame of
  // scrolling takes 3 to 6 % longer.
  std::vector<std::size_t> table_{};
};

}
