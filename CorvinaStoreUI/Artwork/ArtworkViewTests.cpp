/*
 * Puts a view of 100 by 100 at {50, 50} into a window and checks the painted pixels and the frames
 * of its parts. White is the page, blue the placeholder and red the picture, so a colour tells
 * which layer is seen. The tests cover fading in, corners with and without a style, the place of
 * the picture, and growth under the pointer.
 */
#include "CorvinaStoreUI/Artwork/ArtworkView.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct ArtworkViewTest : testing::Test {
  ArtworkViewTest() {
    resetSystem();
    window->setBackgroundColor(UIColor::white());
    window->addSubview(view);
    view->setFrame({50, 50, 100, 100});
    view->setBackgroundColor(UIColor::fixed(blue));
    window->makeKeyAndVisible();
  }
  ~ArtworkViewTest() override {
    // The window is taken off the screen before the system is reset, so that it isn't left showing
    // for the next test.
    window->setHidden(true);
    resetSystem();
  }
  static Ref<UIImage> picture(CGColor color) {
    const auto context = make<CGContext>(CGSize{50, 50}, 1, true);
    context->setFillColor(color);
    context->fill(CGRect(0, 0, 50, 50));
    return make<UIImage>(context->image(), 1.0);
  }
  CGColor colorAt(CGPoint place) {
    // Setters may only ask for layout, so it is done before painting.
    window->layoutIfNeeded();
    return Painting("artwork view", {200, 200}, [&](CGContext& context) { window->paint(context); }).color(place);
  }

  static constexpr CGColor red{1, 0, 0}, blue{0, 0, 1}, white{1, 1, 1};
  Ref<UIWindow> window = make<UIWindow>();
  Ref<ArtworkView> view = make<ArtworkView>();
};

TEST_F(ArtworkViewTest, aPictureThatArrivesFadesInOverThePlaceholder) {
  EXPECT_PRED2(isNear, colorAt({100, 100}), blue);
  view->deliver(picture(red));
  // About half of the 0.15 seconds that the fade takes; the later 0.2 go past its end.
  RunLoop::main().run(0.07);
  const auto between = colorAt({100, 100});
  EXPECT_GT(between.red, 0.1);
  EXPECT_GT(between.blue, 0.1);
  EXPECT_LT(between.green, 0.05);  // the page doesn't shine through
  RunLoop::main().run(0.2);
  EXPECT_PRED2(isNear, colorAt({100, 100}), red);
  view->deliver(picture(white));  // in place of another one: at once
  EXPECT_PRED2(isNear, colorAt({100, 100}), white);
}

TEST_F(ArtworkViewTest, cornersGoByTheStyleAndComeBackWithoutIt) {
  view->setCornerRadius(30);
  view->setRoundedCorners(UIRectCorner::topLeft | UIRectCorner::bottomRight);
  // Names the corners at which the page shows: 1 top left, 2 top right, 3 bottom left, 4 bottom
  // right. The view reaches from 50 to 150, so the places lie just inside it.
  const auto cutCorners = [this] {
    std::string corners;
    for (const auto& [name, place] : std::initializer_list<std::pair<char, CGPoint>>{
             {'1', {52, 52}}, {'2', {147, 52}}, {'3', {52, 147}}, {'4', {147, 147}}})
      if (isNear(colorAt(place), white)) corners += name;
    return corners;
  };
  EXPECT_EQ(cutCorners(), "14");
  view->setStyle(ArtworkStyle::iap);
  EXPECT_EQ(cutCorners(), "2");
  view->setStyle(ArtworkStyle::round);
  // The owner's choice of corners holds for this style too, while the radius becomes half of 100.
  EXPECT_EQ(cutCorners(), "14");
  EXPECT_EQ(view->cornerRadius(), 50);
  view->setStyle({});
  EXPECT_EQ(cutCorners(), "14");
  EXPECT_EQ(view->cornerRadius(), 30);
  EXPECT_FALSE(view->borderView());
}

TEST_F(ArtworkViewTest, thePictureLiesWhereItIsToldTo) {
  using Alignment = ArtworkAlignment;
  // Differs from the frame's size, so it stays when the frame changes further down.
  view->setImageSize({200, 100});
  struct Case {
    Alignment alignment;
    ArtworkAspectRule rule;
    CGRect place;
  };
  constexpr auto fit = ArtworkAspectRule::aspectFit, fill = ArtworkAspectRule::aspectFill;
  // Fitted, the picture is 100 by 50 and the alignment moves it up or down. Filling, it is 200 by
  // 100, so the leading edge gives x = 0 and the trailing one 100 - 200 = -100.
  for (const auto& [alignment, rule, place] :
       {Case{Alignment::bottom, fit, {0, 50, 100, 50}}, Case{Alignment::top, fit, {0, 0, 100, 50}},
        Case{Alignment::bottomLeading, fill, {0, 0, 200, 100}},
        Case{Alignment::bottomTrailing, fill, {-100, 0, 200, 100}},
        Case{Alignment::right, fill, {-100, 0, 200, 100}}}) {
    view->setAlignment(alignment, rule);
    view->layoutIfNeeded();
    EXPECT_EQ(view->imageView()->frame(), place);
  }
  view->setFrame({50, 50, 120, 120});
  EXPECT_EQ(view->imageSize(), (CGSize{200, 100}));
  // A size of zero gives the choice up, and the next frame sets the size again.
  view->setImageSize({});
  view->setFrame({50, 50, 100, 100});
  EXPECT_EQ(view->imageSize(), (CGSize{100, 100}));
}

TEST_F(ArtworkViewTest, growsUnderThePointer) {
  view->setArtworkHoverStyle(HoverStyle{.shadow = Shadow::hover(),
                                        .gradient = Gradient::hoverOverlayA(),
                                        .growthAmount = 20,
                                        .growthDirection = HoverStyle::GrowthDirection::up});
  // The scale is 1.2 and the lower edge stays, so the upper edge moves from 50 to 30 in the
  // window: 28 is still page, 33 is content.
  EXPECT_PRED2(isNear, colorAt({100, 28}), white);
  EXPECT_LT(colorAt({100, 33}).red, 0.1);
  EXPECT_LT(colorAt({100, 145}).blue, 0.9);  // below the gradient
  // The width grows by 10 on either side of the middle, and the height by 20 upwards alone.
  EXPECT_EQ(view->imageView()->convertTo(view->imageView()->bounds(), view.get()), CGRect(-10, -20, 120, 120));
  // Within an animation the gradient fades out and is removed at the end, so the placeholder's
  // plain blue is checked after that.
  UIView::animate(0.2, [this] { view->setArtworkHoverStyle({}); });
  RunLoop::main().run(1);
  EXPECT_PRED2(isNear, colorAt({100, 145}), blue);
  EXPECT_EQ(view->imageView()->convertTo(view->imageView()->bounds(), view.get()), CGRect(0, 0, 100, 100));
}

}
}
