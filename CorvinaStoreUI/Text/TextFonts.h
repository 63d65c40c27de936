#pragma once

#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIFont;

namespace CorvinaStoreUI {

// Sets the font of a label or text view without its own override, and that of an attributed text, too, which else would
// keep its text size. What was bold stays bold.
template <class View> void applyFont(View& view, Ref<UIFont> font) {
  view.View::setFont(std::move(font));
  if (const auto text = view.View::attributedText()) {
    const LanguageAwareString changed{text->value()};
    const TextAttributes attributes{{NSAttributedStringKey::font, view.View::font()}};
    view.View::setAttributedText(make<NSAttributedString>(changed.withAttributes(attributes).text));
  }
}

}
