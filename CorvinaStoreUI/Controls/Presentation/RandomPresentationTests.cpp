// Opens cards, overflows and HUDs at random and disturbs them in every way that a day brings. In the end they can be
// closed, and the page below answers again.
#include <gtest/gtest.h>

#include <random>
#include <string>
#include <vector>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/Overflow/ModelViewOverflowTransitioning.h"
#include "CorvinaStoreUI/Controls/Overflow/Testing.h"
#include "CorvinaStoreUI/Controls/Presentation/CardTransitioningDelegate.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDLoadingController.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// With it, the controller that presents does not fill the window.
struct Sides : UIViewController {  // a sidebar where there is room, and beside it the pages
  void init(const Ref<UIViewController>& pages) {
    UIViewController::init();
    addChild(pages);
    view()->addSubview(pages->view());
    pages->didMove(strong(this));
  }
  void viewDidLayoutSubviews() override {
    const auto bounds = view()->bounds();
    const CGFloat sidebar = bounds.width() > 800 ? 320 : 0;
    // A window 1180 wide leaves the pages 860, and one of 820 leaves them 500. At 800 or less they
    // get the full width.
    children().front()->view()->setFrame({sidebar, 0, bounds.width() - sidebar, bounds.height()});
  }
};

// One session drawn by chance. The constructor puts up a page filled by a button that counts its
// taps, step does one thing and lets a moment pass, and expectAFreePage closes what is left and
// checks that the button can be reached. All chance comes from random_, so a seed repeats its
// session as long as the number and order of the draws stay the same. A draw added anywhere
// changes the sessions of all seeds.
class Listener {
 public:
  explicit Listener(unsigned seed) : random_(seed) {
    resetSystem();
    device_.becomeCurrent();
    const auto page = make<UIViewController>();
    const auto button = make<UIButton>(page->view()->bounds());
    button->setAutoresizingMask(UIView::AutoresizingMask::flexibleWidth | UIView::AutoresizingMask::flexibleHeight);
    button->addAction(make<UIAction>("", [this](UIAction&) { ++taps_; }), UIControl::Event::touchUpInside);
    page->view()->addSubview(button);
    tabs_->setViewControllers({page});
    window_->setRootViewController(below(2) ? tabs_ : Ref<UIViewController>(make<Sides>(tabs_)));
    window_->makeKeyAndVisible();
    wait(1);
  }
  ~Listener() {
    // The button's action holds a bare this. The window is hidden and pending work runs out while
    // the members still exist.
    window_->setHidden(true);
    wait(1);
    resetSystem();
  }

  void step() {
    // Three in ten steps open something and two change the device. The other five kinds get one
    // each.
    switch (below(10)) {
      case 0:
      case 1:
      case 2:
        open();
        break;
      case 3:
        note("tap");
        tap(anywhere());
        break;
      case 4:
        drag();
        break;
      case 5:
        leaveAppAndReturn();
        break;
      case 6:
        note("dismiss");
        tabs_->dismiss(below(2));
        break;
      case 7:
        note("update");
        // Delays run from 0 to 0.4 seconds, and 0 hides at once. The list also keeps the tokens of
        // HUDs that have gone, so those are updated as well.
        for (auto& each : loading_) each.update({.text = "Nearly there", .dismissalDelay = 0.1 * below(5)});
        break;
      default:
        changeDevice();
    }
    // From 0 to 0.49 seconds, so the next step often falls into an animation that is still
    // running.
    const auto pause = 0.07 * below(8);
    note(std::to_string(pause));
    wait(pause);
  }

  void expectAFreePage() {
    note("end");
    // Loading HUDs without a delay stay until told to go. The wait also outlasts the toasts, which
    // would otherwise be counted among the windows below.
    for (auto& each : loading_) each.hide();
    wait(3);
    if (const auto shown = tabs_->presentedViewController()) {
      // Dismissing a controller that presents another closes the one above and leaves itself, so
      // the card below it remains to be examined.
      if (shown->presentedViewController()) {
        shown->dismiss(true);
        wait(2);
      }
      const auto frame = shown->view()->convertTo(shown->view()->bounds(), window_.get());
      // Equal only if all of it lies within the window.
      EXPECT_EQ(frame.intersection(window_->bounds()), frame);
      EXPECT_GE(std::min(frame.width(), frame.height()), 100);
      // Neither a drag broken off nor an animation cut short may leave its mark on the view.
      EXPECT_EQ(shown->view()->transform(), CGAffineTransform());
      EXPECT_EQ(shown->view()->alpha(), 1);
      // Where a tap beside it should close it, that way is put to the test. The others are
      // dismissed by code.
      if (closesByATapBesideIt(*shown)) {
        tap(besideAll());
      } else {
        shown->dismiss(true);
      }
      wait(2);
    }
    EXPECT_FALSE(tabs_->presentedViewController());
    EXPECT_EQ(UIApplication::shared()->windows().size(), 1u);
    // Only the root view: no dimming or container has stayed behind.
    EXPECT_EQ(window_->subviews().size(), 1u);
    EXPECT_EQ(tabs_->tabBar()->alpha(), 1);
    // Taps during the steps may have reached the button too, so only the difference counts.
    const auto before = taps_;
    tap(besideAll());
    EXPECT_EQ(taps_, before + 1);
  }
  const std::string& story() const { return story_; }

 private:
  static InputDispatcher& input() { return InputDispatcher::shared(); }
  static void wait(double seconds) { RunLoop::main().run(seconds); }
  // From 0 to count - 1, so count has to be at least 1.
  int below(int count) { return std::uniform_int_distribution(0, count - 1)(random_); }
  // Close to the right edge, because on the left there may be the bare sidebar. On a screen 390
  // wide this is x = 386.
  CGPoint besideAll() const { return {device_.size.width - 4, device_.size.height / 2}; }
  CGPoint anywhere() { return {CGFloat(below(int(device_.size.width))), CGFloat(below(int(device_.size.height)))}; }
  void note(const std::string& what) { story_ += what + ", "; }
  // A card closes this way unless it is modal, and so does whatever another delegate shows.
  // Without a delegate, a tap beside it is not expected to close it.
  static bool closesByATapBesideIt(const UIViewController& shown) {
    const auto card = as<CardTransitioningDelegate>(shown.transitioningDelegate());
    return card ? !card->configuration().isModal : shown.transitioningDelegate() != nullptr;
  }

  void open() {
    using Context = FlowPresentationContext;
    const auto present = [this](const Ref<UIViewController>& opened,
                                const Ref<UIViewControllerTransitioningDelegate>& by) {
      opened->setModalPresentationStyle(UIModalPresentationStyle::custom);
      opened->setTransitioningDelegate(by);
      tabs_->present(opened, below(4) > 0);
    };
    // 0 is a toast, 1 a loading HUD, and 2 and 3 an overflow where the width is regular. The rest
    // are cards, except that 6 puts a sheet over what is already shown.
    const auto kind = below(7);
    const auto shown = tabs_->presentedViewController();
    if (kind == 6 && shown) {
      note("sheet over it");
      shown->present(make<UIViewController>(), true);
    } else if (kind == 0) {
      note("toast");
      make<HUDViewController>(below(2) ? HUDType::following() : HUDType::composedReview())->present();
    } else if (kind == 1) {
      note("loading");
      const auto hud = make<HUDLoadingController>(LoadingConfiguration{.text = "Adding"});
      // Kept so that later steps can update the HUD and the end can hide it.
      loading_.push_back(hud->viewToken());
      hud->present();
    } else if (kind < 4 && tabs_->traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::regular) {
      note("overflow");
      present(makeTestOverflow(below(2) ? 300 : 3000), overflows_);
    } else {
      note("card");
      const Context contexts[] = {Context::presentCard, Context::presentModalCard, Context::presentSheet};
      const auto card = make<UIViewController>();
      // 0, 400 or 800 wide and 0, 500 or 1000 high: from no preference at all to more than a
      // screen of 390 by 844 can hold.
      card->setPreferredContentSize({CGFloat(below(3) * 400), CGFloat(below(3) * 500)});
      present(card, TransitioningDelegateProvider::delegateForContext(contexts[below(3)]));
    }
  }

  void tap(CGPoint at) {
    input().pressed(at);
    input().released(at);
  }
  // Moves down 20 points a frame and leaves the touch pressed. The caller decides whether it is
  // released.
  void pull(CGPoint from, int steps) {
    input().pressed(from);
    for (int step = 1; step <= steps; ++step) {
      wait(1 / 60.);
      input().pointerMoved({from.x, from.y + 20. * step});
    }
  }
  void drag() {
    note("drag");
    const CGPoint from{device_.size.width / 2, device_.size.height / 2};
    // 0 makes it a plain tap in the middle, and 14 a pull of 280 points.
    const auto steps = below(15);
    pull(from, steps);
    input().released({from.x, from.y + 20. * steps});
  }

  void leaveAppAndReturn() {
    using State = UIScene::ActivationState;
    const bool isTouching = below(2);
    note(isTouching ? "leave while pulling" : "leave");
    // This touch is not released here, so the app goes inactive in the middle of a drag.
    if (isTouching) pull({device_.size.width / 2, device_.size.height / 2}, below(15));
    const auto scene = UIWindowScene::main();
    scene->setActivationState(State::foregroundInactive);
    scene->setActivationState(State::background);
    // The short stay can end within a running fade, while the long one outlasts every delay used
    // here.
    wait(below(2) ? 0.05 : 100);
    scene->setActivationState(State::foregroundActive);
  }

  void changeDevice() {
    const CGSize sizes[] = {{1180, 820}, {820, 1180}, {390, 844}, {844, 390}, {320, 300}};
    const auto kind = below(4);
    // The names are picked by kind, so their order has to match the conditions below.
    note(std::vector<std::string>{"resize", "text size", "appearance", "direction"}[std::size_t(kind)]);
    if (kind == 0) device_.size = sizes[below(5)];
    if (kind == 1)
      UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
          below(2) ? UIContentSizeCategory::accessibilityExtraExtraExtraLarge : UIContentSizeCategory::large);
    if (kind == 2) device_.style = below(2) ? UIUserInterfaceStyle::dark : UIUserInterfaceStyle::light;
    if (kind == 3)
      device_.direction =
          below(2) ? UIUserInterfaceLayoutDirection::rightToLeft : UIUserInterfaceLayoutDirection::leftToRight;
    // What was changed in device_ takes effect here.
    device_.becomeCurrent();
  }

  std::mt19937 random_;
  Device device_ = Device::tablet();
  Ref<UITabBarController> tabs_ = make<UITabBarController>();
  Ref<UIWindow> window_ = make<UIWindow>();
  Ref<ModelViewOverflowTransitioning> overflows_ = make<ModelViewOverflowTransitioning>();
  std::vector<LoadingAction::ViewToken> loading_{};
  int taps_ = 0;
  std::string story_{};
};

}

TEST(RandomPresentation, leavesThePageFree) {
  // Stops at the first seed that fails, so that its story is not buried under others.
  for (unsigned seed = 1; seed <= 300 && !testing::Test::HasFailure(); ++seed) {
    Listener listener(seed);
    for (int step = 0; step < 25; ++step) listener.step();
    listener.expectAFreePage();
    // The seed is enough to run the session again. The story lists its steps, each followed by the
    // pause after it in seconds.
    if (testing::Test::HasFailure()) ADD_FAILURE() << "Seed " << seed << ": " << listener.story();
  }
}

}
