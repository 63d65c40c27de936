/*
 * Provides the outline of heroes and the inks for writing on them. heroCaptionInk() tries out how
 * heroInk() would look on a colour and raises the opacity until the contrast suffices.
 */
#include "CorvinaStoreUI/Hero/HeroMetrics.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Colors.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/Vellum/Drawing/Color.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaKit::CorvinaStoreUI {

const Vellum::Shape& heroShape() {
  // Made on first use and never destroyed, so the reference stays valid even while the program
  // exits.
  static const auto& shape = *new Vellum::RoundedRectangle(heroCornerRadius);
  return shape;
}

Vellum::ShapeStyle heroInk(double opacity) {
  return Vellum::ShapeStyle(Vellum::Color::white(1, opacity)).blendMode(CGBlendMode::plusLighter);
}

Vellum::ShapeStyle heroCaptionInk(const Vellum::Color& on) {
  constexpr double faintest = 0.4, step = 0.05, leastContrast = 3;
  const auto ground = on.uiColor()->cgColor();
  const auto written = [&](double opacity) {
    // Imitates plusLighter with white: the opacity is added to each part and the sum stops at 1.
    const auto brighter = [&](CGFloat part) { return std::min(part + opacity, 1.0); };
    return CGColor{brighter(ground.red), brighter(ground.green), brighter(ground.blue)};
  };
  auto opacity = faintest;
  while (opacity < 1 && contrast(written(opacity), ground) < leastContrast) opacity += step;
  // Repeated steps can overshoot 1. On a very bright colour the loop ends here without reaching
  // the contrast.
  return heroInk(std::min(opacity, 1.0));
}

std::optional<UIPreviewParameters> heroPreviewParameters(CGRect bounds) {
  return UIPreviewParameters{.backgroundColor = UIColor::clear(), .visiblePath = heroShape().path(bounds)};
}

}
