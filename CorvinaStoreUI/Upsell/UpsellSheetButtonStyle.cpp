/*
 * Styles a button's label as a wide block that follows the width of its sheet, filled for the
 * proposing flavour and clear for the other.
 */
#include "CorvinaStoreUI/Upsell/UpsellSheetButtonStyle.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Primitives/SizeClassReader.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

// Leaves a gap on both sides of the button: a tablet-wide sheet of 800 points gives 800 - 2 * 106
// = 588.
static CGFloat minWidth(const SizeClassProxy& sheet) {
  constexpr CGFloat onMac = 175, besideWideButton = 106;
  if (isMac()) return onMac;
  return sheet.width - 2 * (sheet.sizeClass.isTabletWide() ? besideWideButton : sheet.margins);
}

Vellum::View UpsellSheetButtonStyle::makeBody(const Vellum::ButtonStyleConfiguration& configuration) const {
  return SizeClassReader{
      [label = configuration.label, isFilled = flavour == Flavour::primaryAction](const SizeClassProxy& sheet) {
        // The padding precedes the frame, so its 8 points a side count towards the minimum width;
        // the background follows it and fills the whole frame.
        return label.padding(Vellum::Edge::horizontal, 8)
            .frame({.minWidth = minWidth(sheet), .minHeight = isMac() ? 32 : 48})
            .multilineTextAlignment(Vellum::HorizontalAlignment::center)
            .foregroundStyle(isFilled ? Vellum::Color::white() : Vellum::Color::tint())
            .background(isFilled ? Vellum::Color::tint() : Vellum::Color::clear())
            .clipShape(Vellum::RoundedRectangle(isMac() ? 4 : 14))
            .font(Vellum::Font::body())
            .bold();
      }};
}

}
