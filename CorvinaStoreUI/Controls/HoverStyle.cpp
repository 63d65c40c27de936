/*
 * Supplies shared descriptions of hover looks and works out the shape of the highlight for
 * floating buttons. The looks are made at their first use and handed out by reference; those named
 * after a place are other names for the general ones, so a change to a general look reaches them
 * too. The default padding is one variable for the whole program, read whenever a shape is made.
 */
#include "CorvinaStoreUI/Controls/HoverStyle.h"

#include <algorithm>

namespace CorvinaKit::CorvinaStoreUI {

const HoverStyle& HoverStyle::shadowWithGradient() {
  // Allocated and never freed, so the reference stays valid even while other statics are destroyed
  // at exit.
  static const auto& style = *new HoverStyle{.shadow = Shadow::hover(), .gradient = Gradient::hoverOverlayA()};
  return style;
}
const HoverStyle& HoverStyle::shadowOnly() {
  static const auto& style = *new HoverStyle{.shadow = Shadow::hover()};
  return style;
}
const HoverStyle& HoverStyle::highlightGradient() {
  static const auto& style = *new HoverStyle{.gradient = Gradient::hoverOverlayB()};
  return style;
}
const HoverStyle& HoverStyle::lightGradient() {
  static const auto& style = *new HoverStyle;
  return style;
}
const HoverStyle& HoverStyle::editorialCard() { return lightGradient(); }
const HoverStyle& HoverStyle::artworkHighlight() { return highlightGradient(); }
const HoverStyle& HoverStyle::episodeCell() { return highlightGradient(); }

CGFloat& floatingViewsDefaultHoverPadding() {
  // Handed out by reference, so an assignment changes later shapes; those made before keep their
  // numbers.
  static CGFloat padding = 10;
  return padding;
}

UIShape defaultFloatingHoverRoundedRect(const UIEdgeInsets& subtractingInternalPadding) {
  const auto padding = floatingViewsDefaultHoverPadding();
  const auto& own = subtractingInternalPadding;
  // The button's own padding counts towards the default: with 10 and own insets of 4 at the top
  // and 6 at the left, 6 and 4 remain. Own padding above 10 gives a negative inset.
  return UIShape{.cornerRadius = 1}.inset(
      {padding - own.top, padding - own.left, padding - own.bottom, padding - own.right});
}

UIHoverStyle defaultFloatingView(const UIEdgeInsets& subtractingInternalPadding) {
  return {.shape = defaultFloatingHoverRoundedRect(subtractingInternalPadding)};
}

}
