/*
 * Gives a presented controller a window of its own above the normal ones, shown by present and
 * hidden again once nothing is presented in it.
 */
#include "Platform/Media/MPModalPresentationWindow.h"

#include <utility>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit {

void MPModalPresentationWindow::init(CGRect frame) {
  UIWindow::init(frame);
  setWindowLevel(normalLevel + 1);
  setRootViewController(make<UIViewController>());
}

void MPModalPresentationWindow::present(Ref<UIViewController> controller, bool animated, Block completion) {
  setHidden(false);
  rootViewController()->present(std::move(controller), animated, std::move(completion));
}

// What is presented leaves the window just before its presentation ends.
void MPModalPresentationWindow::willRemoveSubview(UIView& subview) {
  UIWindow::willRemoveSubview(subview);
  // Looks on a later turn, when the presentation has ended; if something else is presented by
  // then, the window stays.
  RunLoop::main().perform(weakly(this, [](MPModalPresentationWindow& self) {
    if (!self.rootViewController()->presentedViewController()) self.setHidden(true);
  }));
}

}
