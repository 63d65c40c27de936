/*
 * Turns a use case into a font descriptor and then into a font. FontUseCase::fontDescriptor
 * settles the text size and the device, looks in a cache shared by the whole process, and on a
 * miss hands both to the recipe from value(), which is matched by its kind. Other traits of the
 * caller don't reach the recipe.
 */
#include "CorvinaStoreUI/Text/FontUseCases.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Holds what a cached descriptor may depend on. A recipe that came to depend on another trait
// would need that trait in here, or callers would share a wrong font.
struct CacheKey {
  FontUseCase useCase;
  UIContentSizeCategory contentSizeCategory = UIContentSizeCategory::unspecified;
  bool isMac = false;  // for tests that show several devices
  bool operator==(const CacheKey&) const = default;
};

}
}

template <> struct std::hash<CorvinaKit::CorvinaStoreUI::CacheKey> {
  std::size_t operator()(const CorvinaKit::CorvinaStoreUI::CacheKey& key) const {
    return CorvinaKit::hashOf(key.useCase, key.contentSizeCategory, key.isMac);
  }
};

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Asks the system on each call, so a changed system size leads to a new cache key and not to an
// old descriptor.
UIContentSizeCategory categoryOf(const UITraitCollection& traits) {
  return traits.preferredContentSizeCategory == UIContentSizeCategory::unspecified
             ? UIContentSizeCategoryPreference::system().preferredContentSizeCategory()
             : traits.preferredContentSizeCategory;
}

UIFontDescriptor preferredDescriptor(const IdiomSpecificPreferredFont& font, const UITraitCollection& traits) {
  const auto plain = UIFontDescriptor::preferred(font.textStyle, traits);
  if (font.traits == UIFontSymbolicTraits::none) return plain;
  const auto changed = plain.withSymbolicTraits(font.traits);
  if (!changed) return plain;
  // A derivative can come back with size 0. With a plain size of 17 that would lose the text, so
  // the plain descriptor is answered and the traits are dropped.
  if (changed->pointSize == 0 && plain.pointSize != 0) {
    MCRLog("Modifying " + plain.description() + " with traits produced malformed derivative, using original",
           LogType::error);
    return plain;
  }
  return *changed;
}

UIFontDescriptor systemFontDescriptor(CGFloat size, UIFontWeight weight) {
  return {.pointSize = size, .weight = weight};
}

}

bool IdiomSpecificSystemFont::operator==(const IdiomSpecificSystemFont& other) const {
  return identifier == other.identifier && weight == other.weight;
}

UIFontDescriptor IdiomSpecificFontUseCase::fontDescriptor(const UITraitCollection& traits) const {
  return match(
      recipe, [&](const IdiomSpecificPreferredFont& font) { return preferredDescriptor(font, traits); },
      [&](const IdiomSpecificPreferredFontDerivative& font) {
        // Only the size comes from the text style; the weight is the recipe's own.
        return systemFontDescriptor(UIFontDescriptor::preferred(font.textStyle, traits).pointSize, font.weight);
      },
      [&](const IdiomSpecificSystemFont& font) {
        return systemFontDescriptor(font.pointSizeProvider(categoryOf(traits)), font.weight);
      },
      [&](const Ref<UIFont>& font) {
        // A font made from a text style is worked out again for the wanted size; one without keeps
        // its own size whatever the traits say.
        const auto& own = font->fontDescriptor();
        return own.textStyle ? preferredDescriptor({*own.textStyle, own.symbolicTraits}, traits) : own;
      });
}

UIFontDescriptor FontUseCase::fontDescriptor(const UITraitCollection& traits) const {
  // Allocated and never freed, so it is not destroyed at exit, and its entries stay.
  static auto& cache = *new UnboundedCache<CacheKey, UIFontDescriptor>;
  const CacheKey key{*this, categoryOf(traits), isMac()};
  if (const auto known = cache.get(key)) return *known;
  // Traits are built from the key alone, so nothing outside the key can slip into a cached result.
  // Phone stands for each device that is not a Mac.
  const auto descriptor =
      value().fontDescriptor({.userInterfaceIdiom = key.isMac ? UIUserInterfaceIdiom::mac : UIUserInterfaceIdiom::phone,
                              .preferredContentSizeCategory = key.contentSizeCategory});
  cache.set(key, descriptor);
  return descriptor;
}

Ref<UIFont> FontUseCase::font(const UITraitCollection& traits) const {
  return UIFont::withDescriptor(fontDescriptor(traits));
}

}

std::size_t std::hash<CorvinaKit::CorvinaStoreUI::IdiomSpecificFontUseCase>::operator()(
    const CorvinaKit::CorvinaStoreUI::IdiomSpecificFontUseCase& useCase) const {
  using namespace CorvinaStoreUI;
  // The leading number keeps the kinds of recipe apart. For a system font the size function is
  // left out, as in its operator==, because equal recipes must have equal hashes.
  return CorvinaKit::match(
      useCase.recipe,
      [](const IdiomSpecificPreferredFont& font) { return CorvinaKit::hashOf(0, font.textStyle, font.traits); },
      [](const IdiomSpecificPreferredFontDerivative& font) {
        return CorvinaKit::hashOf(1, font.textStyle, font.weight);
      },
      [](const IdiomSpecificSystemFont& font) { return CorvinaKit::hashOf(2, font.identifier, font.weight); },
      [](const Ref<UIFont>& font) { return CorvinaKit::hashOf(3, font); });
}
