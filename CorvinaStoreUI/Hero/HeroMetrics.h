// What all heroes share: their outline, the distances inside, and how they write.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Primitives/CardCorners.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Values.h"

namespace CorvinaKit {

struct UIPreviewParameters;

namespace Vellum {
class Color;
class Shape;
class ShapeStyle;
}

namespace CorvinaStoreUI {

inline constexpr CGFloat heroCornerRadius = CardCorners::hero, heroInset = 16, heroSpacing = 14, heroCompactSpacing = 8;
// How far the play button can be touched around itself.
inline constexpr Vellum::EdgeInsets heroOutsets{-heroSpacing, -heroInset, -heroInset, -heroCompactSpacing};

inline constexpr CGFloat leastWidthOfLargeHeroText = 280;

const Vellum::Shape& heroShape();
Vellum::ShapeStyle heroInk(double opacity);  // brightens the colour that it stands on
// As faint as captions are, unless the colour is so strong that they couldn't be read.
Vellum::ShapeStyle heroCaptionInk(const Vellum::Color& on);
std::optional<UIPreviewParameters> heroPreviewParameters(CGRect bounds);  // always some: for ShelfCell

}

}
