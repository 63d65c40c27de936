// Pictures painted for tests.
#pragma once

#include <functional>
#include <iosfwd>
#include <string>

#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit {

class CGContext;
class CGImage;

// Something painted for a test, to be asked about single places. `pictures/<name>.png` in the build folder shows it.
class Painting {
 public:
  // The context is the current one, too. Nothing lies below, unless it is opaque: then white.
  Painting(const std::string& name, CGSize size, const std::function<void(CGContext&)>& draw, bool isOpaque = false);
  CGColor color(CGPoint at) const;
  CGRect inkedArea() const;  // the box around what is at least half covered; null for nothing
  bool operator==(const Painting& other) const;  // pixel for pixel

 private:
  Ref<CGImage> image_;
};

struct PictureDifference {
  int greatest = 0;  // of 255, in any colour
  CGRect where = CGRect::null();  // it is more than eyes can tell, in pixels
};
PictureDifference difference(const CGImage& a, const CGImage& b);  // of the same size
void writePicture(const CGImage& image, const std::string& name);  // to `pictures/<name>.png` in the build folder

void endSideWork();  // Qt's threads, which a copy of the process wouldn't have, but would wait for

bool isNear(const CGColor& color, const CGColor& expected);  // as far as eyes can tell, with EXPECT_PRED2
void PrintTo(const CGColor& color, std::ostream* stream);

}
