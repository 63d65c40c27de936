/*
 * Gives text a base writing direction paragraph by paragraph, and lays default attributes under
 * those the text already has. The stored text stays as it is: attributedString() and
 * withAttributes() build new values from it. writingDirection() starts from the result of
 * attributedString(), so a direction that was set explicitly counts there as well.
 */
#include "AppFamily/CorvinaUI/LanguageAwareString.h"

#include <algorithm>

#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/TextLayout.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/WritingDirection.h"

namespace CorvinaKit::CorvinaUI {

using Key = NSAttributedStringKey;
using Direction = UIUserInterfaceLayoutDirection;

// Fills in the direction only where a run has none, and keeps the rest of its paragraph style. A
// run without a style gets a default one.
static void setDirection(AttributedString& paragraph, Direction direction) {
  for (const auto& run : paragraph.runs(Key::paragraphStyle, paragraph.fullRange())) {
    const auto* own = run.value ? run.value->as<NSParagraphStyle>() : nullptr;
    auto style = own ? *own : NSParagraphStyle();
    if (style.baseWritingDirection != Direction::unspecified) continue;
    style.baseWritingDirection = direction;
    paragraph.addAttribute(Key::paragraphStyle, style, run.range);
  }
}

// Paragraph by paragraph: in the whole text, each change would move the runs behind it, and there may be thousands.
Ref<NSAttributedString> LanguageAwareString::attributedString() const {
  AttributedString directed;
  std::string_view rest = string();
  while (!rest.empty()) {
    // The line break belongs to the paragraph it ends. Without one, find_first_of gives npos, size
    // - 1 is the smaller, and the whole rest is taken.
    const auto characters = rest.substr(0, std::min(rest.find_first_of("\n\r"), rest.size() - 1) + 1);
    // Paragraphs are appended whole, so the length so far, in UTF-16 units, is also where the next
    // one begins in text.
    auto paragraph = text.substring({directed.length(), utf16Length(characters)});
    if (const auto direction = CorvinaKit::writingDirection(characters); direction != Direction::unspecified)
      setDirection(paragraph, direction);
    directed.append(paragraph);
    rest.remove_prefix(characters.size());
  }
  return make<NSAttributedString>(std::move(directed));
}

// The font of the whole text, bold where the run was.
static AttributeValue merged(const AttributeValue& own, const Ref<UIFont>& font) {
  const auto* ownFont = own.as<Ref<UIFont>>();
  if (!ownFont || !*ownFont || (*ownFont)->fontDescriptor().weight < UIFontWeight::bold) return font;
  const auto& descriptor = font->fontDescriptor();
  const auto bold = descriptor.withSymbolicTraits(descriptor.symbolicTraits | UIFontSymbolicTraits::bold);
  return bold ? UIFont::withDescriptor(*bold) : font;
}

// Run by run: a change to the whole text would join runs that have to be parted again, and a text may have thousands.
LanguageAwareString LanguageAwareString::withAttributes(const TextAttributes& attributes) const {
  auto result = text;
  const auto* font = valueOf<Ref<UIFont>>(attributes, Key::font);
  for (const auto& run : text.runs()) {
    auto all = *run.attributes;
    const auto own = all.find(Key::font);
    // The run's own font would win the insert below, so it is replaced first. A run without a font
    // gets the new one from that insert.
    if (own != all.end() && font && *font) own->second = merged(own->second, *font);
    all.insert(attributes.begin(), attributes.end());  // what the run has itself stays
    result.addAttributes(all, run.range);
  }
  return {std::move(result)};
}

Direction LanguageAwareString::writingDirection(int ofLine, CGFloat width, NSLineBreakMode mode) const {
  const auto directed = attributedString();
  const auto directionOf = [](const AttributedString::Run& run) {
    const auto* style = valueOf<NSParagraphStyle>(*run.attributes, Key::paragraphStyle);
    return style ? style->baseWritingDirection : Direction::unspecified;
  };
  const auto& runs = directed->value().runs();
  const auto first = runs.empty() ? Direction::unspecified : directionOf(runs.front());
  // An empty text ends here too, as all_of is true for no runs.
  if (std::ranges::all_of(runs, [&](const auto& run) { return directionOf(run) == first; }))  // needs no layout
    return first == Direction::unspecified ? Direction::leftToRight : first;
  const auto layout = make<TextLayout>(directed->value(), NSTextContainer{.size = {width, 0}, .lineBreakMode = mode});
  const auto& lines = layout->lines();
  return lines.empty() ? Direction::leftToRight : lines[std::clamp(ofLine, 0, int(lines.size()) - 1)].direction;
}

}
