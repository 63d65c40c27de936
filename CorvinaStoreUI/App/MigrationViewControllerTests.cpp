/*
 * Presents MigrationViewController in a window and checks which deferred block runs and when, the
 * size it asks for, and that its texts are not cut. The controllers go through present(), which
 * shows them as a form sheet and then runs the main loop, so that the checks see a settled
 * transition. The fixture resets the system in its constructor and hides the window at the end.
 */
#include "CorvinaStoreUI/App/MigrationViewController.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Installs a new root on each call, so the same controller can be presented again in one window
// without the former root in the way.
void present(UIWindow& window, const Ref<UIViewController>& controller) {
  window.setRootViewController(make<UIViewController>());
  window.makeKeyAndVisible();
  controller->setModalPresentationStyle(UIModalPresentationStyle::formSheet);
  window.rootViewController()->present(controller, true);
  RunLoop::main().run(1);
}

struct MigrationViewControllerTest : testing::Test {
  MigrationViewControllerTest() { resetSystem(); }
  ~MigrationViewControllerTest() override { window->setHidden(true); }
  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(MigrationViewControllerTest, runsTheLastDeferredBlockOnceAfterItHasGone) {
  const auto migration = make<MigrationViewController>();
  std::vector<int> ran;
  migration->deferUntilAcknowledged([&] { ran.push_back(1); });
  migration->deferUntilAcknowledged([&] { ran.push_back(2); });
  EXPECT_TRUE(migration->isAcknowledgementRequired() && migration->isModalInPresentation());
  // Round one expects 0 blocks before the dismissal and round two expects 1; after both the list
  // is just {2}. So a later block replaces an earlier one, and showing the controller again does
  // not repeat it.
  for (int times = 0; times < 2; times++) {
    present(*window, migration);
    EXPECT_EQ(ran.size(), times);
    migration->setAcknowledgementRequired(false);
    window->rootViewController()->dismiss(true);
    RunLoop::main().run(1);
    EXPECT_THAT(ran, testing::ElementsAre(2));
  }
}

TEST_F(MigrationViewControllerTest, asksForRoomInANavigationController) {
  Device::tablet().becomeCurrent();
  const auto migration = make<MigrationViewController>();
  const auto navigation = make<UINavigationController>();
  navigation->setViewControllers({migration}, false);
  // The navigation controller is what gets presented, so the 540 by 620 of its child has to reach
  // it for the sheet to take that size.
  present(*window, navigation);
  EXPECT_EQ(migration->preferredContentSize(), (CGSize{540, 620}));
  EXPECT_EQ(navigation->preferredContentSize(), (CGSize{540, 620}));
  EXPECT_EQ(navigation->view()->bounds().size, (CGSize{540, 620}));
}

TEST_F(MigrationViewControllerTest, fitsItsSheetInEachForm) {
  const auto show = [](const Ref<UIWindow>& shown) { present(*shown, make<MigrationViewController>()); };
  showInEachForm("migration", show, [](const Ref<UIWindow>& shown, const std::string& form) {
    SCOPED_TRACE(form);
    EXPECT_THAT(cutTexts(*shown->rootViewController()->presentedViewController()->view()), testing::IsEmpty());
  });
}

}
}
