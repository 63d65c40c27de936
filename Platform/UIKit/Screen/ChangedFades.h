// Decides which of the layers that fade can be mixed from kept pictures. The others have to be painted in each frame.
#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/LayerFade.h"
#include "Platform/UIKit/Screen/MovedParts.h"
#include "Platform/UIKit/Screen/PageFront.h"

namespace CorvinaKit {

class CALayer;
class FrameLayers;
struct LayerChanges;

class ChangedFades {
 public:
  ChangedFades(const FrameLayers& before, const FrameLayers& now, const LayerChanges& layers, const MovedParts& parts)
      : old_(before), new_(now), layers_(layers), parts_(parts) {}

  // Of the last frame. False: it hasn't become transparent and gone, or something moves.
  bool addGone(std::size_t layer);
  // `changed` are the places that are painted anyway; `mark` adds those of a layer that can't be mixed.
  void add(const std::optional<PageFront>& front, const std::vector<CGRect>& changed,
           const std::function<void(std::size_t layer)>& mark);
  std::vector<LayerFade> result() const;

 private:
  bool isInFront(std::size_t layer) const { return front_ && layer >= front_->first; }
  bool holds(std::size_t layer, std::size_t other) const;
  std::size_t outerOf(std::size_t layer) const;
  std::vector<CGRect> placesOf(std::size_t layer) const;
  std::size_t endOfPaintingFor(const std::vector<CGRect>& places) const;
  bool isOnTop(std::size_t layer, const std::vector<CGRect>& places) const;
  bool mayMix(std::size_t layer) const;
  bool addMixed(std::size_t layer, const std::vector<CGRect>& changed);

  const FrameLayers& old_;
  const FrameLayers& new_;
  const LayerChanges& layers_;
  const MovedParts& parts_;
  std::optional<PageFront> front_{};
  std::vector<LayerFade> fades_{}, gone_{};
};

}
