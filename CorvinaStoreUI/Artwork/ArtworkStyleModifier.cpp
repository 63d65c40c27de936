/*
 * Layers a clipped view, a hairline and a shadowed backing shape, all cut from the same shape.
 */
#include "CorvinaStoreUI/Artwork/ArtworkStyleModifier.h"

#include <utility>

#include "CorvinaStoreUI/Primitives/Theme.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

View ArtworkStyleModifier::body(const View& content) const {
  const auto hairline = colorScheme() == ColorScheme::dark ? Color::white(1, 0.1) : Color::white(0, 0.08);
  // Clipping comes before the background, or it would cut the shadow off too. The hairline is one
  // pixel wide, 0.5 points at a scale of 2. The backing is padded by 1 to stay within the
  // artwork's edge.
  return content.clipShape(shape)
      .contentShape(shape)
      .overlay(shape.stroke(hairline, {.width = 1 / displayScale()}))
      .background(shape.shadow(shadowColor, shadowRadius, 0, shadowOffsetY)
                      .foregroundStyle(Color(Theme::backgroundColor()))
                      .padding(1));
}

ArtworkStyleModifier artworkStyle(Shape shape, Color shadowColor, CGFloat shadowRadius, CGFloat shadowOffsetY) {
  return {std::move(shape), std::move(shadowColor), shadowRadius, shadowOffsetY};
}

}
