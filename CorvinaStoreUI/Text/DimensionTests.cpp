/*
 * Pins down how dimensions scale, round and choose their constant. Expected values for larger text
 * are computed from the fonts' own leading instead of being written down, so they hold for
 * whatever metrics the fonts have. The rounding and idiom tests stay at "large", where the scale
 * is 1 and the constant shows through.
 */
#include "CorvinaStoreUI/Text/Dimension.h"

#include <gtest/gtest.h>

#include <cmath>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/Testing.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UITraitCollection.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Rule = FloatingPointRoundingRule;

struct DimensionTest : testing::Test {
  // One test makes the Mac current; resetting before and after keeps that from reaching others.
  void SetUp() override { resetFamily(); }
  void TearDown() override { resetFamily(); }
  const UITraitCollection large{.preferredContentSizeCategory = UIContentSizeCategory::large},
      largest{.preferredContentSizeCategory = UIContentSizeCategory::extraExtraExtraLarge};
};

TEST_F(DimensionTest, growsWithTheLeadingOfItsFont) {
  const auto leading = [](const UITraitCollection& traits) {
    return UIFont::preferredFont(UIFontTextStyle::body, traits)->bodyLeading();
  };
  const auto exact = 20 * leading(largest) / leading(large), expected = std::round(exact);
  EXPECT_EQ(Dimension::bodySpacing20().value(large), 20);
  EXPECT_EQ(Dimension::bodySpacing20().value(largest), expected);
  // Without this, the comparison above would also pass if nothing grew at all.
  EXPECT_GT(expected, 20);
  EXPECT_EQ(scaled(UIFontTextStyle::body, {20, 0}, largest), CGSize(expected, 0));
  // The 0.4 shows that each edge is rounded by itself: to nearest it becomes 0, upwards it becomes
  // 1.
  const DimensionEdgeInsets insets{0, 20, 0.4, 20, UIFontTextStyle::body};
  EXPECT_EQ(insets.value(large), (NSDirectionalEdgeInsets{0, 20, 0, 20}));
  EXPECT_EQ(insets.value(largest, Rule::up), (NSDirectionalEdgeInsets{0, std::ceil(exact), 1, std::ceil(exact)}));
  EXPECT_EQ(Dimension::bodySpacing20().value(largest, Rule::up, true),
            std::ceil(UIFont::preferredFont(UIFontTextStyle::body, largest)->scaledValue(20)));
}

TEST_F(DimensionTest, roundsToWholePointsByTheRule) {
  const auto value = [&](CGFloat constant, Rule rule = Dimension::defaultRoundingRule) {
    return Dimension{constant, UIFontTextStyle::body}.value(large, rule);
  };
  // Halves go away from zero: 2.5 becomes 3, where rounding to even would give 2.
  for (int points = 0; points < 100; ++points) EXPECT_EQ(value(points + 0.5), points + 1);
  EXPECT_EQ(value(-2.5), -3);
  // Down means towards the lower number, so -10.1 becomes -11, while rounding towards zero merely
  // drops the fraction of -10.9.
  EXPECT_EQ(value(-10.1, Rule::down), -11);
  EXPECT_EQ(value(-10.9, Rule::towardZero), -10);
}

TEST_F(DimensionTest, followsTheProcessNotTheTraits) {
  const Dimension spacing{{12, 16}, UIFontTextStyle::body};
  // The traits claim a Mac but the process is none yet, so the second constant counts.
  EXPECT_EQ(spacing.value({.userInterfaceIdiom = UIUserInterfaceIdiom::mac}), 16);
  EXPECT_EQ(spacing.description(), "(16.0/body)");
  Device::mac().becomeCurrent();
  EXPECT_EQ(spacing.value(large), 12);
}

}
}
