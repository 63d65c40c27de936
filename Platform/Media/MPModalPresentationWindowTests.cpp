/*
 * Checks that a toast and its window keep each other alive while it is presented, leave touches
 * and the key window to the page below, and are both freed after it is dismissed.
 */
#include "Platform/Media/MPModalPresentationWindow.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIControl.h"
#include "Platform/UIKit/Testing.h"

namespace CorvinaKit {

namespace {

struct Toast : UIViewController {
  void init() {
    UIViewController::init();
    setModalPresentationStyle(UIModalPresentationStyle::overFullScreen);
  }
  void show() {
    window = make<MPModalPresentationWindow>();
    window->setHidden(false);
    window->setUserInteractionEnabled(false);
    // The toast holds the window and the window presents the toast; this circle lasts until the
    // dismissal.
    window->present(strong(this), true);
  }
  Ref<MPModalPresentationWindow> window;
};

struct Button : UIControl {
  void didTap() { ++taps; }
  int taps = 0;
};

TEST(MPModalPresentationWindowTests, livesAsLongAsItsToastAndLetsTouchesThrough) {
  resetUIKit();
  auto& loop = RunLoop::main();
  const auto button = make<Button>();
  button->addTarget({button.get(), &Button::didTap}, UIControl::Event::touchUpInside);
  const auto window = make<UIWindow>();
  button->setFrame(window->bounds());
  window->addSubview(button);
  window->makeKeyAndVisible();

  auto toast = make<Toast>();
  toast->show();
  // Weak, so that the test itself keeps neither of them alive.
  const Weak<Toast> shown = toast;
  const Weak<UIWindow> toastWindow = toast->window;
  // From here on only the presentation holds the toast, which must still be there two seconds
  // later.
  toast = nullptr;
  loop.run(2);
  ASSERT_FALSE(shown.expired());
  EXPECT_EQ(shown.lock()->appearState(), UIAppearState::appeared);
  EXPECT_TRUE(window->isKeyWindow());
  InputDispatcher::shared().tap(button.get());
  EXPECT_EQ(button->taps, 1);

  shown.lock()->dismiss(false);
  loop.run(1);
  EXPECT_TRUE(shown.expired());
  EXPECT_TRUE(toastWindow.expired());
}

}

}
