/*
 * Checks that the font variants keep their text style and still grow with the content size, and
 * that CUITextStyle resolves to the same fonts as the Fonts functions.
 */
#include "AppFamily/CorvinaUI/Fonts.h"

#include <gtest/gtest.h>

#include "AppFamily/Testing.h"

namespace CorvinaKit::CorvinaUI {
namespace {

TEST(Fonts, keepTheirTextStyle) {
  resetFamily();
  const UITraitCollection larger{.preferredContentSizeCategory = UIContentSizeCategory::extraExtraExtraLarge};
  for (const auto& font : {Fonts::title2(), Fonts::title2Emph(), Fonts::title2SemiBold(), Fonts::title2EmphShort()}) {
    EXPECT_EQ(font->fontDescriptor().textStyle, UIFontTextStyle::title2);
    // A font built from a bare point size would fail here, as it would have lost its link to the
    // text style.
    EXPECT_GT(font->adjusted(larger)->pointSize(), font->pointSize());
  }
  EXPECT_EQ(Fonts::title2Emph()->fontDescriptor().weight, UIFontWeight::bold);
  EXPECT_LT(Fonts::title2EmphShort()->lineHeight(), Fonts::title2Emph()->lineHeight());
}

TEST(CUITextStyle, isTheSameFontInDeclarativeTexts) {
  resetFamily();
  const auto resolved = [](const Vellum::Font& font) { return font.resolved(UITraitCollection::current()); };
  EXPECT_EQ(resolved(CUITextStyle::subhead), Fonts::subhead());
  // The last call takes back tight() but leaves the emphasis, so the plain bold font is expected.
  EXPECT_EQ(resolved(CUITextStyle::subhead.tight().emph().standardLeading()), Fonts::subheadEmph());
  EXPECT_EQ(resolved(CUITextStyle::body.tight()), Fonts::bodyShort());
}

}
}
