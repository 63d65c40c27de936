/*
 * Finds the font for a text style, a style with traits or a use case under given traits, and
 * scales lengths by how much the line distance of that font differs from the one at the reference
 * text size.
 */
#include "CorvinaStoreUI/Text/FontSource.h"

#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// System fonts and plain text styles are made here directly from the traits. All other recipes,
// styles with symbolic traits among them, go through the use case.
Ref<UIFont> fontOf(const FontUseCase& useCase, const UITraitCollection& traits) {
  const auto& recipe = useCase.value().recipe;
  if (const auto* system = std::get_if<IdiomSpecificSystemFont>(&recipe))
    return UIFont::systemFont(system->pointSizeProvider(traits.preferredContentSizeCategory), system->weight);
  if (const auto* preferred = std::get_if<IdiomSpecificPreferredFont>(&recipe);
      preferred && preferred->traits == UIFontSymbolicTraits::none)
    return UIFont::preferredFont(preferred->textStyle, traits);
  return useCase.font(traits);
}

}

Ref<UIFont> FontSource::font(const UITraitCollection& traits) const {
  return match(
      value, [&](UIFontTextStyle textStyle) { return UIFont::preferredFont(textStyle, traits); },
      [&](const TextStyleAndTraits& font) {
        return FontUseCase(IdiomSpecificFontUseCase{IdiomSpecificPreferredFont{font.textStyle, font.traits}})
            .font(traits);
      },
      [&](const FontUseCase& useCase) { return fontOf(useCase, traits); });
}

std::vector<CGFloat> FontSource::scaled(std::vector<CGFloat> values, const UITraitCollection& traits) const {
  // A copy, so the shared reference stays as it is. It takes over the idiom, so that the ratio
  // shows the text size alone and not the difference between devices.
  auto usual = referenceTraitCollection();
  usual.userInterfaceIdiom = traits.userInterfaceIdiom;
  const auto reference = font(usual)->bodyLeading();
  const auto current = font(traits)->bodyLeading();
  // With a line distance of 22 at the reference size and 33 now, 10 becomes 15.
  for (auto& value : values) value = value * (current / reference);  // halves stay exact
  return values;
}

const UITraitCollection& FontSource::referenceTraitCollection() {
  static const auto& traits = *new UITraitCollection{.preferredContentSizeCategory = UIContentSizeCategory::large};
  return traits;
}

// Use cases are described at the reference size, so the result doesn't vary with the text size in
// use.
std::string FontSource::description() const {
  return match(
      value, [](UIFontTextStyle textStyle) { return describe(textStyle); },
      [](const TextStyleAndTraits& font) { return describe(font.textStyle) + " with traits " + describe(font.traits); },
      [](const FontUseCase& useCase) { return describe(useCase.fontDescriptor(referenceTraitCollection())); });
}

}
