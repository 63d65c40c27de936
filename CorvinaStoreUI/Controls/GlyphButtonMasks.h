// Cut holes into the platter of a glyph button: for a badge, or in the shape of the glyph.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit {

class UIImage;

namespace CorvinaStoreUI {

class BadgeMaskLayer : public CALayer {  // a round gap over the lower right edge
 public:
  void init(CGSize size) { size_ = size; }
  void draw(CGContext& context) override;

 private:
  CGSize size_{};
};

class GlyphMaskLayer : public CALayer {  // a hole in the shape of the symbol
 public:
  void init(Ref<UIImage> symbolImage) { symbolImage_ = std::move(symbolImage); }
  void draw(CGContext& context) override;

 private:
  Ref<UIImage> symbolImage_{};
};

}

}
