/*
 * Opens real cards in a window of 1000 by 800 and works them with simulated taps, drags and keys.
 * The main loop runs after each step so that animations and layout can finish before anything is
 * checked. The page under the card is filled by a button that counts its taps, which shows whether
 * something invisible was left lying over it.
 */
#include "CorvinaStoreUI/Controls/Presentation/CardPresentationController.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Configuration = CardConfiguration;
using Context = FlowPresentationContext;

// Sets up the page, its window and the counting button afresh for each test, and offers the steps
// that the tests share.
struct CardPresentationControllerTest : testing::Test {
  CardPresentationControllerTest() {
    resetSystem();
    window->resize({1000, 800}, UITraitCollection::current());
    window->setRootViewController(page);
    window->makeKeyAndVisible();
    const auto button = make<UIButton>(CGRect(0, 0, 1000, 800));
    button->addAction(make<UIAction>("", [this](UIAction&) { ++pageTaps; }), UIControl::Event::touchUpInside);
    page->view()->addSubview(button);
  }
  ~CardPresentationControllerTest() override { window->setHidden(true); }

  Ref<UIViewController> open(const Ref<CardTransitioningDelegate>& delegate, CGSize preferredSize = {},
                             bool isAnimated = true) {
    const auto card = make<UIViewController>();
    card->setPreferredContentSize(preferredSize);
    present(card, delegate, isAnimated);
    return card;
  }
  void present(const Ref<UIViewController>& card, const Ref<CardTransitioningDelegate>& delegate, bool isAnimated) {
    card->setModalPresentationStyle(UIModalPresentationStyle::custom);
    card->setTransitioningDelegate(delegate);
    page->present(card, isAnimated);
    // A second outlasts the 0.25 seconds of the opening fade, so the card is fully there on
    // return.
    RunLoop::main().run(1);
  }
  void close() {
    page->dismiss(false);
    RunLoop::main().run(1);
  }
  void tap(CGPoint at) {
    InputDispatcher::shared().pressed(at);
    InputDispatcher::shared().released(at);
    RunLoop::main().run(1);
  }
  static void pressEscape() {
    InputDispatcher::shared().keyPressed({Key::escape});
    RunLoop::main().run(1);
  }
  // Taps in the corner, where a leftover dimming view or strip would catch it. The count has to
  // rise by exactly one.
  bool isPageFree() {  // nothing lies over it any more
    const auto before = pageTaps;
    tap({5, 5});
    return pageTaps == before + 1;
  }
  Ref<UIViewController> page = make<UIViewController>();
  Ref<UIWindow> window = make<UIWindow>();
  int pageTaps = 0;
};

// Each case gives a configuration, the size the content prefers and the frame that must follow
// from them.
TEST_F(CardPresentationControllerTest, standsWhereItsContentAndSettingsSay) {
  struct Case {
    Configuration configuration{};
    CGSize preferred{};
    CGRect frame{};
  };
  // In the third case the width falls back to 550, as none is preferred. In the fourth, 900 is cut
  // to 800 - 160 = 640, while the fifth stands at the top, without margins, and gets all 800. The
  // last moves the default frame of 225, 175 by 10 and -20.
  const Case cases[] = {
      {{}, {300, 200}, {225, 300, 550, 200}},
      {{.isModal = true}, {300, 200}, {350, 300, 300, 200}},
      {{.isModal = true}, {0, 200}, {225, 300, 550, 200}},
      {{}, {300, 900}, {225, 80, 550, 640}},
      {{.position = Configuration::Position::top}, {300, 900}, {225, 0, 550, 800}},
      {{}, {}, {225, 175, 550, 450}},
      {{.offset = {10, -20}}, {}, {235, 155, 550, 450}},
  };
  for (const auto& each : cases) {
    const auto card = open(make<CardTransitioningDelegate>(each.configuration), each.preferred);
    EXPECT_EQ(card->view()->frame(), each.frame);
    close();
  }
  const auto card = open(make<CardTransitioningDelegate>());
  // A card that is already open follows at once: (800 - 300) / 2 = 250, with its width unchanged.
  card->setPreferredContentSize({100, 300});
  EXPECT_EQ(card->view()->frame(), CGRect(225, 250, 550, 300));
  // Too small on purpose: the width is 390 - 32 = 358, and the height, 120 - 160, must end at 0
  // and not below.
  window->resize({390, 120}, UITraitCollection::current());
  RunLoop::main().run(1);
  EXPECT_EQ(card->view()->frame().minX(), 16);
  EXPECT_EQ(card->view()->frame().size, (CGSize{358, 0}));
}

TEST_F(CardPresentationControllerTest, closesByATapBesideItAPullOrEscapeUnlessItIsModal) {
  const auto card = open(TransitioningDelegateProvider::delegateForContext(Context::presentCard));
  EXPECT_EQ(card->traitCollection().horizontalSizeClass, UIUserInterfaceSizeClass::compact);
  // The middle of the window is on the card, which starts at 225, so only the next tap, at 100, is
  // beside it.
  tap({500, 400});
  EXPECT_EQ(page->presentedViewController(), card);
  tap({100, 400});
  EXPECT_FALSE(page->presentedViewController());
  EXPECT_TRUE(isPageFree());
  open(TransitioningDelegateProvider::delegateForContext(Context::presentCard));
  pressEscape();
  EXPECT_FALSE(page->presentedViewController());
  open(TransitioningDelegateProvider::delegateForContext(Context::presentCard));
  const auto pullDown = [&](CGFloat way) {
    InputDispatcher::shared().drag(window.get(), {500, 300}, {500, 300 + way}, 8);
    RunLoop::main().run(1);
    return page->presentedViewController() == nullptr;
  };
  // The short pull must leave the card open, because the long one that follows uses the same card.
  EXPECT_FALSE(pullDown(20));
  EXPECT_TRUE(pullDown(300));
  EXPECT_TRUE(isPageFree());
  // The second tap, at a height of 5, hits the strip, which does nothing for a modal card. Since
  // none of these steps closes it, close() has to.
  for (const auto context : {Context::presentModalCard, Context::presentSheet}) {
    const auto modal = open(TransitioningDelegateProvider::delegateForContext(context));
    tap({100, 400});
    tap({100, 5});
    pressEscape();
    EXPECT_EQ(page->presentedViewController(), modal);
    close();
  }
  EXPECT_FALSE(TransitioningDelegateProvider::delegateForContext(Context::push));
}

// Disturbs a transition in three ways, and each time the page must answer to taps again
// afterwards.
TEST_F(CardPresentationControllerTest, leavesThePageFreeWhateverComesInBetween) {
  const auto delegate = TransitioningDelegateProvider::delegateForContext(Context::presentCard);
  const auto start = [&] {
    const auto card = make<UIViewController>();
    card->setModalPresentationStyle(UIModalPresentationStyle::custom);
    card->setTransitioningDelegate(delegate);
    page->present(card, true);
    // Less than the 0.25 seconds of the fade, so the card is still opening on return.
    RunLoop::main().run(0.1);
    return card;
  };
  start();  // closed by others while it opens
  page->dismiss(true);
  RunLoop::main().run(1);
  EXPECT_TRUE(isPageFree());

  start();  // a second tap while it closes
  RunLoop::main().run(1);
  // The first tap starts a dismissal of 0.15 seconds; the others follow 0.05 seconds apart and
  // fall into it.
  for (int taps = 0; taps < 3; ++taps) {
    InputDispatcher::shared().pressed({100, 400});
    InputDispatcher::shared().released({100, 400});
    RunLoop::main().run(0.05);
  }
  RunLoop::main().run(1);
  EXPECT_TRUE(isPageFree());

  start();  // turned while it opens
  window->resize({800, 1000}, UITraitCollection::current());
  RunLoop::main().run(1);
  // In the new width of 800 the card spans 125 to 675, so 20 is beside it.
  tap({20, 500});
  EXPECT_TRUE(isPageFree());
}

// A child controller to the right of a sidebar of 320 opens the card, and only its part of the
// page may be dimmed.
TEST_F(CardPresentationControllerTest, staysOverThePageThatAskedForIt) {
  const auto detail = make<UIViewController>();
  page->addChild(detail);
  detail->view()->setFrame({320, 0, 680, 800});
  page->view()->addSubview(detail->view());
  detail->didMove(page);
  const auto card = make<UIViewController>();
  card->setModalPresentationStyle(UIModalPresentationStyle::custom);
  card->setTransitioningDelegate(TransitioningDelegateProvider::delegateForContext(Context::presentCard));
  detail->present(card, true);
  RunLoop::main().run(1);
  // The card's superview is the dimming view, so this compares the dimmed area with the detail.
  EXPECT_EQ(card->view()->superview()->frame(), detail->view()->frame());
  // Set before the window changes, so that the layout which follows already finds the detail in
  // its new place.
  detail->view()->setFrame({0, 0, 390, 800});  // without its sidebar
  window->resize({390, 800}, UITraitCollection::current());
  RunLoop::main().run(1);
  EXPECT_EQ(card->view()->superview()->frame(), detail->view()->frame());
}

TEST_F(CardPresentationControllerTest, goesWithItsPage) {
  // The window keeps the first page as its root, so this new one is held by the fixture alone.
  page = make<UIViewController>();
  // Held weakly, so that the test doesn't keep the card alive itself. It expires only if nothing
  // in the presentation holds on to it in a circle.
  const Weak<UIViewController> card = open(make<CardTransitioningDelegate>());
  page = nullptr;
  RunLoop::main().run(1);
  EXPECT_TRUE(card.expired());
}

TEST_F(CardPresentationControllerTest, canBeShownAgain) {
  const auto delegate = TransitioningDelegateProvider::delegateForContext(Context::presentCard);
  const auto card = open(delegate);
  card->dismiss(true);
  RunLoop::main().run(1);
  // The rim must be gone, or a second showing would add another on top.
  EXPECT_TRUE(card->view()->subviews().empty());
  present(card, delegate, false);
  // The dismissal faded both the card and the dimming view to 0, and a showing without animation
  // has to bring them back to 1.
  EXPECT_EQ(card->view()->alpha(), 1);
  EXPECT_EQ(card->view()->superview()->alpha(), 1);
}

TEST_F(CardPresentationControllerTest, looksLikeACard) {
  const auto show = [](const Ref<UIWindow>& window) {
    const auto under = make<UIViewController>();
    window->setRootViewController(under);
    window->makeKeyAndVisible();
    const auto card = make<UIViewController>();
    card->view()->setBackgroundColor(UIColor::systemBackground());
    card->setModalPresentationStyle(UIModalPresentationStyle::custom);
    card->setTransitioningDelegate(TransitioningDelegateProvider::delegateForContext(Context::presentCard));
    under->present(card, true);
  };
  showInEachForm("card", show, [](const Ref<UIWindow>& window, const std::string& form) {
    SCOPED_TRACE(form);
    const auto card = window->rootViewController()->presentedViewController();
    ASSERT_TRUE(card);
    const auto frame = card->view()->convertTo(card->view()->bounds(), window.get());
    // Cutting the frame to the window must change nothing, so the card lies wholly inside it.
    EXPECT_EQ(frame.intersection(window->bounds()), frame);
  });
}

}
}
