// Small operations on lengths, sizes and rectangles that every layout uses.
#pragma once

#include <initializer_list>

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"
#include "Platform/Graphics/Rounding.h"

namespace CorvinaKit {

struct UITraitCollection;
struct UITraitEnvironment;

namespace CorvinaStoreUI {

using CorvinaKit::rounded;
CGSize rounded(CGSize size, FloatingPointRoundingRule rule = FloatingPointRoundingRule::toNearestOrAwayFromZero);

// To whole pixels of the display that these traits are for, or else of the main screen.
CGFloat roundedToScaleOf(CGFloat value, const UITraitCollection& traits,
                         FloatingPointRoundingRule rule = FloatingPointRoundingRule::toNearestOrAwayFromZero);
CGFloat roundedToScaleOf(CGFloat value, const UITraitEnvironment& environment,
                         FloatingPointRoundingRule rule = FloatingPointRoundingRule::toNearestOrAwayFromZero);
CGSize roundedToScaleOf(CGSize size, const UITraitEnvironment& environment,
                        FloatingPointRoundingRule rule = FloatingPointRoundingRule::toNearestOrAwayFromZero);

bool surrounds(const CGRect& area, CGPoint point);  // an edge belongs to neither of two areas
CGRect rectContaining(std::initializer_list<CGPoint> points);  // zero for none
// Moved and cut so that it stays inside.
CGRect inset(const CGRect& rect, const UIEdgeInsets& by, const CGRect& clampedTo);

CGSize operator+(CGSize left, CGSize right);
CGSize sizeByModifying(CGSize size, CGFloat width = 0, CGFloat height = 0);  // adds both
CGSize sizeAdjustment(const UIEdgeInsets& insets, UIAxis along = UIAxis::both);  // what they take from a size: negative

template <class F>
constexpr F linearMap(const ClosedRange<F>& range, F fraction) {  // fractions beyond 0…1 give values outside the range
  return range.lowerBound + fraction * (range.upperBound - range.lowerBound);
}

}

}
