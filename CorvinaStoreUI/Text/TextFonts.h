#pragma once

#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIFont;
struct UITraitCollection;

namespace CorvinaStoreUI {

// Sets those fonts in a text that follow the text size to the size in the traits. Answers the same object if nothing
// changes.
Ref<NSAttributedString> withTextSizeOf(const UITraitCollection& traits, const Ref<NSAttributedString>& text);

// Sets the font of a label or text view without its own override, and that of an attributed text, too, which else would
// keep its text size. What was bolder than the rest stays bold.
template <class View> void applyFont(View& view, Ref<UIFont> font) {
  const AttributeValue before = view.View::font();
  view.View::setFont(std::move(font));
  const auto text = view.View::attributedText();
  if (!text) return;
  LanguageAwareString changed{text->value()};
  for (const auto& run : changed.text.runs(NSAttributedStringKey::font, changed.text.fullRange()))
    if (run.value == before) changed.text.removeAttribute(NSAttributedStringKey::font, run.range);
  const TextAttributes attributes{{NSAttributedStringKey::font, view.View::font()}};
  view.View::setAttributedText(make<NSAttributedString>(changed.withAttributes(attributes).text));
}

}

}
