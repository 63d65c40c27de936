/*
 * Lets a finger drag a presented view downwards and closes it if the pull goes far enough. The
 * recognizer sits on the presented view and is its own delegate: it begins for a mainly downward
 * movement, and gives way to a scroll view under the finger that can still scroll back. While the
 * finger moves, the view and its shadow are shifted together by a transform; at the end they are
 * either dismissed or animated back.
 */
#include "Platform/UIKit/Controllers/SheetPull.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "Platform/UIKit/Controllers/UIPresentationController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

namespace {
// Climbs from the touched view, innermost first, and leaves out the sheet itself.
std::vector<Ref<UIScrollView>> scrollViewsBetween(Ref<UIView> view, const Ref<UIView>& sheet) {
  std::vector<Ref<UIScrollView>> found;
  for (; view && view != sheet; view = view->superview())
    if (const auto scrollView = as<UIScrollView>(view)) found.push_back(scrollView);
  return found;
}
}

// Asks the children in turn, at any depth. A child whose view is not loaded, or not inside the
// presented one, has no say.
bool mustStay(UIViewController& presented) {
  const auto children = presented.children();
  return presented.isModalInPresentation() || std::ranges::any_of(children, [&](const auto& child) {
           return child->isViewLoaded() && presented.view()->contains(*child->view()) && mustStay(*child);
         });
}

void SheetPull::init(Weak<UIPresentationController> presentation, Weak<UIView> shadow) {
  presentation_ = std::move(presentation);
  shadow_ = std::move(shadow);
  UIPanGestureRecognizer::init(TargetAction(this, &SheetPull::pulled));
  setDelegate(weak<UIGestureRecognizerDelegate>(this));
}

// A velocity of (100, 300) counts as a pull, (300, 100) does not. A scroll view with a refresh
// control needs the pull for itself.
bool SheetPull::isWanted(const UIPanGestureRecognizer& finger) const {
  const auto [x, y] = finger.velocity(nullptr);
  if (y <= std::abs(x) || !touch()) return false;
  for (const auto& scrollView : scrollViewsBetween(touch()->view(), view()))
    if (scrollView->distanceFromTop() > 0 || scrollView->refreshControl()) return false;
  return true;
}

// A scroll view's pan is judged by its own velocity and loses when the sheet wants the same
// movement. Other recognizers may prevent this one.
bool SheetPull::canBePrevented(UIGestureRecognizer& by) {
  const auto* scroll = as<UIScrollView>(by.view()) ? dynamic_cast<UIPanGestureRecognizer*>(&by) : nullptr;
  return !scroll || !isWanted(*scroll);
}

bool SheetPull::gestureRecognizerShouldBegin(UIGestureRecognizer&) {
  if (!isWanted(*this)) return false;
  for (const auto& scrollView : scrollViewsBetween(touch()->view(), view())) {
    const auto scroll = scrollView->panGestureRecognizer();
    // A list that has already started would otherwise scroll along with the sheet.
    if (scroll->state() == State::began || scroll->state() == State::changed) scroll->setState(State::cancelled);
  }
  return true;
}

void SheetPull::moveBy(CGFloat way) {
  const auto transform = way > 0 ? CGAffineTransform::translation(0, way) : CGAffineTransform();
  for (const auto& each : {view(), shadow_.lock()})
    if (each) each->setTransform(transform);
}

void SheetPull::pulled() {
  constexpr CGFloat looseness = 0.1, wayToGo = 0.3;  // of one that must stay; of the height
  constexpr double foresight = 0.2, duration = 0.25;
  const auto presentation = presentation_.lock();
  if (!presentation || !view()) return;
  const auto way = std::max<CGFloat>(translation(nullptr).y, 0);
  const auto presented = presentation->presentedViewController();
  // A controller that is gone counts as modal, so the dismissal below is not reached without one.
  const bool isModal = !presented || mustStay(*presented);
  if (state() == State::began || state() == State::changed) return moveBy(isModal ? way * looseness : way);
  // Adds the way that 0.2 seconds at the last speed would cover. With a height of 590 the limit is
  // 177: 100 at speed 500 makes 200 and closes, at speed 300 it makes 160 and springs back.
  const auto target = way + velocity(nullptr).y * foresight;
  if (state() == State::ended && target > wayToGo * view()->bounds().height() && !isModal)
    return presented->dismiss(true);
  UIView::animate(duration, [&] { moveBy(0); });
  if (const auto container = presentation->containerView()) container->setNeedsLayout();
}

}
