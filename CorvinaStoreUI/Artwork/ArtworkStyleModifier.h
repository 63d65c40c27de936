// The frame of declarative artwork: cut to a shape, edged with a hairline, with a shadow below it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Vellum/Core/Environment.h"
#include "Platform/Vellum/Core/View.h"
#include "Platform/Vellum/Drawing/Color.h"
#include "Platform/Vellum/Drawing/Shape.h"

namespace CorvinaKit::CorvinaStoreUI {

struct ArtworkStyleModifier {
  Vellum::Shape shape;  // also where it can be tapped
  Vellum::Color shadowColor;
  CGFloat shadowRadius = 0, shadowOffsetY = 0;
  Vellum::Environment<Vellum::ColorSchemeKey> colorScheme{};
  Vellum::Environment<Vellum::DisplayScaleKey> displayScale{};
  Vellum::View body(const Vellum::View& content) const;
};

// view.modifier(artworkStyle(…))
ArtworkStyleModifier artworkStyle(Vellum::Shape shape, Vellum::Color shadowColor, CGFloat shadowRadius,
                                  CGFloat shadowOffsetY);

}
