// A layer that only becomes more or less opaque. Each of its frames is a mix of two pictures: without it, and with it.
#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class CALayer;
class FrameLayers;

struct LayerFade {
  // None if that saves too little: letters, blurs and sums of light over it don't mix evenly, and what has changed
  // there is painted twice. Only the layers before `end` count, and nothing in the hidden places. Some are known to mix
  // unevenly.
  static std::optional<LayerFade> of(std::size_t layer, const FrameLayers& layers, std::size_t end,
                                     const std::vector<CGRect>& changed, const std::vector<CGRect>& hidden,
                                     const std::vector<CGRect>& uneven);

  const CALayer* layer = nullptr;
  CGFloat opacity = 1;
  std::vector<CGRect> places{};  // to be mixed
  std::vector<CGRect> uneven{};  // places to be painted in each frame
  int right = 0, down = 0;  // how far it has moved since the last frame, with all its pixels
  bool isNew = false;  // so that the screen shows the picture without it
  bool wasOpaque = false;  // so that it shows the one with it
  bool isGone = false;
  bool isOnTop = false;  // there, so that it can be painted on the picture without it
  // One around it that fades, too. There are three pictures then: without both, without this one, and with both.
  const CALayer* outer = nullptr;
  CGFloat outerOpacity = 1;
};

}
