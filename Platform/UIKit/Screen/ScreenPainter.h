// Keeps the picture of the screen, and paints only what has changed in it since the last frame.
#pragma once

#include <optional>
#include <vector>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/UIKit/Screen/FrameLayers.h"
#include "Platform/UIKit/Screen/KeptFades.h"
#include "Platform/UIKit/Screen/PageFront.h"

namespace CorvinaKit {

class CGContext;
class CGImage;

class ScreenPainter : public Object {
 public:
  void init(CGSize size, CGFloat scale, const Ref<ScreenPainter>& last = nullptr);  // whose place it takes
  const CGContext& picture() const { return *picture_; }
  std::vector<CGRect> paint();  // where the picture has changed, in whole pixels
  double paintedShare() const { return paintedShare_; }  // of the last frame; the rest was kept or moved

 private:
  class Part;
  struct Fades;
  void paint(Part part);
  void paintPlaces(const std::vector<CGRect>& places, const FrameChanges& changes,
                   std::optional<CGFloat> opacityOfFades);
  void takeOffFront(const PageFront& front);
  void paintFront(const PageFront& front);

  Ref<CGContext> picture_;  // a new one for each frame would cost nearly as much as the frame
  CGSize pixels_{};
  CGFloat scale_ = 1;
  double time_ = 0;  // of the frame, for comparing and painting: the clock goes on
  FrameLayers layers_{}, layersBefore_{};
  CGRect scrolledPage_{};  // of this frame
  KeptFades fades_{};
  std::optional<PageFront> front_{};
  std::vector<Ref<CGImage>> behindFront_{};  // at each of its places
  double paintedShare_ = 0;
};

}
