#include "Platform/Media/MPModalPresentationWindow.h"

#include <utility>

#include "Platform/UIKit/Controllers/UIViewController.h"

void MPModalPresentationWindow::init(CGRect frame) {
  UIWindow::init(frame);
  setWindowLevel(normalLevel + 1);
  setRootViewController(make<UIViewController>());
}

void MPModalPresentationWindow::present(Ref<UIViewController> controller, bool animated, Block completion) {
  setHidden(false);
  rootViewController()->present(std::move(controller), animated, std::move(completion));
  isPresenting_ = true;
}

// The window is laid out again when the presentation has left it.
void MPModalPresentationWindow::layoutSubviews() {
  UIWindow::layoutSubviews();
  if (!isPresenting_ || rootViewController()->presentedViewController()) return;
  isPresenting_ = false;
  performAfterLayout(weakly(this, [](MPModalPresentationWindow& self) { self.setHidden(true); }));
}
