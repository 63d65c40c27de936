/*
 * Checks the tab controller through the order of calls that its pages and its delegate write to
 * one shared log, and checks that tab titles can be read. The first test goes step by step, so
 * each part starts from the selection the one before it left, and takeCalls() empties the log
 * between them. The second works out the contrast of an unselected title by hand, in light and
 * dark.
 */
#include "Platform/UIKit/Controllers/UITabBarController.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <cmath>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controllers/Testing.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {
using testing::ElementsAre;
using testing::IsEmpty;

class Tab : public LoggedController {
 public:
  // Both moves do nothing here, so the expected lists hold only loading, appearance and the
  // delegate's calls.
  void willMove(Ref<UIViewController>) override {}
  void didMove(Ref<UIViewController>) override {}
};

// Writes to the same log as the pages, which shows whether the delegate was called before or after
// they changed.
struct Delegate : Object, UITabBarControllerDelegate {
  bool tabBarControllerShouldSelect(UITabBarController&, UIViewController& tab) override {
    LoggedController::calls().push_back("should select " + dynamic_cast<Tab&>(tab).name());
    return allows;
  }
  void tabBarControllerDidSelect(UITabBarController&, UIViewController& tab) override {
    LoggedController::calls().push_back("did select " + dynamic_cast<Tab&>(tab).name());
  }
  bool allows = true;
};

TEST(UITabBarControllerTest, tellsTabsAndDelegateWhatTheUserChose) {
  resetUIKit();
  takeCalls();
  auto window = make<UIWindow>();
  auto tabs = make<UITabBarController>();
  auto a = make<Tab>("A"), b = make<Tab>("B"), c = make<Tab>("C"), player = make<Tab>("Player");
  // The test has to hold the delegate itself, as the controller keeps only a weak reference.
  auto delegate = make<Delegate>();
  tabs->setDelegate(weak<UITabBarControllerDelegate>(delegate.get()));
  EXPECT_EQ(tabs->selectedIndex(), NSNotFound);
  tabs->setViewControllers({a, b, c});
  window->setRootViewController(tabs);
  window->makeKeyAndVisible();
  window->setSafeAreaInsets({0, 0, 34, 0});
  // Did-appear calls wait until layout is done, so the run loop has to turn once before the log is
  // read.
  RunLoop::main().turn();
  EXPECT_THAT(takeCalls(), ElementsAre("A loaded", "A will appear", "A did appear"));
  // The buttons' 49 from the controller and the window's own 34 add up to 83.
  EXPECT_EQ(a->view()->safeAreaInsets().bottom, 49 + 34);

  auto bar = tabs->tabBar();
  // The middle of three equal tabs is B at whatever width, and 20 lies within the height of the
  // buttons.
  InputDispatcher::shared().tap(bar.get(), CGPoint{bar->bounds().midX(), 20});
  EXPECT_EQ(tabs->selectedViewController(), b);
  EXPECT_THAT(takeCalls(), ElementsAre("should select B", "B loaded", "A will disappear", "B will appear",
                                       "A did disappear", "B did appear", "did select B"));
  // Choosing the selected tab again still asks and tells the delegate, but no page moves.
  tabs->tapTab(1);
  EXPECT_THAT(takeCalls(), ElementsAre("should select B", "did select B"));
  delegate->allows = false;
  tabs->tapTab(0);
  EXPECT_EQ(tabs->selectedIndex(), 1);
  delegate->allows = true;
  // Throws away the question about A, which was logged although the answer was no.
  takeCalls();

  tabs->setTransientViewController(player, false);
  EXPECT_THAT(takeCalls(), ElementsAre("Player loaded", "B will disappear", "Player will appear", "B did disappear",
                                       "Player did appear"));
  // The selection moves to A underneath, while the player remains the page to show, so no page is
  // told anything.
  tabs->setSelectedIndex(0);
  EXPECT_EQ(tabs->transientViewController(), player) << "only the user leaves it by choosing a tab";
  EXPECT_THAT(takeCalls(), IsEmpty());
  tabs->tapTab(0);
  EXPECT_EQ(tabs->transientViewController(), nullptr);
  EXPECT_THAT(takeCalls(), ElementsAre("should select A", "Player will disappear", "A will appear",
                                       "Player did disappear", "A did appear", "did select A"));

  // A was at 0 and is now at 1, and stays selected. In the next list it is missing, so the first
  // tab, B, takes over.
  tabs->setViewControllers({c, a});
  EXPECT_EQ(tabs->selectedIndex(), 1);
  tabs->setViewControllers({b, c});
  EXPECT_EQ(tabs->selectedViewController(), b);
  EXPECT_EQ(a->parent(), nullptr);
  tabs->setViewControllers({});
  EXPECT_EQ(tabs->selectedIndex(), NSNotFound);
  window->setHidden(true);
  resetUIKit();
}

TEST(UITabBar, canBeReadOverCoversOfAnyColour) {
  resetUIKit();
  const auto bar = make<UITabBar>(CGRect(0, 0, 390, 49));
  bar->setItems({make<UITabBarItem>("One", nullptr, 0), make<UITabBarItem>("Two", nullptr, 1)});
  bar->setSelectedIndex(0);
  bar->layoutIfNeeded();
  Ref<UILabel> name;  // of the other tab
  // Buttons are added after the background and the line, so the last subview is the button of the
  // second, unselected tab.
  for (const auto& view : bar->subviews().back()->subviews())
    if (const auto label = as<UILabel>(view)) name = label;
  ASSERT_TRUE(name);
  const auto material = make<UIBlurEffect>(UIBlurEffectStyle::systemMaterial)->steps().front();
  // Turns an sRGB grey into linear luminance. One channel is enough because all three are equal in
  // a grey; 0.5 gives about 0.21.
  const auto luminance = [](CGFloat grey) {
    return grey <= 0.04045 ? grey / 12.92 : std::pow((grey + 0.055) / 1.055, 2.4);
  };
  for (const auto style : {UIUserInterfaceStyle::light, UIUserInterfaceStyle::dark}) {
    const UITraitCollection traits{.userInterfaceStyle = style};
    const auto over = [](CGFloat above, CGFloat alpha, CGFloat below) { return above * alpha + below * (1 - alpha); };
    // The hardest cover for each style: black behind the light bar, white behind the dark one.
    const auto cover = style == UIUserInterfaceStyle::light ? 0 : 1;
    const auto plate = over(material.tint->cgColor(traits).red, material.alpha, cover);
    const auto text = name->textColor()->cgColor(traits);
    // The text colour may be translucent as well, so it is blended over the plate and not over the
    // bare cover.
    const auto letters = over(text.red, text.alpha, plate);
    const auto [darker, lighter] = std::minmax({luminance(plate), luminance(letters)});
    // The WCAG contrast ratio, which runs from 1 for equal colours to 21 for black on white; 4.5
    // is its AA minimum for normal text.
    EXPECT_GE((lighter + 0.05) / (darker + 0.05), 4.5);
  }
}
}

}
