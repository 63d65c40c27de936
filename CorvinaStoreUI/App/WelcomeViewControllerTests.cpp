/*
 * Presents the welcome sheet and checks its deferred blocks, its log, the privacy link and its
 * layout on various devices. presentWelcome() returns once the run loop has had time to finish the
 * transition, and input goes through InputDispatcher as a user's would. The layout tests walk the
 * view tree by position, so they depend on the order in which WelcomeViewController adds its
 * subviews.
 */
#include "CorvinaStoreUI/App/WelcomeViewController.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Each call sets a new root and makes a new controller, so a loop can use it repeatedly with the
// fixture's one window.
Ref<WelcomeViewController> presentWelcome(UIWindow& window) {
  window.setRootViewController(make<UIViewController>());
  window.makeKeyAndVisible();
  const auto welcome = make<WelcomeViewController>();
  welcome->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  window.rootViewController()->present(welcome, true);
  RunLoop::main().run(1);
  return welcome;
}

struct WelcomeViewControllerTest : testing::Test {
  WelcomeViewControllerTest() { resetSystem(); }
  ~WelcomeViewControllerTest() override { window->setHidden(true); }
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(WelcomeViewControllerTest, runsWhatWaitedForTheUserOnceAndInOrder) {
  // Once by tapping the button and once by the Return key, which have to behave alike.
  for (const auto byKey : {false, true}) {
    SCOPED_TRACE(byKey);
    const auto welcome = presentWelcome(*window);
    EXPECT_TRUE(welcome->isAcknowledgementRequired() && welcome->isModalInPresentation());
    std::vector<int> ran;
    // The controller stores this block, so a strong reference in it would make the controller keep
    // itself alive.
    welcome->deferUntilAcknowledged([&, again = weak(welcome.get())] {
      ran.push_back(1);
      // Block 9 is deferred while the others run. It goes into the emptied list, so it must not
      // show up among 1, 2, 3.
      if (const auto controller = again.lock()) controller->deferUntilAcknowledged([&] { ran.push_back(9); });
    });
    welcome->deferUntilAcknowledged([&] { ran.push_back(2); });
    welcome->deferUntilAcknowledged([&] { ran.push_back(3); });

    // The second press comes while the first dismissal is still under way and must not run the
    // blocks again.
    for (int times = 0; times < 2; times++) {  // impatiently
      if (byKey) {
        InputDispatcher::shared().keyPressed({Key::enter});
      } else {
        InputDispatcher::shared().tap(welcome->continueButton().get());
      }
    }
    // The flag falls at the press itself, but the blocks wait for the end of the dismissal, which
    // needs the run loop.
    EXPECT_FALSE(welcome->isAcknowledgementRequired());
    EXPECT_TRUE(ran.empty());
    RunLoop::main().run(1);
    EXPECT_THAT(ran, testing::ElementsAre(1, 2, 3));
    EXPECT_FALSE(window->rootViewController()->presentedViewController());
  }
}

TEST_F(WelcomeViewControllerTest, logsADismissalWithoutTheUsersConsent) {
  presentWelcome(*window);
  // Starts after the presentation, so the message about showing the sheet does not count towards
  // the one line expected.
  const LogCapture log;
  window->rootViewController()->dismiss(false);
  RunLoop::main().run(1);
  ASSERT_EQ(log.lines().size(), 1);
  EXPECT_EQ(log.lines()[0].message, "Dismissing welcome screen BUT USER HAS NOT ACKNOWLEDGED");
  EXPECT_EQ(log.lines()[0].type, LogType::error);
}

TEST_F(WelcomeViewControllerTest, tellsWhatBecomesOfTheUsersData) {
  const auto welcome = presentWelcome(*window);
  // The first child controller is the privacy link that viewDidLoad() embeds.
  InputDispatcher::shared().tap(welcome->children().front()->view().get());
  RunLoop::main().run(1);
  ASSERT_TRUE(as<UIAlertController>(welcome->presentedViewController()));
  // Enter has to close the alert alone. If it reached the key command of the sheet below, the
  // terms would be acknowledged unread.
  InputDispatcher::shared().keyPressed({Key::enter});
  RunLoop::main().run(1);
  EXPECT_FALSE(welcome->presentedViewController());
  EXPECT_TRUE(welcome->isAcknowledgementRequired());
}

TEST_F(WelcomeViewControllerTest, fitsItsSheetInEachForm) {
  const auto show = [](const Ref<UIWindow>& shown) { presentWelcome(*shown); };
  showInEachForm("welcome", show, [](const Ref<UIWindow>& shown, const std::string& form) {
    SCOPED_TRACE(form);
    const auto welcome = as<WelcomeViewController>(shown->rootViewController()->presentedViewController());
    EXPECT_THAT(cutTexts(*welcome->view()), testing::IsEmpty());
    // Phones may give the sheet another size; elsewhere the breakable constraints have to win with
    // 640 by 580.
    if (!form.starts_with("phone")) {
      EXPECT_EQ(welcome->view()->bounds().size, (CGSize{640, 580}));
    }
    const auto start = welcome->continueButton();
    const auto place = start->convertTo(start->bounds(), nullptr);
    // The intersection equals the button's frame only if the button lies wholly inside the window.
    EXPECT_EQ(shown->bounds().intersection(place), place);
  });
}

TEST_F(WelcomeViewControllerTest, saysAllAtOnceOnAPhoneOnItsSide) {
  for (const auto size : {CGSize{844, 390}, CGSize{667, 375}}) {
    auto device = Device::phone();
    device.size = size;
    device.becomeCurrent();
    const auto welcome = presentWelcome(*window);
    const auto scrollView = welcome->view()->subviews().front();
    // Goes from the scroll view through its content and the stack to the third arranged view, the
    // feature list.
    const auto features = scrollView->subviews().front()->subviews().front()->subviews().at(2);
    // Both edges are in the coordinates of the sheet's view, so this says that the features end
    // above the button without scrolling.
    EXPECT_LE(features->convertTo(features->bounds(), welcome->view().get()).maxY(), scrollView->frame().maxY());
    window->rootViewController()->dismiss(false);
  }
}

TEST_F(WelcomeViewControllerTest, scrollsOnSmallPhones) {
  for (const auto size : {CGSize{320, 568}, CGSize{667, 375}}) {
    SCOPED_TRACE(describe(size.width));
    auto traits = UITraitCollection::current();
    // Larger than the size the sheet allows, so this also covers its limit; even the limited text
    // needs to scroll here.
    traits.preferredContentSizeCategory = UIContentSizeCategory::accessibilityExtraExtraExtraLarge;
    UIScreen::main()->configure(size, traits);
    const auto welcome = presentWelcome(*window);
    const auto start = welcome->continueButton();
    // The button is outside the scroll view, so it has to be visible before any scrolling.
    EXPECT_LE(start->convertTo(start->bounds(), nullptr).maxY(), size.height) << "in sight at once";
    const auto scrollView = as<UIScrollView>(welcome->view()->subviews().front());
    const auto content = scrollView->subviews().front();
    EXPECT_GT(scrollView->contentSize().height, scrollView->bounds().height());
    // A part above 0 could not be reached by scrolling. That would happen if the weak tie to the
    // top margin gave way for lack of height.
    for (const auto& part : content->subviews().front()->subviews())
      EXPECT_GE(part->convertTo(part->bounds(), content.get()).minY(), 0);
    EXPECT_THAT(cutTexts(*content), testing::IsEmpty());

    // Also closes the sheet, so that the next size starts without it.
    InputDispatcher::shared().tap(start.get());
    EXPECT_FALSE(welcome->isAcknowledgementRequired());
    RunLoop::main().run(1);
  }
}

}
}
