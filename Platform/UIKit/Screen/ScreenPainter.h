// Keeps the picture of the screen, and paints only what has changed in it since the last frame.
#pragma once

#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/FrameLayers.h"

class CGContext;

class ScreenPainter : public Object {
 public:
  void init(CGSize size, CGFloat scale);
  const CGContext& picture() const { return *picture_; }
  std::vector<CGRect> paint();  // where the picture has changed, in whole pixels
  double paintedShare() const { return paintedShare_; }  // of the last frame; the rest was kept or moved

 private:
  Ref<CGContext> picture_;  // a new one for each frame would cost nearly as much as the frame
  CGSize pixels_{};
  CGFloat scale_ = 1;
  FrameLayers layers_{};
  double paintedShare_ = 0;
};
