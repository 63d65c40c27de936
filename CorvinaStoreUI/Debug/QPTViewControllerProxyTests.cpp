/*
 * Runs the proxy against a whole test app, first as a phone and then as a tablet, and compares
 * what it answers with the page that the app shows. A second test follows a performance test that
 * can't run up to the failure it reports. The fixture finds the flow controller by way of the
 * split view, both for the proxy and for reading the current tab.
 */
#include "CorvinaStoreUI/Debug/QPTViewControllerProxy.h"

#include <gmock/gmock.h>

#include "AppFamily/Services/LPTTestRunner.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/TabManager.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Pages/PerformanceTestCase.h"
#include "CorvinaStoreUI/Pages/PerformanceTestable.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Kind = NavigationTab::Kind;

// Stands in for the runner of the tests and keeps the failure messages in the order in which they
// arrive.
struct Harness : Object, PerformanceTestRunner {
  std::vector<std::string> failures{};
  void fail(const PerformanceTestCase&, const std::string& message) override { failures.push_back(message); }
};

class QPTViewControllerProxyTest : public testing::Test {
 protected:
  QPTViewControllerProxyTest() { resetSystem(); }
  Ref<PerformanceTestable> prepare(const PerformanceTestCase& test) const {
    // The proxy is made anew for each call because a test may replace the app, and an older proxy
    // would still hold the controllers of the former one.
    return QPTViewControllerProxy{app->tabBar(), nearestFlowController(*app->splitView())}.prepareForTesting(test);
  }
  std::optional<NavigationTab> tab() const {
    return as<ParentFlowController>(nearestFlowController(*app->splitView()))->tabManager()->currentTab();
  }
  Ref<TestApp> app = make<TestApp>(Device::phone());
};

TEST_F(QPTViewControllerProxyTest, testsThePageThatItWasSentTo) {
  const auto browse = prepare({.tab = Kind::browse});
  EXPECT_EQ(tab(), Kind::browse);
  ASSERT_TRUE(browse);
  EXPECT_EQ(browse, as<PerformanceTestable>(app->page()));

  const FlowDestination ofNoTab{FlowDestination::Highlights{}}, ofTab{FlowDestination::Shows{}};
  const auto highlights = prepare({.tab = Kind::browse, .flowDestination = ofNoTab});
  // The root of the tab and the highlights pushed onto it.
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
  EXPECT_EQ(highlights, as<PerformanceTestable>(app->page()));
  EXPECT_NE(highlights, browse);
  // On a phone the tab of the destination is ignored: popToRoot removes the highlights, nothing is
  // pushed, and the first page is back.
  EXPECT_EQ(prepare({.tab = Kind::browse, .popToRoot = true, .flowDestination = ofTab}), browse);
  EXPECT_FALSE(prepare({.type = NowPlayingTest{}, .tab = Kind::browse})) << "this tab bar can't be tested";

  // The same destination on a tablet leads to its own tab, against the tab that the test asks for.
  app = make<TestApp>(Device::tablet());
  EXPECT_TRUE(prepare({.tab = Kind::browse, .flowDestination = ofTab}));
  EXPECT_EQ(tab(), Kind::shows) << "a sidebar has it";
}

TEST_F(QPTViewControllerProxyTest, saysWhyATestCantRun) {
  const auto harness = make<Harness>();
  const PerformanceTestCase test{.tab = Kind::browse};
  Services::LPTTestRunner::isLumenAvailable() = false;
  prepare(test)->perform(test, harness);
  // The failure comes with a delay: it isn't there after 2.9 seconds but is after 3.1, so both
  // runs of the loop are needed to pin it down.
  RunLoop::main().run(2.9);
  EXPECT_THAT(harness->failures, testing::IsEmpty());
  RunLoop::main().run(0.2);
  EXPECT_THAT(harness->failures, testing::ElementsAre("Lumen not available"));
}

}
}
