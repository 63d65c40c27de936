/*
 * Checks which button the shield offers and when it retries, with simulated taps and a network
 * state that the tests set. The tests give the error to the presenter and the handler to the
 * shield before showing it, since the texts and the button appear only once it enters a window.
 * The last test goes through ErrorViewController and lays its page out in a number of device
 * forms.
 */
#include "CorvinaStoreUI/Pages/ErrorShieldView.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Pages/ErrorViewController.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIContentUnavailableView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct ErrorShieldViewTest : testing::Test {
  ErrorShieldViewTest() {
    resetSystem();
    window->makeKeyAndVisible();
  }
  ~ErrorShieldViewTest() override { window->setHidden(true); }

  void show(const Ref<ErrorShieldView>& shield) {
    shield->setFrame(window->bounds());
    window->addSubview(shield);
    window->layoutIfNeeded();
  }
  // Taps the first visible button among the direct subviews of the error view, and fails the test
  // when there is none.
  static void tapButton(const ErrorShieldView& shield) {
    for (const auto& view : shield.errorView()->subviews())
      if (as<UIButton>(view) && !view->isHidden()) return InputDispatcher::shared().tap(view.get());
    ADD_FAILURE() << "There is no button";
  }

  Ref<UIWindow> window = make<UIWindow>();
};

TEST_F(ErrorShieldViewTest, triesAgainByATapThatEndsIt) {
  int tries = 0;
  {
    // The test's own reference goes at the end of this scope, so the window alone holds the shield
    // when the tap comes.
    const auto shield = make<ErrorShieldView>();
    shield->presenter()->setError(make<Error>("internal"));
    shield->setRetryHandler([&tries, shield = weak(shield.get())] {
      if (const auto covered = shield.lock()) covered->removeFromSuperview();
      // Counted after the removal, so the capture is used once more when the shield has already
      // left the window.
      tries++;
    });
    // The setters alone don't fill the error view, so there is no button yet.
    EXPECT_EQ(shield->errorView()->buttonTitle(), std::nullopt);
    show(shield);
    EXPECT_EQ(shield->errorView()->title(), "Something Went Wrong");
    EXPECT_EQ(shield->errorView()->buttonTitle(), "Try Again");
    EXPECT_EQ(UIAccessibility::posted().back().text, "Something Went Wrong, Please try again later.");
  }
  tapButton(*as<ErrorShieldView>(window->subviews().at(0)));
  EXPECT_EQ(tries, 1);
  EXPECT_TRUE(window->subviews().empty());
}

TEST_F(ErrorShieldViewTest, offersTheSettingsFirstAndComesBackWithTheNetwork) {
  // Airplane mode without a network yields a settings URL, which outranks the retry handler that
  // is set as well.
  MCRAirplaneModeInquiry::isOn() = true;
  NetworkObserver::setReachable(false);
  int tries = 0;
  const auto shield = make<ErrorShieldView>();
  shield->presenter()->setError(make<Error>("offline"));
  shield->setRetryHandler([&] { tries++; });
  show(shield);
  EXPECT_EQ(shield->errorView()->buttonTitle(), "Settings");
  tapButton(*shield);
  const auto& requests = LSApplicationWorkspace::defaultWorkspace().requests();
  ASSERT_EQ(requests.size(), 1);
  EXPECT_EQ(requests[0].kind, OpenRequest::Kind::sensitiveURL);
  EXPECT_EQ(tries, 0);

  // The return of the network calls the handler without a tap, so tries goes from 0 to 1.
  NetworkObserver::setReachable(true);
  EXPECT_EQ(tries, 1);
  shield->setRetryHandler({});
  shield->reload();
  EXPECT_EQ(shield->errorView()->buttonTitle(), std::nullopt);
  EXPECT_FALSE(shield->errorView()->buttonAction());
  // With an empty handler this has to do nothing, rather than call an empty Block.
  shield->internetDidBecomeReachable();
}

TEST_F(ErrorShieldViewTest, fillsAPageInEachForm) {
  const auto showPage = [](const Ref<UIWindow>& shown) {
    const auto page = make<ErrorViewController>();
    const auto shield = as<ErrorShieldView>(page->view());
    shield->presenter()->setError(make<Error>("internal"));
    shield->setRetryHandler([] {});
    shown->setRootViewController(page);
  };
  showInEachForm("error page", showPage, [](const Ref<UIWindow>& shown, const std::string& form) {
    SCOPED_TRACE(form);
    EXPECT_THAT(cutTexts(*shown), testing::IsEmpty());
    const auto orientations = shown->rootViewController()->supportedInterfaceOrientations();
    EXPECT_EQ(orientations == UIInterfaceOrientationMask::all, form.starts_with("tablet"));
  });
}

}
}
