/*
 * Checks outlines by asking whether points lie inside them and how large their bounding boxes are,
 * so the tests don't depend on how a path stores its curves. Corners, mixing, trimming, arcs, set
 * operations and strokes are covered in turn. The y axis points down, so an angle of -pi/2 is the
 * top.
 */
#include "Platform/Graphics/CGPath.h"

#include <gmock/gmock.h>

#include <numbers>

namespace CorvinaKit {

namespace {

TEST(CGPath, sharesASideBetweenItsCorners) {
  CGRect box(0, 0, 100, 100);
  // The top side has room for 80 + 10. Were the large corner cut to half the side, 50, then (20,
  // 20) would lie 42.4 from its centre (50, 50) and count as inside. With 80 it is 84.9 from (80,
  // 80).
  auto uneven = CGPath::roundedRect(box, CGCornerRadii{.topLeft = 80, .topRight = 10}, CGCornerCurve::circular);
  EXPECT_TRUE(uneven.contains({95, 5}));
  EXPECT_FALSE(uneven.contains({99.5, 0.5}));
  EXPECT_FALSE(uneven.contains({20, 20}));  // the corner is 80 in fact
  EXPECT_TRUE(uneven.contains({0.5, 85}));

  for (auto curve : {CGCornerCurve::circular, CGCornerCurve::continuous}) {
    // A radius beyond all bounds has to end at 50, half the side, and both curves must then give a
    // true circle, to half a pixel.
    auto circle = CGPath::roundedRect(box, 1e300, curve);
    for (CGFloat angle = 0; angle < 6; angle += 0.5) {
      EXPECT_TRUE(circle.contains({50 + 49.5 * std::cos(angle), 50 + 49.5 * std::sin(angle)}));
      EXPECT_FALSE(circle.contains({50 + 50.5 * std::cos(angle), 50 + 50.5 * std::sin(angle)}));
    }
  }
}

TEST(CGPath, mixesACircleWithACapsule) {
  auto circle = CGPath::roundedRect({0, 0, 20, 20}, 10), capsule = CGPath::roundedRect({0, 0, 60, 20}, 10);
  EXPECT_EQ(circle.mixed(capsule, 0.5).boundingBox(), CGRect(0, 0, 40, 20));
  EXPECT_EQ(circle.mixed(capsule, 1), capsule);
  auto rect = CGPath::rect({0, 0, 5, 5});
  // A circle and a rectangle don't blend: the target is expected at once, even at 0.1.
  EXPECT_EQ(circle.mixed(rect, 0.1), rect);
}

TEST(CGPath, isTrimmedByLength) {
  auto quarter = CGPath::roundedRect({0, 0, 20, 20}, 10, CGCornerCurve::circular).trimmed(0, 0.25).boundingBox();
  EXPECT_NEAR(quarter.minX(), 10, 0.1);
  EXPECT_NEAR(quarter.maxX(), 20, 0.1);
  EXPECT_NEAR(quarter.maxY(), 10, 0.1);
  EXPECT_TRUE(CGPath::rect({0, 0, 20, 20}).trimmed(0.5, 0.5).isEmpty());
  // The last quarter of the 80 around is the left side. An end of 7 counts as 1.
  EXPECT_EQ(CGPath::rect({0, 0, 20, 20}).trimmed(0.75, 7).boundingBox(), CGRect(0, 0, 0, 20));
}

TEST(CGPath, runsArcsClockwiseFromTwelve) {
  auto arc = CGPath::arc({10, 10}, 10, -std::numbers::pi / 2, 0, true).boundingBox();
  EXPECT_NEAR(arc.minX(), 10, 1e-6);
  EXPECT_NEAR(arc.maxY(), 10, 1e-6);
  auto rest = CGPath::arc({10, 10}, 10, -std::numbers::pi / 2, 0, false);
  EXPECT_NEAR(rest.boundingBox().maxY(), 20, 0.01);
  // Both ends are the same point, yet a full turn must not shrink to nothing.
  auto circle = CGPath::arc({10, 10}, 10, -std::numbers::pi / 2, 1.5 * std::numbers::pi, true);
  EXPECT_NEAR(circle.boundingBox().width(), 20, 0.01);
}

TEST(CGPath, combinesAreas) {
  auto big = CGPath::rect({0, 0, 20, 20}), small = CGPath::rect({5, 5, 10, 10});
  auto ring = big.subtracting(small);
  EXPECT_FALSE(ring.contains({10, 10}));
  EXPECT_TRUE(ring.contains({2, 10}));
  EXPECT_TRUE(ring.united(small).contains({10, 10}));
  EXPECT_EQ(big.intersection(small).boundingBox(), CGRect(5, 5, 10, 10));
  EXPECT_FALSE(big.stroked({.width = 2}).contains({10, 10}));
  EXPECT_TRUE(big.stroked({.width = 2}).contains({-0.5, 10}));
}

TEST(CGPath, isCutThroughItsOwnCorners) {
  for (int degrees = 0; degrees < 180; ++degrees) {
    auto tilt = CGAffineTransform::rotation(degrees * std::numbers::pi / 180);
    auto ring = CGPath::ellipse({-36, -9, 72, 18}).applying(tilt).stroked({.width = 2.4});
    // The edge of this half runs along the ellipse's long axis and cuts the ring at its two tips.
    // Each degree of tilt rounds those crossings differently.
    auto half = CGPath::rect({-50, 0, 100, 50}).applying(tilt);
    // The first two points lie on the ring, on either side of the cut. The third lies in the
    // hollow, which the rectangle alone covers, so it belongs to the union only.
    auto front = tilt.apply(CGPoint{0, 9}), back = tilt.apply(CGPoint{0, -9}), inside = tilt.apply(CGPoint{0, 1});
    const struct {
      const char* name;
      CGPath path;
      bool hasFront, hasBack, hasInside;
    } cases[] = {{"intersection", ring.intersection(half), true, false, false},
                 {"difference", ring.subtracting(half), false, true, false},
                 {"union", ring.united(half), true, true, true}};
    for (const auto& [name, path, hasFront, hasBack, hasInside] : cases) {
      SCOPED_TRACE(testing::Message() << name << " at " << degrees);
      EXPECT_EQ(path.contains(front), hasFront);
      EXPECT_EQ(path.contains(back), hasBack);
      EXPECT_EQ(path.contains(inside), hasInside);
    }
  }
}

}

}
