#include "Platform/UIKit/Controllers/BarFont.h"

#include "Platform/Graphics/UITraitCollection.h"

Ref<UIFont> barFont(UIFontWeight weight) {
  const auto font = UIFont::systemFont(barTextSize, weight);
  const bool isMac = UITraitCollection::current().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
  return isMac ? UIFontMetrics().scaledFont(font) : font;
}
