/*
 * Checks colours against the traits they are read with, the identity of equal recipes, and the
 * conversion between hue and RGB. Traits reach a colour either as an argument or through
 * performAsCurrent(), and both paths have to give the same result.
 */
#include "Platform/Graphics/UIColor.h"

#include <gmock/gmock.h>

#include <vector>

#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit {

namespace {

TEST(UIColor, followsTheAppearance) {
  const UITraitCollection dark{.userInterfaceStyle = UIUserInterfaceStyle::dark};
  auto color = UIColor::label()->withAlphaComponent(0.7);
  auto inLight = color->cgColor();
  EXPECT_EQ(inLight, (CGColor{0, 0, 0, 0.7}));
  EXPECT_EQ(color->cgColor(dark), (CGColor{1, 1, 1, 0.7}));
  UITraitCollection::performAsCurrent(dark, [&] { EXPECT_EQ(color->cgColor(), (CGColor{1, 1, 1, 0.7})); });
  EXPECT_EQ(color->resolvedColor(dark), UIColor::white(1, 0.7));
  // Half-transparent grey adds 0.5 * 0.5 = 0.25 and lets half the background through: 0.25 + 0.5 *
  // 1 = 0.75 on white, 0.25 + 0 on black.
  auto blended = UIColor::systemBackground()->blended(UIColor::white(0.5, 0.5));
  EXPECT_EQ(blended->cgColor().red, 0.75);
  EXPECT_EQ(blended->cgColor(dark).red, 0.25);
}

TEST(UIColor, isOneObjectForEqualRecipes) {
  std::vector colors{UIColor::rgb(0.1, 0.2, 0.3), UIColor::label()->withAlphaComponent(0.5)};
  EXPECT_EQ(colors, (std::vector{UIColor::fixed({0.1, 0.2, 0.3}), UIColor::label()->withAlphaComponent(0.5)}));
  EXPECT_EQ(UIColor::dynamic(UIColor::black(), UIColor::white()), UIColor::label());
  // Functions can't be compared, so even the same provider gives two different colours.
  auto provider = [](const UITraitCollection&) { return UIColor::red(); };
  EXPECT_NE(UIColor::dynamic(provider), UIColor::dynamic(provider));

  // The temporary Ref dies at the end of this statement, so the weak one expires only if nothing
  // else keeps the colour alive.
  Weak<UIColor> unused = UIColor::rgb(0.4, 0.5, 0.6);
  EXPECT_TRUE(unused.expired());
  for (int i = 0; i < 2000; ++i) EXPECT_EQ(UIColor::white(i / 2000.0, 1)->cgColor().red, i / 2000.0);
}

TEST(UIColor, takesTheInnermostTint) {
  auto tint = [] { return UIColor::tintColor()->resolvedColor(UITraitCollection::current()); };
  UITraitCollection::performAsCurrent({.tintColor = UIColor::red()}, [&] {
    UITraitCollection::performAsCurrent({.tintColor = UIColor::white()}, [&] { EXPECT_EQ(tint(), UIColor::white()); });
    EXPECT_EQ(tint(), UIColor::red());
  });
  // With both scopes left, the tint is the default again.
  EXPECT_EQ(tint(), UIColor::rgb(0.1, 0.4, 0.9));
}

TEST(CGColor, isMadeFromHueAndBack) {
  EXPECT_EQ(CGColor::hsb(1.0 / 3, 1, 1, 1), (CGColor{0, 1, 0}));
  for (CGFloat hue : {0.0, 0.1, 0.4, 0.7, 0.95}) {
    auto back = CGColor::hsb(hue, 0.6, 0.8, 0.5).hsb();
    EXPECT_NEAR(back.hue, hue, 1e-9);
    EXPECT_NEAR(back.saturation, 0.6, 1e-9);
    EXPECT_NEAR(back.brightness, 0.8, 1e-9);
  }
  // Grey has no spread between its channels, so its saturation has to come out as exactly 0.
  EXPECT_EQ((CGColor{0.5, 0.5, 0.5}).hsb().saturation, 0);
}

}

}
