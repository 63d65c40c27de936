// The colours of a GradientView.
#pragma once

#include <optional>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class UIColor;
enum class CAGradientLayerType;

namespace CorvinaStoreUI {

struct Gradient {
  std::vector<Ref<UIColor>> colors{};
  std::optional<std::vector<Ref<UIColor>>> darkColors{};  // in their place in dark
  std::optional<std::vector<CGFloat>> locations{};  // none: even
  CGPoint startPoint{0.5, 0}, endPoint{0.5, 1};  // in units of the view
  CAGradientLayerType type{};  // axial

  static const Gradient &topScrim(), &uberBackground();
  static const Gradient &hoverOverlayA(), &hoverOverlayB();
  static const std::optional<Gradient>& none();
  bool operator==(const Gradient&) const = default;
};

}

}
