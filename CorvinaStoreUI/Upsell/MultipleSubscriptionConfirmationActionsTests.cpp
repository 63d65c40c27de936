/*
 * Drives the actions in a test app on a phone with a sheet really presented, then reads the result
 * from the navigation stack. Each test runs the main loop for a while before it looks, because
 * navigation begins only when the dismissal has ended.
 */
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionConfirmationActions.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// The actions hold the sheet weakly and the constructor's own reference ends with it, so it is the
// presentation that keeps the sheet alive for the tests.
struct MultipleSubscriptionConfirmationActionsTest : testing::Test {
  MultipleSubscriptionConfirmationActionsTest() {
    resetSystem();
    app = make<TestApp>(Device::phone());
    const auto sheet = make<UIViewController>();
    actions = make<MultipleSubscriptionConfirmationActions>(app->graph(), make<MetricsController>(app->graph()));
    actions->setSheet(sheet);
    app->splitView()->present(sheet, false);
  }
  Ref<TestApp> app;
  Ref<MultipleSubscriptionConfirmationActions> actions;
};

TEST_F(MultipleSubscriptionConfirmationActionsTest, channelsOpenOnceTheSheetHasGone) {
  actions->seeAllChannels();
  RunLoop::main().run(3);
  EXPECT_FALSE(app->splitView()->presentedViewController());
  const auto pages = app->stack()->viewControllers();
  // A phone has no sidebar, so the page of channels stands on top of the library's root: two
  // pages.
  ASSERT_EQ(pages.size(), 2u);
  EXPECT_EQ(as<NavigationTabIdentifiable>(pages[0])->navigationTabIdentifier(), NavigationTab::Kind::library);
}

TEST_F(MultipleSubscriptionConfirmationActionsTest, aChannelOpensInTheCurrentTab) {
  const auto channel = make<LegacyChannelLockup>();
  channel->setClickAction(make<FlowAction>(FlowPage::shows));
  actions->show(channel);
  RunLoop::main().run(3);
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
}

// A new lockup has no click action. The sheet still goes, the stack keeps its root alone and the
// log gets exactly one line.
TEST_F(MultipleSubscriptionConfirmationActionsTest, aChannelWithoutAPageClosesTheSheetAndSaysSo) {
  const LogCapture log;
  actions->show(make<LegacyChannelLockup>());
  RunLoop::main().run(3);
  EXPECT_FALSE(app->splitView()->presentedViewController());
  EXPECT_EQ(app->stack()->viewControllers().size(), 1u);
  ASSERT_EQ(log.lines().size(), 1u);
}

}
}
