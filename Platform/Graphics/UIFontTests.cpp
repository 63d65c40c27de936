/*
 * Checks font metrics, the scaling of text styles, symbolic traits and the fallback for missing
 * fonts. Many expectations compare fonts directly, because equal descriptors lead to the same
 * cached object. Two tests replace process-wide hooks and must put the originals back, or later
 * tests would see the replacements.
 */
#include "Platform/Graphics/UIFont.h"

#include <gmock/gmock.h>

#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "Platform/Foundation/Describe.h"
#include "Platform/Graphics/TextLayout.h"

namespace CorvinaKit {

namespace {
using Category = UIContentSizeCategory;
using Traits = UIFontSymbolicTraits;

TEST(UIFont, keepsProportionsAtAnySize) {
  for (CGFloat size : {11.0, 17.5, 100.0}) {
    auto font = UIFont::systemFont(size, UIFontWeight::semibold, UIFontDesign::compact);
    // The tolerance grows with the size, since the metrics are proportions of it.
    EXPECT_NEAR(font->lineHeight(), 1.21 * size, 0.002 * size);
    EXPECT_NEAR(font->capHeight(), 0.72 * size, 0.01 * size);
    EXPECT_DOUBLE_EQ(font->lineHeight(), font->ascender() - font->descender());
    EXPECT_LT(font->descender(), 0);
  }
  EXPECT_EQ(UIFont::boldSystemFont(15), UIFont::systemFont(15, UIFontWeight::bold));
  EXPECT_NE(UIFont::boldSystemFont(15), UIFont::systemFont(15));
}

TEST(UIFont, givesWayToAnotherWhereOneIsMissing) {
  // This style starts the program anew for the child, so fonts loaded by earlier tests can't leak
  // into it.
  GTEST_FLAG_SET(death_test_style, "threadsafe");  // a program that hasn't looked for fonts yet
  const auto file = std::filesystem::temp_directory_path() / "fonts-without-emoji.conf";
  std::ofstream(file) << "<fontconfig><dir>/usr/share/fonts/truetype/dejavu</dir></fontconfig>";
  // Runs in the child only, so the changed environment doesn't reach the other tests.
  const auto measure = [&] {
    setenv("FONTCONFIG_FILE", file.c_str(), 1);
    const auto width = make<TextLayout>(AttributedString("Tea ชา 😀"), NSTextContainer())->size().width;
    // Leaves at once, without running static destructors; the width shows that the text was still
    // laid out.
    std::_Exit(width > 40 ? EXIT_SUCCESS : EXIT_FAILURE);
  };
  EXPECT_EXIT(measure(), testing::ExitedWithCode(EXIT_SUCCESS), "Noto Color Emoji is missing");
  // Only the parent gets here, as the child has already exited.
  std::filesystem::remove(file);
}

TEST(UIFont, followsTheTextSizeThroughStylesAndMetrics) {
  UITraitCollection huge{.preferredContentSizeCategory = Category::accessibilityExtraExtraExtraLarge};
  UITraitCollection large{.preferredContentSizeCategory = Category::large};
  for (auto style : allCases<UIFontTextStyle>()) {
    CGFloat last = 0;
    for (auto category : allCases<Category>()) {
      if (category == Category::unspecified) continue;
      auto size = UIFont::preferredFont(style, {.preferredContentSizeCategory = category})->pointSize();
      // Growth has to survive the rounding to half points: a style of 11 goes 9.5, 10, 10.5, 11
      // over the first four categories.
      EXPECT_GT(size, last) << describe(style) << " " << describe(category);
      last = size;
    }
    // Adjusting a font must lead to the same object as asking for the style with those traits
    // directly.
    EXPECT_EQ(UIFont::preferredFont(style, large)->adjusted(huge), UIFont::preferredFont(style, huge));
  }

  auto scaled = UIFontMetrics{UIFontTextStyle::body}.scaledFont(UIFont::boldSystemFont(20), huge);
  // Body grows from 17 to 17 * 3.1 = 52.7, rounded to 52.5, so 20 becomes 20 * 52.5 / 17, about
  // 61.8.
  EXPECT_GT(scaled->pointSize(), 60);
  EXPECT_EQ(scaled->scaledValue(10), scaled->pointSize() / 2);
  EXPECT_EQ(scaled->adjusted(large)->pointSize(), 20);
  EXPECT_EQ(scaled->adjusted(large)->fontDescriptor().weight, UIFontWeight::bold);
  auto resized = UIFont::withDescriptor(UIFontDescriptor::preferred(UIFontTextStyle::body, large), 34);
  EXPECT_EQ(resized->scaledValue(1), 1);
  // 34 is twice the 17 of body at large, and the factor of two has to hold at the largest
  // category: 105 against 52.5.
  EXPECT_EQ(resized->adjusted(huge)->pointSize(), 2 * UIFont::preferredFont(UIFontTextStyle::body, huge)->pointSize());

  auto fixed = UIFont::systemFont(17);
  EXPECT_EQ(fixed->adjusted(huge), fixed);
  EXPECT_EQ(fixed->scaledValue(3), 3);
}

TEST(UIFont, asksTheReplacedPreferenceForUnspecifiedTraits) {
  auto original = UIContentSizeCategoryPreference::getter();
  auto size = [] { return UIFont::preferredFont(UIFontTextStyle::title1)->pointSize(); };
  EXPECT_EQ(size(), 28);
  UIContentSizeCategoryPreference::getter() = [](const auto&) { return Category::extraSmall; };
  EXPECT_EQ(size(), 24);
  // An empty getter is allowed and means the stored preference.
  UIContentSizeCategoryPreference::getter() = {};
  EXPECT_EQ(size(), 28);
  UIContentSizeCategoryPreference::getter() = original;
}

TEST(UIFont, hasSmallerStylesOnTheMac) {
  const UITraitCollection mac{.userInterfaceIdiom = UIUserInterfaceIdiom::mac};
  auto body = UIFont::preferredFont(UIFontTextStyle::body, mac);
  EXPECT_EQ(body->pointSize(), 13);
  // The idiom passed in replaces the one the font was made for, so a touch font of 17 turns into
  // the Mac's 13.
  EXPECT_EQ(UIFont::preferredFont(UIFontTextStyle::body)->adjusted(mac), body);
  EXPECT_EQ(UIFontMetrics{}.scaledValue(10, mac), 10);  // lengths stay as they are
  UITraitCollection::performAsCurrent(mac, [&] {
    EXPECT_EQ(UIFont::preferredFont(UIFontTextStyle::body), body);
    // The font has 13 points and the current idiom's size at large is 13 as well, so the ratio is
    // 1. Outside this scope it would be divided by 17.
    EXPECT_EQ(body->scaledValue(10), 10);
  });
}

TEST(UIFont, takesSymbolicTraits) {
  auto body = UIFontDescriptor::preferred(UIFontTextStyle::body);
  auto tight = UIFont::withDescriptor(*body.withSymbolicTraits(Traits::tightLeading | Traits::bold));
  auto plain = UIFont::withDescriptor(body);
  EXPECT_EQ(tight->fontDescriptor().weight, UIFontWeight::bold);
  // Tight leading takes 6% of the line height off the ascender, which leaves 94% and the descender
  // untouched.
  EXPECT_NEAR(tight->lineHeight(), 0.94 * plain->lineHeight(), 1e-9);
  EXPECT_EQ(tight->descender(), plain->descender());
  // 0x40 is neither of the two supported traits, so bold isn't applied on its own either.
  EXPECT_FALSE(body.withSymbolicTraits(Traits::bold | 0x40));

  auto original = UIFontDescriptor::traitsHandler();
  UIFontDescriptor::traitsHandler() = [](const auto&, auto) { return UIFontDescriptor{.pointSize = 0}; };
  // The handler's answer comes back as it is; a size of 0 would be replaced only in
  // withDescriptor().
  EXPECT_EQ(body.withSymbolicTraits(Traits::bold)->pointSize, 0);
  UIFontDescriptor::traitsHandler() = original;
}
}

}
