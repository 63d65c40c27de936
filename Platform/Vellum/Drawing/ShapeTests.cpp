/*
 * Checks shapes, styles, clips and masks mostly by painting a small view into a bitmap and reading
 * the colours at chosen points. Views go into a test host of 20 × 20, are painted through its
 * window onto white, and are compared with plain colours. The points lie well away from edges, so
 * that smoothing there doesn't matter. A few tests compare paths or inspect the views made
 * instead, where a painting could not tell the difference.
 */
#include "Platform/Vellum/Drawing/Shape.h"

#include <gmock/gmock.h>

#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIRaisedTrait.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/Vellum/Testing.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::Vellum {
namespace {

// Lopsided on purpose, so that mirroring shows: in a width of 20 it covers x from 10 to 20. It has
// no inset of its own and so also tests the fallback to a smaller rectangle.
struct Tab {  // a half at the right edge
  CGPath path(CGRect rect) const { return CGPath::rect({rect.midX(), rect.minY(), rect.width() / 2, rect.height()}); }
};

class ShapeTests : public testing::Test {
 protected:
  // UIKit's shared state is reset before each test, so that none depends on the one before.
  void SetUp() override { resetUIKit(); }

  // The colours of a view 20 × 20 at some points, on white.
  std::vector<CGColor> colors(View view, std::vector<CGPoint> points, UITraitCollection traits = {}) {
    return colors(TestHost(std::move(view), {20, 20}, std::move(traits)), points);
  }
  // Takes a host rather than a view, for tests that change the host before painting. The running
  // test's name goes to the painting.
  std::vector<CGColor> colors(const TestHost& host, const std::vector<CGPoint>& points) {
    Painting painting(
        testing::UnitTest::GetInstance()->current_test_info()->name(), {20, 20},
        [&](CGContext& context) { host.window->paint(context); }, true);
    std::vector<CGColor> colors;
    for (auto point : points) colors.push_back(painting.color(point));
    return colors;
  }
  // As a template only its coverage counts: the white it is drawn with gives way to the foreground
  // style.
  View sign() const {  // a template 20 × 10
    auto image = UIGraphicsImageRenderer({20, 10}).image([] {
      UIColor::white()->setFill();
      UIRectFill({0, 0, 20, 10});
    });
    return Image(image->withRenderingMode(UIImageRenderingMode::alwaysTemplate));
  }
  const CGColor white{1, 1, 1}, black{0, 0, 0}, red{1, 0, 0}, blue{0, 0, 1};
  const Color redColor = Color::rgb(1, 0, 0), blueColor = Color::rgb(0, 0, 1);
};

TEST_F(ShapeTests, insetsTakeFromTheCorners) {
  CGRect in(0, 0, 100, 60);
  EXPECT_EQ(RoundedRectangle(10).inset(4).path(in), CGPath::roundedRect(in.insetBy(4, 4), 6));
  // The insets add up to 24, more than the radius of 10, so the corners end at 0 and not below.
  EXPECT_EQ(RoundedRectangle(10).inset(4).inset(20).path(in), CGPath::roundedRect(in.insetBy(24, 24), 0));
  EXPECT_EQ(Shape(Tab{}).inset(5).path(in), Tab{}.path(in.insetBy(5, 5)));
}

TEST_F(ShapeTests, shapesAreMirroredButNotCircles) {
  UITraitCollection mirrored{.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft};
  std::vector<CGPoint> sides{{3, 10}, {16, 10}};
  EXPECT_THAT(colors(Shape(Tab{}).fill(redColor), sides), testing::ElementsAre(white, red));
  EXPECT_THAT(colors(Shape(Tab{}).fill(redColor), sides, mirrored), testing::ElementsAre(red, white));
  // Inset by 4, the circle has a radius of 6, and the line of 6 covers distances from 3 to 9
  // around (10, 10). The quarter from angle 0 lies at the lower right, where (14, 14) is about 5.7
  // from the middle. It has to stay there when mirrored, which also shows that inset, trim and
  // stroke pass on the circle's exception.
  auto ring = Circle().inset(4).trim(0, 0.25).stroke(redColor, {.width = 6});
  std::vector<CGPoint> quarters{{14, 14}, {5, 14}};
  EXPECT_THAT(colors(ring, quarters), testing::ElementsAre(red, white));
  EXPECT_THAT(colors(ring, quarters, mirrored), testing::ElementsAre(red, white));
}

TEST_F(ShapeTests, stylesFillShapesAndBackgrounds) {
  // Two stops at the same place make a hard edge, here at half the height, so both points show
  // pure colours.
  LinearGradient halves{{{redColor, 0}, {redColor, 0.5}, {blueColor, 0.5}, {blueColor, 1}}, {0, 0}, {0, 1}};
  std::vector<CGPoint> ends{{10, 3}, {10, 16}};
  EXPECT_THAT(colors(Rectangle().fill(halves), ends), testing::ElementsAre(red, blue));
  EXPECT_THAT(colors(Color::clear().background(ShapeStyle(halves)), ends), testing::ElementsAre(red, blue));
  EXPECT_THAT(colors(Rectangle().foregroundStyle(redColor), ends), testing::ElementsAre(red, red));
  // An inherited style can be taken up again, in part.
  auto faded = Rectangle().foregroundStyle(ShapeStyle::foreground().opacity(0)).foregroundStyle(redColor);
  EXPECT_THAT(colors(faded, ends), testing::ElementsAre(white, white));
  // The curve starts and ends flat. An even blend would leave red at about 0.85 three points down,
  // while this one still has more than 0.94 there.
  AnyGradient steep{{redColor, blueColor}, {0, 1}, {{0.5, 0, 0.5, 1}}};
  auto curved = colors(Rectangle().fill(steep), ends);
  EXPECT_GT(curved[0].red, 0.94);
  EXPECT_GT(curved[1].blue, 0.94);
}

TEST_F(ShapeTests, picturesFillWithoutErasingWhatIsBehind) {
  // The picture erases its own right half. Blue must show there, since the erasing is confined to
  // the picture's layer; were it to reach further, the background would be gone as well.
  ImagePaint half{Image(CGSize{20, 20}, [this](CGContext& context) {
    context.setFillColor(red);
    context.fill(CGRect(0, 0, 20, 20));
    context.clear(CGRect(10, 0, 10, 20));
  })};
  std::vector<CGPoint> quarters{{5, 5}, {15, 5}, {5, 15}, {15, 15}};
  EXPECT_THAT(colors(Rectangle().fill(half).background(blueColor), quarters),
              testing::ElementsAre(red, blue, red, blue));
  // The sign covers only the upper 10 points and the picture is 20 high, so the picture is cut to
  // the sign, and the lower points stay blue.
  auto upperHalf = sign().foregroundStyle(half).frame({.height = 20, .alignment = Alignment::top});
  EXPECT_THAT(colors(upperHalf.background(blueColor), quarters), testing::ElementsAre(red, blue, blue, blue));
}

TEST_F(ShapeTests, aBrightStyleBrightensWhatIsBehind) {
  auto bright = ShapeStyle(redColor).blendMode(CGBlendMode::plusLighter);
  const CGColor both{1, 0, 1};
  // The blend mode comes by way of a shape, a template image and a whole view. Each has to add red
  // to the blue behind it, which gives (1, 0, 1); ordinary drawing would leave plain red.
  for (auto& view : {Rectangle().fill(bright), sign().foregroundStyle(bright).opacity(1),
                     redColor.blendMode(CGBlendMode::plusLighter)})
    EXPECT_THAT(colors(view.background(blueColor), {{10, 10}}), testing::ElementsAre(both));
}

TEST_F(ShapeTests, shadowsFallIntoSightFromShapesThatDont) {
  // Moved by -21, the rectangle ends at x = -1, out of sight. Its shadow area reaches three radii
  // further, 12 points, to x = 11, so the point at x = 1 must be darker than white.
  const auto beside = Rectangle().shadow(Color::black(), 4, 0, 0).offset(-21, 0);
  EXPECT_LT(colors(beside, {{1, 10}}).front().red, 0.8);
}

TEST_F(ShapeTests, clipsAndMasksCutTheContent) {
  std::vector<CGPoint> points{{1, 1}, {10, 10}};
  // The corner point (1, 1) is about 12.7 from the middle and the circle's radius is 10, so the
  // clip removes it.
  EXPECT_THAT(colors(redColor.clipShape(Circle()), points), testing::ElementsAre(white, red));
  EXPECT_THAT(colors(redColor.clipShape(Tab{}), {{3, 10}, {16, 10}}), testing::ElementsAre(white, red));
  EXPECT_THAT(colors(redColor.mask(Circle()), points), testing::ElementsAre(white, red));
  EXPECT_THAT(colors(redColor.hidden(), points), testing::ElementsAre(white, white));

  TestHost host(redColor.clipShape(RoundedRectangle(4)), {20, 20});
  auto clip = host.view->subviews().front();
  EXPECT_EQ(clip->cornerRadius(), 4);  // the cheap way, without a mask
  EXPECT_FALSE(clip->mask());
}

// The same dynamic colour appears twice side by side in a dark host: the left follows the host,
// the right its own light scheme.
TEST_F(ShapeTests, colorsFollowTheAppearanceOfTheirPlace) {
  UITraitCollection dark{.userInterfaceStyle = UIUserInterfaceStyle::dark};
  auto view =
      HStack(VerticalAlignment::center, 0,
             {Color(UIColor::systemBackground()), Color(UIColor::systemBackground()).colorScheme(ColorScheme::light)});
  EXPECT_THAT(colors(view, {{5, 5}, {15, 5}}, dark), testing::ElementsAre(black, white));

  TestHost onSheet(Color(UIColor::systemBackground()), {20, 20}, dark);
  UITraitCollection raised;
  raised.setValue<UIRaisedTrait>(true);
  // The trait changes only after the host was made, so the colour has to be looked up again on
  // layout. On a raised surface the dark background is no longer pure black.
  onSheet.view->setTraitOverrides(raised);
  onSheet.layOut();
  EXPECT_THAT(colors(onSheet, {{5, 5}}), testing::ElementsAre(testing::Ne(black)));
  EXPECT_EQ(Color::primary().opacity(0.5).opacity(0.5), Color::primary().opacity(0.25));
}

}
}
