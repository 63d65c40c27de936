/*
 * Runs one text of three runs through the adjustment as each of the three kinds, with traits for a
 * larger text size. Fonts must grow in both attributed kinds, list styles only in
 * attributedWithLists, and a plain text must come back unchanged even though it has fonts here.
 */
#include "CorvinaStoreUI/Text/ParagraphText.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/Testing.h"
#include "Platform/Graphics/UIFont.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = Paragraph::Text::Kind;
using TextKey = NSAttributedStringKey;

TEST(ParagraphText, followsTheTextSizeRunByRun) {
  resetFamily();
  const auto item = listItemParagraphStyle(17);
  AttributedString text("Body", {{TextKey::font, UIFont::preferredFont(UIFontTextStyle::body)}});
  text.append(
      {"Item", {{TextKey::font, UIFont::preferredFont(UIFontTextStyle::footnote)}, {TextKey::paragraphStyle, item}}});
  // A list item without a font: its attributes must come out equal to what went in, for both
  // kinds.
  text.append({"Without font", {{TextKey::paragraphStyle, item}}});
  const UITraitCollection larger{.preferredContentSizeCategory = UIContentSizeCategory::extraExtraLarge};
  const auto footnote = UIFont::preferredFont(UIFontTextStyle::footnote, larger);

  const auto check = [&](Kind kind, const NSParagraphStyle& expectedStyle) {
    const auto adjusted = adjustedForContentSizeCategory({kind, {text}}, larger);
    EXPECT_EQ(adjusted.kind, Kind::attributedWithLists);
    const auto& runs = adjusted.content.text.runs();
    ASSERT_EQ(runs.size(), 3);
    EXPECT_EQ(*valueOf<Ref<UIFont>>(*runs[0].attributes, TextKey::font),
              UIFont::preferredFont(UIFontTextStyle::body, larger));
    EXPECT_EQ(*valueOf<Ref<UIFont>>(*runs[1].attributes, TextKey::font), footnote);
    EXPECT_EQ(*valueOf<NSParagraphStyle>(*runs[1].attributes, TextKey::paragraphStyle), expectedStyle);
    EXPECT_EQ(runs[2].attributes, text.runs()[2].attributes);
  };
  // The list style is measured by the item's own enlarged footnote font, not by the body font
  // before it.
  check(Kind::attributedWithLists, listItemParagraphStyle(footnote->pointSize()));
  // Without lists the item keeps the style made for size 17, though its font grows.
  check(Kind::attributed, item);
  const auto plain = adjustedForContentSizeCategory({Kind::plain, {text}}, larger);
  EXPECT_EQ(plain.kind, Kind::plain);
  EXPECT_EQ(plain.content.text, text);
}

}
}
