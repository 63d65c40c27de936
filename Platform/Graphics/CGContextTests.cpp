/*
 * Paints small scenes through CGContext and checks the pixels that come out. Some tests hand a
 * drawing function to Painting and probe colours at points well away from blurred or stepped
 * edges; others paint one scene in two ways and let difference compare the images. Contexts made
 * with true as third argument begin white, those without it begin clear, which decides whether a
 * test looks at colour or at alpha. Each test makes its own contexts, so the constants and
 * leftHalf are all they share here. Clips are set between saveGState and restoreGState wherever a
 * later step must paint outside them.
 */
#include "Platform/Graphics/CGContext.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <limits>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/TextLayout.h"

namespace CorvinaKit {

namespace {

constexpr CGSize size{100, 100};

const CGRect all(0, 0, 100, 100);
const CGColor black{}, white{1, 1, 1}, red{1, 0, 0}, clear{0, 0, 0, 0};

// Opaque on the left half.
Ref<CGImage> leftHalf() {
  // Filled over its full height, so it serves as a mask whichever way up it is laid.
  auto context = make<CGContext>(size, 1);
  context->fill(CGRect(0, 0, 50, 100));
  return context->image();
}

TEST(CGContext, erasesWithAFallingGradient) {
  Painting painting("erased", size, [](CGContext& context) {
    context.fill(all);
    context.setBlendMode(CGBlendMode::destinationOut);
    // The stops fall: black sits at 1 and clear at 0.5. Up to x = 50 nothing is erased; at 75 the
    // gradient has alpha 0.5 and leaves half, and at 99 it has 0.98 and leaves about 0.02.
    context.drawLinearGradient({{black, clear}, {1, 0.5}}, {0, 0}, {100, 0});
  });
  EXPECT_PRED2(isNear, painting.color({25, 50}), black);
  EXPECT_NEAR(painting.color({75, 50}).alpha, 0.5, 0.03);
  EXPECT_NEAR(painting.color({99, 50}).alpha, 0, 0.03);
}

TEST(CGContext, keepsToAMaskInsideALayerToo) {
  for (bool isInLayer : {false, true}) {
    Painting painting("masked", size, [&](CGContext& context) {
      context.setFillColor(red);
      context.fill(all);
      if (isInLayer) context.beginTransparencyLayer();
      context.saveGState();
      context.clip(all, *leftHalf());
      // Must stay within the mask as well: if it reached the right half, the layer would erase the
      // red below it there.
      if (isInLayer) context.fill(all);
      context.clear(CGRect(0, 0, 100, 50));
      context.restoreGState();
      // The layer holds red only at the lower left, since the upper part was cleared again. As
      // destinationOut takes away what the layer covers, the expected colours at (25, 25) and (25,
      // 75) swap compared with the run without a layer.
      if (isInLayer) context.endTransparencyLayer(1, CGBlendMode::destinationOut);
    });
    EXPECT_PRED2(isNear, painting.color({25, 25}), (isInLayer ? red : clear));
    EXPECT_PRED2(isNear, painting.color({25, 75}), (isInLayer ? clear : red));
    EXPECT_PRED2(isNear, painting.color({75, 25}), red);
  }
}

TEST(CGContext, clipsSmoothlyThroughTransforms) {
  Painting painting("clipped", size, [](CGContext& context) {
    context.concatenate(CGAffineTransform::translation(50, 50));
    context.clip(CGPath::ellipse({-40, -40, 80, 80}));
    context.saveGState();
    // Cuts the ellipse down to its lower half, from y = 50 in the picture. The numbers are finite
    // as doubles but far beyond a float or an integer, so a conversion on the way to pixels has to
    // cope with them.
    context.clip(CGRect(-1e300, 0, 2e300, 1e300));
    EXPECT_NEAR(context.clipBounds().width(), 80, 1);
    context.fill(CGRect(-1e300, -1e300, 2e300, 2e300));
    context.restoreGState();
    // Within the inner clip the height would be about 40, so 80 shows that restoring brought back
    // the ellipse alone.
    EXPECT_NEAR(context.clipBounds().height(), 80, 1);
  });
  EXPECT_PRED2(isNear, painting.color({50, 75}), black);
  EXPECT_PRED2(isNear, painting.color({50, 25}), clear);
  EXPECT_PRED2(isNear, painting.color({15, 85}), clear);
  int partlyCovered = 0;
  // Walks the lower left quarter of the ellipse, starting at 51 to keep off the straight cut at y
  // = 50. A hard edge would give only alphas of 0 and 1, and so count nothing.
  for (CGFloat y = 51; y < 91; y += 0.5) {
    for (CGFloat x = 10; x < 50; x += 0.5) {
      auto alpha = painting.color({x, y}).alpha;
      partlyCovered += alpha > 0.1 && alpha < 0.9;
    }
  }
  EXPECT_GT(partlyCovered, 40);
}

// Else a tile with round corners would have something left over beside its picture.
TEST(CGContext, clipsToTheSamePixelsWithAndWithoutCorners) {
  // Eighths are exact in binary, so both loops take eight steps and reach every pairing, such as
  // 10.125 with 40.875, which ends on the whole pixel 51.
  for (CGFloat start = 10; start < 11; start += 0.125)
    for (CGFloat length = 40; length < 41; length += 0.125) {
      const auto area = [&](const CGCornerRadii& radii) {
        return Painting("clipped to pixels", size,
                        [&](CGContext& context) {
                          context.clip({start, start, length, length}, radii, CGCornerCurve::circular);
                          context.fill(CGRect({}, size));
                        })
            .inkedArea();
      };
      EXPECT_EQ(area({}), area({4, 4, 4, 4})) << start << ", " << length;
    }
}

TEST(CGContext, groupsWhatItPaintsInLayers) {
  Painting painting("layers", size, [](CGContext& context) {
    context.setFillColor(white);
    context.fill(all);
    // The offset equals the height of the red shape, so the shadow falls at y 50 to 70 and can be
    // probed apart from it.
    CGShadow shadow{black, 4, {0, 20}};
    context.beginTransparencyLayer();
    context.setFillColor(red);
    context.fill(CGRect(30, 30, 40, 20));
    // Paints the left half twice. With the alpha applied to the layer as a whole, (40, 40) still
    // matches (60, 40), which is painted once.
    context.fill(CGRect(30, 30, 20, 20));
    // A snapshot taken with a layer open includes the white beneath the layer, not just the
    // layer's own clear pixels.
    EXPECT_EQ(context.snapshot({0, 0, 10, 10})->pixels()[0], 0xffffffff) << "what lies below";
    EXPECT_EQ(context.snapshot({30, 30, 10, 10})->pixels()[0], 0xffff0000);
    context.endTransparencyLayer(0.5, CGBlendMode::normal, &shadow);
    EXPECT_EQ(context.snapshot({0, 0, 10, 10})->pixels()[0], 0xffffffff);
    // The red was set inside the layer, so ending the layer also has to bring back the earlier
    // fill colour.
    EXPECT_EQ(context.fillColor(), white);
  });
  EXPECT_PRED2(isNear, painting.color({40, 40}), (painting.color({60, 40})));
  EXPECT_PRED2(isNear, painting.color({60, 35}), (CGColor{1, 0.5, 0.5}));
  EXPECT_PRED2(isNear, painting.color({50, 60}), (CGColor{0.5, 0.5, 0.5}));
  EXPECT_PRED2(isNear, painting.color({10, 90}), white);
}

TEST(CGContext, castsSoftShadows) {
  auto draw = [](CGContext& context) {
    // The shadow covers x 30 to 70 and y 35 to 75. Its edge at x = 70 is half dark, while (50, 5)
    // lies 30 above it, out of the blur's reach.
    context.drawShadow(CGPath::roundedRect({30, 30, 40, 40}, 8), {black, 10, {0, 5}});
  };
  Painting painting("shadow", size, draw, true);
  EXPECT_LT(painting.color({50, 55}).red, 0.15);
  EXPECT_NEAR(painting.color({70, 55}).red, 0.5, 0.05);
  EXPECT_GT(painting.color({50, 5}).red, 0.97);
}

// What scrolls is moved, and only the rest is painted: nobody may see where one ends and the other begins.
TEST(CGContext, paintsTheSameInPartsAndBesideThem) {
  const auto draw = [](CGContext& context, CGPoint at) {
    context.saveGState();
    context.concatenate(CGAffineTransform::translation(at.x, at.y));
    for (const CGFloat radius : {1.2, 7.}) {
      const auto card = CGPath::roundedRect({radius * 8 - 10, 10, 40.3, radius * 10}, 9);
      context.drawShadow(card, {{0.2, 0, 0.4, 0.8}, radius, {0, 2.5}});
      context.setFillColor(white);
      context.fill(card);
      context.saveGState();
      context.clip(CGPath::roundedRect({radius * 8 - 6, 14.2, 30, 20.37}, 5));
      context.setFillColor(red);
      context.fill(all);
      context.restoreGState();
    }
    const auto text = make<TextLayout>(AttributedString("Harbour lights, part 2"), NSTextContainer(), TextDefaults());
    text->draw(context, {-9.31, 20.24}, UIColor::black());
    context.beginTransparencyLayer();
    text->draw(context, {3.77, 40.49}, UIColor::black());
    context.endTransparencyLayer(0.7);
    context.restoreGState();
  };
  // Offsets are in points at two pixels each. Keep them to multiples of a half, as 21.5 gives 43
  // pixels: movePixels takes whole pixels, and int would cut off the rest.
  for (const CGPoint by : {CGPoint{-30, 0}, CGPoint{0, -37}, CGPoint{12, 21.5}}) {
    const auto moved = make<CGContext>(size, 2, true), whole = make<CGContext>(size, 2, true);
    moved->prepareForMoves();
    RunLoop::main().turn();
    draw(*moved, {});
    moved->movePixels({0, 0, 200, 200}, int(by.x * 2), int(by.y * 2));
    draw(*whole, by);
    // What is still valid after the move, in pixels. For (12, 21.5) it runs from x = 24 and y = 43
    // to 200, leaving a strip at the left and one at the top; the other two are empty.
    const CGRect came = CGRect(0, 0, 200, 200).intersection(CGRect(by.x * 2, by.y * 2, 200, 200));
    // The last strip repaints pixels that were moved correctly, to show that a seam in the middle
    // stays unseen too.
    for (const CGRect& part :
         {CGRect(0, 0, came.minX(), 200), CGRect(came.maxX(), 0, 200 - came.maxX(), 200),
          CGRect(0, 0, 200, came.minY()), CGRect(0, came.maxY(), 200, 200 - came.maxY()), CGRect(86, 0, 6, 200)}) {
      moved->saveGState();
      moved->clipToPixels(part);
      // White first, because strips overlap in the corners and the middle one covers old paint:
      // shadows and text edges would otherwise darken when laid on twice.
      moved->setFillColor(white);
      moved->fill(all);
      draw(*moved, by);
      moved->restoreGState();
    }
    const auto [greatest, where] = difference(*moved->image(), *whole->image());
    EXPECT_TRUE(where.isNull()) << greatest << " in " << NSStringFromRect(where) << " after " << by.x << ", " << by.y;
  }
}

// Of a round shape, a strip may show a single pixel at the edge of the picture.
TEST(CGContext, clipsStripsLikeTheWhole) {
  const std::function<void(CGContext&, const CGRect&)> clips[] = {
      [](CGContext& context, const CGRect& in) { context.clip(CGPath::ellipse(in)); },
      [](CGContext& context, const CGRect& in) {
        // Half the width as radius makes a circle, so the first two clips describe the same shape
        // by different routes.
        const auto radius = in.width() / 2;
        context.clip(in, {radius, radius, radius, radius}, CGCornerCurve::circular);
      },
      [](CGContext& context, const CGRect& in) { context.clip(CGPath::rect(in)); },
      [](CGContext& context, const CGRect& in) {
        context.concatenate(CGAffineTransform::rotation(0.1));
        context.clip(in);
      }};
  for (std::size_t kind = 0; kind < std::size(clips); ++kind)
    for (int seen = 1; seen <= 40; ++seen) {  // sixteenths of a pixel make a difference
      // Slides the shape in from the right edge: 1 gives x = 99.375, with 0.625 of a pixel
      // showing, and 40 gives x = 75, with half the shape showing.
      const CGRect place(100 - seen / 1.6, 20 + seen / 16., 50, 50);
      const auto draw = [&](CGContext& context) {
        context.saveGState();
        clips[kind](context, place);
        context.setFillColor(red);
        context.fill(CGRect(-100, -100, 300, 300));
        context.restoreGState();
      };
      const auto whole = make<CGContext>(size, 1, true), strips = make<CGContext>(size, 1, true);
      draw(*whole);
      constexpr int height = 3;
      // 100 is no multiple of 3, so the last strip starts at 99 and reaches past the bottom.
      for (int y = 0; y < 100; y += height) {
        strips->saveGState();
        strips->clipToPixels(CGRect(0, y, 100, height));
        draw(*strips);
        strips->restoreGState();
      }
      const auto [greatest, where] = difference(*strips->image(), *whole->image());
      ASSERT_TRUE(where.isNull()) << greatest << " in " << NSStringFromRect(where) << " with clip " << kind << " in "
                                  << NSStringFromRect(place);
    }
}

TEST(CGContext, scalesTheRestOfAPictureLikeTheWhole) {
  const auto stripes = make<CGContext>(CGSize(1200, 4), 1, true);
  for (int x = 0; x < 1200; x += 12) stripes->fill(CGRect(x, 0, 6, 4));
  for (const CGFloat width : {390., 500.25, 801., 1199.5, 2000.3}) {
    const auto whole = make<CGContext>(CGSize(2000, 4), 1, true), parts = make<CGContext>(CGSize(2000, 4), 1, true);
    whole->draw(*stripes->image(), {0, 0, width, 4.5});
    // The seam falls inside the source's pattern: at width 390, x = 171 corresponds to about 526.2
    // of 1200. A part that began its sampling afresh at the seam would shift the stripes.
    for (const CGRect& part : {CGRect(0, 0, 171, 4), CGRect(171, 0, 1829, 4)}) {
      parts->saveGState();
      parts->clipToPixels(part);
      parts->draw(*stripes->image(), {0, 0, width, 4.5});
      parts->restoreGState();
    }
    const auto [greatest, where] = difference(*parts->image(), *whole->image());
    EXPECT_TRUE(where.isNull()) << greatest << " in " << NSStringFromRect(where) << " at " << width;
  }
}

TEST(CGContext, whatLiesBesideAPageStaysWhileItMoves) {
  const auto context = make<CGContext>(CGSize{100, 100}, 1, true);
  context->prepareForMoves();
  RunLoop::main().turn();
  const auto paint = [&](const CGRect& rect, CGColor color) {
    context->setFillColor(color);
    context->fill(rect);
  };
  paint({30, 50, 70, 10}, {1, 0, 0});
  paint({0, 50, 30, 10}, {0, 0, 1});
  // Three moves by 10 take the red from y 50 down to y 20, while the blue beside it has to stay at
  // 50.
  for (int step = 0; step < 3; ++step) context->movePixels({30, 0, 70, 100}, 0, -10);
  EXPECT_EQ(context->pixels({60, 25, 1, 1})->pixels().front(), 0xffff0000);
  paint({0, 20, 30, 10}, {0, 1, 0});
  context->movePixels({30, 0, 70, 100}, 0, 5);
  const auto picture = context->image();
  const auto pixelAt = [&](std::size_t x, std::size_t y) { return picture->pixels()[y * 100 + x]; };
  EXPECT_EQ(pixelAt(60, 30), 0xffff0000);
  EXPECT_EQ(pixelAt(10, 55), 0xff0000ff);
  EXPECT_EQ(pixelAt(10, 25), 0xff00ff00);
  // Lies between the green, which ends at 30, and the blue, which starts at 50; blue carried along
  // by a single step would show here.
  EXPECT_EQ(pixelAt(10, 45), 0xffffffff);
}

TEST(CGContext, aPictureOfNothingIsEmpty) {
  EXPECT_EQ(make<CGContext>(CGSize(10, 10), 1, true)->snapshot({2, 2, 0, 5})->width(), 0);
}

TEST(CGContext, anotherSizeBeginsWhiteInTheMemoryOfTheLast) {
  auto context = make<CGContext>(CGSize(1000, 800), 1, true);
  // The first two sizes have fewer pixels than 1000 by 800 but other row lengths, and the last has
  // more. Filling with red beforehand makes any leftover visible.
  for (const CGSize next : {CGSize(990, 790), CGSize(790, 990), CGSize(1400, 1000)}) {
    context->setFillColor(red);
    context->fill({0, 0, 2000, 2000});
    // The old context is still alive while the new one is made from it; the assignment lets go of
    // it only afterwards.
    context = make<CGContext>(next, 1, true, context.get());
    const auto picture = context->image();
    EXPECT_EQ(CGSize(picture->width(), picture->height()), next);
    EXPECT_TRUE(std::ranges::all_of(picture->pixels(), [](std::uint32_t pixel) { return pixel == 0xffffffff; }));
  }
}

TEST(CGContext, shadowsOfLongOutlinesAreMadeFromShortOnes) {
  const auto shadowOf = [](const CGPath& outline) {
    const auto context = make<CGContext>(CGSize{200, 100}, 1, true);
    context->drawShadow(outline, {.color = {}, .radius = 5});
    return context->image();
  };
  const auto card = CGPath::roundedRect({20, 20, 160, 60}, 12);
  const auto whole = make<CGContext>(CGSize{200, 100}, 1);
  whole->fill(card);
  const auto expected = make<CGContext>(CGSize{200, 100}, 1, true);
  // The reference blurs the whole card at once. Bare pictures are drawn upside down, which does no
  // harm here because the card lies midway in the height, from 20 to 80.
  expected->draw(*whole->image()->blurred(5), {0, 0, 200, 100});
  const auto [greatest, where] = difference(*shadowOf(card), *expected->image());
  // Small deviations are allowed, so this bounds the greatest difference instead of asking for
  // none.
  EXPECT_LE(greatest, 6) << NSStringFromRect(where);
}

TEST(CGContext, drawsBarePicturesUpsideDown) {
  auto picture = make<CGContext>(size, 1);
  picture->fill(CGRect(0, 0, 100, 50));
  Painting painting("upside down", size, [&](CGContext& context) { context.draw(*picture->image(), all); });
  EXPECT_PRED2(isNear, painting.color({50, 25}), clear);
  EXPECT_PRED2(isNear, painting.color({50, 75}), black);
}

TEST(CGContext, drawsRadialGradientsInEllipses) {
  // Without stops the three colours spread evenly, at 0, 0.5 and 1. (65, 50) is at 15/40 = 0.375,
  // still red; (80, 50) at 0.75, halfway to white; (50, 75) at 25/20, past the end, where the last
  // colour goes on.
  auto draw = [](CGContext& context) { context.drawRadialGradient({{red, red, white}, {}}, {50, 50}, {40, 20}); };
  Painting painting("radial", size, draw);
  EXPECT_PRED2(isNear, painting.color({65, 50}), red);
  EXPECT_PRED2(isNear, painting.color({80, 50}), (CGColor{1, 0.5, 0.5}));
  EXPECT_PRED2(isNear, painting.color({50, 75}), white);
}

TEST(CGContext, paintsNothingAtEndlessNumbers) {
  constexpr auto greatest = std::numeric_limits<CGFloat>::max();
  Painting painting("endless", size, [](CGContext& context) {
    const CGGradient gradient{{red, black}, {}};
    // These two gradients have bad numbers under a sound transform, so they must come before the
    // scaling below.
    context.drawRadialGradient(gradient, {greatest, 0}, {40, 20});
    context.drawLinearGradient(gradient, {0, 0}, {std::nan(""), 100});
    context.concatenate(CGAffineTransform::scale(greatest, greatest));
    // The second scaling overflows to infinity, so that ordinary shapes now meet an unusable
    // transform.
    context.concatenate(CGAffineTransform::scale(greatest, greatest));
    context.drawShadow(CGPath::rect(all), {black, 10, {}});
    context.drawRadialGradient(gradient, {50, 50}, {40, 20});
  });
  EXPECT_TRUE(painting.inkedArea().isNull());
}

}

}
