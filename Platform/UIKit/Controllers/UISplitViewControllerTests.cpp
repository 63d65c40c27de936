/*
 * Checks which columns a split view shows as its window changes size, traits and platform idiom,
 * and how taps, keys and drags change that. The fixture puts a controller in each column and opens
 * a window of 1100 points with a regular width class, so each test starts with the primary column
 * beside the secondary one. Expected widths follow from a primary column of 320 points by default
 * and 400 at most. Turns of the run loop let layout take place, and longer runs let a slide come
 * to its end.
 */
#include "Platform/UIKit/Controllers/UISplitViewController.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using Column = UISplitViewController::Column;
using DisplayMode = UISplitViewController::DisplayMode;

// Stands for a subclass that goes on working after the base class has handled a trait change.
class Split : public UISplitViewController {
 public:
  void traitCollectionDidChange(const std::optional<UITraitCollection>& previous) override {
    UISplitViewController::traitCollectionDidChange(previous);
    if (afterBase) afterBase();
  }
  Block afterBase;
};

class UISplitViewControllerTest : public testing::Test {
 protected:
  UISplitViewControllerTest() {
    resetUIKit();
    split->setViewController(sidebar, Column::primary);
    split->setViewController(detail, Column::secondary);
    split->setViewController(tabs, Column::compact);
    // 1100 is above the 1024 points from which both columns fit.
    window->resize({1100, 800}, regular);
    window->setRootViewController(split);
    window->makeKeyAndVisible();
    RunLoop::main().turn();
  }
  ~UISplitViewControllerTest() override {
    window->setHidden(true);
    resetUIKit();
  }
  // True only once the appearance is complete, so a column that is still sliding in doesn't count.
  static bool isShown(const Ref<UIViewController>& controller) {
    return controller->appearState() == UIAppearState::appeared;
  }

  UITraitCollection regular{.userInterfaceIdiom = UIUserInterfaceIdiom::pad,
                            .horizontalSizeClass = UIUserInterfaceSizeClass::regular},
      compact{.userInterfaceIdiom = UIUserInterfaceIdiom::pad,
              .horizontalSizeClass = UIUserInterfaceSizeClass::compact};
  Ref<UIWindow> window = make<UIWindow>();
  Ref<Split> split = make<Split>();
  Ref<UIViewController> sidebar = make<UIViewController>(), tabs = make<UIViewController>();
  Ref<UINavigationController> detail = make<UINavigationController>();
};

TEST_F(UISplitViewControllerTest, hasChangedItsColumnsWhenItsSubclassGoesOn) {
  EXPECT_TRUE(isShown(sidebar) && isShown(detail) && !isShown(tabs));
  EXPECT_EQ(split->viewController(Column::primary), sidebar);
  // The sidebar was set as a plain controller and has been given a navigation controller.
  EXPECT_TRUE(sidebar->navigationController());
  EXPECT_EQ(tabs->splitViewController(), split);
  // The compact page is already a child, but its view isn't made before it is needed.
  EXPECT_FALSE(tabs->isViewLoaded());

  int posts = 0, calls = 0;
  auto token = NotificationCenter::defaultCenter().addObserver(UIViewControllerShowDetailTargetDidChangeNotification,
                                                               [&](const Notification& notification) {
                                                                 EXPECT_EQ(notification.object, split);
                                                                 // The columns must have changed by the time
                                                                 // observers are told.
                                                                 EXPECT_TRUE(split->isCollapsed() && isShown(tabs));
                                                                 ++posts;
                                                               });
  split->afterBase = [&] {
    ++calls;
    // One post before this point shows that the base class has finished its work when the subclass
    // goes on.
    EXPECT_EQ(posts, 1);
  };
  window->resize({390, 800}, compact);
  EXPECT_EQ(calls, 1);
  EXPECT_TRUE(!isShown(sidebar) && !isShown(detail) && isShown(tabs));
  EXPECT_EQ(tabs->view()->bounds().size, CGSize(390, 800));
  // The observer expects collapsed columns and would fail at the next resize, which spreads them
  // again.
  NotificationCenter::defaultCenter().removeObserver(token.get());
  split->afterBase = nullptr;
  window->resize({1100, 800}, regular);
  EXPECT_TRUE(isShown(sidebar) && isShown(detail) && !isShown(tabs));
}

TEST_F(UISplitViewControllerTest, slidesThePrimaryColumnOverTheOtherWhereWidthIsScarce) {
  EXPECT_EQ(split->displayMode(), DisplayMode::oneBesideSecondary);
  EXPECT_EQ(split->displayModeButtonItem(), nullptr);
  // The secondary column gets what the primary one leaves: 780 points.
  EXPECT_EQ(detail->view()->bounds().width(), 1100 - 320);
  split->setPreferredPrimaryColumnWidth(1000);
  RunLoop::main().turn();
  // The wish for 1000 is cut down to the maximum of 400.
  EXPECT_EQ(detail->view()->bounds().width(), 1100 - 400);

  // 800 is below 1024 while the width class stays regular, so the column must go without any
  // change of that class.
  window->resize({800, 800}, regular);
  EXPECT_EQ(split->displayMode(), DisplayMode::secondaryOnly);
  EXPECT_FALSE(isShown(sidebar));
  RunLoop::main().turn();
  auto item = split->displayModeButtonItem();
  ASSERT_TRUE(item && item->view());
  InputDispatcher::shared().tap(item->view().get());
  // Half a second outlasts the slide of 0.3 seconds.
  RunLoop::main().run(0.5);
  EXPECT_EQ(split->displayMode(), DisplayMode::oneOverSecondary);
  EXPECT_TRUE(isShown(sidebar) && isShown(detail));
  // The background is set on the navigation controller around the sidebar, not on the sidebar's
  // own view.
  const auto column = sidebar->navigationController()->view();
  ASSERT_TRUE(column->backgroundColor()) << "the other column would show through";
  EXPECT_EQ(column->backgroundColor()->cgColor().alpha, 1);
  // The column is 400 wide, so x = 700 lands on the dimmed page beside it and closes the column.
  InputDispatcher::shared().tap(split->view().get(), CGPoint{700, 400});
  RunLoop::main().run(0.5);
  EXPECT_EQ(split->displayMode(), DisplayMode::secondaryOnly);
  EXPECT_FALSE(isShown(sidebar));

  // With two more pages the secondary stack no longer shows its first one, and the item must still
  // be found.
  for (int i = 0; i < 2; i++) detail->pushViewController(make<UIViewController>(), false);
  RunLoop::main().turn();
  ASSERT_TRUE(item->view() && item->view()->window()) << "pages further on lead there, too";
  InputDispatcher::shared().tap(item->view().get());
  EXPECT_EQ(split->displayMode(), DisplayMode::oneOverSecondary);
}

TEST_F(UISplitViewControllerTest, nothingStaysOverThePageWhenThePrimaryColumnGoes) {
  // At x = 600 the button lies clear of the 320 points of the column, so only the closer can cover
  // it.
  const auto button = make<UIButton>(CGRect(600, 300, 100, 50));
  button->setAccessibilityLabel("Play");
  const auto page = make<UIViewController>();
  page->view()->addSubview(button);
  detail->setViewControllers({page});
  // Lets a slide finish, then asks both whether a touch at the button's corner hits it and whether
  // it is among the accessible elements. The two must agree, or a page that is covered for one
  // would be open to the other.
  const auto isReached = [&] {
    RunLoop::main().run(0.5);
    const auto hit = window->hitTest(button->convertToScreen(button->bounds()).origin, nullptr);
    const auto found = accessibleElements();
    const bool isFound = std::ranges::any_of(found, [](auto& each) { return each.name == "Play"; });
    EXPECT_EQ(hit == button, isFound) << "by the finger alone, or by keys and screen readers alone";
    return isFound;
  };
  // The column goes in two ways: by turning to 1100 points, where it comes to stand beside the
  // page, or by Escape.
  for (const bool isTurned : {true, false}) {
    window->resize({800, 1100}, regular);
    EXPECT_TRUE(isReached());
    InputDispatcher::shared().tap(split->displayModeButtonItem()->view().get());
    EXPECT_FALSE(isReached());
    if (isTurned) {
      window->resize({1100, 800}, regular);
      EXPECT_TRUE(isReached());
      // Back at 800 the column must not lie over the page again, although it was never closed by
      // hand.
      window->resize({800, 1100}, regular);
    } else {
      InputDispatcher::shared().keyPressed({Key::escape});
    }
    EXPECT_TRUE(isReached());
    EXPECT_EQ(split->displayMode(), DisplayMode::secondaryOnly);
  }
}

TEST_F(UISplitViewControllerTest, letsTheDividerBeDraggedOnTheMac) {
  auto mac = regular;
  mac.userInterfaceIdiom = UIUserInterfaceIdiom::mac;
  // 900 points would be too narrow for both columns elsewhere; on the Mac they stand side by side.
  window->resize({900, 800}, mac);
  RunLoop::main().turn();
  EXPECT_EQ(split->displayMode(), DisplayMode::oneBesideSecondary);
  // The drag starts at 320, where the divider is, and ends 40 points further in.
  InputDispatcher::shared().drag(split->view().get(), {320, 400}, {280, 400});
  RunLoop::main().turn();
  EXPECT_EQ(split->primaryColumnWidth(), 280);
  // 900 - 280 = 620.
  EXPECT_EQ(detail->view()->bounds().width(), 620);

  mac.layoutDirection = UIUserInterfaceLayoutDirection::rightToLeft;
  window->resize({900, 800}, mac);
  RunLoop::main().turn();
  // From right to left the divider of a column 280 wide is at 900 - 280 = 620. Dragging it to 580
  // widens the column to 900 - 580 = 320.
  InputDispatcher::shared().drag(split->view().get(), {620, 400}, {580, 400});
  EXPECT_EQ(split->primaryColumnWidth(), 320);
}

// Notes the size it is told of, and has a status bar style by which it can be recognised.
struct SizedPage : UIViewController {
  void viewWillTransition(CGSize size, UIViewControllerTransitionCoordinator&) override { next = size; }
  UIStatusBarStyle preferredStatusBarStyle() const override { return UIStatusBarStyle::lightContent; }
  CGSize next;
};

TEST_F(UISplitViewControllerTest, exchangesAColumnAtOnce) {
  auto other = make<SizedPage>();
  split->setViewController(other, Column::secondary);
  // No turn of the run loop comes before this: the exchange is complete when the setter returns.
  EXPECT_TRUE(isShown(other) && !isShown(detail));
  EXPECT_EQ(detail->parent(), nullptr);
  other->setNeedsStatusBarAppearanceUpdate();
  EXPECT_EQ(split->statusBarAppearance().style, UIStatusBarStyle::lightContent);
  window->resize({1200, 700}, regular);
  // The secondary column is told of 880 points, not of the window's 1200.
  EXPECT_EQ(other->next, CGSize(1200 - 320, 700)) << "a column hears of its own size";
}
}

}
