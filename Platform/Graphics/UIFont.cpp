/*
 * Turns font descriptors into shared UIFont objects and works out how their sizes follow the
 * user's text size. Sizes come from a table for each idiom, multiplied by a factor for the content
 * size category. The other ways of getting a font end in withDescriptor(), which settles the size
 * and looks the font up in a cache. A font with a text style can be recomputed for other traits by
 * adjusted(); one without a style keeps its size.
 */
#include "Platform/Graphics/UIFont.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/FontFace.h"

namespace CorvinaKit {

namespace {
// Both size tables are indexed by the value of UIFontTextStyle, so their order has to match the
// enumerators.
constexpr CGFloat touchSizesAtLarge[] = {34, 28, 24, 20, 17, 17, 16, 15, 13, 12, 11};
constexpr CGFloat macSizesAtLarge[] = {26, 22, 17, 15, 13, 13, 12, 11, 10, 10, 10};
// Indexed by the category's value. The first factor belongs to unspecified and counts only if the
// preference itself answers that.
constexpr CGFloat categoryFactors[] = {1, 0.85, 0.9, 0.95, 1, 1.1, 1.2, 1.35, 1.6, 1.9, 2.3, 2.7, 3.1};

CGFloat sizeAtLarge(UIFontTextStyle style, const UITraitCollection& traits = {}) {
  const auto idiom = traits.userInterfaceIdiom == UIUserInterfaceIdiom::unspecified
                         ? UITraitCollection::current().userInterfaceIdiom
                         : traits.userInterfaceIdiom;
  return (idiom == UIUserInterfaceIdiom::mac ? macSizesAtLarge : touchSizesAtLarge)[int(style)];
}

CGFloat preferredSize(UIFontTextStyle style, const UITraitCollection& traits) {
  auto category = traits.preferredContentSizeCategory;
  if (category == UIContentSizeCategory::unspecified)
    category = UIContentSizeCategoryPreference::system().preferredContentSizeCategory();
  // Rounds to half points: 28 at a factor of 0.85 is 23.8, doubled 47.6, rounded 48, which gives
  // 24.
  return std::round(sizeAtLarge(style, traits) * categoryFactors[int(category)] * 2) / 2;
}

std::optional<UIFontDescriptor> applyTraits(const UIFontDescriptor& descriptor, std::uint32_t traits) {
  // One unsupported bit refuses the whole request instead of being dropped.
  if (traits & ~(UIFontSymbolicTraits::bold | UIFontSymbolicTraits::tightLeading)) return std::nullopt;
  auto result = descriptor;
  result.symbolicTraits = traits;
  // Leaving bold out doesn't lighten a weight that is already there.
  if (traits & UIFontSymbolicTraits::bold) result.weight = UIFontWeight::bold;
  return result;
}

struct DescriptorHash {
  std::size_t operator()(const UIFontDescriptor& descriptor) const {
    // Descriptors that differ only in sizeAtLarge get the same hash, and equality has to tell them
    // apart.
    return hashOf(descriptor.pointSize, descriptor.weight, descriptor.design, descriptor.symbolicTraits,
                  descriptor.textStyle);
  }
};
}

UIFontDescriptor UIFontDescriptor::preferred(UIFontTextStyle textStyle, const UITraitCollection& compatibleWith) {
  return {.pointSize = preferredSize(textStyle, compatibleWith),
          .weight = textStyle == UIFontTextStyle::headline ? UIFontWeight::semibold : UIFontWeight::regular,
          .textStyle = textStyle};
}

std::optional<UIFontDescriptor> UIFontDescriptor::withSymbolicTraits(std::uint32_t traits) const {
  return traitsHandler()(*this, traits);
}

UIFontDescriptor::TraitsHandler& UIFontDescriptor::traitsHandler() {
  static auto& shared = *new TraitsHandler(applyTraits);
  return shared;
}

std::string UIFontDescriptor::description() const {
  auto text = describe(pointSize) + " " + describe(weight);
  return textStyle ? text + " " + describe(*textStyle) : text;
}

void UIFont::init(const UIFontDescriptor& descriptor) {
  descriptor_ = descriptor;
  const auto& face = FontFace::of(descriptor);
  ascender_ = face.ascender() * pointSize();
  descender_ = face.descender() * pointSize();
  capHeight_ = face.capHeight() * pointSize();
  // Both ascender_ and descender_ must be set by now, since lineHeight() reads them. A line of 20
  // shrinks to 18.8, all of it taken from the top.
  if (descriptor.symbolicTraits & UIFontSymbolicTraits::tightLeading) ascender_ -= 0.06 * lineHeight();
}

Ref<UIFont> UIFont::withDescriptor(const UIFontDescriptor& descriptor, CGFloat size) {
  auto wanted = descriptor;
  if (size > 0 && size != descriptor.pointSize) {
    // The new size is carried back to the large category: body at 52.5 stands for 17, so asking
    // for 105 gives 105 / 52.5 * 17 = 34.
    if (wanted.textStyle && wanted.pointSize > 0)  // it goes on following the text size
      wanted.sizeAtLarge = size / wanted.pointSize * wanted.sizeAtLarge.value_or(sizeAtLarge(*wanted.textStyle));
    wanted.pointSize = size;
  }
  // Written as a negation so that NaN, too, ends up as 17.
  if (!(wanted.pointSize > 0 && wanted.pointSize <= 10000)) wanted.pointSize = 17;

  static auto& fonts = *new std::unordered_map<UIFontDescriptor, Ref<UIFont>, DescriptorHash>;
  // The lookup inserts an empty Ref for a new descriptor, which the next line fills. Fonts stay
  // here until the program ends.
  auto& font = fonts[wanted];
  if (!font) font = make<UIFont>(wanted);
  return font;
}

Ref<UIFont> UIFont::systemFont(CGFloat size, Weight weight, UIFontDesign design) {
  return withDescriptor({.pointSize = size, .weight = weight, .design = design});
}

Ref<UIFont> UIFont::boldSystemFont(CGFloat size) { return systemFont(size, Weight::bold); }

Ref<UIFont> UIFont::preferredFont(TextStyle textStyle, const UITraitCollection& compatibleWith) {
  return withDescriptor(UIFontDescriptor::preferred(textStyle, compatibleWith));
}

const UIFontDescriptor& UIFont::fontDescriptor() const { return descriptor_; }
CGFloat UIFont::pointSize() const { return descriptor_.pointSize; }
CGFloat UIFont::ascender() const { return ascender_; }
CGFloat UIFont::descender() const { return descender_; }
CGFloat UIFont::capHeight() const { return capHeight_; }
CGFloat UIFont::lineHeight() const { return ascender_ - descender_; }
CGFloat UIFont::leading() const { return 0; }
CGFloat UIFont::bodyLeading() const { return lineHeight(); }
CGFloat UIFont::readableWidth() const { return 30 * pointSize(); }

CGFloat UIFont::scaledValue(CGFloat value) const {
  if (!descriptor_.textStyle) return value;
  // The inverse of the scaling: a font of 20 at large that now has 60 turns 10 into 30.
  return value * pointSize() / descriptor_.sizeAtLarge.value_or(sizeAtLarge(*descriptor_.textStyle));
}

Ref<UIFont> UIFont::adjusted(const UITraitCollection& traits) const {
  auto wanted = descriptor_;
  if (auto style = wanted.textStyle) {
    // A size of its own is scaled from its value at large, not from the current point size, so
    // repeated adjustments don't pile up.
    wanted.pointSize = wanted.sizeAtLarge ? UIFontMetrics{*style}.scaledValue(*wanted.sizeAtLarge, traits)
                                          : preferredSize(*style, traits);
  }
  return withDescriptor(wanted);
}

CGFloat UIFontMetrics::scaledValue(CGFloat value, const UITraitCollection& compatibleWith) const {
  // Both sizes come from the same idiom's table, so only the category changes the value, apart
  // from rounding.
  return value * preferredSize(textStyle, compatibleWith) / sizeAtLarge(textStyle, compatibleWith);
}

Ref<UIFont> UIFontMetrics::scaledFont(const Ref<UIFont>& font, const UITraitCollection& compatibleWith) const {
  auto wanted = font->fontDescriptor();
  wanted.textStyle = textStyle;
  // The font's present size is taken as its size at large, even if it was scaled before.
  wanted.sizeAtLarge = font->pointSize();
  wanted.pointSize = scaledValue(font->pointSize(), compatibleWith);
  return UIFont::withDescriptor(wanted);
}

}
