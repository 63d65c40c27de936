// Fills itself with a gradient, in the colours for light or dark.
#pragma once

#include <optional>
#include <vector>

#include "CorvinaStoreUI/Primitives/Gradient.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class CAGradientLayer;

namespace CorvinaStoreUI {

class GradientView : public UIView {
 public:
  Ref<CALayer> makeLayer() override;
  std::optional<Gradient> gradient() const { return gradient_; }
  void setGradient(std::optional<Gradient> gradient);  // none leaves the last one drawn
  std::optional<std::vector<Ref<UIColor>>> colors() const;
  void setColors(const std::optional<std::vector<Ref<UIColor>>>& colors);
  std::optional<std::vector<CGFloat>> locations() const;
  void setLocations(const std::optional<std::vector<CGFloat>>& locations);
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override;

 private:
  Ref<CAGradientLayer> gradientLayer() const;
  void applyColors();

  std::optional<Gradient> gradient_{};
};

}

}
