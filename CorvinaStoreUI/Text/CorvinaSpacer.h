// Fixed distances around the window's own bars on the Mac, and in episode cells.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

struct Dimension;

struct CorvinaSpacer {
  static constexpr CGFloat macPlayerBarShadowHeight = 4, macPlayerBarHeight = 52, macGlobalTopSafeAreaInset = 32,
                           macNavBarHeight = 38, macNavBarBottomMargin = 2;
  static constexpr CGFloat macShowsNoTitleTopInset = 40 - macGlobalTopSafeAreaInset,
                           macPodcastDetailTopInset =
                               macNavBarHeight + macNavBarBottomMargin - macGlobalTopSafeAreaInset;

  // Of episode cells.
  static constexpr CGFloat constant10 = 10;
  static const Dimension& bodyDimension16();
};

}
