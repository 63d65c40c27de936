#include "AppFamily/KestrelUI/StaticDimension.h"

#include "Platform/Graphics/Rounding.h"

namespace KestrelUI {

CGFloat StaticDimension::value(const UITraitCollection& traits) const {
  return rounded(scaledLike ? UIFontMetrics{*scaledLike}.scaledValue(constant, traits) : constant);
}

}
