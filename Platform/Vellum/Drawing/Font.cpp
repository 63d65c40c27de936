/*
 * Describes fonts by a name and a function that finds the real UIFont once the traits are known.
 * The text styles and system() all go through named(), and inheritedFont() joins the font and the
 * boldness of an environment and resolves them there.
 */
#include "Platform/Vellum/Drawing/Font.h"

#include <utility>

#include "Platform/Vellum/Core/View.h"

namespace CorvinaKit::Vellum {

namespace {

Font preferred(std::string name, UIFontTextStyle style) {
  return Font::named(std::move(name),
                     [style](const UITraitCollection& traits) { return UIFont::preferredFont(style, traits); });
}

}

Font Font::largeTitle() { return preferred("largeTitle", UIFontTextStyle::largeTitle); }
Font Font::title3() { return preferred("title3", UIFontTextStyle::title3); }
Font Font::body() { return preferred("body", UIFontTextStyle::body); }
Font Font::subheadline() { return preferred("subheadline", UIFontTextStyle::subheadline); }
Font Font::footnote() { return preferred("footnote", UIFontTextStyle::footnote); }

Font Font::system(CGFloat size, UIFontWeight weight) {
  // Size and weight are part of the name, so fonts of 12 and 13 points are named differently.
  return named("system " + std::to_string(size) + " " + std::to_string(static_cast<int>(weight)),
               [size, weight](const UITraitCollection&) { return UIFont::systemFont(size, weight); });
}

Font Font::named(std::string name, std::function<Ref<UIFont>(const UITraitCollection&)> resolve) {
  Font font;
  font.name_ = std::move(name);
  font.resolve_ = std::move(resolve);
  return font;
}

Font Font::bold() const {
  auto font = *this;
  font.isBold_ = true;
  return font;
}

Ref<UIFont> Font::resolved(const UITraitCollection& traits) const {
  // A font without a function, or one whose function finds nothing, falls back to the body style.
  auto font = resolve_ ? resolve_(traits) : nullptr;
  if (!font) font = UIFont::preferredFont(UIFontTextStyle::body, traits);
  if (!isBold_) return font;
  auto& descriptor = font->fontDescriptor();
  // Adds to the traits already there, so an italic font stays italic. If no bold variant is found,
  // the plain font is used.
  auto bold = descriptor.withSymbolicTraits(descriptor.symbolicTraits | UIFontSymbolicTraits::bold);
  return bold ? UIFont::withDescriptor(*bold) : font;
}

Ref<UIFont> inheritedFont(const EnvironmentValues& environment) {
  auto font = environment.get<FontKey>();
  // Boldness has a key of its own, so it also applies to a font that is set further inside.
  return (environment.get<BoldKey>() ? font.bold() : font).resolved(environment.traits());
}

View View::font(Font font) const { return environment<FontKey>(std::move(font)); }
View View::bold() const { return environment<BoldKey>(true); }

}
