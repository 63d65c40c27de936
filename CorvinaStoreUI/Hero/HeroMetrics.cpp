#include "CorvinaStoreUI/Hero/HeroMetrics.h"

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIContextMenuInteraction.h"
#include "Platform/Vellum/Drawing/Shape.h"
#include "Platform/Vellum/Drawing/ShapeStyle.h"

namespace CorvinaStoreUI {

const Vellum::Shape& heroShape() {
  static const auto& shape = *new Vellum::RoundedRectangle(heroCornerRadius);
  return shape;
}

Vellum::ShapeStyle heroInk(double opacity) {
  return Vellum::ShapeStyle(Vellum::Color::white(1, opacity)).blendMode(CGBlendMode::plusLighter);
}

std::optional<UIPreviewParameters> heroPreviewParameters(CGRect bounds) {
  return UIPreviewParameters{.backgroundColor = UIColor::clear(), .visiblePath = heroShape().path(bounds)};
}

}
