/*
 * Makes a symbol image from a glyph's settings: one colour tints it, several form its palette, and
 * an unknown name gives an empty image instead of null.
 */
#include "AppFamily/CorvinaUI/Glyph.h"

namespace CorvinaKit::CorvinaUI {

Ref<UIImage> Glyph::image(const Color& color) const {
  UIImageSymbolConfiguration configuration{.pointSize = pointSize, .weight = weight, .scale = scale};
  if (color.size() > 1) configuration.paletteColors = color;
  const auto symbol = UIImage::systemNamed(name, configuration);
  if (!symbol) return make<UIImage>();
  return color.size() == 1 ? symbol->withTintColor(color.front()) : symbol;
}

}
