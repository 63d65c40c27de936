// While layers fade, the pictures of their places without and with them, from frame to frame.
#pragma once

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
  struct Painter {
    virtual ~Painter() = default;
    // Where everything that fades has that opacity, or its own.
    virtual void paintPlaces(const std::vector<CGRect>& places, std::optional<CGFloat> opacity) = 0;
    // On what is shown there, and opaque, but for one in it that is left out.
    virtual void paintOver(const CGRect& place, const CALayer& layer, const CALayer* leftOut) = 0;
  };
  void paint(CGContext& picture, const FrameChanges& changes, Painter& painter);

  void forget(const std::vector<CGRect>& places);

 private:
  struct Part {
    CGRect place{};
    CGPoint start{};  // of the place in the pictures
    Ref<CGImage> without{}, withOuter{}, with{};
  };
  struct Kept {
    const CALayer* layer = nullptr;
    std::vector<Part> parts{};
  };
  static void complete(Part& part, const LayerFade& fade, CGContext& picture, Painter& painter);
  static void mix(const Part& part, const LayerFade& fade, CGContext& picture);
  std::vector<Part> partsFor(const LayerFade& fade, const std::vector<CGRect>& changed) const;

  std::vector<Kept> kept_{};
};

}
