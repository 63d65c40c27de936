/*
 * Remembers where on the screen a pointer was last and when, and works out its place in a window
 * or view on request. The conversion is done at each call, so the answer follows views that have
 * moved since.
 */
#include "Platform/UIKit/Controls/UITouch.h"

#include <utility>

#include "Platform/UIKit/Controls/InputTime.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

void UITouch::init(Weak<UIWindow> window, Weak<UIView> view, CGPoint onScreen) {
  window_ = std::move(window);
  view_ = std::move(view);
  moveTo(onScreen);
}

void UITouch::moveTo(CGPoint onScreen) {
  onScreen_ = onScreen;
  timestamp_ = inputTime();
}

void UITouch::lift() { isDown_ = false; }
bool UITouch::isDown() const { return isDown_; }
double UITouch::timestamp() const { return timestamp_; }
Ref<UIView> UITouch::view() const { return view_.lock(); }

// The view may have gone to another window meanwhile, or be in none.
CGPoint UITouch::location(UIView* in) const {
  auto window = in ? in->window() : nullptr;
  if (!window) window = window_.lock();
  auto origin = window ? window->frame().origin : CGPoint();
  // A touch at (110, 70) in a window at (100, 50) lies at (10, 20).
  CGPoint inWindow{onScreen_.x - origin.x, onScreen_.y - origin.y};
  return in ? in->convertFrom(inWindow, nullptr) : inWindow;
}

}
