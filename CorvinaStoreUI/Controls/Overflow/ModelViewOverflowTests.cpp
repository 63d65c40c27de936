/*
 * Opens overflows over a tab bar controller in a real window and checks them while the main run
 * loop passes the time of their animations. The fixture builds the window, opens, taps and drags,
 * and its last check is shared: after closing, the page has to be reachable again. Most checks
 * depend on how long the loop ran before them, so a shorter or longer run looks at another moment
 * of the motion. One transitioning object serves all openings of a test.
 */
#include <gmock/gmock.h>

#include <cmath>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/Overflow/BouncyRectAnimations.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowPresentationController.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowTransitioning.h"
#include "CorvinaStoreUI/Controls/Overflow/Testing.h"
#include "CorvinaStoreUI/Primitives/SpringTuningSet.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UICollectionViewCell.h"
#include "Platform/UIKit/Collections/UICollectionViewCompositionalLayout.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"
#include "Platform/UIKit/Controllers/UICollectionViewController.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct ModelViewOverflowTest : testing::Test {
  // The device is set before the window is shown, and one second passes so that the page is laid
  // out before a test opens something over it.
  ModelViewOverflowTest() {
    resetSystem();
    Device::tablet().becomeCurrent();
    const auto page = make<UIViewController>();
    page->view()->setBackgroundColor(UIColor::systemBackground());
    tabs->setViewControllers({page});
    window->setRootViewController(tabs);
    window->makeKeyAndVisible();
    RunLoop::main().run(1);
  }
  // The spring tuning is shared by the whole process, so a test that changed it must not pass it
  // on. The window is hidden and given a second before the system is reset, to let what still runs
  // come to its end.
  ~ModelViewOverflowTest() override {
    SpringTuningSet::sharedIfLoaded() = {};
    window->setHidden(true);
    RunLoop::main().run(1);
    resetSystem();
  }

  // Two seconds let the opening finish, while a short duration stops in the middle of it. A height
  // of 300 fits the window and 3000 doesn't, which selects between the centred and the full-height
  // panel.
  void open(double duration = 2, CGFloat height = 300) {
    overflow = makeTestOverflow(height);
    overflow->setModalPresentationStyle(UIModalPresentationStyle::custom);
    overflow->setTransitioningDelegate(transitioning);
    tabs->present(overflow, true);
    RunLoop::main().run(duration);
  }
  CGRect panel() const { return overflow->view()->convertTo(overflow->view()->bounds(), window.get()); }
  // A point this close to the window's corner lies outside the panel, so the touch lands on the
  // overlay.
  void tapBeside() const {
    InputDispatcher::shared().pressed({3, 3});
    InputDispatcher::shared().released({3, 3});
  }
  // Starts in the middle of the panel, where the content lies. Positive distances go down and
  // pull, negative ones go up and scroll.
  void drag(CGFloat by) const {
    const CGPoint from{panel().midX(), panel().midY()};
    InputDispatcher::shared().drag(window.get(), from, {from.x, from.y + by}, 12);
  }
  void expectClosed() {
    RunLoop::main().run(2);
    EXPECT_FALSE(tabs->presentedViewController());
    EXPECT_EQ(tabs->tabBar()->alpha(), 1);
    // An overlay left behind would be invisible yet still catch touches, so the corner has to hit
    // something inside the page.
    const auto hit = window->hitTest({3, 3}, nullptr);
    EXPECT_TRUE(hit && tabs->view()->contains(*hit));
  }
  Ref<ModelViewOverflowTransitioning> transitioning = make<ModelViewOverflowTransitioning>();
  Ref<UITabBarController> tabs = make<UITabBarController>();
  Ref<UIWindow> window = make<UIWindow>();
  Ref<ModelViewOverflowViewController> overflow;
};

TEST_F(ModelViewOverflowTest, isAsHighAsItsContentAndCentred) {
  open();
  EXPECT_EQ(panel().height(), 300);
  EXPECT_NEAR(panel().midX(), window->bounds().midX(), 1);
  EXPECT_NEAR(panel().midY(), window->bounds().midY(), 1);
  tapBeside();
  // The second tap comes while the panel is closing. The expansions further down show that the
  // model view is still collapsed just once.
  RunLoop::main().run(0.1);
  tapBeside();
  expectClosed();
  EXPECT_THAT(as<TestModelView>(overflow->modelView())->expansions, testing::ElementsAre(true, false));

  open(2, 3000);
  // Content higher than the window starts at the top inset of 44 and reaches the bottom edge.
  EXPECT_EQ(panel().minY(), 44);
  EXPECT_EQ(panel().maxY(), window->bounds().maxY());
}

TEST_F(ModelViewOverflowTest, longContentScrollsUpAndIsPulledDownAtItsTop) {
  open(2, 3000);
  const auto scrollView = overflow->contentScrollView();
  drag(-200);
  EXPECT_GT(scrollView->contentOffset().y, 100);
  // An untouched transform shows that the upward drag went to the content alone and moved no part
  // of the panel.
  EXPECT_EQ(overflow->view()->transform(), CGAffineTransform());
  // The scrolling has to run out first, or it would move the content away from the top again and
  // the next drag would scroll instead of pull.
  RunLoop::main().run(3);
  scrollView->setContentOffset({});

  drag(60);  // not far enough
  RunLoop::main().run(1);
  EXPECT_EQ(scrollView->contentOffset().y, 0);
  EXPECT_EQ(overflow->view()->transform(), CGAffineTransform());
  EXPECT_TRUE(tabs->presentedViewController());
  drag(300);
  expectClosed();
}

TEST_F(ModelViewOverflowTest, leavesThePageFreeWhateverComesInBetween) {
  // Both dismissals come 0.2 seconds after the start, in the middle of the opening.
  for (const bool isAnimated : {true, false}) {
    open(0.2);
    tabs->dismiss(isAnimated);
    expectClosed();
  }

  open();
  SpringTuningSet tuning;
  // A spring without stiffness and damping never pulls towards its goal or comes to rest, so
  // closing must not depend on the spring settling.
  tuning.damping.currentValue = 0;
  tuning.stiffness.currentValue = 0;
  SpringTuningSet::sharedIfLoaded() = tuning;
  overflow->dismissAnimated();
  expectClosed();

  open();
  // A page that turns compact closes the overflow by itself; no one dismisses it here.
  auto narrow = window->traitCollection();
  narrow.horizontalSizeClass = UIUserInterfaceSizeClass::compact;
  window->resize({390, 800}, narrow);
  expectClosed();
}

struct Reviews : UICollectionViewController, UICollectionViewDataSource {
  void viewDidLoad() override {
    UICollectionViewController::viewDidLoad();
    collectionView()->registerCell<UICollectionViewCell>("review");
    collectionView()->setDataSource(weak(this));
  }
  NSInteger numberOfSections(UICollectionView&) override { return 1; }
  NSInteger numberOfItemsInSection(UICollectionView&, NSInteger) override { return 3; }
  Ref<UICollectionViewCell> cellForItemAt(UICollectionView& view, const IndexPath& indexPath) override {
    return view.dequeueReusableCell("review", indexPath);
  }
};

TEST_F(ModelViewOverflowTest, growsOutOfItsCellAndShrinksBackIntoIt) {
  const auto reviews = make<Reviews>(make<UICollectionViewCompositionalLayout>([](auto, auto&) {
    using Length = NSCollectionLayoutDimension;
    // Rows of 200 by 80 are much smaller than the panel and lie away from its centre, so the
    // distances measured below tell the cell's place from the panel's.
    NSCollectionLayoutItem row;
    row.layoutSize = {Length::absolute(200), Length::absolute(80)};
    return NSCollectionLayoutSection(row);
  }));
  tabs->setViewControllers({reviews});
  RunLoop::main().run(1);
  const IndexPath second{1, 0};
  const auto cell = reviews->collectionView()->cellForItem(second);
  ASSERT_TRUE(cell);
  const auto place = cell->convertTo(cell->bounds(), window.get());
  transitioning->setSelectedIndexPath(second);
  // The presentation layer gives the frame in the midst of an animation, where the view itself
  // already has its final one.
  const auto distance = [&] {  // of the panel as it is seen just now
    const auto seen = overflow->view()->superview()->layer()->presentation()->frame();
    return std::hypot(seen.midX() - place.midX(), seen.midY() - place.midY());
  };

  overflow = makeTestOverflow(300);
  overflow->setModalPresentationStyle(UIModalPresentationStyle::custom);
  overflow->setTransitioningDelegate(transitioning);
  reviews->present(overflow, true);
  RunLoop::main().run(0.02);
  EXPECT_LT(distance(), 50);
  RunLoop::main().run(2);
  EXPECT_GT(distance(), 200);
  EXPECT_TRUE(cell->isHidden());
  overflow->dismissAnimated();
  // Stops 0.05 seconds before the end: the panel has nearly reached the cell, which must stay
  // hidden until the animation finishes and only then appears in its place.
  RunLoop::main().run(make<BouncyToRectAnimation>(place)->transitionDuration(nullptr) - 0.05);
  EXPECT_LT(distance(), 50);
  EXPECT_TRUE(cell->isHidden());
  expectClosed();
  EXPECT_FALSE(cell->isHidden());
}

TEST_F(ModelViewOverflowTest, takesAsLongAsItsOverlayFades) {
  open();
  // The two checks enclose the duration, with the overflow still there 0.05 seconds before its end
  // and gone 0.05 seconds after.
  const auto duration = make<BouncyToRectAnimation>(std::nullopt)->transitionDuration(nullptr);
  overflow->dismissAnimated();
  RunLoop::main().run(duration - 0.05);
  EXPECT_TRUE(tabs->presentedViewController());
  RunLoop::main().run(0.1);
  EXPECT_FALSE(tabs->presentedViewController());
}

TEST_F(ModelViewOverflowTest, movesOnAStraightWay) {
  const auto paint = [&](const std::string& name) {
    return Painting("overflow " + name, window->bounds().size, [&](CGContext& context) { window->paint(context); });
  };
  this->open(0.15);
  paint("opens");
  RunLoop::main().run(2);
  const auto open = paint("open");
  // One point inside the panel's corner still lies outside its rounding of 14, so it shows the
  // overlay, while the middle of the same line shows the panel.
  const auto top = panel().minY() + 1;
  EXPECT_NE(open.color({panel().minX() + 1, top}), open.color({panel().midX(), top})) << "no round corner";
  tapBeside();
  RunLoop::main().run(0.12);
  // The bounds themselves shrink from 300, so the content is laid out smaller and not merely
  // scaled by a transform.
  EXPECT_LT(overflow->view()->bounds().height(), 200);
  paint("closes");
  expectClosed();
}

}
}
