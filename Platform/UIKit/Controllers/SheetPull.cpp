#include "Platform/UIKit/Controllers/SheetPull.h"

#include <cmath>
#include <utility>
#include <vector>

#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIScrollView.h"

namespace {
std::vector<Ref<UIScrollView>> scrollViewsBetween(Ref<UIView> view, const Ref<UIView>& sheet) {
  std::vector<Ref<UIScrollView>> found;
  for (; view && view != sheet; view = view->superview())
    if (const auto scrollView = as<UIScrollView>(view)) found.push_back(scrollView);
  return found;
}
}

void SheetPull::init(TargetAction action) {
  UIPanGestureRecognizer::init(std::move(action));
  setDelegate(weak<UIGestureRecognizerDelegate>(this));
}

bool SheetPull::isWanted(const UIPanGestureRecognizer& finger) const {
  const auto [x, y] = finger.velocity(nullptr);
  if (y <= std::abs(x) || !touch()) return false;
  for (const auto& scrollView : scrollViewsBetween(touch()->view(), view()))
    if (scrollView->distanceFromTop() > 0 || scrollView->refreshControl()) return false;
  return true;
}

bool SheetPull::canBePrevented(UIGestureRecognizer& by) {
  const auto* scroll = as<UIScrollView>(by.view()) ? dynamic_cast<UIPanGestureRecognizer*>(&by) : nullptr;
  return !scroll || !isWanted(*scroll);
}

bool SheetPull::gestureRecognizerShouldBegin(UIGestureRecognizer&) {
  if (!isWanted(*this)) return false;
  for (const auto& scrollView : scrollViewsBetween(touch()->view(), view())) {
    const auto scroll = scrollView->panGestureRecognizer();
    if (scroll->state() == State::began || scroll->state() == State::changed) scroll->setState(State::cancelled);
  }
  return true;
}
