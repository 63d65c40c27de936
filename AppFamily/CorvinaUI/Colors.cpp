/*
 * Parses, adjusts and compares colours, mainly so that text on them stays readable. Contrast, the
 * dark test and the search for a background under white text all rest on relative luminance, while
 * brightness changes go through HSB and so keep hue, saturation and alpha. Functions that take a
 * UIColor first resolve it with cgColor(), so adjusted results are fixed colours that no longer
 * follow the traits.
 */
#include "AppFamily/CorvinaUI/Colors.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaUI {

static CGFloat relativeLuminance(const CGColor& color) {
  const auto linear = [](CGFloat value) {
    // Undoes the sRGB transfer curve, since the channel weights below apply to linear light.
    return value <= 0.04045 ? value / 12.92 : std::pow((value + 0.055) / 1.055, 2.4);
  };
  return 0.2126 * linear(color.red) + 0.7152 * linear(color.green) + 0.0722 * linear(color.blue);
}

static CGColor withBrightness(const CGColor& color, CGFloat brightness) {
  const auto hsb = color.hsb();
  return CGColor::hsb(hsb.hue, hsb.saturation, std::clamp(brightness, 0.0, 1.0), hsb.alpha);
}

Ref<UIColor> HexColor::color() const { return UIColor::rgb(red / 255.0, green / 255.0, blue / 255.0, alpha / 255.0); }

Ref<UIColor> colorFromHex(std::string_view text, CGFloat alpha) {
  if (text.starts_with('#')) text.remove_prefix(1);
  std::uint32_t digits = 0;
  const auto* end = text.data() + text.size();
  // Parsing must consume all six characters. A sign, a space or the x of a 0x prefix stops it
  // early, and the text is refused.
  if (text.size() != 6 || std::from_chars(text.data(), end, digits, 16).ptr != end) return nullptr;
  return UIColor::rgb((digits >> 16) / 255.0, (digits >> 8 & 0xFF) / 255.0, (digits & 0xFF) / 255.0, alpha);
}

Ref<UIColor> clampedBrightness(Ref<UIColor> color, CGFloat min, CGFloat max) {
  const auto fixed = color->cgColor();
  // Unlike std::clamp, this order is defined even when min exceeds max; max then wins.
  return UIColor::fixed(withBrightness(fixed, std::min(std::max(fixed.hsb().brightness, min), max)));
}

Ref<UIColor> addingBrightness(Ref<UIColor> color, CGFloat amount) {
  const auto fixed = color->cgColor();
  return UIColor::fixed(withBrightness(fixed, fixed.hsb().brightness + amount));
}

Ref<UIColor> backgroundColorSuitableForWhiteText(Ref<UIColor> color) {
  // White has luminance 1, so (1 + 0.05) / (L + 0.05) >= 4.5 solves to L <= 0.1833.
  constexpr CGFloat contrast = 4.5, brightest = 1.05 / contrast - 0.05;
  const auto fixed = color->cgColor();
  if (relativeLuminance(fixed) <= brightest) return UIColor::fixed(fixed);
  CGFloat suitable = 0, tooBright = fixed.hsb().brightness;
  // Halves the interval while suitable stays within the limit and tooBright beyond it. From
  // brightness 1 this takes ten steps, and white ends near 0.465. Returning suitable keeps the
  // contrast on the right side of the limit.
  while (tooBright - suitable > 0.001) {
    const CGFloat middle = (suitable + tooBright) / 2;
    (relativeLuminance(withBrightness(fixed, middle)) <= brightest ? suitable : tooBright) = middle;
  }
  return UIColor::fixed(withBrightness(fixed, suitable));
}

CGFloat contrast(const CGColor& one, const CGColor& other) {
  // The braces choose the overload of minmax that returns values; the one with two arguments would
  // return references to temporaries that are gone by the next line.
  const auto [dark, light] = std::minmax({relativeLuminance(one), relativeLuminance(other)});
  return (light + 0.05) / (dark + 0.05);
}

bool isDark(Ref<UIColor> color) { return relativeLuminance(color->cgColor()) < 0.179; }

UIUserInterfaceStyle suggestedInterfaceStyle(Ref<UIColor> color) {
  return isDark(std::move(color)) ? UIUserInterfaceStyle::dark : UIUserInterfaceStyle::light;
}

Ref<UIColor> interpolated(Ref<UIColor> from, Ref<UIColor> to, CGFloat fraction) {
  const auto start = from->cgColor(), end = to->cgColor();
  const auto mixed = [&](CGFloat CGColor::*part) {
    // A fraction outside 0 to 1 extrapolates, so each channel is clamped.
    return std::clamp(end.*part * fraction + start.*part * (1 - fraction), 0.0, 1.0);
  };
  return UIColor::rgb(mixed(&CGColor::red), mixed(&CGColor::green), mixed(&CGColor::blue), mixed(&CGColor::alpha));
}

Ref<UIColor> headerFallbackColor() {
  return UIColor::dynamic(UIColor::rgb(0.82, 0.83, 0.86), UIColor::rgb(0.35, 0.36, 0.4));
}

CAFilter suggestedTextBlendModeFilter(const UITraitCollection& traits) {
  return traits.userInterfaceStyle == UIUserInterfaceStyle::dark ? CAFilter::plusLighter : CAFilter::plusDarker;
}

}
