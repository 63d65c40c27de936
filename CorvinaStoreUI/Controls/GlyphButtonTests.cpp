/*
 * Paints a button in a small window and checks single pixels, and drives pointer, touches and run
 * loop to check hover, fading and pressing. The fixture puts each button at 20, 20 with sides of
 * 28, so its middle is at 34, 34. Colours are those of the light look with a red tint on white:
 * red means the active disc, white a hole.
 */
#include "CorvinaStoreUI/Controls/GlyphButton.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Style = GlyphButtonStyle;
const Glyph downArrow{"arrow.down", 20}, plus{"plus", 20};

struct GlyphButtonTest : testing::Test {
  GlyphButtonTest() {
    // Comes before the window is set up, so that each test starts from the same state.
    resetSystem();
    window->resize({100, 100}, {.userInterfaceStyle = UIUserInterfaceStyle::light, .displayScale = 2});
    window->setTintColor(UIColor::red());
    window->setBackgroundColor(UIColor::white());
    window->makeKeyAndVisible();
  }
  ~GlyphButtonTest() override { window->setHidden(true); }

  Ref<GlyphButton> show(Style style) {
    const auto button = make<GlyphButton>(CGRect(20, 20, 28, 28), downArrow, Glyph::Color(), style);
    window->addSubview(button);
    return button;
  }
  Painting paint() {
    // Frames and mask sizes are set during layout, so painting without it would show old ones.
    window->layoutIfNeeded();
    return Painting("glyph button", {100, 100}, [&](CGContext& context) { window->paint(context); });
  }
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(GlyphButtonTest, cutsItsGlyphUprightOutOfTheActiveDisc) {
  const auto button = show(Style::filledBackground);
  button->setActive(true);
  // Three points below and three above the middle at 34: a glyph cut upside down would swap the
  // two colours.
  const CGPoint head{30, 37}, mirrored{30, 31};  // of the arrow, beside its shaft
  EXPECT_PRED2(isNear, paint().color(head), (CGColor{1, 1, 1}));
  EXPECT_PRED2(isNear, paint().color(mirrored), (CGColor{1, 0, 0}));
  button->setGlyph(plus);
  EXPECT_PRED2(isNear, paint().color(head), (CGColor{1, 0, 0}));
  // Now on the level bar of the plus, which runs through the middle.
  EXPECT_PRED2(isNear, paint().color({30, 34}), (CGColor{1, 1, 1}));
  button->setActive(false);
  // Two points inside the left edge, clear of the glyph, where the platter's own colour shows.
  EXPECT_PRED2(isNear, paint().color({22, 34}), UIColor::secondarySystemBackground()->cgColor());

  button->setStyle(Style::blurryBackground);
  window->layoutIfNeeded();
  // The blur is the first view that init adds.
  const auto blur = button->subviews().front();
  EXPECT_EQ(blur->frame(), button->bounds());
  button->setActive(true);
  window->layoutIfNeeded();
  EXPECT_EQ(blur->frame(), button->bounds().insetBy(2, 2)) << "or a dark rim shows around the disc";
}

TEST_F(GlyphButtonTest, makesRoomForItsBadge) {
  const auto button = show(Style::filledBackground);
  button->setPlatterFillColor(UIColor::black());
  EXPECT_PRED2(isNear, paint().color({40, 42}), (CGColor{0, 0, 0}));
  // The gap is cut for the name alone, and no symbol covers the hole that is to be measured.
  button->setBadgeSymbolName("no such symbol");
  EXPECT_PRED2(isNear, paint().color({40, 42}), (CGColor{1, 1, 1}));
  // In the button's coordinates the gap starts at x 18.5. This point is at 16.5, just left of it,
  // while the one before is at 20.
  EXPECT_PRED2(isNear, paint().color({36.5, 42}), (CGColor{0, 0, 0}));
  button->setActive(true);
  EXPECT_PRED2(isNear, paint().color({40, 42}), (CGColor{1, 1, 1})) << "the badge wins over the glyph";
}

TEST_F(GlyphButtonTest, getsNoDarkerWhenItsStyleChangesUnderThePointer) {
  const auto button = show(Style::filledBackground);
  const CGPoint edge{22, 34};
  const auto before = paint().color(edge);
  const auto point = [&](CGPoint at) { InputDispatcher::shared().pointerMoved(at); };
  // Several rounds, as a shade that was stored and darkened again would drift further with each.
  for (int round = 0; round < 3; ++round) {
    point({34, 34});
    EXPECT_LT(paint().color(edge).red, before.red - 0.1);
    button->setStyle(Style::blurryBackground);
    // The pointer leaves while the style is another one, so the shade has to go although the fill
    // is hidden.
    point({90, 90});
    button->setStyle(Style::filledBackground);
    EXPECT_PRED2(isNear, paint().color(edge), before);
  }
}

TEST_F(GlyphButtonTest, ofSeveralChangesMakesTheLastWhileNothingIsSeen) {
  const auto button = show(Style::default_);
  std::vector<int> made;
  const auto change = [&](int number, const Block& then = {}) {
    button->updateWithFade(GlyphButton::FadeUpdateStyle::rotateAndScale, [&made, number, then] {
      made.push_back(number);
      if (then) then();
    });
  };
  change(1);
  change(2);
  // Starts a fade from within a change, which has to count as a new one and not get lost.
  change(3, [&] { change(4); });
  EXPECT_TRUE(made.empty());
  // Fading out takes 0.2 seconds, so the third change is made by now, and the fourth waits until
  // about 0.4.
  RunLoop::main().run(0.3);
  EXPECT_THAT(made, testing::ElementsAre(3));
  RunLoop::main().run(1);
  EXPECT_THAT(made, testing::ElementsAre(3, 4));
  // The last fade in has to end at full size, opaque and without a rotation left over.
  EXPECT_EQ(button->glyphView()->alpha(), 1);
  EXPECT_EQ(button->glyphView()->transform(), CGAffineTransform());
}

TEST_F(GlyphButtonTest, fadesWhilePressedAndForgetsACancelledTouch) {
  const auto button = show(Style::filledBackground);
  window->layoutIfNeeded();
  InputDispatcher::shared().pressed({34, 34});
  EXPECT_EQ(button->alpha(), 0.5);
  InputDispatcher::shared().cancelled();
  EXPECT_EQ(button->alpha(), 1);
}

}
}
