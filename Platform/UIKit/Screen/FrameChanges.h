// What has to be done on the screen for it to show the next frame, in whole pixels.
#pragma once

#include <optional>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/LayerFade.h"
#include "Platform/UIKit/Screen/MovedPart.h"
#include "Platform/UIKit/Screen/PageFront.h"

namespace CorvinaKit {

class FrameLayers;

struct FrameChanges {
  // `lastFront` is that of the last frame.
  static FrameChanges between(const FrameLayers& before, FrameLayers& now, const std::optional<PageFront>& lastFront);

  std::vector<PixelMove> moves{};  // come first
  CGRect scrolledPage{};  // if there is one, which cuts what moves in it
  std::vector<CGRect> places{};  // to be painted, on the page without what stays in front of it
  std::vector<LayerFade> fades{};
  std::optional<PageFront> front{};  // is painted last

  // The same places, in the parts that cost least to paint.
  std::vector<CGRect> joined(const std::vector<CGRect>& places) const;
  struct Ground {  // what lies below it needn't be painted for what lies on it
    CGRect place{};
    std::vector<CGRect> blocks{};  // that are painted as a whole or not at all
  };
  std::vector<Ground> grounds{};  // sliding pages, the uppermost first, and the screen
};

}
