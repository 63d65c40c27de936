/*
 * Tests how a view with rounded corners looks after its border, and how the shadow of a ShadowView
 * follows changes. The border tests read views and layers directly after a layout. The shadow
 * tests need a visible window and a run loop, because they compare what is on screen during an
 * animation with the values that were set.
 */
#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

struct RoundedCornerViewTest : testing::Test {
  void SetUp() override { resetFamily(); }
  void TearDown() override { resetFamily(); }
};

TEST_F(RoundedCornerViewTest, keepsItsBorderInFrontAndInShape) {
  const auto view = make<RoundedCornerView>(CGRect(0, 0, 100, 60));
  EXPECT_TRUE(view->clipsToBounds());
  view->setBorderColor(UIColor::red());
  // A colour alone makes no border; that takes a width.
  EXPECT_EQ(view->borderView(), nullptr);
  view->setBorderWidth(2);
  // Held here, so that it can still be examined once the view has let go of it.
  const auto border = view->borderView();
  // Lies in front of the border until the layout below puts the border on top again.
  view->addSubview(make<UIView>());
  view->setCornerRadius(8, CornerStyle::continuous);
  view->setRoundedCorners(UIRectCorner::topLeft | UIRectCorner::topRight);
  view->layoutIfNeeded();
  EXPECT_EQ(view->subviews().back(), border);
  EXPECT_EQ(border->frame(), view->bounds());
  EXPECT_EQ(border->cornerRadius(), 8);
  EXPECT_EQ(border->cornerCurve(), CornerStyle::continuous);
  // The bits of the two top corners, 1 and 2.
  EXPECT_EQ(border->roundedCorners(), 3);
  EXPECT_EQ(border->layer()->borderColor(), UIColor::red());
  view->setBorderColor(nullptr);
  EXPECT_EQ(border->layer()->borderColor(), UIColor::clear());
  view->setBorderWidth(0);
  EXPECT_EQ(border->superview(), nullptr);
  EXPECT_EQ(view->borderView(), nullptr);
}

TEST_F(RoundedCornerViewTest, mayKeepItsBorderAroundItsContent) {
  struct Framed : RoundedCornerView {
    // Away from the origin, so that its frame and its bounds differ. The border must take the
    // bounds.
    Ref<UIView> content = make<UIView>(CGRect(10, 10, 50, 40));
    Ref<UIView> borderContainerView() override { return content; }
  };
  const auto view = make<Framed>(CGRect(0, 0, 100, 60));
  view->addSubview(view->content);
  // Settles the layout first. The second layoutIfNeeded() then does something only because the new
  // border has asked for it.
  view->layoutIfNeeded();
  view->setBorderWidth(1);
  view->layoutIfNeeded();
  EXPECT_EQ(view->borderView()->superview(), view->content);
  EXPECT_EQ(view->borderView()->frame(), CGRect(0, 0, 50, 40));
}

TEST_F(RoundedCornerViewTest, aBorderHasNeitherBackgroundNorClipping) {
  // Has to be there before the setters are called, as it collects what they print.
  const LogCapture capture;
  const auto border = make<BorderView>();
  border->setBackgroundColor(UIColor::red());
  border->setClipsToBounds(true);
  EXPECT_EQ(border->backgroundColor(), UIColor::clear());
  EXPECT_FALSE(border->clipsToBounds());
  EXPECT_THAT(capture.printed(), ElementsAre("BorderView does not support setting a backgroundColor",
                                             "BorderView does not support setting clipsToBounds"));
}

TEST_F(RoundedCornerViewTest, givesItsShapeToTheViewAround) {
  const auto around = make<RoundedCornerView>(), inner = make<RoundedCornerView>();
  around->addSubview(inner);
  // Gives the inner view a border, so that the test can see the radius arrive there as well.
  inner->setBorderWidth(1);
  EXPECT_TRUE(inner->applyCornerRadius(12, CornerStyle::continuous));
  EXPECT_EQ(around->cornerRadius(), 12);
  EXPECT_EQ(inner->cornerRadius(), 12);
  EXPECT_EQ(inner->borderView()->cornerRadius(), 12);
  // False says that nothing is rounded now, but the radius of 0 is still handed to the view
  // around.
  EXPECT_FALSE(inner->applyCornerRadius(0, CornerStyle::circular));
  EXPECT_EQ(around->cornerRadius(), 0);
}

TEST_F(RoundedCornerViewTest, aShadowGrowsAndFadesInAnAnimation) {
  const auto window = make<UIWindow>(CGRect(0, 0, 300, 300));
  const auto view = make<ShadowView>(CGRect(50, 50, 100, 100));
  window->addSubview(view);
  window->setHidden(false);
  RunLoop::main().turn();
  const auto layer = view->layer();
  EXPECT_EQ(layer->shadowPath()->cornerRadius(), 0);
  view->setCornerRadius(12);
  RunLoop::main().turn();
  // The path follows the radius without any call that concerns the shadow.
  EXPECT_EQ(layer->shadowPath(), CGPath::roundedRect({0, 0, 100, 100}, 12, CornerStyle::circular));

  view->setShadow(Shadow::medium());
  // Outside an animation block the values change at once.
  EXPECT_THAT(layer->animationKeys(), IsEmpty());
  UIView::animate(1, [&] { view->setShadow(Shadow::large()); });
  EXPECT_THAT(layer->animationKeys(), ElementsAre("shadowColor", "shadowRadius", "shadowOffset", "shadowOpacity"));
  // The layer has its final value from the start; only its presentation is on the way.
  EXPECT_EQ(layer->shadowRadius(), 20);
  RunLoop::main().run(0.5);
  // Halfway in time is halfway in value with this symmetric timing: from 8 to 20 that is 14.
  EXPECT_NEAR(layer->presentation()->shadowRadius(), 14, 0.1);
  // Lets the first animations end, so that the next keys are those of the fading alone.
  RunLoop::main().run(1);
  UIView::animate(1, [&] { view->setShadow(std::nullopt); });
  EXPECT_THAT(layer->animationKeys(), ElementsAre("shadowOpacity"));
  EXPECT_EQ(layer->shadowOpacity(), 0);
  EXPECT_EQ(layer->shadowRadius(), 20) << "it only fades";
}

// Compares the right edge of the painted shadow with that of the view on screen, at several
// moments of two animations.
TEST_F(RoundedCornerViewTest, aShadowStaysWithItsViewOnTheWayToAnotherSize) {
  const auto window = make<UIWindow>(CGRect(0, 0, 300, 120));
  const auto view = make<ShadowView>(CGRect(10, 0, 40, 20));
  view->setCornerRadius(6);
  // An offset of 60 puts the shadow well below the view, which is 20 high, and the small blur
  // keeps its edge within the tolerance of 1.
  view->setShadow(Shadow{UIColor::black(), 1, {0, 60}});
  window->addSubview(view);
  window->setHidden(false);
  const auto resize = [&](CGFloat width) { view->setFrame({10, 0, width, 20}); };
  const auto check = [&](double after) {
    RunLoop::main().run(after);
    const Painting painting("shadow", window->bounds().size, [&](CGContext& context) { window->paint(context); });
    EXPECT_NEAR(painting.inkedArea().maxX(), view->layer()->presentation()->frame().maxX(), 1);
  };
  check(0);
  UIView::animate(1, [&] { resize(240); });
  // The waits add up, so these look at 0, 0.3 and 0.6 seconds of an animation that takes one.
  for (const auto wait : {0.0, 0.3, 0.3}) check(wait);
  // Starts from a width between 40 and 240, so the shadow has to follow from there without a jump.
  UIView::animate(1, [&] { resize(60); });  // before it has got there
  for (const auto wait : {0.0, 0.2, 0.3, 1.0}) check(wait);
}

}
}
