/*
 * Tests the store's buttons in a visible window: how titles follow the text size, which handlers
 * run, where a round button takes touches and how a fading button covers what lies under it. The
 * fixture provides the window, and its show method places a view there and lays it out at once.
 * Taps and pointer moves go through the shared input dispatcher, so hit testing is part of what is
 * checked.
 */
#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/BarButtonItems.h"
#include "CorvinaStoreUI/Controls/BlurIconButton.h"
#include "CorvinaStoreUI/Controls/FadeInDynamicTypeButton.h"
#include "CorvinaStoreUI/Controls/ImageButton.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

struct ButtonTest : testing::Test {
  ButtonTest() {
    // The tests change settings that outlive a single button, such as the text size and pointer
    // support, so each one begins with a reset.
    resetSystem();
    window->makeKeyAndVisible();
  }
  ~ButtonTest() override { window->setHidden(true); }
  static void setTextSize(UIContentSizeCategory category) {
    UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(category);
  }
  // Can be called again for a view that is already in the window, to give it a new frame.
  void show(const Ref<UIView>& view, CGRect frame) {
    view->setFrame(frame);
    window->addSubview(view);
    // Hit testing and painting need current frames, so layout can't wait for the next pass.
    window->layoutIfNeeded();
  }

  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(ButtonTest, TitlesFollowTheTextSizeOfTheSystem) {
  const auto button = make<DynamicTypeButton>(IdiomSpecificFontUseCase::body());
  // Has no font use case and serves as the counterpart whose size must not change.
  const auto plain = make<DynamicTypeButton>();
  show(button, {0, 0, 100, 40});
  show(plain, {0, 40, 100, 40});
  const auto size = [&] { return button->titleLabel()->font()->pointSize(); };
  const auto usual = size(), usualPlain = plain->titleLabel()->font()->pointSize();
  setTextSize(UIContentSizeCategory::extraExtraExtraLarge);
  EXPECT_GT(size(), usual);
  EXPECT_EQ(plain->titleLabel()->font()->pointSize(), usualPlain);

  button->setTraitOverrides({.preferredContentSizeCategory = UIContentSizeCategory::extraSmall});
  EXPECT_GT(size(), usual);  // the system counts, not what a part of the page says

  button->setFontUseCase({});
  // Read only after the use case is gone, since the check is about later changes of the system's
  // size and not about what clearing does to the font.
  const auto last = size();
  setTextSize(UIContentSizeCategory::large);
  EXPECT_EQ(size(), last);
}

TEST_F(ButtonTest, RunTheLastHandlerOnly) {
  const auto button = make<ImageButton>();
  show(button, {0, 0, 100, 40});
  std::string calls;
  // Added without setHandler, so replacing or clearing the handler has to leave it in place.
  button->addAction(make<UIAction>("", [&](UIAction&) { calls += "other "; }),
                    UIControl::Event::primaryActionTriggered);
  button->setHandler([&](UIView&) { calls += "first "; });
  button->setHandler([&](UIView& tapped) {
    calls += &tapped == button.get() ? "second " : "?";
    button->setHandler({});  // while it runs
  });
  InputDispatcher::shared().tap(button.get());
  InputDispatcher::shared().tap(button.get());
  // The first tap runs the action and then the second handler, which clears itself, so the second
  // tap finds just the action. The first handler was replaced before any tap.
  EXPECT_EQ(calls, "other second other ");

  int taps = 0;
  // The first three items count one tap each; the last has an empty handler and shows that tapping
  // it is allowed.
  for (const auto& item :
       {barButtonItem(UIBarButtonSystemItem::done, [&] { taps++; }), barButtonItem("Title", [&] { taps++; }),
        barButtonItem(Ref<UIImage>(), [&] { taps++; }), barButtonItem(UIBarButtonSystemItem::edit, {})})
    item->tap();
  EXPECT_EQ(taps, 3);
}

TEST_F(ButtonTest, ARoundButtonTakesTouchesOnItsDiscOrInItsMargins) {
  // Needed for the pointer moves further down, and set ahead of init, which installs the hover
  // recognizer.
  Platform::current().supportsPointer = true;
  const auto button = make<BlurIconButton>(UIImage::systemNamed("play.fill"), CGSize{30, 30});
  EXPECT_EQ(button->sizeThatFits({100, 100}), (CGSize{30, 30}));
  EXPECT_EQ(button->sizeThatFits({20, 20}), (CGSize{20, 20}));
  int taps = 0;
  // No handler is set yet, and activation still reports success.
  EXPECT_TRUE(button->accessibilityActivate());
  button->setHandler([&](UIView&) { taps++; });
  show(button, {50, 50, 30, 30});
  auto& input = InputDispatcher::shared();
  // This point is in the square but not on the disc: it lies about 19.8 from the center at (15,
  // 15), and the radius is 15.
  input.tap(button.get(), CGPoint{1, 1});
  EXPECT_EQ(taps, 0);
  input.tap(button.get());
  EXPECT_EQ(taps, 1);
  button->setLayoutMargins({8, 8, 8, 8});
  // 46 is 30 plus a margin of 8 on either side. The disc no longer fills the bounds, so the same
  // corner point now counts as a touch.
  show(button, {50, 50, 46, 46});
  input.tap(button.get(), CGPoint{1, 1});
  EXPECT_EQ(taps, 2);

  // The middle of the button, 50 + 46 / 2 in each direction.
  input.pointerMoved({73, 73});
  EXPECT_TRUE(button->isHovering());
  // Subview 0 is the background, the one view the button adds to itself directly.
  EXPECT_EQ(button->subviews().at(0)->backgroundColor(), Theme::appTintColor());
  input.pointerMoved({200, 73});
  EXPECT_FALSE(button->isHovering());
  show(button, {50, 50, 10, 10});  // smaller than its margins
  // The margins take up 16 of the 10 points, which has to leave an empty disc and not a negative
  // one.
  EXPECT_EQ(button->subviews().at(0)->bounds(), CGRect());
}

TEST_F(ButtonTest, TheTextUnderAMoreButtonFadesOut) {
  constexpr CGFloat width = 300;
  const auto traits = appearancesToPaint();
  for (const auto position :
       {FadeInDynamicTypeButton::FadeInPosition::left, FadeInDynamicTypeButton::FadeInPosition::right}) {
    for (const auto* appearance : {"light", "dark"}) {
      const bool isLeft = position == FadeInDynamicTypeButton::FadeInPosition::left;
      const auto page = make<UIView>(CGRect(0, 0, width, 30));
      window->setTraitOverrides(traits.at(appearance));
      window->setBackgroundColor(Theme::backgroundColor());
      show(page, page->frame());
      // A solid block in place of text gives all uncovered points the same color to compare with.
      const auto text = make<UIView>(page->bounds());
      text->setBackgroundColor(Theme::appTintColor());
      page->addSubview(text);
      const auto button =
          make<FadeInDynamicTypeButton>(IdiomSpecificFontUseCase::paragraph(), Theme::backgroundColor());
      button->setFadeInPosition(position);
      button->setTitle("more", UIControl::State::normal);
      page->addSubview(button);
      // A fade on the left belongs to a button at the right end, from 250 to 300; for the other
      // position the button covers 0 to 50.
      button->setFrame({isLeft ? width - 50 : 0, 0, 50, 30});
      window->layoutIfNeeded();
      const Painting painting("more button, fade " + std::string(isLeft ? "left " : "right ") + appearance,
                              page->bounds().size, [&](CGContext& context) { window->paint(context); });
      // Counts from the end away from the button, so the same distances serve both positions: 10
      // means x = 10 for a left fade and x = 290 for a right one.
      const auto at = [&](CGFloat fromOutside) {
        return painting.color({isLeft ? fromOutside : width - fromOutside, 2});
      };
      // Neither the middle nor the far end may be touched by the fade.
      EXPECT_PRED2(isNear, at(150), at(10));
      // For a left fade these are x = 249.5, just outside the button's edge at 250, and x = 296 on
      // it. Equal colors mean that the fade meets the button without a seam.
      EXPECT_PRED2(isNear, at(width - 50.5), at(width - 4));  // beside the button and on it
      // Rules out that the checks above pass merely because nothing was covered.
      EXPECT_FALSE(isNear(at(150), at(width - 4)));
      // The window is shared by all four passes, so each page has to go before the next one is
      // painted.
      page->removeFromSuperview();
    }
  }
}

}
}
