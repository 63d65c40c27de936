/*
 * Checks hex parsing, darkening for white text, and brightness and mixing at their limits,
 * comparing channels with a tolerance where the trip through HSB may round.
 */
#include "AppFamily/CorvinaUI/Colors.h"

#include <gtest/gtest.h>

#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaUI {
namespace {

TEST(Colors, comeFromSixHexadecimalDigits) {
  EXPECT_EQ(colorFromHex("#FF8000"), UIColor::rgb(1, 128 / 255.0, 0));
  EXPECT_EQ(colorFromHex("ff8000", 0.5), UIColor::rgb(1, 128 / 255.0, 0, 0.5));
  EXPECT_EQ((HexColor{0xFF, 0x80, 0x00}.color()), colorFromHex("FF8000"));
  // Besides wrong lengths, these include six-character texts that a lenient number parser would
  // accept in whole or in part.
  for (const auto* text : {"", "#", "FFF", "FF80000", "FF80G0", "-F8000", "0xFF80", " F8000"})
    EXPECT_EQ(colorFromHex(text), nullptr) << text;
}

TEST(Colors, areDarkenedUntilWhiteTextReadsWell) {
  const auto dark = UIColor::rgb(0.1, 0.2, 0.3);
  EXPECT_EQ(backgroundColorSuitableForWhiteText(dark), dark);
  for (const auto& color : {UIColor::white(), UIColor::rgb(1, 1, 0), UIColor::rgb(0.2, 0.9, 0.9, 0.5)}) {
    const auto before = color->cgColor().hsb(), after = backgroundColorSuitableForWhiteText(color)->cgColor().hsb();
    EXPECT_LT(after.brightness, before.brightness);
    // Black would also carry white text, so the result needs a lower bound as well.
    EXPECT_GT(after.brightness, 0.3) << "no darker than needed";
    EXPECT_NEAR(after.hue, before.hue, 0.001);
    EXPECT_EQ(after.alpha, before.alpha);
  }
  EXPECT_TRUE(isDark(dark));
  EXPECT_FALSE(isDark(UIColor::rgb(1, 1, 0)));
}

TEST(Colors, changeBrightnessWithinTheirRange) {
  const auto gray = UIColor::white(0.5, 1);
  // 0.5 + 0.7 is held at 1.
  EXPECT_NEAR(addingBrightness(gray, 0.7)->cgColor().red, 1, 1e-9);
  EXPECT_NEAR(clampedBrightness(gray, 0, 0.25)->cgColor().green, 0.25, 1e-9);
  // A quarter of the way from white to black is 1 * 0.75 + 0 * 0.25.
  EXPECT_EQ(interpolated(UIColor::white(), UIColor::black(), 0.25), UIColor::white(0.75, 1));
}

}
}
