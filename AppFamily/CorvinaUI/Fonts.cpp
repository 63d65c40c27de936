/*
 * Provides the app's fonts in two forms that must agree: ready UIFonts from the Fonts functions,
 * and CUITextStyle values that convert to Vellum fonts. Both start from a preferred descriptor of
 * a text style and pass through font() to gain bold or tight leading. The difference is when the
 * size is settled: Fonts asks without traits, whereas a converted CUITextStyle waits until it is
 * resolved and uses the traits given then.
 */
#include "AppFamily/CorvinaUI/Fonts.h"

#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaUI {

using Style = UIFontTextStyle;
using Traits = UIFontSymbolicTraits;

static Ref<UIFont> font(UIFontDescriptor descriptor, std::uint32_t traits) {
  // A font may have no variant with the requested traits; the plain descriptor is then used, so
  // the text style and its size survive.
  return UIFont::withDescriptor(descriptor.withSymbolicTraits(traits).value_or(descriptor));
}

// The symbolic traits offer bold but no semibold, so this sets the weight on the descriptor
// directly.
static Ref<UIFont> weighted(Style style, UIFontWeight weight) {
  auto descriptor = UIFontDescriptor::preferred(style);
  descriptor.weight = weight;
  return UIFont::withDescriptor(descriptor);
}

Ref<UIFont> Fonts::preferred(Style style, std::uint32_t traits) {
  return font(UIFontDescriptor::preferred(style), traits);
}

Ref<UIFont> Fonts::largeTitle() { return preferred(Style::largeTitle, Traits::none); }
Ref<UIFont> Fonts::largeTitleEmph() { return preferred(Style::largeTitle, Traits::bold); }
Ref<UIFont> Fonts::title1() { return preferred(Style::title1, Traits::none); }
Ref<UIFont> Fonts::title1Emph() { return preferred(Style::title1, Traits::bold); }
Ref<UIFont> Fonts::title2() { return preferred(Style::title2, Traits::none); }
Ref<UIFont> Fonts::title2Emph() { return preferred(Style::title2, Traits::bold); }
// Traits are bit flags, so bold and tight leading combine with a bitwise or.
Ref<UIFont> Fonts::title2EmphShort() { return preferred(Style::title2, Traits::bold | Traits::tightLeading); }
Ref<UIFont> Fonts::title2SemiBold() { return weighted(Style::title2, UIFontWeight::semibold); }
Ref<UIFont> Fonts::title3() { return preferred(Style::title3, Traits::none); }
Ref<UIFont> Fonts::title3Emph() { return preferred(Style::title3, Traits::bold); }
Ref<UIFont> Fonts::headline() { return preferred(Style::headline, Traits::none); }
Ref<UIFont> Fonts::body() { return preferred(Style::body, Traits::none); }
Ref<UIFont> Fonts::bodyEmph() { return preferred(Style::body, Traits::bold); }
Ref<UIFont> Fonts::bodyShort() { return preferred(Style::body, Traits::tightLeading); }
Ref<UIFont> Fonts::callout() { return preferred(Style::callout, Traits::none); }
Ref<UIFont> Fonts::calloutEmph() { return preferred(Style::callout, Traits::bold); }
Ref<UIFont> Fonts::subhead() { return preferred(Style::subheadline, Traits::none); }
Ref<UIFont> Fonts::subheadEmph() { return preferred(Style::subheadline, Traits::bold); }
Ref<UIFont> Fonts::subheadShort() { return preferred(Style::subheadline, Traits::tightLeading); }
Ref<UIFont> Fonts::footnote() { return preferred(Style::footnote, Traits::none); }
Ref<UIFont> Fonts::footnoteEmph() { return preferred(Style::footnote, Traits::bold); }
Ref<UIFont> Fonts::caption1() { return preferred(Style::caption1, Traits::none); }
Ref<UIFont> Fonts::caption1Emph() { return preferred(Style::caption1, Traits::bold); }
Ref<UIFont> Fonts::caption2() { return preferred(Style::caption2, Traits::none); }
Ref<UIFont> Fonts::caption2Emph() { return preferred(Style::caption2, Traits::bold); }

// This and the next two return a changed copy, so calls can be chained and a shared constant such
// as body stays as it is. The values are given in the order style, emphasis, tightness.
CUITextStyle CUITextStyle::emph() const { return {textStyle, true, isTight}; }

CUITextStyle CUITextStyle::tight() const { return {textStyle, isEmph, true}; }

CUITextStyle CUITextStyle::standardLeading() const { return {textStyle, isEmph, false}; }

CUITextStyle::operator Vellum::Font() const {
  const auto traits = (isEmph ? Traits::bold : Traits::none) | (isTight ? Traits::tightLeading : Traits::none);
  // The name spells out each choice that affects the result, so two different styles do not share
  // one. An emphasised, tight style ends in ".emph.tight".
  const auto name = "CUITextStyle." + caseName(textStyle) + (isEmph ? ".emph" : "") + (isTight ? ".tight" : "");
  // The style and traits are captured by value, since the font can outlive this object, which is
  // often a temporary at the end of a chain.
  return Vellum::Font::named(name, [style = textStyle, traits](const UITraitCollection& compatibleWith) {
    return font(UIFontDescriptor::preferred(style, compatibleWith), traits);
  });
}

CGFloat CUITextStyle::scaledValue(CGFloat value, const UITraitCollection& compatibleWith) const {
  // Scales a length along with this text style; emphasis and tightness play no part.
  return UIFontMetrics{textStyle}.scaledValue(value, compatibleWith);
}

}

std::size_t std::hash<CorvinaKit::CorvinaUI::CUITextStyle>::operator()(
    const CorvinaKit::CorvinaUI::CUITextStyle& style) const {
  // Covers the same three fields that the modifiers above set.
  return CorvinaKit::hashOf(style.textStyle, style.isEmph, style.isTight);
}
