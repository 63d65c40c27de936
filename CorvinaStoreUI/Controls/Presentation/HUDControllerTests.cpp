#include "CorvinaStoreUI/Controls/Presentation/HUDController.h"

#include <gmock/gmock.h>

#include "CorvinaStoreUI/Controls/Presentation/HUDLoadingController.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {
namespace {

struct HUDControllerTest : testing::Test {
  HUDControllerTest() {
    resetSystem();
    window = make<UIWindow>();
    window->setRootViewController(make<UIViewController>());
    window->makeKeyAndVisible();
  }
  static std::size_t openWindows() { return UIApplication::shared()->windows().size(); }
  static Ref<HUDLoadingController> loading(std::optional<double> delay = {}) {
    return make<HUDLoadingController>(LoadingConfiguration{.text = "Adding", .dismissalDelay = delay});
  }
  Ref<UIWindow> window;
};

TEST_F(HUDControllerTest, toastsLetTouchesThroughAndGoByThemselves) {
  int taps = 0;
  const auto button = make<UIButton>(window->bounds());
  button->addAction(make<UIAction>("", [&](UIAction&) { ++taps; }), UIControl::Event::touchUpInside);
  window->rootViewController()->view()->addSubview(button);
  make<HUDViewController>(HUDType::following())->present();
  make<HUDViewController>(HUDType::playNext())->present();
  RunLoop::main().run(1);
  EXPECT_EQ(openWindows(), 3u);
  InputDispatcher::shared().tap(button.get());
  EXPECT_EQ(taps, 1);
  RunLoop::main().run(3);
  EXPECT_EQ(openWindows(), 1u);
}

TEST_F(HUDControllerTest, loadingEndsWhenItIsToldTo) {
  const auto hiddenAtOnce = loading();
  hiddenAtOnce->viewToken().hide();
  hiddenAtOnce->present();
  RunLoop::main().run(1);
  EXPECT_EQ(openWindows(), 1u);

  const auto hiddenWhileItOpens = loading();
  hiddenWhileItOpens->present();
  hiddenWhileItOpens->viewToken().hide();
  hiddenWhileItOpens->viewToken().hide();
  RunLoop::main().run(2);
  EXPECT_EQ(openWindows(), 1u);

  const auto told = loading(1);
  told->present();
  RunLoop::main().run(0.5);
  told->viewToken().update({.text = "Still adding", .dismissalDelay = 5});  // holds it longer
  RunLoop::main().run(4);
  EXPECT_EQ(openWindows(), 2u);
  RunLoop::main().run(3);
  EXPECT_EQ(openWindows(), 1u);
}

TEST_F(HUDControllerTest, updatesBeforeItShowsCount) {
  const auto early = loading();
  early->viewToken().update({.text = "Done", .dismissalDelay = 0.5});
  early->present();
  RunLoop::main().run(2);
  EXPECT_EQ(openWindows(), 1u);
}

TEST_F(HUDControllerTest, looksRightInEachForm) {
  const std::pair<const char*, Block> messages[] = {
      {"Toast review", [] { make<HUDViewController>(HUDType::composedReview())->present(); }},
      {"Toast following", [] { make<HUDViewController>(HUDType::following())->present(); }},
      {"Toast playing next", [] { make<HUDViewController>(HUDType::playNext())->present(); }},
      {"Loading", [] { loading(3)->present(); }},
  };
  for (const auto& [name, present] : messages) {
    const auto show = [&, present = present](const Ref<UIWindow>&) { present(); };
    const auto check = [&, name = name, present = present](const Ref<UIWindow>&, const std::string& form) {
      const auto top = UIApplication::shared()->windows().front();
      EXPECT_THAT(cutTexts(*top), testing::IsEmpty()) << name << ", " << form;
      present();  // it will have gone when the next form shows
    };
    showInEachForm(name, show, check);
  }
}

}
}
