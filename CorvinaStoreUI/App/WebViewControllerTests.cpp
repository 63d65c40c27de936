/*
 * Checks which child page WebViewController embeds for each kind of answer, that it may die before
 * the answer, that it posts its notification on leaving, and that the page fills it.
 * HMSURLParser::answer() is replaced to steer the type, and the main run loop has to run before an
 * answer arrives. The fixture's resetSystem() starts each test anew.
 */
#include "CorvinaStoreUI/App/WebViewController.h"

#include <gmock/gmock.h>

#include "AppFamily/Services/HMSURLParser.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/SKAccountPageViewController.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

const URL address = URL::parse("https://catalogue.example/gifts").value();

struct WebViewControllerTest : testing::Test {
  WebViewControllerTest() { resetSystem(); }
};

TEST_F(WebViewControllerTest, embedsThePageThatTheURLStandsFor) {
  const auto pageOf = [](std::optional<URL> url) {
    const auto controller = make<WebViewController>(std::move(url));
    // Without a URL the account page is there right after construction, hence 1; with one there is
    // no child until the run loop has delivered the type.
    EXPECT_EQ(controller->children().size(), controller->url() ? 0 : 1);
    RunLoop::main().run(0);
    return controller->children().at(0);
  };
  EXPECT_TRUE(as<SKAccountPageViewController>(pageOf(std::nullopt)));
  // No answer has been set yet, so this rests on the parser's default, which has to lead to the
  // web page.
  EXPECT_TRUE(as<HMSUIWebViewController>(pageOf(address)));
  HMSURLParser::answer() = [](const URL&) { return Result<int>(2); };
  EXPECT_TRUE(as<HMSUIDynamicViewController>(pageOf(address)));
  HMSURLParser::answer() = [](const URL&) { return Result<int>(5); };
  // 5 is none of the known types. The child still exists, or at(0) would throw, but it is a plain
  // controller.
  EXPECT_FALSE(as<HMSUIPageViewController>(pageOf(address)));

  HMSURLParser::answer() = [](const URL&) { return Result<int>(make<Error>("unknown")); };
  // Captured from here on, so the single line expected is the one about the failed answer.
  const LogCapture log;
  EXPECT_TRUE(as<SKAccountPageViewController>(pageOf(address)));
  ASSERT_EQ(log.lines().size(), 1);
  EXPECT_THAT(log.lines()[0].message, testing::StartsWith("Failed to resolve URL type for display, falling back"));
}

TEST_F(WebViewControllerTest, mayBeGoneBeforeTheAnswer) {
  // The only reference is dropped at once, so the callback finds its weak reference empty. There
  // is nothing to compare: the test passes if running the loop does no harm.
  make<WebViewController>(address);
  RunLoop::main().run(1);
}

TEST_F(WebViewControllerTest, asksForTheWelcomeScreenWheneverItGoes) {
  int requests = 0;
  const auto token = NotificationCenter::defaultCenter().addObserver(ZTShouldCheckShowWelcomeNotification,
                                                                     [&](const Notification&) { requests++; });
  const auto window = make<UIWindow>();
  window->setRootViewController(make<UIViewController>());
  window->makeKeyAndVisible();
  const auto web = make<WebViewController>(address);
  // The same controller is shown twice, and the count has to rise by exactly one per dismissal: 1,
  // then 2.
  for (int times = 1; times <= 2; times++) {
    window->rootViewController()->present(web, true);
    RunLoop::main().run(1);
    window->rootViewController()->dismiss(true);
    RunLoop::main().run(1);
    EXPECT_EQ(requests, times);
  }
  // The observer writes to a local variable, so it has to be removed before the test returns.
  NotificationCenter::defaultCenter().removeObserver(token.get());
  window->setHidden(true);
}

TEST_F(WebViewControllerTest, fillsItsViewInEachForm) {
  const auto show = [](const Ref<UIWindow>& window) {
    window->setRootViewController(make<WebViewController>(address));
  };
  showInEachForm("web page", show, [](const Ref<UIWindow>& window, const std::string& form) {
    SCOPED_TRACE(form);
    EXPECT_THAT(cutTexts(*window), testing::IsEmpty());
    EXPECT_EQ(window->rootViewController()->children().at(0)->view()->frame(), window->bounds());
  });
}

}
}
