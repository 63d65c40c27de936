// What has changed on the screen from one frame to the next.
#pragma once

#include <cstddef>
#include <optional>
#include <vector>

#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/PixelPlaces.h"

class FrameLayers;

struct FrameChanges {  // in whole pixels
  struct Move {  // of what was scrolled: its pixels are there already
    CGRect within{};
    int right = 0, down = 0;
  };
  // What is painted in the end, with all that lies over it, onto what lies behind: there, only what is below counts.
  struct Overlay {
    std::size_t layer = 0;
    CGRect place{};
    bool isOutdated = false;
    bool keepsBehind = false;  // from frame to frame; else a fade mixes it anew
    std::optional<CGRect> before{};  // its place in the last frame, if what lay behind it there was kept
  };
  struct Fade {  // of a layer that only becomes more or less opaque: a mix of the pictures without and with it
    std::size_t layer = 0;
    CGRect place{};
    int right = 0, down = 0;  // since the last frame, with its pixels
    std::vector<Overlay> onTop{};  // which are painted onto the mix
    bool isNew = false;  // so that the screen shows the picture without it, but for what is on top
  };
  // The layer before which all that is painted there ends, whether an overlay lies over it or not. There may be none.
  static std::optional<std::size_t> commonEnd(const FrameLayers& layers, const std::vector<Overlay>& overlays,
                                              const CGRect& place);

  std::optional<Move> move{};  // comes first
  std::vector<CGRect> places{};  // to be painted
  std::vector<Fade> fades{};
  std::vector<Overlay> overlays{};
  std::vector<CGRect> blocks{};  // that are painted as a whole or not at all
};

// The new layers learn from the old ones what paints. Nobody has to say which places have changed.
FrameChanges changes(const FrameLayers& from, FrameLayers& to);
