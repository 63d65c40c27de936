/*
 * Checks pictures, fades and a few ready-made views by the colours and places that come out when
 * they are painted. The fixture shows a red square in a window; tests add views, let time pass on
 * the main run loop and paint the screen again to read single points. Times and points belong
 * together, since a colour halfway through a fade depends on how long the loop has run before.
 * Image placement is read from the inked area of a separate painting instead.
 */
#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIContentUnavailableView.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIViewAnimation.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
class UIViewSnapshotTest : public testing::Test {
 protected:
  // UIKit's state is shared, so it is reset before and after each test. The red view covers 50 to
  // 150 both ways, and the points below are chosen against that.
  UIViewSnapshotTest() {
    resetUIKit();
    window = make<UIWindow>(CGRect(0, 0, 300, 200));
    window->setHidden(false);
    view = make<UIView>(CGRect(50, 50, 100, 100));
    view->setBackgroundColor(UIColor::rgb(1, 0, 0));
    window->addSubview(view);
    RunLoop::main().run(0);
  }
  ~UIViewSnapshotTest() override { resetUIKit(); }
  // Paints by way of the screen, so the windows are drawn as UIScreen orders them. The picture is
  // as large as the window.
  Painting paint(const std::string& name) {
    return {name, window->bounds().size, [](CGContext& context) { UIScreen::main()->paint(context); }, true};
  }
  Ref<UIWindow> window{};
  Ref<UIView> view{};
};

TEST_F(UIViewSnapshotTest, showsAViewAsItLooksNow) {
  auto inner = make<UIView>(CGRect(50, 0, 50, 100));
  inner->setBackgroundColor(UIColor::rgb(0, 0, 1));
  view->addSubview(inner);
  view->setAlpha(0.5);
  auto snapshot = view->snapshotView(true);
  // Takes 10 points of red and 10 of blue. With caps of 5, the widened picture keeps pure red from
  // 150 to 155 and pure blue from 245 to 250, which is where 154 and 246 look.
  auto part = view->resizableSnapshotView({40, 0, 20, 10}, true, {0, 5, 0, 5});
  ASSERT_TRUE(snapshot && part);
  EXPECT_EQ(snapshot->frame(), CGRect(0, 0, 100, 100));
  view->removeFromSuperview();
  window->addSubview(snapshot);
  part->setFrame({150, 0, 100, 10});
  window->addSubview(part);
  auto painted = paint("Snapshots");
  // Full red although the view is at half alpha: a picture leaves out the view's own opacity.
  EXPECT_PRED2(isNear, painted.color({20, 50}), (CGColor{1, 0, 0, 1}));
  EXPECT_PRED2(isNear, painted.color({80, 50}), (CGColor{0, 0, 1, 1}));
  EXPECT_PRED2(isNear, painted.color({154, 5}), (CGColor{1, 0, 0, 1}));
  EXPECT_PRED2(isNear, painted.color({246, 5}), (CGColor{0, 0, 1, 1}));
  // A view without a size has nothing to picture.
  EXPECT_EQ(make<UIView>()->snapshotView(false), nullptr);
}

TEST_F(UIViewSnapshotTest, effectsShowWhatLiesBehindThemAlsoInGroupsAndPictures) {
  const auto group = make<UIView>(view->frame()), above = make<UIView>(view->frame());
  const auto frost = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemUltraThinMaterialDark));
  frost->setFrame({0, 0, 50, 100});
  group->addSubview(frost);
  window->addSubview(group);
  // Both points lie in the group, which covers 50 to 150, but the frost ends at 100.
  const CGPoint onFrost{70, 100}, besideIt{130, 100};
  const auto frosted = paint("Frost").color(onFrost);
  // More red than blue, because the red view shows through the frost.
  EXPECT_GT(frosted.red, frosted.blue + 0.1);
  group->setAlpha(0.5);
  const auto faded = paint("Frost, half").color(onFrost);
  // Half of the frosted colour over half of the red view behind, which adds 0.5 to red and nothing
  // to green and blue.
  EXPECT_PRED2(isNear, faded, (CGColor{(1 + frosted.red) / 2, frosted.green / 2, frosted.blue / 2}));

  above->setBackgroundColor(UIColor::rgb(0, 0, 1));
  // Lies in front of the group, so its blue must not get into the picture as something behind.
  window->addSubview(above);
  const auto picture = group->snapshotView(true);
  for (const auto& each : {group, above}) each->removeFromSuperview();
  // Changed after the picture was taken. The frost must keep the red it caught, while the point
  // beside it shows the new green through the empty part.
  view->setBackgroundColor(UIColor::rgb(0, 1, 0));
  picture->setFrame(view->frame());
  window->addSubview(picture);
  const auto painted = paint("Frost, picture");
  EXPECT_PRED2(isNear, painted.color(onFrost), frosted);
  EXPECT_PRED2(isNear, painted.color(besideIt), (CGColor{0, 1, 0})) << "what lies behind isn't in it";
}

// The fades are linear and last 1 second, so half a second means equal parts of both looks.
TEST_F(UIViewSnapshotTest, transitionsFadeFromTheOldLookToTheNew) {
  bool isDone = false;
  UIView::transition(
      view, 1, UIViewAnimationOptions::curveLinear, [&] { view->setBackgroundColor(UIColor::rgb(0, 0, 1)); },
      [&](bool finished) { isDone = finished; });
  auto color = [&](const std::string& moment) { return paint("Transition " + moment).color({100, 100}); };
  EXPECT_PRED2(isNear, color("start"), (CGColor{1, 0, 0, 1}));
  RunLoop::main().run(0.5);
  EXPECT_PRED2(isNear, color("middle"), (CGColor{0.5, 0, 0.5, 1}));

  UIView::transition(view, 1, UIViewAnimationOptions::curveLinear,  // goes on from there
                     [&] { view->setBackgroundColor(UIColor::rgb(0, 1, 0)); });
  // The second fade begins with the look at that moment, half red and half blue, and not with the
  // blue the first was heading for.
  EXPECT_PRED2(isNear, color("again"), (CGColor{0.5, 0, 0.5, 1}));
  RunLoop::main().run(0.5);
  EXPECT_TRUE(isDone);
  // Half of {0.5, 0, 0.5} and half of green make {0.25, 0.5, 0.25}. The first transition has had
  // its full second by now, so its completion has run.
  EXPECT_PRED2(isNear, color("again, middle"), (CGColor{0.25, 0.5, 0.25, 1}));
  RunLoop::main().run(0.5);
  EXPECT_PRED2(isNear, color("end"), (CGColor{0, 1, 0, 1}));
}

// Follows green, since the red view behind has none: what is measured comes from the effect alone
// and halves as the effect fades out.
TEST_F(UIViewSnapshotTest, effectsFadeIntoEachOther) {
  auto frost = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterialLight));
  frost->setFrame({50, 50, 100, 100});
  window->addSubview(frost);
  auto green = [&](const std::string& moment) { return paint("Effect " + moment).color({100, 100}).green; };
  auto frosted = green("before");
  EXPECT_GT(frosted, 0.5);
  UIView::animate(1, 0, UIViewAnimationOptions::curveLinear, [&] { frost->setEffect(nullptr); });
  EXPECT_NEAR(green("start"), frosted, 0.01);
  RunLoop::main().run(0.5);
  EXPECT_NEAR(green("middle"), frosted / 2, 0.02);
  RunLoop::main().run(0.5);
  EXPECT_EQ(green("end"), 0);
}

TEST_F(UIViewSnapshotTest, imagesLieWhereTheContentModeWants) {
  auto image = UIGraphicsImageRenderer({20, 20}).image([] {
    UIColor::rgb(0, 0, 1)->setFill();
    UIRectFill({0, 0, 20, 10});
    UIColor::rgb(0, 1, 0)->setFill();
    UIRectFill({0, 10, 20, 10});
  });
  auto picture = make<UIImageView>(image);
  // An image view made from an image takes on its size.
  EXPECT_EQ(picture->frame().size, (CGSize{20, 20}));
  picture->setFrame({0, 0, 40, 100});
  auto area = [&](UIView::ContentMode mode) {
    picture->setContentMode(mode);
    Painting painting("Image", {40, 100}, [&](CGContext&) { picture->draw(picture->bounds()); });
    return painting.inkedArea();
  };
  using enum UIView::ContentMode;
  EXPECT_EQ(area(scaleToFill), CGRect(0, 0, 40, 100));
  // The image is 20 by 20 and the frame 40 by 100. Fitting scales by 2, the smaller of 2 and 5,
  // and leaves (100 - 40) / 2 = 30 above.
  EXPECT_EQ(area(scaleAspectFit), CGRect(0, 30, 40, 40));
  // Filling scales by 5 to 100 by 100, of which the painting, 40 wide, shows the full height.
  EXPECT_EQ(area(scaleAspectFill), CGRect(0, 0, 40, 100));
  // Unscaled modes keep 20 by 20: 40 - 20 = 20 and 100 - 20 = 80 at the corner, and half of those
  // in the middle.
  EXPECT_EQ(area(bottomRight), CGRect(20, 80, 20, 20));
  EXPECT_EQ(area(center), CGRect(10, 40, 20, 20));
  // The wanted part begins 20 above the image, so 20 of its 100 points stay empty at the top and
  // the image fills the other 80.
  picture->setContentRect({0, -20, 100, 100}, {100, 100});
  EXPECT_EQ(area(scaleToFill), CGRect(0, 20, 40, 80));
}

TEST_F(UIViewSnapshotTest, wheelsTurnTogetherWhileTheyRun) {
  auto wheel = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::large);
  EXPECT_TRUE(wheel->isHidden());
  wheel->setFrame({0, 0, 100, 100});
  wheel->setColor(UIColor::black());
  window->addSubview(wheel);
  wheel->startAnimating();
  // Looks at a point 15 above the wheel's middle. The wheel is black, so little red means that a
  // dark part is there: at the start, and again after a full second, but not halfway.
  auto top = [&](const std::string& moment) { return paint("Wheel " + moment).color({50, 35}).red; };
  EXPECT_LT(top("start"), 0.2);
  RunLoop::main().run(0.5);
  EXPECT_GT(top("later"), 0.2);
  RunLoop::main().run(0.5);
  EXPECT_LT(top("round"), 0.2);
  wheel->stopAnimating();
  EXPECT_TRUE(wheel->isHidden());
}

TEST_F(UIViewSnapshotTest, emptyPagesSayWhyInTheMiddle) {
  auto page = make<UIContentUnavailableView>(window->bounds(), "No Connection");
  page->setMessage("Podcasts can't be loaded while you are offline. Check the settings of your network.");
  page->setButtonTitle("Settings");
  page->setBackgroundColor(UIColor::systemBackground());
  window->addSubview(page);
  window->layoutIfNeeded();
  // The parts are fetched once and used after the button has got its action, so the page has to
  // keep the same views.
  auto parts = page->subviews();
  EXPECT_TRUE(parts[2]->isHidden());  // a button that does nothing
  int presses = 0;
  page->setButtonAction([&] { presses++; });
  window->layoutIfNeeded();
  paint("Empty page");
  for (auto& part : parts) {
    EXPECT_FALSE(part->isHidden());
    EXPECT_NEAR(part->frame().midX(), 150, 0.5);
  }
  // The space above the first part equals the space below the last in a window 200 high, so the
  // group as a whole is centred.
  EXPECT_NEAR(parts[0]->frame().minY(), 200 - parts[2]->frame().maxY(), 1);
  as<UIControl>(parts[2])->sendActions(UIControl::Event::primaryActionTriggered);
  EXPECT_EQ(presses, 1);
}
}

}
