// Keeps the picture of the screen, and paints only what has changed in it since the last frame.
#pragma once

#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/KeptFades.h"

class CALayer;
class CGContext;
class CGImage;

class ScreenPainter : public Object {
 public:
  void init(CGSize size, CGFloat scale);
  const CGContext& picture() const { return *picture_; }
  std::vector<CGRect> paint();  // where the picture has changed, in whole pixels
  double paintedShare() const { return paintedShare_; }  // of the last frame; the rest was kept or moved

 private:
  struct Behind {  // an overlay
    const CALayer* overlay = nullptr;
    CGRect place{};
    Ref<CGImage> picture{};
  };
  class Part;
  void paint(Part part);
  void paint(const std::vector<CGRect>& places, FrameChanges& changes, CGFloat opacityOfFades);
  double shareOf(const CGRect& place) const {
    return place.width() * place.height() / (pixels_.width * pixels_.height);
  }
  void uncover(const FrameChanges& changes);
  void paintOverlays(const FrameChanges& changes);
  Ref<CGContext> picture_;  // a new one for each frame would cost nearly as much as the frame
  CGSize pixels_{};
  CGFloat scale_ = 1;
  FrameLayers layers_{};
  std::vector<Behind> behind_{};
  KeptFades fades_{};
  double time_ = 0;  // of the frame, for comparing and painting: the clock goes on
  double paintedShare_ = 0;
};
