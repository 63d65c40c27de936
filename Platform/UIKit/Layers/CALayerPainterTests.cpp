/*
 * Paints small trees of layers and compares chosen pixels with colors worked out by hand; the last
 * test compares two whole pictures instead. The fixture's root has 100 by 100 points, and its
 * paint() makes a new painting on each call, so a test can change a layer and look again. Points
 * given to color() are in the coordinates of the root, not of the layer being tested.
 */
#include "Platform/UIKit/Layers/CALayerPainter.h"

#include <gmock/gmock.h>

#include <numbers>
#include <random>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/CGPath.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Layers/CABackdropLayer.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/Layers/CAReplicatorLayer.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit {

namespace {

const CGColor red{1, 0, 0}, white{1, 1, 1}, black{}, clear{0, 0, 0, 0};

template <class L = CALayer> Ref<L> layer(const CGRect& frame, const Ref<UIColor>& background = nullptr) {
  auto layer = make<L>();
  layer->setFrame(frame);
  layer->setBackgroundColor(background);
  return layer;
}

Painting painting(const std::string& name, CALayer& layer) {
  return Painting(name, layer.frame().size, [&](CGContext& context) { CALayerPainter(context, 0).paint(layer); });
}

class CALayerPainterTest : public testing::Test {
 protected:
  Ref<CALayer> root = layer({0, 0, 100, 100});
  Painting paint() { return painting(testing::UnitTest::GetInstance()->current_test_info()->name(), *root); }
};

TEST_F(CALayerPainterTest, roundsClipsAndFrames) {
  root->setBackgroundColor(UIColor::white());
  auto card = layer({20, 20, 60, 60}, UIColor::red());
  card->setCornerRadius(30);
  // Only this corner is cut, so the border must still fill the opposite one, at (78, 78).
  card->setMaskedCorners(UIRectCorner::topLeft);
  card->setMasksToBounds(true);
  card->setBorderWidth(4);
  card->setBorderColor(UIColor::black());
  // Reaches from 0 to 100 across the root, but the card clips it to 20 to 80. That is why (90, 40)
  // has to stay white, and (50, 40) is white within the red card.
  card->addSublayer(layer({-20, 10, 100, 20}, UIColor::white()));
  root->addSublayer(card);
  // Without an area there must be no border either, although its width is 4.
  const auto empty = layer({90, 10, 0, 0});
  empty->setBorderWidth(4);
  empty->setBorderColor(UIColor::black());
  root->addSublayer(empty);
  auto picture = paint();
  EXPECT_PRED2(isNear, picture.color({90, 10}), white);
  // Inside the card's frame but outside its curve: the corner's circle is centered on (50, 50),
  // about 37 points away, and has a radius of 30.
  EXPECT_PRED2(isNear, picture.color({24, 24}), white);
  EXPECT_PRED2(isNear, picture.color({78, 78}), black);
  EXPECT_PRED2(isNear, picture.color({78, 40}), black);  // above the sublayer
  EXPECT_PRED2(isNear, picture.color({50, 40}), white);
  EXPECT_PRED2(isNear, picture.color({50, 70}), red);
  EXPECT_PRED2(isNear, picture.color({90, 40}), white);
}

TEST_F(CALayerPainterTest, fadesGroupsAsOneUnlessToldOtherwise) {
  root->setBackgroundColor(UIColor::white());
  auto group = layer({0, 0, 100, 100});
  group->setOpacity(0.5);
  auto text = layer({0, 0, 50, 100}, UIColor::rgb(0.4, 0.4, 0.4));
  // The filter may mix only with what is in the group, and at (25, 25) nothing lies below the text
  // there, as the red starts at 50.
  text->setCompositingFilter(CAFilter::plusDarker);
  group->addSublayer(layer({0, 50, 100, 50}, UIColor::red()));
  group->addSublayer(text);
  root->addSublayer(group);
  // The gray of 0.4 stays as it is within the group and then fades over white: 0.4 * 0.5 + 1 * 0.5
  // = 0.7.
  EXPECT_PRED2(isNear, paint().color({25, 25}), (CGColor{0.7, 0.7, 0.7}));

  root->setBackgroundColor(UIColor::rgb(0, 0.5, 0));
  text->setCompositingFilter(CAFilter::plusLighter);
  // Green shows the difference: the background is halved before the gray comes on top, 0.5 * 0.5 +
  // 0.4 * 0.5 = 0.45.
  EXPECT_PRED2(isNear, paint().color({25, 25}), (CGColor{0.2, 0.45, 0.2}));  // laid over the background
  group->setAllowsGroupBlending(false);
  // Now the filter reaches the background, which keeps its full 0.5 and gains 0.4 * 0.5, so green
  // is 0.7.
  EXPECT_PRED2(isNear, paint().color({25, 25}), (CGColor{0.2, 0.7, 0.2}));  // added to it
  // The red has no filter, so it is simply laid over the green at half strength: 0.5 of red and
  // 0.5 * 0.5 = 0.25 of green.
  EXPECT_PRED2(isNear, paint().color({75, 75}), (CGColor{0.5, 0.25, 0}));
}

TEST_F(CALayerPainterTest, showsWhatItsMaskCovers) {
  auto mask = layer({0, 0, 100, 100}), hole = layer({0, 0, 100, 100}, UIColor::black());
  struct Eraser : CALayer {
    // Clears the middle of the mask, whose background is opaque, so the root's red has to vanish
    // there.
    void draw(CGContext& context) override { context.clear({25, 25, 50, 50}); }
  };
  mask->setBackgroundColor(UIColor::black());
  mask->addSublayer(layer<Eraser>({0, 0, 100, 100}));
  root->setBackgroundColor(UIColor::red());
  root->setMask(mask);
  auto picture = paint();
  EXPECT_PRED2(isNear, picture.color({10, 10}), red);
  EXPECT_PRED2(isNear, picture.color({50, 50}), clear);
}

TEST_F(CALayerPainterTest, castsShadowsOfBackgroundsPathsAndContents) {
  auto shadowed = [&](const Ref<UIColor>& background) {
    auto caster = layer({20, 20, 60, 20}, background);
    caster->setShadowOpacity(1);
    caster->setShadowRadius(1);
    // Moves the shadow clear of its caster: the layer covers 20 to 40 from the top, the shadow 50
    // to 70.
    caster->setShadowOffset({0, 30});
    root->addSublayer(caster);
    return caster;
  };
  auto caster = shadowed(UIColor::red());
  EXPECT_PRED2(isNear, paint().color({50, 60}), black);
  // The path is in the layer's coordinates and replaces its outline, so the shadow now runs from
  // 20 to 30 across the root: 25 is in it, 50 isn't.
  caster->setShadowPath(CGPath::rect({0, 0, 10, 20}));
  EXPECT_PRED2(isNear, paint().color({50, 60}), clear);
  EXPECT_PRED2(isNear, paint().color({25, 60}), black);
  caster->removeFromSuperlayer();
  // Without a background the sublayer casts the shadow. It lies at 50 to 80 across the root, so 65
  // is dark and 25 stays clear.
  shadowed(nullptr)->addSublayer(layer({30, 0, 30, 20}, UIColor::red()));
  EXPECT_PRED2(isNear, paint().color({25, 60}), clear);
  EXPECT_PRED2(isNear, paint().color({65, 60}), black);
  // Half a point above the shadow's edge at 50, where only the blur can reach.
  EXPECT_GT(paint().color({65, 49.5}).alpha, 0.1);  // soft above as well as below
}

TEST_F(CALayerPainterTest, paintsGradientsShapesAndCopies) {
  auto gradient = layer<CAGradientLayer>({0, 0, 100, 50});
  gradient->setColors({UIColor::white(), UIColor::black()});
  gradient->setStartPoint({0, 0.5});
  gradient->setEndPoint({1, 0.5});
  root->addSublayer(gradient);

  auto ring = layer<CAShapeLayer>({0, 50, 50, 50});
  // A full circle that starts at the top. With strokeEnd at 0.5 only its right half is left, so
  // (40, 75) is red and (10, 75) is clear.
  ring->setPath(CGPath::arc({25, 25}, 15, -std::numbers::pi / 2, 1.5 * std::numbers::pi, true));
  ring->setFillColor(nullptr);
  ring->setStrokeColor(UIColor::red());
  ring->setLineWidth(6);
  ring->setValue(0.5, "strokeEnd");
  root->addSublayer(ring);

  auto spokes = layer<CAReplicatorLayer>({50, 50, 50, 50});
  spokes->setInstanceCount(4);
  spokes->setInstanceTransform(CATransform3D::rotation(std::numbers::pi / 2));
  // The middle of this spoke lies 18 points above the middle of the replicator, which is (75, 75)
  // in the root. The quarter turns put the copies 18 points to the right, below and to the left.
  spokes->addSublayer(layer({22, 2, 6, 10}, UIColor::black()));
  root->addSublayer(spokes);

  auto plate = layer<CAShapeLayer>({0, 90, 10, 10}, UIColor::black());  // seen although its path isn't
  // Drawn 500 points to the left. The layer has no sublayers and can be skipped by its area, so
  // that area has to take in the bounds as well as the drawing.
  plate->setPath(CGPath::rect({-500, 0, 5, 5}));
  root->addSublayer(plate);

  auto picture = paint();
  // A quarter of the way from white to black.
  EXPECT_PRED2(isNear, picture.color({25, 25}), (CGColor{0.75, 0.75, 0.75}));
  EXPECT_PRED2(isNear, picture.color({5, 95}), black);
  EXPECT_PRED2(isNear, picture.color({40, 75}), red);
  EXPECT_PRED2(isNear, picture.color({10, 75}), clear);
  for (auto spoke : {CGPoint{75, 57}, CGPoint{93, 75}, CGPoint{75, 93}, CGPoint{57, 75}})
    EXPECT_PRED2(isNear, picture.color(spoke), black);
}

TEST_F(CALayerPainterTest, seesWhatLiesBehind) {
  root->addSublayer(layer({0, 0, 50, 100}, UIColor::red()));
  root->addSublayer(layer({50, 0, 50, 100}, UIColor::white()));
  auto average = layer<CABackdropLayer>({0, 0, 100, 20});
  // Half red and half white lie behind the layer, which makes (1, 0.5, 0.5) all over it.
  average->setFilters({CAFilter::averageColor});
  root->addSublayer(average);

  auto frost = make<UIVisualEffectView>(
      UIVisualEffect::combining({UIBlurEffect::withRadius(20), UIVisualEffect::compositing(UIColor::black(), 0, 0.5)}));
  frost->setFrame({0, 60, 100, 40});
  EXPECT_EQ(frost->contentView()->frame(), CGRect(0, 0, 100, 40));
  frost->setAlpha(0.5);
  root->addSublayer(frost->layer());

  auto picture = paint();
  EXPECT_PRED2(isNear, picture.color({10, 10}), (CGColor{1, 0.5, 0.5}));
  // Next to the edge between the colors the blur gives about (1, 0.5, 0.5). Black at 0.5 turns
  // that into (0.5, 0.25, 0.25), and the view's alpha of 0.5 mixes it with the red behind: 0.75,
  // 0.125, 0.125.
  EXPECT_PRED2(isNear, picture.color({49, 80}), (CGColor{0.75, 0.125, 0.125}));
  EXPECT_PRED2(isNear, picture.color({49, 40}), red);
}

struct PictureLayer : CALayer {
  void draw(CGContext&) override { make<UIImage>(picture, 2)->draw(place); }
  Ref<CGImage> picture;
  CGRect place;
};

// Returns the encoded file and not the image, so that a test can decode a separate image from it
// whenever it needs one.
std::vector<std::byte> drawnPicture(bool isOpaque) {
  return UIGraphicsImageRenderer({60, 60}, {2, isOpaque})
      .image([] {
        UIGraphicsGetCurrentContext()->drawLinearGradient({{red, {0, 0.5, 1, 0.6}}, {}}, {0, 0}, {60, 45});
        UIRectFill({7, 9, 21, 30});
      })
      ->cgImage()
      ->encodePNG();
}

// Pictures keep their sizes and corners from one painting to the next.
TEST_F(CALayerPainterTest, paintsTheSameAfterRandomScrollsAsAnew) {
  const std::vector files{drawnPicture(true), drawnPicture(false)};
  // Decoded once for all steps, while the layers in `anew` get a newly decoded image each time.
  // Whatever is kept along with an image can thus only affect `page`.
  const std::vector kept{CGImage::decode(files[0]), CGImage::decode(files[1])};
  // A fixed seed gives the same steps in each run, so the step named in a failure can be repeated.
  std::mt19937 random(7);
  const auto below = [&](int bound) { return int(random() % bound); };
  for (int step = 0; step < 60; ++step) {
    const auto page = layer({0, 0, 200, 200}, UIColor::white()), anew = layer({0, 0, 200, 200}, UIColor::white());
    // The context has 2 pixels per point, so halves scroll by whole pixels and thirds mostly
    // don't: 1/3 of a point is 2/3 of a pixel.
    const CGPoint offset{0, below(3) ? below(80) / 2.0 : below(80) / 3.0};
    for (int i = 0; i < 9; ++i) {
      // Chosen outside the inner loop, so both pages get the same layers. The picture is as large
      // as the bounds or sticks out by 10 on all sides, where the mask has to cut it.
      const CGFloat width = 30 + below(3) * 15, radius = below(4) * 6, larger = below(2) * 10;
      const auto corners = below(2) ? UIRectCorner::allCorners : UIRectCorner::topLeft | UIRectCorner::bottomRight;
      const auto curve = below(2) ? CGCornerCurve::continuous : CGCornerCurve::circular;
      const int file = below(2);
      for (const auto& into : {page, anew}) {
        // Three rows of three, 65 points apart; the widest layer has 60, so they never overlap.
        const auto shown = layer<PictureLayer>({i % 3 * 65.0, i / 3 * 65.0, width, width});
        shown->picture = into == page ? kept[file] : CGImage::decode(files[file]);
        shown->place = shown->bounds().insetBy(-larger, -larger);
        shown->setCornerRadius(radius);
        shown->setMaskedCorners(corners);
        shown->setCornerCurve(curve);
        shown->setMasksToBounds(true);
        if (into == anew) shown->addSublayer(layer({}));  // then all is cut by the outline
        into->addSublayer(shown);
      }
    }
    const auto paint = [&](CALayer& layer) {
      // Scrolls by moving the origin of the bounds. The context below is new for each painting, so
      // no pixels carry over from the last one.
      layer.setBounds({offset, {200, 200}});
      const auto context = make<CGContext>(CGSize{200, 200}, 2, true);
      CALayerPainter(*context, 0).paint(layer);
      return context->image();
    };
    const auto [greatest, where] = difference(*paint(*page), *paint(*anew));  // where the corners' edges were rounded
    ASSERT_TRUE(where.isNull()) << greatest << " in step " << step;
  }
}

}

}
