/*
 * Tests the sheet from several sides: taps through a whole app on three devices, visibility events
 * with the view hosted alone, the arithmetic of the rows, and the look of each form. The taps go
 * by accessibility labels and are judged by how many pages the stack holds afterwards. The
 * visibility test needs no navigation and posts the app's notifications itself.
 */
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionConfirmationView.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Navigation/FlowDestination.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Upsell/MultipleSubscriptionChannelLockupView.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"
#include "Platform/Vellum/Drawing/Picture.h"
#include "Platform/Vellum/Testing.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Titles start over after the fifth, so channel 6 is "Lanternfold" again. Up to five channels have
// titles of their own, which lets a test find one by its text.
std::vector<Ref<LegacyChannelLockup>> channels(int count) {
  const std::vector<std::string> titles{"Lanternfold", "Copper & Static", "The Slow Evening Network", "Tidewater",
                                        "North Window"};
  std::vector<Ref<LegacyChannelLockup>> channels;
  for (int i = 0; i < count; i++) {
    const auto channel = make<LegacyChannelLockup>();
    channel->setTitle(titles[i % titles.size()]);
    channel->setSubtitles({{std::to_string(i + 2) + " shows"}});
    channel->setClickAction(make<FlowAction>(FlowPage::shows));
    channels.push_back(channel);
  }
  return channels;
}

struct MultipleSubscriptionConfirmationViewTest : testing::Test {
  MultipleSubscriptionConfirmationViewTest() { resetSystem(); }
};

TEST_F(MultipleSubscriptionConfirmationViewTest, itsButtonsDoWhatTheySay) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    SCOPED_TRACE(device.size.width);
    resetSystem();
    const auto app = make<TestApp>(device);
    // Opens a new sheet, taps what begins with the text and waits for dismissal and navigation. A
    // prefix is enough, as a label may go on after the title. A sheet that didn't open gives 0
    // too, which none of the expectations accept.
    const auto pagesAfterTapOn = [&](const std::string& text) -> std::size_t {  // 0: the sheet stays
      const auto found = make<FlowAction>(FlowPage::multipleSubscriptionConfirmation);
      found->setPageData(channels(5));
      found->setPresentationContext(FlowPresentationContext::presentModalFormSheet);
      app->run(found);
      const auto sheet = app->splitView()->presentedViewController();
      if (!sheet) return 0;
      for (const auto& element : Vellum::accessibilityElements(*sheet->view())) {
        if (element->accessibilityLabel().value_or("").starts_with(text)) InputDispatcher::shared().tap(element.get());
      }
      RunLoop::main().run(3);
      return app->splitView()->presentedViewController() ? 0 : app->stack()->viewControllers().size();
    };
    // The order counts, since all three taps share one app. "Not Now" comes first, while the stack
    // has only its root; the channel then adds a page to the current tab; the last tap changes the
    // tab, which is checked right after it.
    EXPECT_EQ(pagesAfterTapOn("Not Now"), 1u);
    EXPECT_EQ(pagesAfterTapOn("Copper & Static"), 2u);
    const bool hasSidebar = device != Device::phone();  // with a row for channels
    // With a sidebar the channels are a tab of their own and its root is the only page. On the
    // phone they are pushed onto the library, which makes two.
    EXPECT_EQ(pagesAfterTapOn("See All My Channels"), hasSidebar ? 1u : 2u);
    EXPECT_EQ(as<NavigationTabIdentifiable>(app->stack()->viewControllers()[0])->navigationTabIdentifier(),
              hasSidebar ? NavigationTab::Kind::channels : NavigationTab::Kind::library);
  }
}

TEST_F(MultipleSubscriptionConfirmationViewTest, reportsTheAppsComingAndGoingWhileItShows) {
  const auto metrics = make<MetricsController>(make<BaseObjectGraph>());
  const auto isCounted = [&] { return metrics->impressionsCalculator()->isVisible(); };
  const auto post = [](const std::string& name) { NotificationCenter::defaultCenter().post(name); };
  // Starts from hidden, so that the first expectation can only be met by the view's appearing.
  metrics->impressionsCalculator()->setVisible(false);
  Vellum::TestHost host(
      Vellum::View(MultipleSubscriptionConfirmationView()).environment<MetricsControllerKey>(metrics));
  EXPECT_TRUE(isCounted());
  post(ZTApplicationDidEnterBackgroundNotification);
  EXPECT_FALSE(isCounted());
  post(ZTApplicationDidBecomeActiveNotification);
  EXPECT_TRUE(isCounted());
  // Taking the view out of its superview stands for closing the sheet. The notification after it
  // must change nothing, because the view no longer takes itself to be visible.
  host.view->removeFromSuperview();
  EXPECT_FALSE(isCounted());
  post(ZTApplicationDidBecomeActiveNotification);
  EXPECT_FALSE(isCounted());
}

// The cases cover both sides of each condition: 5 in 2 columns keeps its single channel, 1 in 3
// has no row to borrow from, and 5 in 4 turns 4, 1 into 3, 2.
TEST_F(MultipleSubscriptionConfirmationViewTest, leavesNoChannelAloneInTheLastOfWideRows) {
  const auto rows = MultipleSubscriptionChannelLockupView::rowLengths;
  EXPECT_THAT(rows(0, 3), IsEmpty());
  EXPECT_THAT(rows(5, 2), ElementsAre(2, 2, 1));
  EXPECT_THAT(rows(1, 3), ElementsAre(1));
  EXPECT_THAT(rows(7, 3), ElementsAre(3, 2, 2));
  EXPECT_THAT(rows(5, 4), ElementsAre(3, 2));
}

// The page is made from its destination, as in the app, so the step from destination to view is
// covered too. A short and a long list are shown, and no text may be cut in either.
TEST_F(MultipleSubscriptionConfirmationViewTest, looksRightInEachForm) {
  for (const int count : {2, 14}) {
    showInEachForm(
        std::to_string(count) + " subscriptions found",
        [&](const Ref<UIWindow>& window) {
          startServicesOfTestApp();
          const FlowDestination found{FlowDestination::MultipleSubscriptionConfirmation{channels(count)}};
          window->setRootViewController(RootFlowController::shared()->viewControllerFor(found, {}));
        },
        [](const Ref<UIWindow>& window, const std::string& form) {
          SCOPED_TRACE(form);
          EXPECT_THAT(cutTexts(*window), IsEmpty());
        });
  }
}

}
}
