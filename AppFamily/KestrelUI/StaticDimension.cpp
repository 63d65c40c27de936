/*
 * Resolves a constant to a rounded length, first scaled by the font metrics of scaledLike if that
 * is set.
 */
#include "AppFamily/KestrelUI/StaticDimension.h"

#include "Platform/Graphics/Rounding.h"

namespace CorvinaKit::KestrelUI {

CGFloat StaticDimension::value(const UITraitCollection& traits) const {
  return rounded(scaledLike ? UIFontMetrics{*scaledLike}.scaledValue(constant, traits) : constant);
}

}
