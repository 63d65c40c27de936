/*
 * Drives HUDs through the main run loop and judges them mostly by the number of open windows. Each
 * HUD has its own, so two windows mean that one HUD is up over the page, and one means that it has
 * gone. The fixture resets the system and puts up the page's window before each test. The seconds
 * given to the run loop are to be read against the fades of 0.2 seconds, the 1.5 seconds that a
 * toast stays and the delays of the loading HUDs.
 */
#include "CorvinaStoreUI/Controls/Presentation/HUDController.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDLoadingController.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/Testing.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIMenu.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIVisualEffectView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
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
  // Searches depth first and starts with the view itself. Null when nothing below it fits.
  template <class View> static Ref<View> find(const Ref<UIView>& in) {
    if (const auto found = as<View>(in)) return found;
    for (const auto& each : in->subviews())
      if (const auto found = find<View>(each)) return found;
    return nullptr;
  }
  // Looks in the frontmost window, so a HUD has to be open when this is called.
  static Ref<UIVisualEffectView> platter() { return find<UIVisualEffectView>(UIApplication::shared()->windows()[0]); }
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
  // The page and two toasts: the second does not replace the first.
  EXPECT_EQ(openWindows(), 3u);
  InputDispatcher::shared().tap(button.get());
  EXPECT_EQ(taps, 1);
  RunLoop::main().run(3);
  EXPECT_EQ(openWindows(), 1u);
}

TEST_F(HUDControllerTest, loadingEndsWhenItIsToldTo) {
  const auto hiddenAtOnce = loading();
  // Hidden before it is presented, it must not open a window later.
  hiddenAtOnce->viewToken().hide();
  hiddenAtOnce->present();
  RunLoop::main().run(1);
  EXPECT_EQ(openWindows(), 1u);

  const auto hiddenWhileItOpens = loading();
  hiddenWhileItOpens->present();
  hiddenWhileItOpens->viewToken().hide();
  // The second call must change nothing, as the fade out is already under way.
  hiddenWhileItOpens->viewToken().hide();
  RunLoop::main().run(2);
  EXPECT_EQ(openWindows(), 1u);

  const auto told = loading(1);
  told->present();
  RunLoop::main().run(0.5);
  told->viewToken().update({.text = "Still adding", .dismissalDelay = 5});  // holds it longer
  // The 5 seconds count from the update at 0.5, so the HUD ends at about 5.5. It is looked at
  // after 4.5 seconds, when the first delay is long over, and again after 7.5.
  RunLoop::main().run(4);
  EXPECT_EQ(openWindows(), 2u);
  RunLoop::main().run(3);
  EXPECT_EQ(openWindows(), 1u);
}

TEST_F(HUDControllerTest, updatesBeforeItShowsCount) {
  const auto early = loading();
  // No view is loaded yet, so the update is only kept. Its half second starts when viewDidLoad
  // shows the configuration.
  early->viewToken().update({.text = "Done", .dismissalDelay = 0.5});
  early->present();
  RunLoop::main().run(2);
  EXPECT_EQ(openWindows(), 1u);
}

TEST_F(HUDControllerTest, fadesAwayWhenItsTimeIsUp) {
  loading(1)->present();
  double faded = 1;
  // At most 120 frames of a sixtieth, two seconds in all. The loop ends early once the HUD's
  // window has closed.
  for (int frame = 0; frame < 120 && openWindows() == 2; ++frame) {
    RunLoop::main().run(1 / 60.);
    // The window may have closed in the run just before, so the count is checked again before the
    // platter is looked up. The 1 then leaves the minimum as it is.
    const auto opacity = openWindows() == 2 ? platter()->layer()->presentation()->opacity() : 1;
    // The first second is passed over, since the fade in has low opacities too. Zero does not
    // count either: a HUD that vanished at a stroke would leave 1 here and fail below.
    if (frame > 60 && opacity > 0) faded = std::min<double>(faded, opacity);
  }
  EXPECT_EQ(openWindows(), 1u);
  EXPECT_LT(faded, 0.3);
}

TEST_F(HUDControllerTest, staysInsideANarrowScreenAndGrowsWithTheText) {
  const auto hud = make<HUDLoadingController>(LoadingConfiguration{.text = std::string(200, 'w')});
  hud->present();
  RunLoop::main().run(1);
  const auto frame = platter()->frame();
  // The two are equal only if the platter lies wholly inside the window less 16 points on either
  // side.
  EXPECT_EQ(frame, frame.intersection(window->bounds().insetBy(16, 0)));
  // The label follows the text size by itself and its row is tied to the platter's top and bottom,
  // so larger text has to make the platter higher.
  UIContentSizeCategoryPreference::system().setPreferredContentSizeCategory(
      UIContentSizeCategory::extraExtraExtraLarge);
  Device::phone().becomeCurrent();
  RunLoop::main().run(1);
  EXPECT_GT(platter()->frame().height(), frame.height());
  hud->hide();
  RunLoop::main().run(1);
}

TEST_F(HUDControllerTest, toastsKeepTheShapeOfTheirPictures) {
  const auto wide = make<CGContext>(CGSize{200, 50}, 1, true);
  make<HUDViewController>(HUDType::custom("Sent", {}, make<UIImage>(wide->image(), 1)))->present();
  RunLoop::main().run(1);
  EXPECT_EQ(platter()->frame().width(), 250);
  const auto picture = find<UIImageView>(platter());
  // The picture is 200 by 50 and its view nearly square, 110 by 111. Fitted, it covers about 110
  // by 27.5, which keeps the ratio of 4. Stretched, it would come near 1.
  const Painting painted("wide toast picture", picture->bounds().size,
                         [&](CGContext&) { picture->draw(picture->bounds()); });
  EXPECT_NEAR(painted.inkedArea().width() / painted.inkedArea().height(), 4, 0.2);
  RunLoop::main().run(3);
}

TEST_F(HUDControllerTest, followingIsTickedOff) {
  make<HUDViewController>(HUDType::following())->present();
  // Compares two points of the platter: one at the bend of the tick, which is at 122, 138.5, and
  // one 48 points above it that the stroke does not reach. Without a tick both show the same
  // ground.
  const auto isTicked = [] {
    const auto hud = UIApplication::shared()->windows()[0];
    const Painting painted("tick", hud->bounds().size, [&](CGContext& context) { hud->paint(context); });
    const auto [x, y] = platter()->frame().origin;
    return !isNear(painted.color({x + 122, y + 138}), painted.color({x + 122, y + 90}));
  };
  RunLoop::main().run(0.1);
  // The fade in still runs. The tick starts after 0.2 seconds and takes 0.26, so it is complete at
  // the next look, one second in.
  EXPECT_FALSE(isTicked());
  RunLoop::main().run(0.9);
  EXPECT_TRUE(isTicked());
  RunLoop::main().run(2);
}

TEST_F(HUDControllerTest, looksRightInEachForm) {
  const std::pair<const char*, Block> messages[] = {
      {"Toast review", [] { make<HUDViewController>(HUDType::composedReview())->present(); }},
      {"Toast following", [] { make<HUDViewController>(HUDType::following())->present(); }},
      {"Toast playing next", [] { make<HUDViewController>(HUDType::playNext())->present(); }},
      {"Loading", [] { loading(3)->present(); }},
  };
  for (const auto& [name, present] : messages) {
    // Each form is looked at after two seconds: by then a toast that came at once has gone.
    const auto presentSoon = [present = present] { RunLoop::main().perform(present, 1); };
    const auto check = [&, name = name](const Ref<UIWindow>& below, const std::string& form) {
      const auto top = UIApplication::shared()->windows().front();
      // If the page's window is in front, no HUD is up.
      EXPECT_NE(top, below) << name << ", " << form;
      EXPECT_THAT(cutTexts(*top), testing::IsEmpty()) << name << ", " << form;
      // A toast on show now goes by itself, so another is lined up for the next look.
      presentSoon();
    };
    const auto show = [&](const Ref<UIWindow>&) { presentSoon(); };
    showInEachForm(name, show, check);
  }
}

}
}
