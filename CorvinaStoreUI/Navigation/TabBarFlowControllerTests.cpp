/*
 * Checks the tab bar flow on a phone with real stacks in a visible window. The fixture builds
 * three tabs, listen, browse and search at indices 0 to 2, each with two pages, so that a return
 * to the first page shows as a count falling from 2 to 1. Tests drive the flow or tap the bar, run
 * the main loop where work needs time to finish, and then look at the selection, the stacks and
 * the transient page.
 */
#include "CorvinaStoreUI/Navigation/TabBarFlowController.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/NavigationFlowController.h"
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using Tab = NavigationTab::Kind;

struct TabBarFlowControllerTest : testing::Test {  // a tab bar that stands alone
  TabBarFlowControllerTest() {
    // The system is reset before the app and its graph are made, so that no state of an earlier
    // test reaches them.
    resetSystem();
    graph = make<TestApp>(Device::phone())->graph();
    for (const auto tab : {Tab::listen, Tab::browse, Tab::search}) {
      const auto stack = makeFlowNavigationController(graph);
      stack->setViewControllers({make<UIViewController>(), make<UIViewController>()});
      // The tag ties a stack to its tab; selectTabIfPossible looks tabs up by it.
      stack->setTabBarItem(make<UITabBarItem>("tab", nullptr, NavigationTab(tab).intValue()));
      stacks.push_back(stack);
    }
    tabBar->setViewControllers({stacks.begin(), stacks.end()});
    loading = makeFlowNavigationController(graph);
    flow = make<TabBarFlowController>(tabBar, loading, graph);
    window->setRootViewController(tabBar);
    window->makeKeyAndVisible();
    RunLoop::main().run(1);
  }
  // Takes the window off the screen before the members are released.
  ~TabBarFlowControllerTest() override { window->setHidden(true); }

  Ref<BaseObjectGraph> graph;
  std::vector<Ref<FlowNavigationController>> stacks;
  Ref<UITabBarController> tabBar = make<UITabBarController>();
  Ref<FlowNavigationController> loading;
  Ref<TabBarFlowController> flow;
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(TabBarFlowControllerTest, runsWhatFollowsInTheNewTabAndTellsTheHost) {
  std::vector<std::string> log;
  flow->setTabChangeUpdateHandler([&](const NavigationTab& tab, const auto&) { log.push_back(tab.stringValue()); });
  // Records where it runs, so the log proves both that the host was told first and that search was
  // already selected.
  const auto note = make<ClosureAction>("note", [&](const Any&) {
    log.push_back(tabBar->selectedViewController() == stacks[2] ? "in search" : "elsewhere");
  });
  flow->change(Tab::search, {note}, true, false, false);
  RunLoop::main().run(1);
  EXPECT_THAT(log, ElementsAre("search", "in search"));
  // One of the two pages is left because popToRoot was passed as true.
  EXPECT_EQ(stacks[2]->viewControllers().size(), 1u);
  EXPECT_EQ(mostRecentTabIdentifier(*NSUserDefaults::standard()), StoreTab::Identifier::search);

  // Search is on screen, so "current" resolves to browse, at index 1; the unspecified change after
  // it then stays there.
  flow->change(Tab::current, {}, false, false, false);  // a search gives way to the store
  EXPECT_EQ(tabBar->selectedViewController(), stacks[1]);
  flow->change(Tab::unspecified, {}, false, false, false);
  EXPECT_EQ(tabBar->selectedViewController(), stacks[1]);
}

TEST_F(TabBarFlowControllerTest, coversTheTabWhileLoading) {
  flow->change(Tab::loading, {}, false, false, false);
  EXPECT_EQ(tabBar->transientViewController(), loading);
  // The tab beneath is still the first one, since loading only covers it.
  EXPECT_EQ(tabBar->selectedViewController(), stacks[0]);
  // The fourth argument preserves the transient page, so loading stays on top of browse; the same
  // change without it uncovers the tab.
  flow->change(Tab::browse, {}, false, true, false);
  EXPECT_EQ(tabBar->transientViewController(), loading);
  flow->change(Tab::browse, {}, false, false, false);
  EXPECT_FALSE(tabBar->transientViewController());
}

TEST_F(TabBarFlowControllerTest, aSecondTapLeadsBackToTheFirstPage) {
  // The first tab is already selected at the start, so a single tap here counts as the second.
  // Tapping tab 1 afterwards merely selects it, and both its pages remain.
  tabBar->tapTab(0);
  RunLoop::main().run(1);
  EXPECT_EQ(stacks[0]->viewControllers().size(), 1u);
  tabBar->tapTab(1);
  EXPECT_EQ(currentNavigationTab(*tabBar), Tab::browse);
  EXPECT_EQ(stacks[1]->viewControllers().size(), 2u);
}

TEST_F(TabBarFlowControllerTest, doesntChooseBetweenEqualTabs) {
  // Browse now carries the tag of search, 3, so two tabs match; the lookup logs one message and
  // leaves index 0 selected instead of taking the first match.
  stacks[1]->tabBarItem()->setTag(stacks[2]->tabBarItem()->tag());
  const LogCapture log;
  selectTabIfPossible(*tabBar, Tab::search);
  EXPECT_EQ(tabBar->selectedIndex(), 0);
  ASSERT_EQ(log.lines().size(), 1u);
  EXPECT_EQ(log.lines()[0].publicMessage, "Found 2 tabs with tag = 3, expecting exactly one.");
}

}
}
