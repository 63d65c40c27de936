/*
 * Checks the rounding, box, inset and size helpers against values worked out by hand.
 */
#include "CorvinaStoreUI/Primitives/Geometry.h"

#include <gtest/gtest.h>

#include "AppFamily/Testing.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

TEST(Geometry, roundsToPixels) {
  using Rule = FloatingPointRoundingRule;
  resetFamily();
  const UITraitCollection twice{.displayScale = 2};
  // At two pixels to the point, 10.3 is 20.6 pixels, rounded up to 21, or 10.5 points. Below,
  // 10.25 is 20.5 pixels: a tie that goes to 21 by default and to 20 under the even rule.
  EXPECT_EQ(roundedToScaleOf(10.3, twice, Rule::up), 10.5);
  EXPECT_EQ(roundedToScaleOf(10.25, twice), 10.5);
  EXPECT_EQ(roundedToScaleOf(10.25, twice, Rule::toNearestOrEven), 10);
  const auto scale = UIScreen::main()->scale();
  // None of these is a usable scale, so that of the main screen must serve: 0.9 pixels become one.
  for (const CGFloat missing : {0.0, -1.0, std::numeric_limits<CGFloat>::quiet_NaN()})
    EXPECT_EQ(roundedToScaleOf(0.9 / scale, UITraitCollection{.displayScale = missing}), 1 / scale) << missing;
  EXPECT_EQ(roundedToScaleOf({0.9 / scale, 1.2 / scale}, *make<UIView>(), Rule::up), CGSize(1 / scale, 2 / scale));
  EXPECT_EQ(rounded(CGSize{1.5, -1.5}), CGSize(2, -2));
}

TEST(Geometry, findsTheBoxAroundPoints) {
  EXPECT_EQ(rectContaining({}), CGRect());
  EXPECT_EQ(rectContaining({{3, 4}}), CGRect(3, 4, 0, 0));
  EXPECT_EQ(rectContaining({{10, 0}, {4, 2}, {0, 5}}), CGRect(0, 0, 10, 5));
}

TEST(Geometry, keepsAnInsetRectInside) {
  const CGRect bound{0, 0, 50, 50};
  // Moved to the edge at its full width of 40; the next one, 100 wide, is cut to 50.
  EXPECT_EQ(inset({-10, 0, 40, 50}, {}, bound), CGRect(0, 0, 40, 50));
  EXPECT_EQ(inset({-10, 0, 100, 50}, {5, 0, 5, 0}, bound), CGRect(0, 5, 50, 40));
  EXPECT_EQ(inset({70, 60, 10, 10}, {}, bound).size, CGSize()) << "beyond the far edges nothing is left";
}

TEST(Geometry, computesWithSizes) {
  EXPECT_EQ(sizeByModifying({10, 20}, 5, -5), CGSize(15, 15));
  EXPECT_EQ((CGSize{100, 100} + sizeAdjustment({1, 2, 3, 4})), CGSize(94, 96));
  EXPECT_EQ(sizeAdjustment({1, 2, 3, 4}, UIAxis::vertical), CGSize(0, -4));
  // 10 + 1.5 × 10: the fraction is not clamped.
  EXPECT_EQ(linearMap(ClosedRange<double>{10, 20}, 1.5), 25);
}

}
}
