/*
 * Walks the runs of the original text and writes each run's refitted font into a copy. List items
 * also get a new paragraph style, made from the size of the adjusted font.
 */
#include "CorvinaStoreUI/Text/ParagraphText.h"

#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::CorvinaStoreUI {

using TextKey = NSAttributedStringKey;
using Kind = Paragraph::Text::Kind;

static void adjustRun(AttributedString& text, const AttributedString::Run& run, const UITraitCollection& traits,
                      bool adjustsListItems) {
  const auto* font = valueOf<Ref<UIFont>>(*run.attributes, TextKey::font);
  // A run without a font is left alone entirely, even if it is a list item, as there is no size to
  // derive its style from.
  if (!font || !*font) return;
  const auto adjusted = (*font)->adjusted(traits);
  text.addAttribute(TextKey::font, adjusted, run.range);
  const auto* style = valueOf<NSParagraphStyle>(*run.attributes, TextKey::paragraphStyle);
  if (adjustsListItems && style && isListItem(*style))
    text.addAttribute(TextKey::paragraphStyle, listItemParagraphStyle(adjusted->pointSize()), run.range);
}

Paragraph::Text adjustedForContentSizeCategory(const Paragraph::Text& text, const UITraitCollection& traits) {
  if (text.kind == Kind::plain) return text;
  auto adjusted = text.content.text;
  for (const auto& run : text.content.text.runs())
    adjustRun(adjusted, run, traits, text.kind == Kind::attributedWithLists);
  // Text that came as plain attributed leaves with this kind too, but with its paragraph styles
  // untouched.
  return {Kind::attributedWithLists, {std::move(adjusted)}};
}

}
