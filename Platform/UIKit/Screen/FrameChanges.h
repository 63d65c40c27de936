// What has to be done on the screen for it to show the next frame, in whole pixels.
#pragma once

#include <optional>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/LayerFade.h"
#include "Platform/UIKit/Screen/PageFront.h"
#include "Platform/UIKit/Screen/ScrolledPage.h"

namespace CorvinaKit {

class FrameLayers;

struct FrameChanges {
  // `lastFront` is that of the last frame.
  static FrameChanges between(const FrameLayers& before, FrameLayers& now, const std::optional<PageFront>& lastFront);

  std::optional<ScrolledPage> page{};  // is moved first
  std::vector<CGRect> places{};  // to be painted, on the page without what stays in front of it
  std::vector<LayerFade> fades{};
  std::optional<PageFront> front{};  // is painted last
  std::vector<CGRect> blocks{};  // that are painted as a whole or not at all
};

}
