// While a layer fades, the pictures of its place without and with it: a frame then is a mix of the two.
#pragma once

#include <functional>
#include <optional>
#include <utility>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/FrameChanges.h"

class CALayer;
class CGContext;
class CGImage;
class FrameLayers;

class KeptFades {
 public:
  // All that is to be painted, where everything that fades has that opacity.
  using Paint = std::function<void(const std::vector<CGRect>& places, CGFloat opacity)>;
  void paint(CGContext& picture, const FrameChanges& changes, const FrameLayers& layers, const Paint& paint);

 private:
  struct Part {
    CGRect place{};
    CGPoint start{};  // of the place in the pictures
    Ref<CGImage> without{}, with{};
  };
  using Covers = std::vector<std::pair<const CALayer*, CGRect>>;
  struct Kept {
    const CALayer* layer = nullptr;
    Covers covers{};  // what is on top, and isn't in the pictures
    std::vector<Part> parts{};
  };
  static void addDifferences(const Covers& from, const Covers& to, std::vector<CGRect>& places);
  std::vector<Part> partsFor(const FrameChanges::Fade& fade, const Kept& now, const std::vector<CGRect>& places) const;

  std::vector<Kept> kept_{};
};
