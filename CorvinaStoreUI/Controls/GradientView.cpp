/*
 * Shows a gradient through the view's own layer. setGradient keeps the description and copies it
 * to the layer; the colours alone are applied again when the traits change, as they may differ in
 * the dark. colors and locations read from the layer and write to it directly, past the stored
 * gradient.
 */
#include "CorvinaStoreUI/Controls/GradientView.h"

#include "Platform/UIKit/Layers/CAGradientLayer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Turns the layer's empty list into no value, the reverse of what the setters do.
template <class T> std::optional<std::vector<T>> unlessEmpty(std::vector<T> values) {
  return values.empty() ? std::nullopt : std::optional(std::move(values));
}

}

Ref<CALayer> GradientView::makeLayer() { return make<CAGradientLayer>(); }
Ref<CAGradientLayer> GradientView::gradientLayer() const { return as<CAGradientLayer>(layer()); }

void GradientView::setGradient(std::optional<Gradient> gradient) {
  gradient_ = std::move(gradient);
  // Null leaves the layer as it is, and later trait changes no longer touch its colours.
  if (!gradient_) return;
  applyColors();
  setLocations(gradient_->locations);
  const auto layer = gradientLayer();
  layer->setStartPoint(gradient_->startPoint);
  layer->setEndPoint(gradient_->endPoint);
  layer->setType(gradient_->type);
}

std::optional<std::vector<Ref<UIColor>>> GradientView::colors() const { return unlessEmpty(gradientLayer()->colors()); }
void GradientView::setColors(const std::optional<std::vector<Ref<UIColor>>>& colors) {
  gradientLayer()->setColors(colors.value_or(std::vector<Ref<UIColor>>()));
}
std::optional<std::vector<CGFloat>> GradientView::locations() const {
  return unlessEmpty(gradientLayer()->locations());
}
void GradientView::setLocations(const std::optional<std::vector<CGFloat>>& locations) {
  gradientLayer()->setLocations(locations.value_or(std::vector<CGFloat>()));
}

void GradientView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  // Colours set by hand, without a gradient, stay as they are.
  if (gradient_) applyColors();
}

void GradientView::applyColors() {
  const bool isDark = traitCollection().userInterfaceStyle == UIUserInterfaceStyle::dark;
  // Without dark colours of its own, a gradient uses the usual ones in the dark too.
  setColors(isDark && gradient_->darkColors ? *gradient_->darkColors : gradient_->colors);
}

}
