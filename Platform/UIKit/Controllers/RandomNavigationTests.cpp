// Thousands of random changes of screen, also while others are moving: every page hears of all that happens to it, in
// order, and in the end those have appeared whose views are in the window.
#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UISplitViewController.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
// A page that checks its own calls. `last_` holds the latest one, and the normal round is will
// appear, did appear, will disappear, did disappear. Two shortcuts are allowed for transitions
// that turn back: will disappear straight after will appear, and will appear straight after will
// disappear.
class OrderedPage : public UIViewController {
 public:
  Block onAppear{};
  void viewWillAppear(bool) override { expect("did disappear", "will appear"); }
  void viewDidAppear(bool) override {
    expect("will appear", "did appear");
    // Emptied before it is called, since the action may change screens and bring this page up
    // again; it runs once.
    if (auto action = std::exchange(onAppear, nullptr)) action();
  }
  void viewWillDisappear(bool) override {
    EXPECT_TRUE(last_ == "did appear" || last_ == "will appear") << last_;
    last_ = "will disappear";
  }
  void viewDidDisappear(bool) override { expect("will disappear", "did disappear"); }
  void willMove(Ref<UIViewController> parent) override { announced_ = parent; }
  // Both calls must name the same parent; a null parent matches too, as the empty weak reference
  // locks to null.
  void didMove(Ref<UIViewController> parent) override { EXPECT_EQ(announced_.lock(), parent); }

  // Holds only when everything has come to rest, for a page in transition may have a coordinator
  // and be between two calls.
  void check() {
    bool isShown = isViewLoaded() && view()->window();
    EXPECT_EQ(last_, isShown ? "did appear" : "did disappear");
    EXPECT_EQ(appearState(), isShown ? UIAppearState::appeared : UIAppearState::disappeared);
    EXPECT_FALSE(transitionCoordinator());
  }

 private:
  void expect(const std::string& before, const std::string& now) {
    bool isTurningBack = now == "will appear" && last_ == "will disappear";
    EXPECT_TRUE(last_ == before || isTurningBack) << now << " after " << last_;
    last_ = now;
  }
  std::string last_ = "did disappear";
  Weak<UIViewController> announced_{};
};

class RandomScreens {
 public:
  // Three stacks become the tabs of the compact column and the fourth is the secondary column. The
  // seed settles the random choices, so a failing run can be repeated.
  explicit RandomScreens(unsigned seed) : random_(seed) {
    resetUIKit();
    for (auto& stack : stacks_) stack->setViewControllers({newPage()});
    tabs_->setViewControllers({stacks_.begin(), stacks_.end() - 1});
    split_->setViewController(newPage(), UISplitViewController::Column::primary);
    split_->setViewController(stacks_.back(), UISplitViewController::Column::secondary);
    split_->setViewController(tabs_, UISplitViewController::Column::compact);
    window_->setRootViewController(split_);
    window_->makeKeyAndVisible();
    resize(true);
  }
  ~RandomScreens() { window_->setHidden(true); }

  void step() {
    change();
    // One step in three lets 0 to 0.5 seconds pass; otherwise the next change comes at once and
    // can meet transitions still under way.
    if (below(3) == 0) RunLoop::main().run(0.1 * below(6));
  }
  void check() {
    // Three seconds let running transitions end, along with changes that pages make on appearing.
    RunLoop::main().run(3);
    window_->layoutIfNeeded();
    for (auto& page : pages_) page->check();
    int shown = 0;
    for (auto& page : pages_) shown += page->appearState() == UIAppearState::appeared;
    // Collapsed shows one page, expanded two, and a presented stack adds one: expanded with a
    // sheet makes 3.
    EXPECT_EQ(shown, (split_->isCollapsed() ? 1 : 2) + (split_->presentedViewController() ? 1 : 0));
  }

 private:
  int below(int limit) { return int(random_() % unsigned(limit)); }
  void resize(bool isCompact) {
    auto traits = window_->traitCollection();
    traits.horizontalSizeClass = isCompact ? UIUserInterfaceSizeClass::compact : UIUserInterfaceSizeClass::regular;
    window_->resize({isCompact ? 390.0 : 1100.0, 700}, traits);
  }
  Ref<OrderedPage> newPage() {
    auto page = pages_.emplace_back(make<OrderedPage>());
    // About one page in eight changes the screen from within its own viewDidAppear.
    if (below(8) == 0) page->onAppear = [this] { change(); };
    return page;
  }
  // With a presented stack the choice falls on it half the time; otherwise on one of the four,
  // seen or not.
  Ref<UINavigationController> stack() {
    auto above = as<UINavigationController>(split_->presentedViewController());
    return above && below(2) ? above : stacks_[std::size_t(below(int(stacks_.size())))];
  }

  void change() {
    bool isAnimated = below(2);
    auto stack = this->stack();
    switch (below(10)) {
      case 0:
      case 1:
        return stack->pushViewController(newPage(), isAnimated);
      case 2:
        stack->popViewController(isAnimated);
        return;
      case 3:
        stack->popToRootViewController(isAnimated);
        return;
      case 4: {
        auto pages = stack->viewControllers();
        std::shuffle(pages.begin(), pages.end(), random_);
        // Keeps between one and all of the shuffled pages, so the list doesn't become empty: with
        // three pages, 1 + 0..2.
        pages.resize(std::size_t(1 + below(int(pages.size()))));
        if (below(2)) pages.push_back(newPage());
        return stack->setViewControllers(pages, isAnimated);
      }
      case 5: {
        auto other = this->stack();  // an open page moves there
        // The stack must have more than one page, so that it keeps one when its top moves away.
        if (other != stack && stack->viewControllers().size() > 1)
          other->pushViewController(stack->topViewController(), isAnimated);
        return;
      }
      case 6:
        return below(2) ? tabs_->tapTab(below(3)) : tabs_->setSelectedIndex(below(3));
      case 7: {
        auto top = split_->presentedViewController();
        if (top) return top->dismiss(isAnimated);
        auto sheet = make<UINavigationController>();
        sheet->setViewControllers({newPage()});
        return stacks_[0]->present(sheet, isAnimated);
      }
      case 8:
        return resize(below(2));
      default:
        return split_->dismiss(isAnimated);
    }
  }

  std::mt19937 random_;
  std::vector<Ref<OrderedPage>> pages_{};
  std::vector<Ref<UINavigationController>> stacks_{make<UINavigationController>(), make<UINavigationController>(),
                                                   make<UINavigationController>(), make<UINavigationController>()};
  Ref<UISplitViewController> split_ = make<UISplitViewController>();
  Ref<UITabBarController> tabs_ = make<UITabBarController>();
  Ref<UIWindow> window_ = make<UIWindow>(CGRect(0, 0, 390, 700));
};

TEST(RandomNavigationTest, everyPageHearsWhatHappensToIt) {
  for (unsigned seed = 0; seed < 25; seed++) {
    RandomScreens screens(seed);
    for (int step = 0; step < 60; step++) {
      SCOPED_TRACE("seed " + std::to_string(seed) + ", step " + std::to_string(step));
      screens.step();
      // Steps 5, 11 and so on to 59 are checked: ten times a seed, 250 times in all.
      if (step % 6 == 5) screens.check();
      if (testing::Test::HasFailure()) return;
    }
  }
  resetUIKit();
}

// Whoever owns the stack may drop it at any time; its view may outlive it.
TEST(RandomNavigationTest, aStackMayGoWhileItsPagesMove) {
  // First round: the window owns the stack and replaces it while the page reports its appearance.
  // Second round: the window has just the view, and the stack belongs to this test alone.
  for (bool isByCallback : {true, false}) {
    resetUIKit();
    auto window = make<UIWindow>(CGRect(0, 0, 390, 700));
    window->makeKeyAndVisible();
    auto stack = make<UINavigationController>();
    stack->setViewControllers({make<OrderedPage>()});
    auto page = make<OrderedPage>();
    if (isByCallback) {
      window->setRootViewController(stack);
      page->onAppear = [&] { window->setRootViewController(make<OrderedPage>()); };
    } else {
      window->addSubview(stack->view());
    }
    RunLoop::main().run(0.1);
    Weak<UINavigationController> weakStack = stack;
    // The temporary lives until the end of this statement. In the second round it is the last
    // owner, so the stack goes while the push is still moving.
    std::exchange(stack, nullptr)->pushViewController(page, true);
    RunLoop::main().run(1);
    EXPECT_TRUE(weakStack.expired());
    EXPECT_FALSE(page->parent());
    window->setHidden(true);
  }
  resetUIKit();
}
}

}
