/*
 * Drives a navigation controller in a window and compares the calls its pages get, their geometry
 * and the bar's look with what is expected. Pages log their calls, and takeCalls() returns and
 * empties the log; a star marks an animated call. Running the main run loop gives animations their
 * time, so a slide of 0.35 seconds is half done or finished depending on how long a test runs it.
 * Page also holds blocks through which a test changes the stack in the middle of a callback.
 */
#include "Platform/UIKit/Controllers/UINavigationController.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIFont.h"
#include "Platform/UIKit/Controllers/Testing.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationBarPalette.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controllers/UIViewControllerTransitioning.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIRefreshControl.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;
using testing::IsEmpty;
using Pages = std::vector<Ref<UIViewController>>;

// A hidden or fully transparent view ends the search for its whole subtree, so a label counts once
// per visible copy. The comparison adds 1 or 0.
int timesSeen(const std::string& text, const UIView& in) {
  if (in.isHidden() || in.alpha() == 0) return 0;
  auto label = dynamic_cast<const UILabel*>(&in);
  int times = label && label->text() == text;
  for (auto& view : in.subviews()) times += timesSeen(text, *view);
  return times;
}

// A page with a tall scroll view that checks in its callbacks what must hold at that moment: a
// full size and, if animated, a coordinator before it appears, no coordinator once it has
// appeared, a window while it is about to disappear, and a parent until it has disappeared. A
// block given to it runs once.
class Page : public LoggedController {
 public:
  void viewDidLoad() override {
    LoggedController::viewDidLoad();
    scrollView->setContentSize({100, 3000});
    scrollView->setFrame(view()->bounds());
    scrollView->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
    view()->addSubview(scrollView);
  }
  void viewWillAppear(bool animated) override {
    LoggedController::viewWillAppear(animated);
    EXPECT_EQ(view()->bounds().size, CGSize(390, 844));
    EXPECT_TRUE(transitionCoordinator() || !animated);
    // The block is taken out before it runs, so it doesn't run again when it causes the page to
    // appear once more.
    if (auto then = std::exchange(whileAppearing, nullptr)) then();
  }
  void viewDidAppear(bool animated) override {
    LoggedController::viewDidAppear(animated);
    EXPECT_EQ(transitionCoordinator(), nullptr);
    if (auto then = std::exchange(afterAppearing, nullptr)) then();
  }
  void viewWillDisappear(bool animated) override {
    LoggedController::viewWillDisappear(animated);
    EXPECT_TRUE(nearest<UIWindow>(*this));
  }
  void viewDidDisappear(bool animated) override {
    LoggedController::viewDidDisappear(animated);
    EXPECT_TRUE(parent());
  }
  void willMove(Ref<UIViewController> parent) override {
    LoggedController::willMove(parent);
    EXPECT_TRUE(parent || navigationController());
  }
  void viewDidLayoutSubviews() override {
    if (auto then = std::exchange(afterFirstLayout, nullptr)) then();
  }

  Block whileAppearing, afterAppearing, afterFirstLayout;
  Ref<UIScrollView> scrollView = make<UIScrollView>();
};

class UINavigationControllerTest : public testing::Test {
 protected:
  UINavigationControllerTest() {
    resetUIKit();
    // The first page is set before the window shows the stack; then its first calls are thrown
    // away, so a test starts with A on screen and an empty log.
    stack->setViewControllers({a});
    window->setRootViewController(stack);
    window->makeKeyAndVisible();
    RunLoop::main().turn();
    takeCalls();
  }
  ~UINavigationControllerTest() override {
    window->setHidden(true);
    resetUIKit();
  }
  CGFloat topInset(const Ref<Page>& page) { return page->view()->safeAreaInsets().top; }

  Ref<UIWindow> window = make<UIWindow>();
  Ref<UINavigationController> stack = make<UINavigationController>();
  Ref<Page> a = make<Page>("A"), b = make<Page>("B"), c = make<Page>("C");
};

// The calls that announce a change come before push or pop returns, the closing ones when the
// slide is over, after 0.35 of the 0.5 seconds that are run. The move in or out comes last, after
// both pages have changed their state. At the first page a pop returns null and calls nobody.
TEST_F(UINavigationControllerTest, tellsEverybodyInOrder) {
  const std::vector<std::string> afterPush = {"A did disappear*", "B did appear*", "B did move in"},
                                 afterPop = {"B did disappear*", "A did appear*", "B did move out"};
  stack->pushViewController(b, true);
  EXPECT_THAT(takeCalls(), ElementsAre("B will move in", "B loaded", "A will disappear*", "B will appear*"));
  RunLoop::main().run(0.5);
  EXPECT_EQ(takeCalls(), afterPush);

  EXPECT_EQ(stack->popViewController(true), b);
  EXPECT_THAT(takeCalls(), ElementsAre("B will move out", "B will disappear*", "A will appear*"));
  RunLoop::main().run(0.5);
  EXPECT_EQ(takeCalls(), afterPop);
  EXPECT_EQ(stack->popViewController(true), nullptr);
  EXPECT_THAT(takeCalls(), IsEmpty());

  stack->pushViewController(b, false);
  EXPECT_EQ(b->appearState(), UIAppearState::appeared) << "an unanimated change is over when the call returns";
  EXPECT_EQ(takeCalls().back(), "B did move in");
}

// The second push first finishes the running one, hence B's closing calls before C's first. Going
// back from C to A, B isn't shown and gets just the moving calls, while the result lists the
// popped pages from lower to upper.
TEST_F(UINavigationControllerTest, endsOneChangeBeforeTheNext) {
  stack->pushViewController(b, true);
  stack->pushViewController(c, true);
  EXPECT_THAT(takeCalls(), ElementsAre("B will move in", "B loaded", "A will disappear*", "B will appear*",
                                       "A did disappear*", "B did appear*", "B did move in", "C will move in",
                                       "C loaded", "B will disappear*", "C will appear*"));
  RunLoop::main().run(0.5);
  EXPECT_THAT(takeCalls(), ElementsAre("B did disappear*", "C did appear*", "C did move in"));
  EXPECT_THAT(stack->popToRootViewController(false), ElementsAre(b, c));
  EXPECT_THAT(takeCalls(), ElementsAre("B will move out", "C will move out", "C will disappear", "A will appear",
                                       "C did disappear", "A did appear", "B did move out", "C did move out"));
}

TEST_F(UINavigationControllerTest, aSwipeFromTheEdgeLeadsBackUnlessItIsGivenUp) {
  auto& input = InputDispatcher::shared();
  // One second for the whole way, in ten moves; the caller decides when and where the finger is
  // lifted.
  auto swipe = [&](CGFloat from, CGFloat to) {  // slowly; the finger stays down
    input.pressed({from, 400});
    for (int step = 1; step <= 10; step++) {
      RunLoop::main().run(0.1);
      input.pointerMoved({from + (to - from) * step / 10, 400});
    }
  };
  for (bool isMirrored : {false, true}) {
    auto traits = window->traitCollection();
    if (isMirrored) traits.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
    window->resize(window->bounds().size, traits);
    stack->setViewControllers({a, b, c});
    takeCalls();
    // Mirrors a place for right to left: in a window 390 wide the last column is 389, so 3 from
    // the leading edge becomes 386 and a way of +100 becomes -100.
    auto x = [&](CGFloat fromLeading) { return isMirrored ? 389 - fromLeading : fromLeading; };
    swipe(x(3), x(103));
    EXPECT_NEAR(c->view()->convertTo(CGPoint(), nullptr).x, x(100) - x(0), 12);
    const auto items = stack->navigationBar()->backButton()->superview()->superview();
    // After 100 of 390 points about a quarter of the way is gone, and 1 - 100 / 390 is roughly
    // 0.74.
    EXPECT_NEAR(items->alpha(), 0.75, 0.05) << "they leave with their page";
    input.released({x(103), 400});
    RunLoop::main().run(1);
    EXPECT_EQ(c->view()->convertTo(CGPoint(), nullptr).x, 0);
    EXPECT_EQ(c->view()->superview()->subviews().size(), 1u);
    EXPECT_EQ(items->alpha(), 1);
    swipe(x(200), x(380));
    input.released({x(380), 400});
    // This one goes far enough, but the last move is 100 points back within 0.02 seconds, which
    // counts more than the distance. None of the attempts so far may reach the pages' callbacks.
    swipe(x(3), x(250));
    RunLoop::main().run(0.02);
    input.released({x(150), 400});  // thrown back
    RunLoop::main().run(1);
    EXPECT_THAT(takeCalls(), IsEmpty());

    swipe(x(3), x(303));
    input.released({x(303), 400});
    RunLoop::main().run(1);
    EXPECT_THAT(stack->viewControllers(), ElementsAre(a, b));
    EXPECT_EQ(b->view()->superview()->subviews().size(), 1u);
    EXPECT_EQ(items->alpha(), 1);

    // The stack is replaced while the finger is still down. The new pages win, and lifting the
    // finger must not take another one away, neither from an empty stack nor from two pages.
    for (const auto& pages : {Pages{}, Pages{a, c}}) {  // meanwhile
      stack->setViewControllers({a, b});
      swipe(x(3), x(303));
      stack->setViewControllers(pages);
      input.released({x(303), 400});
      RunLoop::main().run(1);
      EXPECT_EQ(stack->viewControllers(), pages);
    }
    EXPECT_EQ(c->view()->convertTo(CGPoint(), nullptr).x, 0);
    EXPECT_EQ(c->view()->superview()->subviews().size(), 1u);
  }
}

TEST_F(UINavigationControllerTest, aSwipeBackClosesATipOnItsWay) {
  stack->pushViewController(b, false);
  const auto tip = make<UIViewController>();
  tip->setModalPresentationStyle(UIModalPresentationStyle::popover);
  tip->popoverPresentationController()->setPassesTouches(true);
  tip->popoverPresentationController()->setSourceView(b->view());
  tip->popoverPresentationController()->setSourceRect(CGRect(200, 100, 0, 0));
  b->present(tip, true);
  RunLoop::main().run(1);
  InputDispatcher::shared().drag(window.get(), {3, 400}, {303, 400}, 8);
  RunLoop::main().run(1);
  EXPECT_THAT(stack->viewControllers(), ElementsAre(a));
  EXPECT_FALSE(b->presentedViewController());
}

// A push from viewWillAppear comes while the slot is starting. It is put off but done before the
// outer push returns, so the stack has three pages at once. The second half pushes from
// viewDidAppear at the end of a pop, and C must still have lost its parent in the end.
TEST_F(UINavigationControllerTest, allowsTheNextChangeInsideAnyCallback) {
  b->whileAppearing = [&] { stack->pushViewController(c, true); };
  stack->pushViewController(b, true);
  EXPECT_THAT(stack->viewControllers(), ElementsAre(a, b, c));
  RunLoop::main().run(0.5);
  EXPECT_EQ(c->appearState(), UIAppearState::appeared);
  EXPECT_EQ(b->appearState(), UIAppearState::disappeared);

  a->afterAppearing = [&] { stack->pushViewController(b, true); };
  stack->popToRootViewController(true);
  RunLoop::main().run(1);
  EXPECT_THAT(stack->viewControllers(), ElementsAre(a, b));
  EXPECT_EQ(b->appearState(), UIAppearState::appeared);
  EXPECT_EQ(c->parent(), nullptr);
}

// Hiding the window ends the slide with its animated calls, and then B goes away without
// animation. A push out of sight gives just the two moving calls; C's view is loaded when the
// window is shown again.
TEST_F(UINavigationControllerTest, endsAChangeWhenItGoesOutOfSight) {
  stack->pushViewController(b, true);
  takeCalls();
  window->setHidden(true);
  EXPECT_THAT(takeCalls(),
              ElementsAre("A did disappear*", "B did appear*", "B did move in", "B will disappear", "B did disappear"));
  stack->pushViewController(c, true);
  EXPECT_THAT(takeCalls(), ElementsAre("C will move in", "C did move in"));
  window->setHidden(false);
  RunLoop::main().turn();
  EXPECT_THAT(takeCalls(), ElementsAre("C loaded", "C will appear", "C did appear"));
}

// The other stack isn't shown, so its pages are moved in but not loaded. Giving B to the visible
// stack must take it out of the other, since a page has one parent; C is not loaded by that.
TEST_F(UINavigationControllerTest, takesPagesFromOtherStacks) {
  auto hidden = make<UINavigationController>();
  hidden->setViewControllers({c, b});
  EXPECT_THAT(takeCalls(), ElementsAre("C will move in", "B will move in", "C did move in", "B did move in"));
  stack->setViewControllers({a, b});
  EXPECT_THAT(hidden->viewControllers(), ElementsAre(c));
  EXPECT_EQ(b->navigationController(), stack);
  EXPECT_THAT(takeCalls(), testing::AllOf(testing::Contains("B did appear").Times(1), testing::Contains("B loaded"),
                                          testing::Not(testing::Contains("C loaded"))));
  stack->setViewControllers({});
  EXPECT_EQ(b->appearState(), UIAppearState::disappeared);
  EXPECT_EQ(stack->navigationBar()->topItem(), nullptr);
}

// The bar is 44 points plus 52 for the large title. Scrolled by 30 it is 66, by 500 just 44, while
// the page's inset stays 96. Each page has its own distance, so B starts with the full 96 and A
// comes back to 44.
TEST_F(UINavigationControllerTest, keepsThePagesInsetWhileTheLargeTitleShrinks) {
  stack->navigationBar()->setPrefersLargeTitles(true);
  window->layoutIfNeeded();
  EXPECT_EQ(topInset(a), 96);
  EXPECT_EQ(a->scrollView->contentOffset().y, -96);
  a->scrollView->setContentOffset({0, -96 + 30});
  window->layoutIfNeeded();
  EXPECT_EQ(stack->navigationBar()->frame().height(), 66);
  EXPECT_EQ(topInset(a), 96);
  a->scrollView->setContentOffset({0, 500});
  EXPECT_EQ(stack->navigationBar()->frame().height(), 44);

  stack->pushViewController(b, false);
  EXPECT_EQ(stack->navigationBar()->frame().height(), 96);
  stack->popViewController(false);
  EXPECT_EQ(stack->navigationBar()->frame().height(), 44) << "the page below is where it was";

  a->setTitle("Episodes");
  b->navigationItem()->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
  stack->pushViewController(b, true);
  RunLoop::main().run(1);
  stack->popViewController(true);
  RunLoop::main().run(1);
  EXPECT_EQ(timesSeen("Episodes", *stack->navigationBar()), 1);
}

TEST_F(UINavigationControllerTest, aLargeTitleKeepsToItsPage) {
  stack->navigationBar()->setPrefersLargeTitles(true);
  b->navigationItem()->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
  a->setTitle("Episodes");
  window->layoutIfNeeded();
  const std::function<Ref<UIView>(const UIView&)> largeTitle = [&](const UIView& in) {
    Ref<UIView> found;
    for (const auto& view : in.subviews()) {
      const auto label = as<UILabel>(view);
      const bool isLarge = label && label->text() == "Episodes" && label->font()->pointSize() > 30;
      if (!found) found = isLarge ? view : largeTitle(*view);
    }
    return found;
  };
  const auto title = largeTitle(*stack->navigationBar());
  ASSERT_TRUE(title);
  for (const bool isRightToLeft : {false, true}) {
    auto traits = window->traitCollection();
    if (isRightToLeft) traits.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
    window->resize(window->bounds().size, traits);
    stack->pushViewController(b, true);
    RunLoop::main().run(1);
    stack->popViewController(true);
    const auto atRest = title->frame().minX();
    int frames = 0;
    // Walks through the pop frame by frame, reading presentation layers, because the views' own
    // frames already have the final values.
    for (; b->view()->window(); frames++) {
      const auto leaving = b->view()->layer()->presentation()->frame();
      const auto seen = title->superview()->layer()->presentation();
      if (isRightToLeft) {
        EXPECT_GE(seen->frame().minX(), leaving.maxX() - 1);
      } else {
        EXPECT_LE(seen->frame().maxX(), leaving.minX() + 1);
      }
      // The title itself must not move on screen while the view around it is cut. Its place in
      // that view, minus the origin of the view's bounds, plus the view's own place, gives the
      // place in the bar.
      EXPECT_NEAR(title->layer()->presentation()->frame().minX() - seen->bounds().minX() + seen->frame().minX(), atRest,
                  1e-3);
      RunLoop::main().run(1 / 60.0);
    }
    // Guards against a loop that ends at once and checks nothing; 0.35 seconds at 60 frames a
    // second make about 21.
    EXPECT_GT(frames, 10);
    EXPECT_EQ(title->superview()->frame().width(), window->bounds().width());
  }
}

// Covered, A is neither on top nor leaving, so the controller gives it no inset for the bar.
// Layouts with other content heights in that state must not lose the place at the top, which is
// measured from the inset and not from 0.
TEST_F(UINavigationControllerTest, aCoveredPageStaysAtItsTop) {
  const auto fromTop = [&] { return a->scrollView->contentOffset().y + a->scrollView->adjustedContentInset().top; };
  ASSERT_GT(a->scrollView->adjustedContentInset().top, 0);
  ASSERT_EQ(fromTop(), 0);
  stack->pushViewController(b, false);
  RunLoop::main().turn();
  for (const auto height : {2000, 3000}) {  // its content changes
    a->scrollView->setContentSize({100, CGFloat(height)});
    a->view()->setNeedsLayout();
    a->view()->layoutIfNeeded();
  }
  stack->popViewController(false);
  RunLoop::main().turn();
  EXPECT_EQ(fromTop(), 0);
}

// The covered page is laid out by hand under larger text and again after the window has gone back.
// When it returns, its text must have heard of the last size, or it would keep measurements for a
// size that no longer holds.
TEST_F(UINavigationControllerTest, aCoveredPageForgetsTraitsThatHaveEnded) {
  struct Text : UIView {  // as texts that are measured for their size
    UIContentSizeCategory told{};
    void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override {
      UIView::traitCollectionDidChange(previous);
      told = traitCollection().preferredContentSizeCategory;
    }
  };
  const auto text = make<Text>();
  a->view()->addSubview(text);
  const auto use = [&](UIContentSizeCategory category) {
    auto traits = window->traitCollection();
    traits.preferredContentSizeCategory = category;
    window->resize(window->bounds().size, traits);
    a->view()->setNeedsLayout();
    a->view()->layoutIfNeeded();
  };
  using enum UIContentSizeCategory;
  use(large);
  stack->pushViewController(b, false);
  use(extraExtraLarge);
  EXPECT_EQ(text->told, extraExtraLarge);
  use(large);
  stack->popViewController(false);
  EXPECT_EQ(text->told, large);
}

// The final values are there at once: 44 + 56 = 100 for the bar and -100 for the page. Halfway
// through, both presentations must agree to 0.01, or bar and content would drift apart on the way.
TEST_F(UINavigationControllerTest, movesBarAndPageTogetherWithThePalette) {
  auto palette = make<UINavigationBarPalette>(make<UIView>());
  a->navigationItem()->setBottomPalette(palette);
  window->layoutIfNeeded();
  UIView::animate(0.4, [&] { palette->setPreferredHeight(56); });
  EXPECT_EQ(stack->navigationBar()->frame().height(), 100);
  EXPECT_EQ(a->scrollView->contentOffset().y, -100);
  RunLoop::main().run(0.2);
  auto shown = [](const Ref<UIView>& view) { return view->layer()->presentation()->bounds(); };
  auto height = shown(stack->navigationBar()).height();
  EXPECT_GT(height, 44);
  EXPECT_LT(height, 100);
  EXPECT_NEAR(shown(a->scrollView).minY(), -height, 0.01);
}

TEST_F(UINavigationControllerTest, aBackgroundComesAndGoesWithItsPage) {
  stack->navigationBar()->setPrefersLargeTitles(true);
  b->navigationItem()->setLargeTitleDisplayMode(UILargeTitleDisplayMode::never);
  b->navigationItem()->setManualScrollEdgeAppearanceEnabled(true);  // without one
  a->scrollView->setContentOffset({0, 500});
  RunLoop::main().run(1);
  const auto background = stack->navigationBar()->subviews().front();
  const auto onScreen = [](const Ref<UIView>& view) { return view->layer()->presentation()->frame(); };
  // During the slide the background isn't faded; it stays opaque and its right edge follows the
  // left edge of B, the upper page. Three looks 0.08 seconds apart fall within the 0.35 seconds.
  // Afterwards it has its full width again.
  const auto expectBesideUpperPage = [&] {
    for (int i = 0; i < 3; i++) {
      RunLoop::main().run(0.08);
      EXPECT_EQ(background->layer()->presentation()->opacity(), 1);
      EXPECT_GT(onScreen(b->view()).minX(), 0);
      EXPECT_NEAR(onScreen(background).maxX(), onScreen(b->view()).minX(), 1);
      EXPECT_EQ(onScreen(stack->navigationBar()).height(), 44) << "no large title";
    }
    RunLoop::main().run(1);
    EXPECT_EQ(background->frame().width(), 390);
  };
  stack->pushViewController(b, true);
  expectBesideUpperPage();
  EXPECT_EQ(background->alpha(), 0);
  auto& input = InputDispatcher::shared();
  input.pressed({3, 400});
  for (const CGFloat x : {20, 60, 100}) {
    RunLoop::main().run(0.1);
    input.pointerMoved({x, 400});
    EXPECT_EQ(background->alpha(), 1);
    EXPECT_EQ(background->frame().maxX(), b->view()->transform().tx);
  }
  // The pause takes the speed out of the swipe, and 100 of 390 points are too few, so B stays and
  // the background is gone again.
  RunLoop::main().run(0.5);
  input.released({100, 400});  // too early
  RunLoop::main().run(1);
  EXPECT_EQ(background->alpha(), 0);
  stack->popViewController(true);
  expectBesideUpperPage();
  EXPECT_EQ(background->alpha(), 1);
}

// The bar turns its title opaque in pushItem(), and the page makes it transparent in its first
// layout. The page's value survives if the bar gets its items before the page is laid out, which
// is the order in showTop().
TEST_F(UINavigationControllerTest, keepsWhatAPageDoesToTheBarInItsFirstLayout) {
  struct Bar : UINavigationBar {
    void pushItem(Ref<UINavigationItem> item, bool animated) override {
      setTitleOpacity(1);
      UINavigationBar::pushItem(item, animated);
    }
  };
  auto bar = make<Bar>();
  auto fading = make<UINavigationController>(bar);
  fading->setViewControllers({a});
  window->setRootViewController(fading);
  b->afterFirstLayout = [&] { bar->setTitleOpacity(0); };
  fading->pushViewController(b, true);
  EXPECT_EQ(bar->titleOpacity(), 0);
  RunLoop::main().run(0.5);
  EXPECT_EQ(bar->titleOpacity(), 0);
}

// The sheet has to get the first Escape and the search the second. The search ends with an empty
// text, whether or not its field still has the focus.
TEST_F(UINavigationControllerTest, endsASearchByTheEscapeKeyButNotUnderASheet) {
  auto search = make<UISearchController>();
  a->navigationItem()->setSearchController(search);
  auto escape = [] {
    InputDispatcher::shared().keyPressed({Key::escape});
    RunLoop::main().run(1);
  };
  for (bool isTyping : {true, false}) {
    search->setActive(true);
    search->searchBar()->setText("night");
    if (!isTyping) search->searchBar()->searchTextField()->resignFirstResponder();
    stack->present(make<UIViewController>(), false);
    escape();
    EXPECT_EQ(stack->presentedViewController(), nullptr);
    EXPECT_TRUE(search->isActive());
    escape();
    EXPECT_FALSE(search->isActive());
    EXPECT_EQ(search->searchBar()->text(), "");
  }
}

TEST_F(UINavigationControllerTest, goesBackByKeys) {
  const auto press = [](const KeyPress& key) {
    InputDispatcher::shared().keyPressed(key);
    RunLoop::main().run(1);
  };
  for (const auto& key : {KeyPress{Key::left, "", KeyModifiers::alternate}, {Key::text, "[", KeyModifiers::command}}) {
    stack->setViewControllers({a, b}, false);
    press(key);
    EXPECT_EQ(stack->topViewController(), a);
    press(key);
    EXPECT_EQ(stack->topViewController(), a);

    stack->setViewControllers({a, b}, false);
    const auto field = make<UITextField>(CGRect(0, 0, 100, 40));
    b->view()->addSubview(field);
    field->becomeFirstResponder();
    press(key);
    EXPECT_EQ(stack->topViewController(), a) << "also while somebody types";
  }
  // A tip that passes touches is closed on the way back; a popover that doesn't leaves the
  // controller without key commands, so both B and the popover stay.
  for (const bool isTip : {true, false}) {
    stack->setViewControllers({a, b}, false);
    const auto popover = make<UIViewController>();
    popover->setModalPresentationStyle(UIModalPresentationStyle::popover);
    popover->popoverPresentationController()->setSourceView(b->view());
    popover->popoverPresentationController()->setPassesTouches(isTip);
    b->present(popover, false);
    press({Key::left, "", KeyModifiers::alternate});
    EXPECT_EQ(stack->topViewController(), isTip ? a : b);
    EXPECT_EQ(stack->presentedViewController(), isTip ? nullptr : popover);
    b->dismiss(false);
  }
}

TEST_F(UINavigationControllerTest, letsADelegateMoveThePages) {
  // Serves as delegate and as animator at once. It just keeps the context and doesn't complete the
  // transition, so the change stays open until something else ends it.
  struct Animator : Object, UIViewControllerAnimatedTransitioning, UINavigationControllerDelegate {
    double transitionDuration(const UIViewControllerContextTransitioning*) override { return 1; }
    void animateTransition(Ref<UIViewControllerContextTransitioning> context) override { this->context = context; }
    void navigationControllerWillShow(UINavigationController&, UIViewController&, bool) override {
      LoggedController::calls().push_back("will show");
    }
    Ref<UIViewControllerAnimatedTransitioning> navigationControllerAnimationControllerFor(
        UINavigationController&, UINavigationControllerOperation, Ref<UIViewController>,
        Ref<UIViewController>) override {
      LoggedController::calls().push_back("animator");
      return strong<UIViewControllerAnimatedTransitioning>(this);
    }
    Ref<UIViewControllerContextTransitioning> context;
  };
  auto animator = make<Animator>();
  stack->setDelegate(weak<UINavigationControllerDelegate>(animator.get()));
  stack->pushViewController(b, true);
  EXPECT_THAT(takeCalls(), ElementsAre("B will move in", "will show", "B loaded", "A will disappear*", "B will appear*",
                                       "animator"));
  auto context = animator->context;
  EXPECT_EQ(context->viewController(UITransitionContextKey::from), a);
  EXPECT_EQ(context->finalFrame(*b), CGRect(0, 0, 390, 844));
  int ends = 0;
  b->transitionCoordinator()->animate([] {}, [&] { ++ends; });
  // The pop finishes the open push: the coordinator's completion runs once and the container is
  // gone. The animator's own late completion then has no effect.
  stack->popViewController(false);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(context->containerView(), nullptr);
  takeCalls();
  context->completeTransition(true);
  EXPECT_THAT(takeCalls(), IsEmpty()) << "too late";
}

TEST_F(UINavigationControllerTest, aSecondTapDoesNotReachThePageThatSlidesIn) {
  const auto link = make<UIControl>(CGRect(0, 200, 390, 100));
  link->addAction(make<UIAction>("", [this](UIAction&) { stack->pushViewController(b, true); }),
                  UIControl::Event::touchUpInside);
  a->view()->addSubview(link);
  const auto other = make<UIControl>(CGRect(0, 200, 390, 100));
  other->addAction(make<UIAction>("", [this](UIAction&) { stack->pushViewController(c, true); }),
                   UIControl::Event::touchUpInside);
  b->view()->addSubview(other);
  auto& input = InputDispatcher::shared();
  // Two taps 0.15 seconds apart, so the second falls into the slide of 0.35 seconds. Both controls
  // cover the same place, and a second tap that got through would push C as well. At {20, 20} it
  // is the back button, which must pop one page and not two.
  const auto tapTwice = [&](CGPoint at) {
    for (int times = 0; times < 2; times++) {
      input.pressed(at);
      input.released(at);
      RunLoop::main().run(0.15);
    }
    RunLoop::main().run(1);
  };
  tapTwice({200, 250});
  EXPECT_THAT(stack->viewControllers(), ElementsAre(a, b));
  tapTwice({200, 250});
  EXPECT_THAT(stack->viewControllers(), ElementsAre(a, b, c));
  tapTwice({20, 20});
  EXPECT_THAT(stack->viewControllers(), ElementsAre(a, b));
}

TEST_F(UINavigationControllerTest, aLargeTitleSettlesOpenOrGone) {
  stack->navigationBar()->setPrefersLargeTitles(true);
  window->layoutIfNeeded();
  const auto distance = [this] {
    RunLoop::main().run(2);
    return a->scrollView->distanceFromTop();
  };
  auto& input = InputDispatcher::shared();
  // The title is 52 high, so the middle is 26: a turn of 20 returns to 0, one of 40 goes on to 52.
  // From there 40 more make 92, beyond the title, where nothing is settled.
  input.wheelTurned({100, 300}, {0, 20});
  EXPECT_EQ(distance(), 0);
  input.wheelTurned({100, 70}, {0, 40});  // over the title
  EXPECT_EQ(distance(), 52);
  input.wheelTurned({100, 300}, {0, 40});
  EXPECT_EQ(distance(), 92);
  a->scrollView->scrollToTop(false);
  const auto drag = [&](CGFloat length) {  // and rests before it is lifted
    input.pressed({100, 400});
    // The first 15 points just start the drag, so the length is counted from 385.
    input.pointerMoved({100, 385});
    input.pointerMoved({100, 385 - length});
    RunLoop::main().run(0.5);
    input.released({100, 385 - length});
    return distance();
  };
  EXPECT_EQ(drag(30), 52);
  a->scrollView->scrollToTop(false);
  EXPECT_EQ(drag(20), 0);
  // Leaves 30 points to scroll. Settling at 52 would lie beyond the end, so the page rests at 30.
  a->scrollView->setContentSize({100, 844 - 96 + 30});  // the end stays in reach
  EXPECT_EQ(drag(200), 30);
}

TEST_F(UINavigationControllerTest, aLargeTitleGoesDownWithThePageBelowTheWheel) {
  const auto bar = stack->navigationBar();
  const auto wheel = make<UIRefreshControl>(CGRect{});
  a->scrollView->setRefreshControl(wheel);
  bar->setPrefersLargeTitles(true);
  window->layoutIfNeeded();
  const auto top = [](const Ref<UIView>& view) { return view->convertToScreen(view->bounds()).minY(); };
  auto& input = InputDispatcher::shared();
  input.pressed({100, 70});  // on the title
  for (const CGFloat y : {90, 200, 370}) input.pointerMoved({100, y});
  window->layoutIfNeeded();
  // At the top the offset is -96, so this is how far the page has been pulled below it. The bar
  // grows by as much, and the wheel stays right above the large title, whose top is at 44 +
  // pulled.
  const auto pulled = -96 - a->scrollView->contentOffset().y;
  EXPECT_GT(pulled, 60);
  EXPECT_EQ(bar->frame().height(), 96 + pulled);
  EXPECT_EQ(top(wheel), 44 + pulled - UIRefreshControl::height);
  input.released({100, 370});
  RunLoop::main().run(2);
  ASSERT_TRUE(wheel->isRefreshing());
  EXPECT_EQ(bar->frame().height(), 96 + UIRefreshControl::height);
  EXPECT_EQ(top(wheel), 44);
  wheel->endRefreshing();
  RunLoop::main().run(2);
  EXPECT_EQ(bar->frame().height(), 96);
}

TEST_F(UINavigationControllerTest, aSwipeBackEndsWhenThePhoneTurnsOrThePageIsTaken) {
  stack->pushViewController(b, false);
  auto& input = InputDispatcher::shared();
  // The first move to 40 starts the swipe and the next to 150 moves the page, hence 110.
  const auto swipe = [&] {
    input.pressed({5, 400});
    for (const CGFloat x : {40, 150}) {
      RunLoop::main().run(0.02);
      input.pointerMoved({x, 400});
    }
  };
  swipe();
  EXPECT_EQ(b->view()->transform().tx, 110);
  // A new window size gives the swipe up: turning back and lifting the finger far to the right
  // must not pop the page any more.
  window->resize({844, 390}, window->traitCollection());
  window->resize({390, 844}, window->traitCollection());
  input.released({380, 400});
  RunLoop::main().run(1);
  EXPECT_EQ(stack->topViewController(), b);
  EXPECT_EQ(b->view()->frame(), CGRect(0, 0, 390, 844));

  b->view()->removeFromSuperview();
  swipe();
  input.released({380, 400});
}
}

}
