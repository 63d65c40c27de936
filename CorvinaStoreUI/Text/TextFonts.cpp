/*
 * Reads the font runs of the original and writes to a copy, so changes cannot disturb the runs
 * being read. Runs without a font stay without one, and the text must not be null.
 */
#include "CorvinaStoreUI/Text/TextFonts.h"

#include <utility>

#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<NSAttributedString> withTextSizeOf(const UITraitCollection& traits, const Ref<NSAttributedString>& text) {
  auto adjusted = text->value();
  for (const auto& run : text->value().runs(NSAttributedStringKey::font, text->value().fullRange()))
    if (const auto* font = run.value ? run.value->as<Ref<UIFont>>() : nullptr)
      adjusted.addAttribute(NSAttributedStringKey::font, (*font)->adjusted(traits), run.range);
  return adjusted == text->value() ? text : make<NSAttributedString>(std::move(adjusted));
}

}
