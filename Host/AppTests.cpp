#include "Host/App.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/TabManager.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Accessibility/AccessibleElements.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UIProgressView.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

class AppTest : public testing::Test {
 protected:
  explicit AppTest(const CorvinaFoundation::Device& device = CorvinaFoundation::Device::tablet()) {
    CorvinaStoreUI::resetSystem();
    device.becomeCurrent();
    LSApplicationWorkspace::defaultWorkspace().setHandler([this](const OpenRequest& request) {
      openedElsewhere.push_back(request.target);
      return true;
    });
    app = make<App>(Bundle::main()->folder());
    RunLoop::main().run(2);
  }
  ~AppTest() override {
    app->close();
    RunLoop::main().run(1);
    CorvinaStoreUI::resetSystem();
  }

  std::vector<std::string> openedElsewhere;
  Ref<App> app;
};

TEST_F(AppTest, opensLinksToItsCatalogueItself) {
  const auto open = [](const std::string& address) {
    UIApplication::shared()->open(*URL::parse(address));
    RunLoop::main().run(2);
  };
  open("https://catalogue.example/episode/moss-mostly-2?i=1003002&t=90");
  const auto playing = app->player()->item()->value();
  ASSERT_TRUE(playing);
  EXPECT_EQ(playing->episode.uuid, "moss-mostly-2");
  EXPECT_GE(playing->position, 90);
  EXPECT_THAT(openedElsewhere, testing::IsEmpty());
  const std::string elsewhere = "https://elsewhere.example/show/moss-mostly",
                    ofTheWeb = "https://catalogue.example/account/settings";
  open(elsewhere);
  open(ofTheWeb);
  EXPECT_THAT(openedElsewhere, testing::ElementsAre(elsewhere, ofTheWeb));
}

TEST_F(AppTest, pagesFollowWhatIsBought) {
  const auto shows = [&](const std::string& text) {
    const std::function<bool(const UIView&)> isIn = [&](const UIView& view) {
      const auto* label = dynamic_cast<const UILabel*>(&view);
      return !view.isHidden() && ((label && label->text() == text) ||
                                  std::ranges::any_of(view.subviews(), [&](const auto& each) { return isIn(*each); }));
    };
    return isIn(*app->window());
  };
  for (const auto& [address, product] :
       {std::pair{"show/dead-letter-county", "plan.lantern"}, {"channel/saltmarsh", "plan.saltmarsh"}}) {
    SCOPED_TRACE(address);
    app->open(*URL::parse(std::string("https://catalogue.example/") + address));
    RunLoop::main().run(3);
    EXPECT_FALSE(shows("Subscriber Edition"));
    app->library()->purchaseItem(std::string("product=") + product, std::nullopt, [](const Ref<Error>&) {});
    RunLoop::main().run(4);
    EXPECT_TRUE(shows("Subscriber Edition"));
  }
}

TEST_F(AppTest, welcomesAListenerUntilThatIsAcknowledged) {
  const auto sheet = [&] { return app->rootViewController() != app->window()->rootViewController(); };
  for (const bool isNew : {true, false}) {
    app->welcomeNewListener();
    RunLoop::main().run(1);
    EXPECT_EQ(sheet(), isNew);
    InputDispatcher::shared().keyPressed({Key::enter});
    RunLoop::main().run(1);
    EXPECT_FALSE(sheet());
  }
}

TEST_F(AppTest, aSheetThatLeadsToAnotherTabCloses) {
  const auto root = app->window()->rootViewController();
  const auto flow = as<CorvinaStoreUI::ParentFlowController>(nearestFlowController(*root));
  for (const auto tab : {NavigationTab::Kind::browse, NavigationTab::Kind::listen}) {
    app->open("account");
    RunLoop::main().run(1);
    ASSERT_NE(app->rootViewController(), root);
    runAction(make<TabChangeAction>(tab), {}, *app->rootViewController()->view());
    RunLoop::main().run(1);
    EXPECT_EQ(app->rootViewController(), root);
    EXPECT_EQ(flow->tabManager()->currentTab(), tab);
  }
}

TEST_F(AppTest, theBarOfThePlayerTakesTheListenerElsewhere) {
  app->player()->play("moss-mostly-2");
  app->player()->presentNowPlaying(false);
  RunLoop::main().run(1);
  const auto part = [&] {
    return app->player()->item()->value()->position / app->player()->item()->value()->episode.duration;
  };
  for (const auto& view : app->rootViewController()->view()->subviews())
    if (as<UIProgressView>(view)) {
      const auto width = view->bounds().width();
      InputDispatcher::shared().tap(view.get(), CGPoint{0.75 * width, -5});
      EXPECT_NEAR(part(), 0.75, 0.01);
      InputDispatcher::shared().drag(view.get(), {0.75 * width, 2}, {0.25 * width, 2});
      EXPECT_NEAR(part(), 0.25, 0.02);
    }
}

TEST_F(AppTest, thePlayerTellsTheTime) {
  const std::pair<const char*, const char*> cases[] = {{"the-harbour-kitchen-1", "1:02:05 / 1:15:20"},
                                                       {"the-harbour-kitchen-3", "1:02:05"}};  // the second: no length
  for (const auto& [episode, time] : cases) {
    app->player()->play(episode, {}, 3725);
    app->player()->presentNowPlaying(false);
    std::string texts;
    for (const auto& view : app->rootViewController()->view()->subviews())
      if (const auto label = as<UILabel>(view)) texts += label->text().value_or("") + "|";
    EXPECT_THAT(texts, testing::HasSubstr(time));
    app->rootViewController()->dismiss(false);
    RunLoop::main().run(1);
  }
}

struct MacAppTest : AppTest {
  MacAppTest() : AppTest(CorvinaFoundation::Device::mac()) {}
};

TEST_F(MacAppTest, showsResultsWhileTheFieldOfTheSidebarHasATerm) {
  auto& input = InputDispatcher::shared();
  const auto press = [&](Key key) {
    input.keyPressed({key});
    RunLoop::main().run(1);
  };
  const auto isOnScreen = [](const std::string& name) {
    return std::ranges::any_of(accessibleElements(), [&](const auto& each) { return each.name == name; });
  };
  const auto tap = [&](CGPoint at) {
    input.tap(app->window().get(), at);
    RunLoop::main().run(1);
  };
  const CGPoint field{100, 25}, cross{198, 25}, result{700, 240};
  const Block waysToEmptyIt[] = {[&] { press(Key::backspace); }, [&] { tap(cross); }, [&] { press(Key::escape); }};
  for (const auto& empty : waysToEmptyIt) {
    tap(field);
    input.type("o");
    press(Key::enter);
    EXPECT_FALSE(isOnScreen("Browse Categories"));
    empty();
    EXPECT_TRUE(isOnScreen("Browse Categories"));
  }
  input.keyPressed({Key::text, "f", KeyModifiers::command});
  input.type("o");
  press(Key::enter);
  tap(result);
  press(Key::escape);  // no longer meant for the field
  EXPECT_FALSE(isOnScreen("Browse Categories"));
}

TEST_F(AppTest, opensTheDebugSettingsByAddressAndByGesture) {
  const auto sheet = [&] { return app->rootViewController() != app->window()->rootViewController(); };
  const auto drag = [&] {
    const auto width = app->window()->bounds().width();
    InputDispatcher::shared().drag(app->window().get(), {width - 5, 300}, {width - 200, 300}, 50);
    RunLoop::main().run(2);
  };
  drag();
  EXPECT_FALSE(sheet());
  NSUserDefaults::standard()->set("debugGestureEnabled", true);
  drag();
  EXPECT_TRUE(sheet());
  app->rootViewController()->dismiss(false);
  RunLoop::main().run(1);
  app->open(*URL::parse("corvina://debugmenu"));
  RunLoop::main().run(2);
  EXPECT_TRUE(sheet());
}

}
}
