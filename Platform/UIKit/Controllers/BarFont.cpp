/*
 * Builds the 17-point system font in the given weight and scales it with UIFontMetrics only if the
 * current idiom is Mac.
 */
#include "Platform/UIKit/Controllers/BarFont.h"

#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit {

Ref<UIFont> barFont(UIFontWeight weight) {
  constexpr CGFloat size = 17;
  const auto font = UIFont::systemFont(size, weight);
  const bool isMac = UITraitCollection::current().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
  return isMac ? UIFontMetrics().scaledFont(font) : font;
}

}
