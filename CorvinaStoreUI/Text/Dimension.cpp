/*
 * Turns lengths stated for the text size "large" into rounded lengths for given traits.
 * `Dimension::value` picks the constant for the idiom, scales it through the font or the font
 * source, and rounds last. Insets and sizes hand all their lengths to the source in one call and
 * round each by itself. The shared dimensions are built on first use and never freed.
 */
#include "CorvinaStoreUI/Text/Dimension.h"

#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Format.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/UITraitEnvironment.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

Dimension besideBody(CGFloat constant) { return {constant, UIFontTextStyle::body}; }

}

CGFloat Dimension::value(const UITraitCollection& compatibleWith, FloatingPointRoundingRule rule,
                         bool useLanguageAwareScaling) const {
  // No traits go in here: the idiom is that of the process, and `compatibleWith` affects only the
  // scaling.
  const auto constant = idiomAwareConstant.value();
  const auto font = useLanguageAwareScaling ? source.font(compatibleWith) : nullptr;
  // Without language awareness there is no font, and a font whose descriptor lacks a text style
  // does not count either; in both cases the source does the scaling.
  const bool knowsItsGrowth = font && font->fontDescriptor().textStyle;  // not those designed for the Mac
  return rounded(knowsItsGrowth ? font->scaledValue(constant) : source.scaled({constant}, compatibleWith).front(),
                 rule);
}
CGFloat Dimension::value(const UITraitEnvironment& in, FloatingPointRoundingRule rule,
                         bool useLanguageAwareScaling) const {
  return value(in.traitCollection(), rule, useLanguageAwareScaling);
}

// Names only the constant of the current idiom, so {12, 16} reads differently on the Mac and
// elsewhere.
std::string Dimension::description() const {
  return "(" + describe(idiomAwareConstant.value()) + "/" + describe(source) + ")";
}
std::string Dimension::debugDescription() const {
  return "Dimension(constant: " + describe(idiomAwareConstant.value()) + ", source: " + describe(source) + ")";
}

const Dimension& Dimension::zero() {
  static const auto& dimension = *new auto(besideBody(0));
  return dimension;
}
const Dimension& Dimension::bodySpacing20() {
  static const auto& dimension = *new auto(besideBody(20));
  return dimension;
}
const Dimension& Dimension::bodySpacing32() {
  static const auto& dimension = *new auto(besideBody(32));
  return dimension;
}
// The same object under another name, not a second one.
const Dimension& Dimension::bodySpacing20Copy() { return bodySpacing20(); }
const Dimension& Dimension::sectionFooterHeight() { return bodySpacing32(); }

NSDirectionalEdgeInsets DimensionEdgeInsets::value(const UITraitCollection& compatibleWith,
                                                   FloatingPointRoundingRule rule) const {
  // Results are taken by position, so this order has to match that of the returned insets: top,
  // leading, bottom, trailing.
  const auto insets = source.scaled({constantTop, constantLeading, constantBottom, constantTrailing}, compatibleWith);
  return {rounded(insets[0], rule), rounded(insets[1], rule), rounded(insets[2], rule), rounded(insets[3], rule)};
}

std::string DimensionEdgeInsets::debugDescription() const {
  return "DimensionEdgeInsets(constantTop: " + describe(constantTop) +
         ", constantLeading: " + describe(constantLeading) + ", constantBottom: " + describe(constantBottom) +
         ", constantTrailing: " + describe(constantTrailing) + ", source: " + describe(source) + ")";
}

CGSize scaled(const FontSource& source, CGSize size, const UITraitCollection& compatibleWith,
              FloatingPointRoundingRule rule) {
  const auto lengths = source.scaled({size.width, size.height}, compatibleWith);
  return {rounded(lengths[0], rule), rounded(lengths[1], rule)};
}

}
