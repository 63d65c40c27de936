/*
 * Tests sheets, and the popovers that share their base, in a real window with simulated taps,
 * drags, wheel turns and keys. The fixture opens a window of 1000 by 800 with a root controller,
 * and the tests present a page from it that notes its frame and size classes in viewWillAppear.
 * Since transitions and layout need time, the helpers turn the run loop before they report a
 * result. Expected frames are in whole points, as the display scale is 1.
 */
#include "Platform/UIKit/Controllers/SheetPresentationController.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;

class ArrivingPage : public UIViewController {  // remembers how it found things when it was about to appear
 public:
  void viewWillAppear(bool) override {
    frame = view()->convertTo(view()->bounds(), nullptr);
    sizeClass = traitCollection().horizontalSizeClass;
    sizeClassBelow = presentingViewController()->traitCollection().horizontalSizeClass;
  }
  void viewWillTransition(CGSize size, UIViewControllerTransitionCoordinator& coordinator) override {
    UIViewController::viewWillTransition(size, coordinator);
    // Dismisses from within the size change itself, while the presentation is still being told
    // about it.
    if (leavesWhenTheSizeChanges) dismiss(false);
  }
  UIStatusBarStyle preferredStatusBarStyle() const override { return UIStatusBarStyle::lightContent; }
  CGRect frame{};
  UIUserInterfaceSizeClass sizeClass{}, sizeClassBelow{};
  bool leavesWhenTheSizeChanges = false;
};

class SheetPresentationControllerTest : public testing::Test {
 protected:
  // The toolkit has shared objects, such as the main screen and the input dispatcher, so it is
  // reset before and after every test.
  SheetPresentationControllerTest() {
    resetUIKit();
    window->resize({1000, 800}, wide);
    window->setRootViewController(root);
    window->makeKeyAndVisible();
    RunLoop::main().turn();
  }
  ~SheetPresentationControllerTest() override {
    window->setHidden(true);
    resetUIKit();
  }
  static UITraitCollection traits(UIUserInterfaceSizeClass sizeClass) {
    UITraitCollection traits;
    traits.horizontalSizeClass = sizeClass;
    traits.displayScale = 1;
    return traits;
  }
  // Turns the run loop first, so that a pending layout is done before the frame is read.
  CGRect frame(UIViewController& controller) {
    RunLoop::main().turn();
    return controller.view()->convertTo(controller.view()->bounds(), nullptr);
  }
  // The point (5, 5) lies outside every sheet that floats here; a page sheet, for one, starts at
  // (140, 44). Half a second leaves time for the dismissal to end.
  void tapBeside() {
    InputDispatcher::shared().tap(window.get(), CGPoint{5, 5});
    RunLoop::main().run(0.5);
  }

  UITraitCollection wide = traits(UIUserInterfaceSizeClass::regular),
                    narrow = traits(UIUserInterfaceSizeClass::compact);
  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIViewController> root = make<UIViewController>();
  Ref<ArrivingPage> page = make<ArrivingPage>();
};

// A sheet turns the inherited tint behind it grey and repaints the views that draw with it, while
// its own page keeps the colour.
TEST_F(SheetPresentationControllerTest, dimsTheTintBehindAndStandsOutInTheDark) {
  class Tinted : public UIView {
   public:
    void tintColorDidChange() override { told = tintColor(); }
    void draw(CGRect) override { (paintsTint ? UIColor::tintColor() : UIColor::label())->setFill(); }
    void setNeedsDisplay() override {
      UIView::setNeedsDisplay();
      isPaintedAnew = true;
    }
    Ref<UIColor> told{};
    bool paintsTint = true, isPaintedAnew = false;
  };
  const auto purple = UIColor::rgb(0.5, 0, 1);
  // One view inherits the tint, one insists on normal adjustment, one has a white tint of its own,
  // and one draws with the label colour instead.
  const auto view = make<Tinted>(), own = make<Tinted>(), white = make<Tinted>(), untinted = make<Tinted>();
  window->setTintColor(purple);
  window->setOverrideUserInterfaceStyle(UIUserInterfaceStyle::dark);
  for (const auto& each : {view, own, white, untinted}) {
    each->setFrame({0, 0, 10, 10});
    root->view()->addSubview(each);
  }
  untinted->paintsTint = false;
  white->setTintColor(UIColor::white());
  own->setTintAdjustmentMode(UIView::TintAdjustmentMode::normal);
  const auto resolved = [](const Ref<UIColor>& color, UIView& in) { return color->cgColor(in.traitCollection()); };

  // A first painting lets every view draw once, with or without the tint. The flags are cleared
  // after it, so that what they show later comes from the presentation.
  UIScreen::main()->paint(*make<CGContext>(CGSize{10, 10}, 1));
  view->isPaintedAnew = untinted->isPaintedAnew = false;
  root->present(page, true);
  RunLoop::main().run(0.5);
  EXPECT_EQ(view->told, UIColor::systemGray());
  EXPECT_TRUE(view->isPaintedAnew);
  EXPECT_FALSE(untinted->isPaintedAnew);
  EXPECT_EQ(white->told, UIColor::white());
  // The dynamic tint colour must agree with the view's tint when it is resolved with the traits of
  // that view.
  EXPECT_EQ(resolved(UIColor::tintColor(), *view), resolved(UIColor::systemGray(), *view));
  for (const auto& bright : {Ref<UIView>(own), page->view()}) {
    EXPECT_EQ(bright->tintColor(), purple);
    EXPECT_EQ(resolved(UIColor::tintColor(), *bright), purple->cgColor());
  }
  const auto background = UIColor::systemBackground();
  // In the dark, the raised trait that a sheet sets makes the same system background lighter than
  // it is behind the sheet.
  EXPECT_GT(resolved(background, *page->view()).red, resolved(background, *view).red);
  // The tint comes back as the dismissal begins, so closing the sheet must restore the purple.
  tapBeside();
  EXPECT_EQ(view->told, purple);
}

// Covers a page sheet, two form sheets and a full screen page, each in the wide window, then in a
// narrow one, and then dismissed.
TEST_F(SheetPresentationControllerTest, givesAPageItsPlaceBeforeItAppears) {
  struct Case {
    UIModalPresentationStyle style;
    CGSize preferred;
    CGRect wide, narrow;
  };
  CGRect all{0, 0, 1000, 800}, card{0, 10, 400, 590};
  // The page sheet is 720 wide and 800 - 2 * 44 = 712 high, which leaves (1000 - 720) / 2 = 140
  // and 44 around it. The form without a preferred size takes the default of 540 by 620 and lands
  // at (230, 90). With 300 by 2000 the height is cut to 760. In the narrow window the card starts
  // at 10 and has the remaining 590.
  for (auto& each : std::vector<Case>{{UIModalPresentationStyle::automatic, {}, {140, 44, 720, 712}, card},
                                      {UIModalPresentationStyle::formSheet, {}, {230, 90, 540, 620}, card},
                                      {UIModalPresentationStyle::formSheet, {300, 2000}, {350, 20, 300, 760}, card},
                                      {UIModalPresentationStyle::fullScreen, {300, 200}, all, {0, 0, 400, 600}}}) {
    page->setModalPresentationStyle(each.style);
    page->setPreferredContentSize(each.preferred);
    root->present(page, true);
    // Noted in viewWillAppear and compared before the run loop turns again, so the page must have
    // its final place even though the presentation is animated.
    EXPECT_EQ(page->frame, each.wide);
    bool isForm = each.style == UIModalPresentationStyle::formSheet;
    EXPECT_EQ(page->sizeClass, isForm ? UIUserInterfaceSizeClass::compact : UIUserInterfaceSizeClass::regular);
    // The compact width of a form holds for its contents and must not reach the controller that
    // presents it.
    EXPECT_EQ(page->sizeClassBelow, UIUserInterfaceSizeClass::regular);
    RunLoop::main().run(0.5);
    // A page that covers the whole window decides on the status bar; beside a sheet the root still
    // does.
    EXPECT_EQ(root->statusBarAppearance().style,
              each.wide == all ? UIStatusBarStyle::lightContent : UIStatusBarStyle::default_);
    // Resizing while the page is up shows that the frame is worked out again and not kept from the
    // beginning.
    window->resize({400, 600}, narrow);
    EXPECT_EQ(frame(*page), each.narrow);
    window->resize({1000, 800}, wide);
    root->dismiss(false);
    EXPECT_EQ(root->statusBarAppearance().style, UIStatusBarStyle::default_);
  }
}

// The navigation controller is what gets presented, yet the page inside it has a say in how the
// sheet behaves.
TEST_F(SheetPresentationControllerTest, followsThePageInAStack) {
  auto stack = make<UINavigationController>();
  stack->setViewControllers({page});
  stack->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  root->present(stack, true);
  RunLoop::main().run(0.5);
  EXPECT_EQ(page->presentingViewController(), root);
  stack->setPreferredContentSize({400, 300});
  // A preferred size set while the sheet is open moves it: (1000 - 400) / 2 = 300 and (800 - 300)
  // / 2 = 250.
  EXPECT_EQ(frame(*stack), CGRect(300, 250, 400, 300));

  // The page is modal and the stack is not, so the sheet stays only because mustStay also looks at
  // the children.
  page->setModalInPresentation(true);
  tapBeside();
  EXPECT_EQ(root->presentedViewController(), stack);
  page->setModalInPresentation(false);
  tapBeside();
  EXPECT_EQ(root->presentedViewController(), nullptr);
}

// Nothing here is animated and the run loop does not turn after the resize, so the dismissal must
// be complete at once, with no transition coordinator left over.
TEST_F(SheetPresentationControllerTest, mayLeaveWhileTheWindowChangesItsSize) {
  page->leavesWhenTheSizeChanges = true;
  root->present(page, false);
  window->resize({400, 600}, narrow);
  EXPECT_EQ(root->presentedViewController(), nullptr);
  EXPECT_EQ(page->appearState(), UIAppearState::disappeared);
  EXPECT_EQ(root->transitionCoordinator(), nullptr);
}

TEST_F(SheetPresentationControllerTest, standsBesideWhatAPopoverBelongsTo) {
  auto source = make<UIControl>(CGRect(900, 100, 40, 40));
  int taps = 0;
  source->addAction(make<UIAction>("", [&](UIAction&) { taps++; }), UIControl::Event::touchUpInside);
  root->view()->addSubview(source);
  struct Case {
    CGRect source;
    UIPopoverArrowDirection arrow;
    CGRect frame;
  };
  using enum UIPopoverArrowDirection;
  // The first popover stands 8 below its source, at 148, and ends at 990 because centring it on
  // 920 would take it past the window's edge. The second has no room below and ends at 692, 8
  // above its source. The third stands to the right, at 140 + 8, centred on 320. The last source
  // fills the window, so the popover goes to the middle. The width of 320 comes from the popover,
  // as the preferred width is 0.
  for (auto& each : std::vector<Case>{{{900, 100, 40, 40}, any, {670, 148, 320, 200}},
                                      {{480, 700, 40, 40}, any, {340, 492, 320, 200}},
                                      {{100, 300, 40, 40}, left, {148, 220, 320, 200}},
                                      {{0, 0, 1000, 800}, any, {340, 300, 320, 200}}}) {
    source->setFrame(each.source);
    page->setModalPresentationStyle(UIModalPresentationStyle::popover);
    page->setPreferredContentSize({0, 200});
    auto popover = page->popoverPresentationController();
    popover->setSourceView(source);
    popover->setPermittedArrowDirections(each.arrow);
    popover->setPassesTouches(true);
    root->present(page, false);
    EXPECT_EQ(frame(*page), each.frame);
    // Taps near the corner, because the middle of the last source, (500, 400), lies under the
    // popover.
    InputDispatcher::shared().tap(source.get(), CGPoint{2, 2});
    EXPECT_EQ(root->presentedViewController(), page);
    root->dismiss(false);
  }
  // One tap for each of the four cases: the source got them all while its popover stayed open.
  EXPECT_EQ(taps, 4);
  EXPECT_EQ(page->view()->cornerRadius(), 0);

  // This popover is not told to pass touches, so the tap on the source closes it and is not
  // counted.
  page->popoverPresentationController()->setSourceView(source);
  source->setFrame({900, 100, 40, 40});
  root->present(page, false);
  InputDispatcher::shared().tap(source.get());
  RunLoop::main().run(0.5);
  EXPECT_EQ(root->presentedViewController(), nullptr);
  EXPECT_EQ(taps, 4);
}

// Escape takes away one layer at a time, from the top. While the upper sheet is modal, the key
// must not close the popover beneath it either.
TEST_F(SheetPresentationControllerTest, theEscapeKeyClosesWhatLiesOnTop) {
  auto escape = [] {
    auto isUsed = InputDispatcher::shared().keyPressed({Key::escape});
    RunLoop::main().run(0.5);
    return isUsed;
  };
  page->setModalPresentationStyle(UIModalPresentationStyle::popover);
  page->popoverPresentationController()->setSourceView(root->view());
  page->popoverPresentationController()->setSourceRect(CGRect(20, 20, 10, 10));
  page->popoverPresentationController()->setPassesTouches(true);
  root->present(page, false);
  auto sheet = make<UIViewController>();
  sheet->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  sheet->setModalInPresentation(true);
  page->present(sheet, false);
  escape();
  EXPECT_EQ(page->presentedViewController(), sheet);
  sheet->setModalInPresentation(false);
  escape();
  EXPECT_EQ(page->presentedViewController(), nullptr);
  EXPECT_EQ(root->presentedViewController(), page);
  escape();
  EXPECT_EQ(root->presentedViewController(), nullptr);
  // With nothing left to close, the key must be reported as unused.
  EXPECT_FALSE(escape());
}

TEST_F(SheetPresentationControllerTest, letsTouchesThroughToWhatLiesBesideALightPopover) {
  int taps = 0;
  auto addControl = [&](CGRect frame) {
    auto control = make<UIControl>(frame);
    control->addAction(make<UIAction>("", [&](UIAction&) { taps++; }), UIControl::Event::touchUpInside);
    root->view()->addSubview(control);
    return control;
  };
  auto source = addControl({900, 100, 40, 40}), other = addControl({100, 700, 40, 40});
  page->setModalPresentationStyle(UIModalPresentationStyle::popover);
  auto open = [&](bool passesTouches) {
    page->popoverPresentationController()->setSourceView(source);
    // The rectangle is relative to the source, so it is a point at (920, 148), 8 below the
    // control.
    page->popoverPresentationController()->setSourceRect(CGRect(20, 48, 0, 0));
    page->popoverPresentationController()->setPassesTouches(passesTouches);
    root->present(page, false);
  };
  // Tells whether something is still presented after the tap.
  auto tap = [&](const Ref<UIView>& view) {
    InputDispatcher::shared().tap(view.get());
    RunLoop::main().run(0.5);
    return root->presentedViewController() != nullptr;
  };
  open(true);
  EXPECT_TRUE(tap(page->view()));
  // The source gets its tap and the popover stays; a tap on another control also arrives, but
  // closes the popover.
  EXPECT_TRUE(tap(source));
  auto above = make<UIViewController>();
  page->present(above, false);
  EXPECT_TRUE(tap(above->view()));
  page->dismiss(false);
  EXPECT_EQ(taps, 1);
  EXPECT_FALSE(tap(other));
  EXPECT_EQ(taps, 2);
  // Once the popover is gone, it must leave no gesture recognizer behind on the window.
  EXPECT_TRUE(window->gestureRecognizers().empty());

  open(true);
  InputDispatcher::shared().wheelTurned(other->convertToScreen({}).origin, {});
  RunLoop::main().run(0.5);
  EXPECT_TRUE(root->presentedViewController()) << "the fingers have only left the trackpad";
  // The turn over the page has to come first, since the one beside it closes the popover.
  for (const bool isBeside : {false, true}) {
    const auto place = (isBeside ? other : page->view())->convertToScreen({}).origin;
    InputDispatcher::shared().wheelTurned({place.x + 5, place.y + 5}, {0, 60});
    RunLoop::main().run(0.5);
    EXPECT_EQ(root->presentedViewController() == nullptr, isBeside) << "who scrolls the page has read it";
  }
  // Scrolling by key counts as well: Page Down finds this long list behind the popover and closes
  // it.
  const auto list = make<UIScrollView>(root->view()->bounds());
  list->setContentSize({100, 5000});
  root->view()->addSubview(list);
  open(true);
  InputDispatcher::shared().keyPressed({Key::pageDown});
  RunLoop::main().run(0.5);
  EXPECT_FALSE(root->presentedViewController());

  open(false);
  EXPECT_FALSE(tap(other));
  EXPECT_EQ(taps, 2);
}

// In the narrow window the sheet is a card from 10 to 600, and a pull has to aim beyond 0.3 * 590
// = 177 to close it.
TEST_F(SheetPresentationControllerTest, aFingerPullsItDownWhereThereIsNothingToScroll) {
  const auto list = make<UIScrollView>();
  window->resize({400, 600}, narrow);
  // Tells whether the page is still presented once the drag and what follows it are over.
  const auto drag = [&](CGFloat from, CGFloat to) {
    InputDispatcher::shared().drag(window.get(), {200, from}, {200, to}, 8);
    RunLoop::main().run(1);
    return root->presentedViewController() != nullptr;
  };
  const auto open = [&] {
    root->present(page, false);
    // The list starts 100 below the card's top, at 110 in the window. A drag from 50 therefore
    // misses it, and one from 200 begins on it.
    list->setFrame({0, 100, 400, 490});
    list->setContentSize({400, 2000});
    list->setContentOffset({});
    page->view()->addSubview(list);
    RunLoop::main().run(0.1);
  };
  open();
  EXPECT_FALSE(drag(50, 450)) << "by its top";
  open();
  EXPECT_FALSE(drag(200, 500)) << "by its list";
  open();
  EXPECT_TRUE(drag(400, 300));
  EXPECT_GT(list->contentOffset().y, 50);
  // The list was scrolled by the drag before, so this pull belongs to it and the card must not
  // move.
  EXPECT_TRUE(drag(300, 340)) << "first the list goes back";
  EXPECT_EQ(frame(*page), CGRect(0, 10, 400, 590));
  list->setContentOffset({});
  page->setModalInPresentation(true);
  // A pull of 500 would be ample, but a modal page gives way by a tenth and springs back.
  EXPECT_TRUE(drag(50, 550));
  EXPECT_EQ(frame(*page), CGRect(0, 10, 400, 590));
  root->dismiss(false);
  page->setModalInPresentation(false);
  page->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  open();
  EXPECT_FALSE(drag(50, 450));
}
}

}
