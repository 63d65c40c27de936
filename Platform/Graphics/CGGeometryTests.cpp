/*
 * Checks the rules that callers of the geometry and rounding functions lean on: what touching,
 * null and endless rectangles do, what text is accepted, and where centered or rounded values
 * land. The tests are independent of each other and compare exactly, except where sines and
 * cosines bring in small errors.
 */
#include "Platform/Graphics/CGGeometry.h"

#include <gmock/gmock.h>

#include <cmath>
#include <limits>
#include <numbers>

#include "Platform/Graphics/Rounding.h"

namespace CorvinaKit {

namespace {

constexpr CGFloat greatest = std::numeric_limits<CGFloat>::max();

TEST(CGRect, meetsTouchingButNotSeparateRectangles) {
  CGRect rect(0, 0, 10, 10);
  EXPECT_EQ(rect.intersection({10, 4, 5, 20}), CGRect(10, 4, 0, 6));
  EXPECT_TRUE(rect.intersects({10, 4, 5, 20}));
  EXPECT_TRUE(rect.intersection({10, 4, 5, 20}).isEmpty());
  EXPECT_TRUE(rect.intersection({10.5, 4, 5, 20}).isNull());
  EXPECT_EQ(CGRect::null().united(rect), rect);
  EXPECT_EQ(rect.united(CGRect::null()), rect);
  EXPECT_FALSE(rect.contains({10, 5}));
  EXPECT_TRUE(rect.contains({0, 0}));
}

TEST(CGRect, growsWithoutLimit) {
  // The origin stays finite at about -greatest while the size overflows to infinity. That order
  // keeps the rectangle from counting as null.
  auto all = CGRect(3, 4, 10, 10).inset({-greatest, -greatest, -greatest, -greatest});
  EXPECT_TRUE(std::isinf(all.maxX()) && std::isinf(all.maxY()));
  EXPECT_TRUE(all.contains({-1e9, 1e9}));
}

TEST(CGRect, isReadFromItsText) {
  CGRect rect(-0.5, 1e7, 320, 480);
  EXPECT_EQ(NSStringFromRect(rect), "{{-0.5, 10000000}, {320, 480}}");
  EXPECT_EQ(NSRectFromString(NSStringFromRect(rect)), rect);
  // One brace too few, one too many, a letter for a number, and numbers that can be read but are
  // not finite.
  for (auto broken : {"", "{{1, 2}, {3, 4}", "{{1, 2}, {3, 4}}}", "{{1, 2}, {3, x}}", "{{nan, inf}, {3, 4}}"})
    EXPECT_EQ(NSRectFromString(broken), CGRect()) << broken;
}

TEST(CGRect, isCenteredOnWholePixels) {
  // Across, (10 - 3) / 2 is 3.5, which lies on a half-point pixel already. Down, (10.6 - 4) / 2 is
  // 3.3, or 6.6 pixels, which round to 7 and so to 3.5 points.
  EXPECT_EQ(UIRectCenteredIntegralRectScale({1, 1, 3, 4}, {0, 0, 10, 10.6}, 2), CGRect(3.5, 3.5, 3, 4));
  EXPECT_EQ(UIRectCenteredYInRectScale({1, 1, 3, 4}, {0, 10, 10, 10}, 2), CGRect(1, 13, 3, 4));
}

TEST(CGAffineTransform, isUndoneByItsInverse) {
  auto transform = CGAffineTransform::translation(10, 0)
                       .concatenating(CGAffineTransform::rotation(std::numbers::pi / 2))
                       .concatenating(CGAffineTransform::scale(2, 3));
  // Follows the order of concatenation: (1, 0) moves to (11, 0), turns to (0, 11) and is stretched
  // to (0, 33). The other order would end elsewhere.
  auto moved = transform.apply(CGPoint{1, 0});
  EXPECT_NEAR(moved.x, 0, 1e-9);
  EXPECT_NEAR(moved.y, 33, 1e-9);
  auto back = transform.inverted()->apply(moved);
  EXPECT_NEAR(back.x, 1, 1e-9);
  EXPECT_NEAR(back.y, 0, 1e-9);
  EXPECT_FALSE(CGAffineTransform::scale(0, 1).inverted());
}

TEST(Rounding, followsItsRule) {
  using enum FloatingPointRoundingRule;
  EXPECT_EQ(rounded(-0.2, awayFromZero), -1);
  EXPECT_EQ(rounded(0.2, awayFromZero), 1);
  EXPECT_EQ(rounded(2.5, toNearestOrEven), 2);
  EXPECT_EQ(roundedToScale(1.26, 2), 1.5);
  EXPECT_EQ(roundedToScale(1.26, 2, down), 1);
  // Dividing by 1.75 and multiplying again may miss 58 by a hair, which rounding strictly up or
  // down would make a whole pixel.
  for (const auto rule : {up, down}) EXPECT_EQ(pixelsIn(58 / 1.75, 1.75, rule), 58) << "what is on pixels stays there";
}

}

}
