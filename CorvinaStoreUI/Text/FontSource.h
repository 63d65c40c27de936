// The font whose text size a length follows.
#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "CorvinaStoreUI/Text/FontUseCases.h"

namespace CorvinaKit::CorvinaStoreUI {

struct TextStyleAndTraits {
  UIFontTextStyle textStyle = UIFontTextStyle::body;
  std::uint32_t traits = UIFontSymbolicTraits::none;
  bool operator==(const TextStyleAndTraits&) const = default;
};

struct FontSource {
  std::variant<UIFontTextStyle, TextStyleAndTraits, FontUseCase> value{};
  FontSource(UIFontTextStyle textStyle = UIFontTextStyle::body) : value(textStyle) {}
  FontSource(UIFontTextStyle textStyle, std::uint32_t traits) : value(TextStyleAndTraits{textStyle, traits}) {}
  FontSource(FontUseCase useCase) : value(std::move(useCase)) {}

  Ref<UIFont> font(const UITraitCollection& compatibleWith) const;
  // From lengths at the reference text size, by the distance of lines.
  std::vector<CGFloat> scaled(std::vector<CGFloat> values, const UITraitCollection& compatibleWith) const;
  static const UITraitCollection& referenceTraitCollection();  // text size large
  std::string description() const;  // "body"
  bool operator==(const FontSource&) const = default;
};

}
