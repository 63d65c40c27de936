/*
 * Tests the layout helpers, controller containment, the search for the interaction context and
 * presentation from a view, in a window with a root controller. The fixture builds both anew for
 * each test and hides the window afterwards. Row and Page are small providers that give the search
 * two answers at different distances from the button.
 */
#include "AppFamily/CorvinaUI/Layout.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaUI/Containers.h"
#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/CorvinaUI/PresentationSource.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIPopoverPresentationController.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaUI {
namespace {

struct LayoutTest : testing::Test {
  // window and root are built before this body runs, so resetFamily() comes after them but before
  // the window is shown.
  LayoutTest() {
    resetFamily();
    window->setRootViewController(root);
    window->makeKeyAndVisible();
    window->layoutIfNeeded();
  }
  ~LayoutTest() override { window->setHidden(true); }
  Ref<UIWindow> window = make<UIWindow>();
  Ref<UIViewController> root = make<UIViewController>();
};

TEST_F(LayoutTest, pinsSubviewsToEdgesOrMargins) {
  const auto view = make<UIView>(CGRect(0, 100, 300, 200)), full = make<UIView>(), inMargins = make<UIView>(),
             mixed = make<UIView>();
  root->view()->addSubview(view);
  view->setLayoutMargins({10, 20, 30, 40});
  constrainFullSizeSubview(*view, full, false, {1, 2, 3, 4});
  constrainFullSizeSubview(*view, inMargins, true);
  addConstrainedSubviews(*view, {mixed});
  const auto constraints =
      layoutMarginsSubviewConstraints(*view, mixed, {5, 5, 5, 5}, UIRectEdge::top | UIRectEdge::right);
  // The helper leaves activation to its caller.
  for (const auto& constraint : constraints) EXPECT_FALSE(constraint->isActive());
  NSLayoutConstraint::activate(constraints);
  view->layoutIfNeeded();
  // The insets are top 1, left 2, bottom 3 and right 4: 300 - 2 - 4 = 294 wide, 200 - 1 - 3 = 196
  // high.
  EXPECT_EQ(full->frame(), CGRect(2, 1, 294, 196));
  // The margins 20 and 40 leave 240 of 300, and 10 and 30 leave 160 of 200.
  EXPECT_EQ(inMargins->frame(), CGRect(20, 10, 240, 160));
  // Top and right add 5 to the margins 10 and 40, left and bottom count from the view's edges: y
  // is 15, the width 300 - 5 - 45 = 250, the height 200 - 15 - 5 = 180.
  EXPECT_EQ(mixed->frame(), CGRect(5, 15, 250, 180));
}

TEST_F(LayoutTest, containsControllersProperly) {
  const Ref<UIViewController> child = make<OverlayViewController>(make<UIView>()), other = make<UIViewController>();
  ViewControllerContainment::add(nullptr, *root);
  ViewControllerContainment::add(child, *root);
  // A second add to the same parent must not list the child twice.
  ViewControllerContainment::add(child, *root);
  EXPECT_EQ(root->children(), std::vector<Ref<UIViewController>>{child});
  EXPECT_EQ(child->view()->subviews().front()->frame().size, root->view()->bounds().size);

  // Moving straight to another parent must take the child and its view out of the first.
  ViewControllerContainment::add(child, *other, CGRect(1, 2, 3, 4));
  EXPECT_TRUE(root->children().empty() && root->view()->subviews().empty());
  EXPECT_EQ(child->view()->frame(), CGRect(1, 2, 3, 4));
  ViewControllerContainment::remove(child);
  // The child has no parent any more, and removing it again must leave it so.
  ViewControllerContainment::remove(child);
  EXPECT_EQ(child->parent(), nullptr);
}

class Row : public UIView, public InteractionContextViewProviding {
 public:
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::episodeRow; }
};
// Answers for the view as well, so the test can tell that the nearer Row wins while page and
// origin still come from here.
class Page : public UIViewController, public InteractionContextViewProviding, public InteractionContextPageProviding {
 public:
  InteractionContext::View interactionContextView() const override { return InteractionContext::View::showHero; }
  InteractionContext::Page interactionContextPage() const override { return {.name = "charts"}; }
  InteractionContext::Origin interactionContextOrigin() const override { return InteractionContext::Origin::library; }
};

TEST_F(LayoutTest, findsWhereTheUserIs) {
  const auto page = make<Page>();
  const auto row = make<Row>();
  const auto button = make<UIView>();
  // Outside a hierarchy the button finds no provider, and the defaults remain.
  EXPECT_EQ(interactionContext(*button), InteractionContext());
  row->addSubview(button);
  page->view()->addSubview(row);
  const InteractionContext expected{
      {.name = "charts"}, InteractionContext::Origin::library, InteractionContext::View::episodeRow};
  EXPECT_EQ(interactionContext(*button), expected);
}

TEST_F(LayoutTest, presentsFromAView) {
  const auto source = make<UIView>(CGRect(10, 10, 50, 50));
  root->view()->addSubview(source);
  const auto menu = make<UIViewController>();
  menu->setModalPresentationStyle(UIModalPresentationStyle::popover);
  PresentationSource(root, source, CGPoint{5, 6}).present(menu);
  // The presentation is animated, so the main loop gets time to run before the outcome is checked.
  RunLoop::main().run(1);
  EXPECT_EQ(topViewController(), menu);
  EXPECT_EQ(menu->popoverPresentationController()->sourceView(), source);
  EXPECT_EQ(menu->popoverPresentationController()->sourceRect()->origin, CGPoint(5, 6));
  // Given the view alone, the source finds the controller through the hierarchy.
  EXPECT_EQ(PresentationSource(source).viewController(), root);
  PresentationSource(nullptr).present(make<UIViewController>());  // does nothing
  root->dismiss(false);
  RunLoop::main().run(1);
}

}
}
