/*
 * Tests a point, given in the view's own coordinates, against bounds that are widened where they
 * fall short.
 */
#include "CorvinaStoreUI/Controls/FingerReach.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaStoreUI {

constexpr CGFloat leastLength = 44;

bool isInReachOfFinger(const UIView& view, CGPoint point) {
  const auto bounds = view.bounds();
  if (isMac(view.traitCollection())) return bounds.contains(point);
  // The part for one side: a length of 20 gives 12, one of 60 gives 0, so large views don't
  // shrink.
  const auto beyond = [](CGFloat length) { return std::max<CGFloat>(leastLength - length, 0) / 2; };
  return bounds.insetBy(-beyond(bounds.width()), -beyond(bounds.height())).contains(point);
}

}
