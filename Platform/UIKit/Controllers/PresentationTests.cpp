/*
 * Checks what presenting and dismissing does as seen from outside: which controller is shown,
 * which calls it gets and in what order, and when completions run. The LoggedController pages, the
 * card and the completions from `noteDone` write into one shared list, so a single expectation
 * covers the order between them; `takeCalls` hands the list over and leaves it empty. A star at
 * the end of a call marks an animated one. Transitions move on while a test runs the main loop,
 * and a wait of 0.4 seconds outlasts one built-in motion of 0.35.
 */
#include "Platform/UIKit/Controllers/Presentation.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/Testing.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;

// A card with its own presentation controller, whose movement a finger decides.
struct CardDelegate : Object,
                      UIViewControllerTransitioningDelegate,
                      UIViewControllerAnimatedTransitioning,
                      UIViewControllerInteractiveTransitioning {
  class Card : public UIPresentationController {
   public:
    void presentationTransitionWillBegin() override {
      dimming = make<UIView>(containerView()->bounds());
      dimming->setAlpha(0);
      containerView()->addSubview(dimming);
      // Reaches 1 without an animation too, as the finger test checks after an unanimated opening.
      animateAlongsideTransition([this] { dimming->setAlpha(1); });
      log("begins");
    }
    void presentationTransitionDidEnd(bool completed) override { log(completed ? "is open" : "didn't open"); }
    void dismissalTransitionWillBegin() override { log("begins to close"); }
    void dismissalTransitionDidEnd(bool completed) override { log(completed ? "is closed" : "stays"); }
    Ref<UIView> dimming;

   private:
    void log(const std::string& what) const { LoggedController::calls().push_back("card " + what); }
  };

  Ref<UIPresentationController> presentationControllerForPresented(Ref<UIViewController> presented,
                                                                   Ref<UIViewController> presenting,
                                                                   Ref<UIViewController>) override {
    return card = make<Card>(presented, presenting);
  }
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForPresented(Ref<UIViewController>,
                                                                             Ref<UIViewController>,
                                                                             Ref<UIViewController>) override {
    return strong<UIViewControllerAnimatedTransitioning>(this);
  }
  Ref<UIViewControllerAnimatedTransitioning> animationControllerForDismissed(Ref<UIViewController>) override {
    return strong<UIViewControllerAnimatedTransitioning>(this);
  }
  // Since there is an interaction controller for dismissal, an animated one goes to
  // startInteractiveTransition and not to animateTransition.
  Ref<UIViewControllerInteractiveTransitioning> interactionControllerForDismissal(
      Ref<UIViewControllerAnimatedTransitioning>) override {
    return strong<UIViewControllerInteractiveTransitioning>(this);
  }
  double transitionDuration(const UIViewControllerContextTransitioning*) override { return 0.5; }
  // Adds the view and reports the end at once, without using up the 0.5 seconds of
  // transitionDuration.
  void animateTransition(Ref<UIViewControllerContextTransitioning> context) override {
    EXPECT_EQ(context->view(UITransitionContextKey::from), nullptr);  // the presenter stays where it is
    context->containerView()->addSubview(context->view(UITransitionContextKey::to));
    context->completeTransition(true);
  }
  // Just keeps the context. The dismissal then stays under way until the test calls
  // completeTransition on it, as lifting a finger would.
  void startInteractiveTransition(Ref<UIViewControllerContextTransitioning> context) override {
    EXPECT_EQ(context->view(UITransitionContextKey::to), nullptr);
    drag = context;
  }
  Ref<Card> card;
  Ref<UIViewControllerContextTransitioning> drag;
};

class PresentationTest : public testing::Test {
 protected:
  PresentationTest() {
    resetUIKit();
    stack->setViewControllers({page});
    window->setRootViewController(stack);
    window->makeKeyAndVisible();
    RunLoop::main().turn();
    // Drops what the page heard while the window came up, so tests start with an empty list.
    takeCalls();
  }
  ~PresentationTest() override {
    window->setHidden(true);
    resetUIKit();
  }
  // The text is captured by value, because the block may run long after this call has returned.
  Block noteDone(const std::string& what = "done") {
    return [what] { LoggedController::calls().push_back(what); };
  }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UINavigationController> stack = make<UINavigationController>();
  Ref<LoggedController> page = make<LoggedController>("Page"), first = make<LoggedController>("First"),
                        second = make<LoggedController>("Second");
};

TEST_F(PresentationTest, tellsWhoComesAndGoes) {
  // Animated has to come first: that round loads the view, and the other one expects "First will
  // appear" at the very front.
  for (bool isAnimated : {true, false}) {
    SCOPED_TRACE(isAnimated);
    std::string star = isAnimated ? "*" : "";
    page->present(first, isAnimated, noteDone());
    EXPECT_EQ(page->presentedViewController(), first);
    // The page was asked, but the stack around it is the presenter.
    EXPECT_EQ(first->presentingViewController(), stack);
    EXPECT_EQ(first->transitionCoordinator() != nullptr, isAnimated);
    if (isAnimated) {
      EXPECT_THAT(takeCalls(), ElementsAre("First loaded", "First will appear*"));
      RunLoop::main().run(0.4);
    } else {
      // Without animation the whole sequence is already in the list. Its front is taken off here
      // so that the rest fits the expectation shared by both rounds.
      EXPECT_EQ(LoggedController::calls().front(), "First will appear");
      LoggedController::calls().erase(LoggedController::calls().begin());
    }
    EXPECT_THAT(takeCalls(), ElementsAre("First did appear" + star, "done"));
    EXPECT_EQ(page->appearState(), UIAppearState::appeared);

    first->dismiss(isAnimated, noteDone());
    if (isAnimated) {
      EXPECT_THAT(takeCalls(), ElementsAre("First will disappear*"));
      RunLoop::main().run(0.4);
    } else {
      EXPECT_EQ(LoggedController::calls().front(), "First will disappear");
      LoggedController::calls().erase(LoggedController::calls().begin());
    }
    EXPECT_THAT(takeCalls(), ElementsAre("First did disappear" + star, "done"));
    EXPECT_EQ(first->view()->window(), nullptr);
    EXPECT_EQ(first->presentingViewController(), nullptr);
    // Just the stack's view is left, so the container of the presentation is gone.
    EXPECT_EQ(window->subviews().size(), 1u);
  }
}

TEST_F(PresentationTest, closesOnlyTheUpperOneHoweverOftenAsked) {
  page->present(first, false);
  first->present(second, false);
  takeCalls();
  // The second request joins the closing under way. The third asks First, which still shows
  // Second, so it waits for that same closing and leaves First open.
  second->dismiss(true, noteDone("one"));
  second->dismiss(true, noteDone("two"));
  first->dismiss(false, noteDone("three"));
  RunLoop::main().run(1);
  EXPECT_THAT(takeCalls(), ElementsAre("Second will disappear*", "Second did disappear*", "one", "two", "three"));
  EXPECT_EQ(page->presentedViewController(), first);

  first->present(second, true);
  takeCalls();
  // Second is still opening, so the dismissal waits for its "did appear". Then Second goes without
  // animation and only First, the lower one, moves.
  stack->dismiss(true, noteDone());  // with all that lies above
  RunLoop::main().run(1);
  EXPECT_THAT(takeCalls(), ElementsAre("Second did appear*", "Second will disappear", "Second did disappear",
                                       "First will disappear*", "First did disappear*", "done"));
  stack->dismiss(true, noteDone("nothing to do"));
  EXPECT_THAT(takeCalls(), ElementsAre("nothing to do"));
}

TEST_F(PresentationTest, waitsForWhatIsUnderWay) {
  page->present(first, true, noteDone("in"));
  // Refused because First is already there; its completion turns up in neither list below.
  page->present(second, true, noteDone("refused"));
  first->dismiss(true, noteDone("out"));
  takeCalls();
  // Opening ends at 0.35, and the waiting dismissal starts right then; after 0.8 seconds that is
  // over as well.
  RunLoop::main().run(0.4);
  EXPECT_THAT(takeCalls(), ElementsAre("First did appear*", "in", "First will disappear*"));
  RunLoop::main().run(0.4);
  EXPECT_THAT(takeCalls(), ElementsAre("First did disappear*", "out"));

  page->present(first, false);
  // The completion runs when the page is free again, so it may present at once. Closing and
  // opening take 0.7 of the 0.8 seconds.
  first->dismiss(true, [&] {
    EXPECT_EQ(page->presentedViewController(), nullptr);
    page->present(second, true);
  });
  RunLoop::main().run(0.8);
  EXPECT_EQ(page->presentedViewController(), second);
  second->dismiss(true);
  second->present(first, true);  // on its way out: the page does it, when there is room
  EXPECT_EQ(page->presentedViewController(), second);
  RunLoop::main().run(0.8);
  EXPECT_EQ(page->presentedViewController(), first);
  EXPECT_EQ(first->appearState(), UIAppearState::appeared);
}

TEST_F(PresentationTest, letsAFingerCloseItOrThinkAgain) {
  auto delegate = make<CardDelegate>();
  first->setModalPresentationStyle(UIModalPresentationStyle::custom);
  first->setTransitioningDelegate(delegate);
  page->present(first, false);
  EXPECT_THAT(takeCalls(),
              ElementsAre("First loaded", "card begins", "First will appear", "card is open", "First did appear"));
  EXPECT_EQ(delegate->card->dimming->alpha(), 1);

  first->dismiss(true, noteDone("dropped"));
  ASSERT_NE(delegate->drag, nullptr);
  // Kept apart, because the next dismissal puts a new context into the delegate.
  auto drag = delegate->drag;
  // Giving up the closing sends First through "will appear" and "did appear" again, and "dropped"
  // is not called.
  drag->completeTransition(false);
  EXPECT_THAT(takeCalls(), ElementsAre("card begins to close", "First will disappear*", "card stays",
                                       "First will appear*", "First did appear*"));
  EXPECT_EQ(page->presentedViewController(), first);

  first->dismiss(true, noteDone());
  EXPECT_NE(delegate->drag, drag);
  delegate->drag->completeTransition(true);
  EXPECT_THAT(takeCalls(), ElementsAre("card begins to close", "First will disappear*", "card is closed",
                                       "First did disappear*", "done"));
  EXPECT_EQ(window->subviews().size(), 1u);
}

TEST_F(PresentationTest, needsNoWindow) {
  window->setHidden(true);
  auto loose = make<UIViewController>();
  // This controller is in no window, yet the presentation opens and sends the usual calls.
  loose->present(first, true, noteDone());
  RunLoop::main().run(0.4);
  EXPECT_THAT(takeCalls(), ElementsAre("Page will disappear", "Page did disappear", "First loaded",
                                       "First will appear*", "First did appear*", "done"));
  loose->dismiss(false);
  EXPECT_THAT(takeCalls(), ElementsAre("First will disappear", "First did disappear"));
}

TEST_F(PresentationTest, closesWhenItsPresenterMovesToAnotherWindow) {
  page->present(first, false);
  const auto other = make<UIWindow>();
  // Taking the stack over ends the presentation and leaves the first window without a root.
  other->setRootViewController(stack);
  EXPECT_FALSE(page->presentedViewController());
  EXPECT_FALSE(window->rootViewController());
  EXPECT_EQ(stack->view()->window(), other);
}

TEST_F(PresentationTest, goesWithItsPresenter) {
  Weak<UIViewController> shown = first;
  // The completion holds First strongly, so First can expire only if the block is let go as well.
  page->present(first, true, [first = first] {});
  first = nullptr;
  window->setRootViewController(make<UIViewController>());  // in the middle of opening
  EXPECT_EQ(window->subviews().size(), 1u);
  page = nullptr;
  stack = nullptr;
  RunLoop::main().run(1);
  EXPECT_TRUE(shown.expired());
}
}

}
