// While layers fade, the pictures of their places without and with them, from frame to frame.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/FrameChanges.h"

namespace CorvinaKit {

class CALayer;
class CGContext;
class CGImage;

class KeptFades {
 public:
  // Paints places, where everything that fades has that opacity, or its own.
  using Paint = std::function<void(const std::vector<CGRect>& places, std::optional<CGFloat> opacity)>;
  void paint(CGContext& picture, const FrameChanges& changes, const FrameLayers& layers, const Paint& paint);

  void forget(const std::vector<CGRect>& places);

 private:
  struct Part {
    CGRect place{};
    CGPoint start{};  // of the place in the pictures
    Ref<CGImage> without{}, with{};
  };
  struct Kept {
    const CALayer* layer = nullptr;
    std::vector<Part> parts{};
  };
  std::vector<Part> partsFor(const LayerFade& fade, const CALayer* layer, const std::vector<CGRect>& changed) const;

  std::vector<Kept> kept_{};
};

}
