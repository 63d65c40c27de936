/*
 * Checks that a picture brought up to date piece by piece looks like one painted as a whole. The
 * fixture holds a window, a painter and a second picture that gets only the reported places: paint
 * compares the two, so a change that isn't reported fails, and nextFrame also compares with a
 * whole painting. Most tests change views and call nextFrame again and again, while some limit the
 * painted share or count how often a view draws. The last one makes random changes, with seeds
 * that make each run the same.
 */
#include "Platform/UIKit/Screen/ScreenPainter.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <functional>
#include <random>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CABackdropLayer.h"
#include "Platform/UIKit/Layers/CAGradientLayer.h"
#include "Platform/UIKit/Layers/CAReplicatorLayer.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

// In points: at the scale of 2 that the fixture sets, the picture has 600 x 600 pixels.
constexpr CGSize screenSize{300, 300};

class ScreenPainterTest : public testing::Test {
 protected:
  // UIKit's state is shared by all tests, so it is reset before and after each one. The painter is
  // made last, by setScale.
  ScreenPainterTest() {
    resetUIKit();
    window = make<UIWindow>(CGRect({}, screenSize));
    window->setBackgroundColor(UIColor::systemBackground());
    window->setHidden(false);
    setScale(2);
  }
  ~ScreenPainterTest() override {
    // The window has to be hidden and let go before the reset, which would otherwise find it still
    // in use.
    window->setHidden(true);
    window = nullptr;
    resetUIKit();
  }

  // Painter and desktop are made anew together: both must have the same size, and a new painter's
  // first frame fills the whole desktop.
  void setScale(CGFloat scale) {
    auto traits = UITraitCollection::current();
    traits.displayScale = scale;
    UIScreen::main()->configure(screenSize, traits);
    painter = make<ScreenPainter>(screenSize, scale);
    onDesktop = make<CGContext>(screenSize, scale, true);
  }
  // The frame is in the coordinates of the view it is added to, which is the window if none is
  // given.
  Ref<UIView> add(CGRect frame, const Ref<UIColor>& color, const Ref<UIView>& to = nullptr) {
    const auto view = make<UIView>(frame);
    view->setBackgroundColor(color);
    (to ? to : window)->addSubview(view);
    return view;
  }
  std::vector<CGRect> paint() {
    // Lets about one frame's time pass, so that animations go on between two paintings.
    RunLoop::main().run(1 / 60.);
    const auto places = painter->paint();
    const auto& picture = painter->picture();
    for (const auto& place : places) onDesktop->setPixels(place, *picture.pixels(place));
    EXPECT_TRUE(std::ranges::equal(onDesktop->image()->pixels(), picture.image()->pixels())) << "more has changed";
    return places;
  }
  // For tests that count drawings, use paint instead: the comparison here may draw views, too.
  std::vector<CGRect> nextFrame() {
    const auto places = paint();
    EXPECT_EQ(differenceFromWhole(*painter, testing::UnitTest::GetInstance()->current_test_info()->name()), "");
    return places;
  }

  Ref<UIWindow> window;
  Ref<ScreenPainter> painter;
  Ref<CGContext> onDesktop;  // gets only the places that have changed
};

TEST_F(ScreenPainterTest, paintsOnlyWhatLooksDifferent) {
  const auto card = add({10, 10, 100, 100}, UIColor::red());
  const auto text = make<UILabel>(CGRect(10, 200, 100, 20));
  window->addSubview(text);
  EXPECT_THAT(nextFrame(), testing::ElementsAre(CGRect(0, 0, 600, 600)));
  // Nothing has changed, so not a single place may be reported.
  EXPECT_THAT(nextFrame(), testing::IsEmpty());
  text->setText("0:01");
  // The label covers (20, 400) with 200 x 40 in pixels. 12 more are expected on each side, which
  // gives (8, 388) with 224 x 64.
  EXPECT_THAT(nextFrame(), testing::ElementsAre(CGRect(8, 388, 224, 64)));  // letters may stick out
  card->setHidden(true);
  // The card's place alone, in pixels: twice its frame in points.
  EXPECT_THAT(nextFrame(), testing::ElementsAre(CGRect(20, 20, 200, 200)));
  const auto container = add({100, 100, 150, 150}, nullptr);  // which shows nothing
  nextFrame();
  // Only the origin changes, which would move what the container holds; it holds nothing, so the
  // picture stays.
  container->setBounds({1, 1, 150, 150});
  EXPECT_THAT(nextFrame(), testing::IsEmpty());
}

TEST_F(ScreenPainterTest, followsWhatMovesByItself) {
  // Without an end value, the motion runs from the given value to the one that the layer has
  // itself.
  const auto move = [](const Ref<CALayer>& layer, const std::string& key, const CAValue& from, double seconds,
                       double rounds) {
    const auto motion = make<CABasicAnimation>(key);
    motion->setFromValue(from);
    motion->setDuration(seconds);
    motion->setRepeatCount(rounds);
    layer->add(motion, key);
  };
  const auto still = add({200, 10, 50, 50}, UIColor::red());
  const auto card = add({10, 10, 150, 100}, UIColor::rgb(0, 0.5, 0));
  const auto mask = make<CALayer>();
  // Half as wide as the card, so its edge at 75 runs through the middle of the bar, which rests
  // from 60 to 90.
  mask->setFrame({0, 0, 75, 100});
  mask->setBackgroundColor(UIColor::black());
  card->layer()->setMask(mask);
  const auto bar = add({60, 10, 30, 30}, UIColor::black(), card);
  const auto outside = add({10, 150, 30, 30}, UIColor::red());
  const auto inside = add({5, 5, 10, 10}, UIColor::white(), outside);
  move(bar->layer(), "position", CGPoint{200, 200}, 0.3, 1e9);  // now and then it isn't seen
  move(outside->layer(), "opacity", 0.0, 0.4, 1e9);
  // Three rounds of 0.25 seconds end after about 45 frames, so the loop sees this layer both
  // moving and at rest.
  move(inside->layer(), "bounds", CGRect(), 0.25, 3);  // until it rests
  nextFrame();
  for (int frame = 0; frame < 80; ++frame) {
    // Two ordinary changes while the other motions go on: a view takes another place, and one that
    // still moves is removed.
    if (frame == 40) still->setFrame({200, 100, 60, 60});
    if (frame == 50) bar->removeFromSuperview();
    nextFrame();
  }
}

TEST_F(ScreenPainterTest, movesWhatIsScrolled) {
  const auto list = make<UIScrollView>(CGRect(0, 50, 300, 250));
  list->setContentSize({300, 2000});
  window->addSubview(list);
  for (int row = 0; row < 40; ++row) {
    // 50.25 points are 100.5 pixels, so every other row begins between two pixels.
    const auto text = make<UILabel>(CGRect(10, row * 50.25, 200, 30));
    text->setText("Row " + std::to_string(row));
    list->addSubview(text);
  }
  const auto button = add({200, 300, 50, 50}, UIColor::red());
  nextFrame();
  // The list shows 250 points, so a step of 300 leaves nothing that could be moved. The offsets
  // are 5, 25, 325, 328, 320, 319 and at last -81, which lies above the content.
  for (const double step : {5., 20., 300., 3., -8., -1., -400.}) {
    list->setContentOffset({0, list->contentOffset().y + step});
    nextFrame();
    // Steps of up to 20 points must paint less than a fifth of the screen; the two long ones may
    // paint more.
    EXPECT_TRUE(painter->paintedShare() < 0.2 || std::abs(step) > 20) << step;
  }
  // The button in front changes in the same frame in which the list below it moves.
  button->setBackgroundColor(UIColor::black());
  list->setContentOffset({0, list->contentOffset().y + 4});
  nextFrame();
}

// There, rounding errors differ between a row that has moved and one that is painted.
TEST_F(ScreenPainterTest, movesWhatIsScrolledAtOtherScales) {
  const auto list = make<UIScrollView>(CGRect(80, 0, 220, 300));
  list->setContentSize({220, 2000});
  window->addSubview(list);
  for (int row = 0; row < 60; ++row) {
    // Each row lies at other fractions of a pixel: at a scale of 1.5, one step is 45.6 pixels down
    // and 0.6 to the right.
    const auto y = row * 30.4;
    const auto symbol = make<UIImageView>(UIImage::systemNamed("square.and.pencil"));
    symbol->setFrame({CGPoint{100 + row * 0.4, y}, symbol->image()->size()});
    list->addSubview(symbol);
    const auto button = make<UIVisualEffectView>(UIBlurEffect::withRadius(5));  // cut by the edge of the list
    // From -12.3 in the first row to -6.4 in the last, so each of them is cut by the left edge.
    button->setFrame({-12.3 + row * 0.1, y, 28, 28});
    list->addSubview(button);
  }
  add({70, 0, 10, 300}, UIColor::black());  // right beside it
  for (const auto scale : {1.25, 1.5, 1.75}) {
    setScale(scale);
    for (int frame = 0; frame < 20; ++frame) {
      // 28 whole pixels per frame at any of the scales, so the rows can be moved without being
      // painted anew.
      list->setContentOffset({0, frame * 28 / scale});
      nextFrame();
    }
  }
}

// Between rows that move nothing else is painted.
TEST_F(ScreenPainterTest, takesTheScrollBarAway) {
  const auto upper = add({0, 0, 300, 100}, UIColor::red()), lower = add({0, 190, 300, 100}, UIColor::red());
  // The bar goes from 110 to 140 and ends at 160 at most. The upper row ends at 105 at most and
  // the lower begins at 190, so the bar is in neither of them, and its old place must still be
  // painted.
  const auto bar = add({290, 110, 5, 20}, UIColor::black());
  for (int frame = 0; frame < 4; ++frame) {
    // The rows go to and fro by 5 points, so that they move in each frame after the first.
    for (const auto& row : {upper, lower}) row->setTransform(CGAffineTransform::translation(0, frame % 2 * 5));
    bar->setTransform(CGAffineTransform::translation(0, frame * 10));
    nextFrame();
  }
}

// One page slides over another, and a sheet with round corners comes up while all behind it darkens.
TEST_F(ScreenPainterTest, movesWhatSlides) {
  // The last of the 12 rows ends at 297.75, so the rows fill a page as high as the screen.
  const auto page = [this](const Ref<UIColor>& color, CGRect frame) {
    const auto page = add(frame, color);
    for (int row = 0; row < 12; ++row) {
      const auto text = make<UILabel>(CGRect(10, row * 25.25, 200, 20));
      text->setText("Row " + std::to_string(row));
      page->addSubview(text);
    }
    return page;
  };
  const auto below = page(UIColor::systemBackground(), {{}, screenSize});
  const auto above = page(UIColor::white(0.9, 1), {{}, screenSize});
  const auto dimming = add({{}, screenSize}, UIColor::white(0, 0.3));
  const auto sheet = page(UIColor::systemBackground(), {0, 40, 300, 260});
  sheet->setClipsToBounds(true);
  sheet->setCornerRadius(10, CGCornerCurve::continuous);
  // Half a point is one pixel at this scale: a thin line that has to move with the round corners.
  sheet->layer()->setBorderWidth(0.5);
  const auto bar = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial));
  bar->setFrame({0, 0, 300, 30});
  // In front of both pages but below the dimming, so the bar stays and blurs while the pages slide
  // under it.
  window->insertSubviewBelow(bar, *dimming);
  // Both start just out of sight: the page 300 to the right, and the sheet at 40 + 260 = 300, the
  // lower edge.
  above->setTransform(CGAffineTransform::translation(300, 0));
  sheet->setTransform(CGAffineTransform::translation(0, 260));
  dimming->setAlpha(0);
  nextFrame();

  // Adds up the shares of 20 frames, so 20 would mean that all was painted each time. The motion
  // takes about 18 of them, and the rest show it at its end.
  const auto shareOf = [&](const std::function<void()>& change) {
    CGFloat share = 0;
    UIView::animate(0.3, change);
    for (int frame = 0; frame < 20; ++frame) {
      nextFrame();
      share += painter->paintedShare();
    }
    return share;
  };
  // The page below goes only 90 points while the one above goes 300, so two parts move by
  // different steps in one frame.
  const auto slide = [&](CGFloat share) {
    below->setTransform(CGAffineTransform::translation(-90 * share, 0));
    above->setTransform(CGAffineTransform::translation(300 * (1 - share), 0));
  };
  // Less than a fifth of what painting each frame as a whole would take, there and back.
  EXPECT_LT(shareOf([&] { slide(1); }), 4);
  EXPECT_LT(shareOf([&] { slide(0); }), 4);
  const auto raise = [&](CGFloat share) {
    dimming->setAlpha(share);
    sheet->setTransform(CGAffineTransform::translation(0, 260 * (1 - share)));
  };
  // Twice as much is allowed here, as the dimming changes the whole screen in each frame.
  EXPECT_LT(shareOf([&] { raise(1); }), 8);
  EXPECT_LT(shareOf([&] { raise(0); }), 8);
}

// A card fades in with what darkens all behind it, and both fade by themselves.
TEST_F(ScreenPainterTest, mixesWhatFadesInWhatFades) {
  const auto text = make<UILabel>(CGRect(10, 10, 200, 20));
  text->setText("Behind all");
  window->addSubview(text);
  // The first frame paints the whole screen, so it is over before the shares are added up.
  nextFrame();
  const auto dimming = add({{}, screenSize}, UIColor::white(0, 0.45));
  // The card lies in the dimming, so their opacities multiply: with both at 0.5, it shows with
  // 0.25.
  const auto card = add({50, 50, 200, 200}, UIColor::systemBackground(), dimming);
  card->setCornerRadius(10);
  card->setClipsToBounds(true);
  const auto bar = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial));
  bar->setFrame({0, 0, 200, 40});
  card->addSubview(bar);
  for (const auto y : {50, 185}) {  // one of them at the round corners, where all behind shines through
    const auto light = add({0, CGFloat(y), 150, 15}, UIColor::rgb(0.2, 0.1, 0), card);
    light->layer()->setCompositingFilter(CAFilter::plusDarker);
  }
  // Fades both at once for about 12 frames, and adds up the shares of 14, so that the end is
  // checked as well.
  const auto show = [&](CGFloat alpha) {
    CGFloat share = 0;
    UIView::animate(0.2, [&] {
      dimming->setAlpha(alpha);
      card->setAlpha(alpha);
    });
    for (int frame = 0; frame < 14; ++frame) {
      nextFrame();
      share += painter->paintedShare();
    }
    return share;
  };
  // Hidden without a frame in between, so the fade begins from a picture that has never shown the
  // card.
  dimming->setAlpha(0);
  card->setAlpha(0);
  // Of 14 whole paintings, fading in may cost less than 3 and fading out less than 2.
  EXPECT_LT(show(1), 3);
  EXPECT_LT(show(0), 2);
}

// On a clear picture letters get other edges, so a row that fades isn't painted on one because of a blur in it.
TEST_F(ScreenPainterTest, mixesLettersBesideABlur) {
  const auto row = add({10, 10, 280, 60}, nullptr);
  const auto text = make<UILabel>(CGRect(60, 10, 200, 30));
  text->setText("The Platform in the Dark");
  row->addSubview(text);
  const auto button = make<UIVisualEffectView>(UIBlurEffect::withRadius(5));
  // Ends at 50 within the row, while the letters begin at 60: blur and text fade together, but
  // don't overlap.
  button->setFrame({10, 10, 40, 40});
  row->addSubview(button);
  row->setAlpha(0);
  nextFrame();
  UIView::animate(0.2, [&] { row->setAlpha(1); });
  for (int frame = 0; frame < 14; ++frame) nextFrame();
}

// A bar blurs all that moves under it, and a picture that fades in takes many frames.
TEST_F(ScreenPainterTest, paintsNothingTwiceForBarsAndFades) {
  // Counts its drawings. A margin of 10 points stays clear, so what lies behind it can be seen
  // there.
  struct Card : UIView {
    int paintings = 0;
    void draw(CGRect) override {
      ++paintings;
      UIGraphicsGetCurrentContext()->fill(bounds().insetBy(10, 10));
    }
  };
  const auto list = make<UIScrollView>(CGRect({}, screenSize));
  list->setContentSize({300, 2000});
  window->addSubview(list);
  const auto still = make<Card>(), fading = make<Card>();
  // The cards begin at 80 and are scrolled by 14 x 6 = 84 points, so both pass under the bar,
  // which is 60 high.
  still->setFrame({10, 80, 130, 130});
  fading->setFrame({150, 80, 130, 130});
  for (const auto& card : {still, fading}) list->addSubview(card);
  const auto bar = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial));
  bar->setFrame({0, 0, 300, 60});
  window->addSubview(bar);
  fading->setAlpha(0);
  nextFrame();
  UIView::animate(0.2, [&] { fading->setAlpha(1); });
  // The first frame may draw them; only what follows is counted.
  still->paintings = fading->paintings = 0;
  for (int frame = 0; frame < 14; ++frame) {
    list->setContentOffset({0, list->contentOffset().y + 6});
    // Only paint, so that the comparison in nextFrame can't add to the counts.
    paint();
  }
  // The still card's pixels are moved, even under the bar. The fading one is drawn once, and each
  // frame is mixed from that.
  EXPECT_EQ(still->paintings, 0);
  EXPECT_EQ(fading->paintings, 1);
  // The frames before weren't compared with a whole painting, so their outcome is checked here.
  nextFrame();
}

TEST_F(ScreenPainterTest, leavesOutWhatIsHidden) {
  // Its count tells whether the painter has got as far as this view, or has left it out.
  struct Spot : UIView {
    int paintings = 0;
    void draw(CGRect) override {
      ++paintings;
      UIGraphicsGetCurrentContext()->fill(bounds());
    }
  };
  const auto hidden = make<Spot>();
  hidden->setFrame({50, 50, 30, 30});
  window->addSubview(hidden);
  const auto sheet = add({20, 20, 200, 200}, UIColor::white());
  // At (60, 60) in the window, so it lies over a part of the spot, which goes from 50 to 80. A
  // change of the button therefore has to be painted where the spot is.
  const auto button = add({40, 40, 60, 60}, UIColor::red(), sheet);
  nextFrame();
  // Tells how many drawings of the spot one change of the button's colour costs.
  const auto paintingsFor = [&](const Ref<UIColor>& color) {
    button->setBackgroundColor(color);
    const auto before = hidden->paintings;
    paint();
    return hidden->paintings - before;
  };
  // The sheet is opaque and hides all below it, so painting can begin with it.
  EXPECT_EQ(paintingsFor(UIColor::black()), 0);
  // The spot has to be drawn anew, but nobody can see it, so no place has changed.
  hidden->setNeedsDisplay();
  EXPECT_THAT(nextFrame(), testing::IsEmpty());
  // As large as the button, so it hides all that the button itself is filled with.
  add(button->bounds(), UIColor::red(), button);
  // Ends with 0, so that it is also checked how a border goes away.
  for (const auto width : {1, 5, 0}) {  // of a border, which lies over what fills the button
    button->layer()->setBorderWidth(width);
    nextFrame();
  }
  // Now the spot shines through the sheet, and has to be drawn, but not more than once.
  sheet->setAlpha(0.5);
  EXPECT_EQ(paintingsFor(UIColor::red()), 1);
  nextFrame();
}

TEST_F(ScreenPainterTest, blursWhatIsOnlyHiddenBesideTheBlur) {
  // 10 points from the left edge of the card that will hide it, near enough for the blur to carry
  // its colour out beside the card.
  const auto text = add({50, 20, 40, 30}, UIColor::red());
  const auto bar = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial));
  bar->setFrame({0, 0, 300, 60});
  window->addSubview(bar);
  add({40, 0, 100, 300}, UIColor::white());  // a card that hides the text, but not all of the bar
  nextFrame();
  // The text itself is hidden, yet the bar beside the card has to change with it.
  text->setBackgroundColor(UIColor::black());
  nextFrame();
}

TEST_F(ScreenPainterTest, followsATintThatIsMadeFromTheOneAbove) {
  const auto bar = add({20, 20, 200, 50}, nullptr), button = add({10, 10, 100, 30}, nullptr, bar);
  // Made from the tint of the bar, so it changes although nothing is set on the button itself.
  button->setTintColor(UIColor::tintColor()->withAlphaComponent(0.5));
  add({5, 5, 20, 20}, UIColor::tintColor(), button);
  nextFrame();
  for (const auto& color : {UIColor::red(), UIColor::black()}) {
    // Only the square two views further down shows the tint, and it has to be painted anew.
    bar->setTintColor(color);
    EXPECT_THAT(nextFrame(), testing::Not(testing::IsEmpty()));
  }
}

// Whatever a person could see change, in any order and several at once.
class RandomScreen {
 public:
  // The same seed gives the same screen and the same changes, so a failure can be repeated.
  RandomScreen(unsigned seed, const Ref<UIWindow>& window) : random_(seed), window_(window) {
    for (int i = 0; i < most; ++i) add();
  }

  void change() {
    // Of 40 numbers, 12 scroll and 6 animate. Those from 18 to 35 change one view, and the last 4
    // only set a text, which does nothing if the view isn't a label.
    const auto kind = below(40);
    if (kind < 12) return scroll();
    if (kind < 18) return animate();
    // Held here by a reference of its own, so the view outlives its removal from the list in
    // replace.
    const auto view = any();
    const auto layer = view->layer();
    switch (kind) {
      case 18:
        return replace(*view);
      case 19:
      case 20:
        return add();
      case 21:
        return view->superview()->bringSubviewToFront(*view);
      case 22:
        return view->superview()->sendSubviewToBack(*view);
      case 23:
        return view->setHidden(!view->isHidden());
      case 24:
        return view->setClipsToBounds(!view->clipsToBounds());
      case 25:
        return view->setCornerRadius(below(3) * 8);
      case 26:
        return layer->setZPosition(below(3));
      case 27:
        return view->setMask(below(2) ? nullptr : mask());
      case 28:
        return layer->setCompositingFilter(below(3) ? std::nullopt : std::optional(CAFilter::plusDarker));
      case 29:
        return view->setOverrideUserInterfaceStyle(below(2) ? UIUserInterfaceStyle::dark : UIUserInterfaceStyle::light);
      case 30:
        return view->setTintColor(color());
      case 31:
      case 32:
        return cast(*layer);
      case 33:
        return layer->setAllowsGroupBlending(below(2));
      case 34:
        return view->setBackgroundColor(color());
      case 35:
        return layer->setBorderWidth(below(2) * 3);
      default:
        if (const auto text = as<UILabel>(view)) text->setText(std::to_string(below(10000)) + " words");
    }
  }

 private:
  // From 0 to bound - 1; the bound must be more than 0.
  int below(int bound) { return int(random_() % unsigned(bound)); }
  // Needs at least one view. The constructor adds some, and replace always ends with a new one if
  // there is room.
  Ref<UIView> any() { return views_[std::size_t(below(int(views_.size())))]; }
  Ref<UIColor> color() {
    const Ref<UIColor> colors[] = {UIColor::systemBackground(), UIColor::red(),       UIColor::tintColor(), nullptr,
                                   UIColor::white(0, 0.4),      UIColor::systemFill()};
    return colors[below(6)];
  }
  CGRect frame() {
    // One frame in four is divided by 1.37, so that it begins and ends between pixels: 100 becomes
    // 72.99.
    const CGFloat fraction = below(4) ? 1 : 1.37;
    // Begins between -40 and 339 and is 20 to 219 long, so some views are cut by an edge of the
    // screen, and some lie below it.
    return {(below(280) - 40) / fraction, (below(380) - 40) / fraction, 20 + below(200) / fraction,
            20 + below(200) / fraction};
  }

  // Often smaller than the view, which is then cut, and with round corners half of the time.
  Ref<UIView> mask() {
    const auto mask = make<UIView>(CGRect(10, 10, 60 + below(100), 60 + below(100)));
    mask->setBackgroundColor(UIColor::black());
    mask->setCornerRadius(below(2) * 20);
    return mask;
  }
  void cast(CALayer& layer) {
    // 0 half of the time, so shadows go away again as well.
    layer.setShadowOpacity(below(2) * 0.3);
    layer.setShadowRadius(1 + below(12));
    layer.setShadowOffset({0, double(below(8))});
    // Made from the size that the layer has now; it doesn't follow when the view gets another
    // frame later.
    layer.setShadowPath(below(2) ? std::optional(CGPath::roundedRect(layer.bounds(), 8)) : std::nullopt);
  }
  // Wraps a layer in a view of its own, so that the other changes can be made to it like to any
  // view. The branches are chosen at compile time, as each kind of layer has its own setters.
  template <class L> Ref<UIView> holding() {
    const auto view = make<UIView>(frame());
    const auto layer = make<L>();
    layer->setFrame(view->bounds());
    if constexpr (std::is_same_v<L, CAGradientLayer>) {
      layer->setColors({UIColor::label(), UIColor::clear()});
    } else if constexpr (std::is_same_v<L, CAShapeLayer>) {
      // Ten points wider than the layer on both sides: it paints beyond its own bounds.
      layer->setPath(CGPath::ellipse(view->bounds().insetBy(-10, 10)));
      layer->setFillColor(UIColor::systemFill());
    } else if constexpr (std::is_same_v<L, CAReplicatorLayer>) {
      layer->setInstanceCount(2);
      // The copy of the dot goes from (35, 45) to (55, 65), which is outside a small view.
      layer->setInstanceTransform(CGAffineTransform::translation(30, 40));
      const auto dot = make<CALayer>();
      dot->setFrame({5, 5, 20, 20});
      dot->setBackgroundColor(UIColor::tintColor());
      layer->addSublayer(dot);
    } else {
      layer->setFilters({CAFilter::averageColor});
    }
    view->layer()->addSublayer(layer);
    return view;
  }
  Ref<UIView> newView() {
    // Two of 14 numbers give a page, two a text and two a list. Only 11 is left for the plain view
    // at the end.
    switch (below(14)) {
      case 12:
      case 13: {
        // Both are as wide as the screen, which is how slide finds them.
        const auto page = make<UIView>(below(3) ? CGRect({}, screenSize) : CGRect(0, 30, 300, 270));
        page->setBackgroundColor(below(2) ? UIColor::systemBackground() : UIColor::white(0.8, 1));
        // Pages with and without clipping: without it, what they hold may stick out while they
        // slide.
        page->setClipsToBounds(below(2));
        return page;
      }
      case 0:
      case 1: {
        const auto text = make<UILabel>(frame());
        text->setText("What Came Before the Beginning, Part " + std::to_string(below(100)));
        text->setNumberOfLines(0);
        return text;
      }
      case 2: {
        const auto image = make<UIImageView>(picture_);
        image->setFrame(frame());
        return image;
      }
      case 3: {
        const auto blur = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial));
        blur->setFrame(frame());
        return blur;
      }
      case 4:
        return holding<CAGradientLayer>();
      case 5:
        return holding<CAShapeLayer>();
      case 6:
        return holding<CAReplicatorLayer>();
      case 7:
        return holding<CABackdropLayer>();
      case 8: {
        const auto wheel = make<UIActivityIndicatorView>(frame());
        wheel->startAnimating();
        return wheel;
      }
      case 9:
      case 10: {
        const auto list = make<UIScrollView>(below(2) ? CGRect({}, screenSize) : frame());
        // Wider than the screen, so that it can be scrolled sideways, too.
        list->setContentSize({600, 2000});
        list->setBackgroundColor(below(2) ? UIColor::systemBackground() : nullptr);
        for (int row = 0; row < 12; ++row) {
          const auto text = make<UILabel>(CGRect(8, row * 40.3, 150, 30));
          text->setText("Row " + std::to_string(row));
          list->addSubview(text);
        }
        return list;
      }
      default: {
        const auto view = make<UIView>(frame());
        view->setBackgroundColor(color());
        return view;
      }
    }
  }
  void add() {
    // Does nothing if the screen is full. Otherwise two of three views go to the window and the
    // third into another view, so that they are nested at random.
    if (views_.size() >= most) return;
    const auto view = newView();
    (views_.empty() || below(3) ? window_ : any())->addSubview(view);
    views_.push_back(view);
  }
  void replace(UIView& view) {
    view.removeFromSuperview();
    // With the view, all that it held has left the window, so those are forgotten as well. More
    // may go than the one that is added.
    std::erase_if(views_, [](const auto& each) { return !each->window(); });
    add();
  }

  void scroll() {
    for (const auto& view : views_)
      if (const auto list = as<UIScrollView>(view); list && below(3) == 0) {
        // One list in three moves, by -25 to 34 points down the page. One in four of them also
        // goes sideways, and one in six goes 0.3 further, to a place between pixels.
        const auto [x, y] = list->contentOffset();
        list->setContentOffset({below(4) ? x : x + below(30), y + below(60) - 25 + (below(6) ? 0 : 0.3)});
      }
  }

  // Moves about half of all views that are as wide as the screen, by -120 to 120 points in steps
  // of 60, and sometimes down as well. Several may thus slide over each other at once.
  void slide() {
    for (const auto& view : views_)
      if (view->bounds().width() == screenSize.width && below(2))
        view->setTransform(CGAffineTransform::translation((below(5) - 2) * 60, below(4) ? 0 : below(200)));
  }

  void animate() {
    const auto view = any();
    // 0.1 seconds are about 6 frames, so motions go on and overlap while later changes are made.
    UIView::animate(0.1, [&] {
      switch (below(7)) {
        case 5:
        case 6:
          return slide();
        case 0:
          // 0, 0.5 or 1: hidden, half clear or opaque.
          return view->setAlpha(below(3) / 2.);
        case 1:
          return view->setFrame(frame());
        case 2:
          return view->setTransform(CGAffineTransform::rotation(below(3) * 0.3));
        case 3:
          return view->setBackgroundColor(color());
        default:
          return view->layer()->fadeWhileAnimating();
      }
    });
  }

  // Limits how much each frame has to paint, as each is also compared with a whole painting.
  static constexpr int most = 24;
  std::mt19937 random_;
  Ref<UIWindow> window_;
  std::vector<Ref<UIView>> views_;
  // A member with its own initial value, so it is ready before the constructor adds the first
  // views. Its colours end half clear, so what lies below shines through.
  Ref<UIImage> picture_ = UIGraphicsImageRenderer({40, 40}, {2, false}).image([] {
    UIGraphicsGetCurrentContext()->drawLinearGradient({{{1, 0, 0}, {0, 0.5, 1, 0.6}}, {}}, {0, 0}, {40, 30});
  });
};

TEST_F(ScreenPainterTest, looksLikeAWholePaintingWhateverChanges) {
  constexpr int screens = 8, frames = 30;
  // The painter stays the same for all seeds, so a new screen also has to replace what the last
  // one has left.
  for (unsigned seed = 1; seed <= screens; ++seed) {
    RandomScreen screen(seed, window);
    for (int frame = 0; frame < frames; ++frame) {
      nextFrame();
      // Ends at the first wrong frame, since those that build on it would fail as well and hide
      // where it began.
      ASSERT_FALSE(HasFailure()) << "in frame " << frame << " of screen " << seed;
      // 0, 1, 2 and 3 changes in turn: after each fourth frame nothing new is set, and only the
      // motions go on.
      for (int i = frame % 4; i > 0; --i) screen.change();
    }
    // Takes away all that the random screen has added, before its views are let go and the next
    // seed begins.
    for (const auto& view : window->subviews()) view->removeFromSuperview();
  }
}

}

}
