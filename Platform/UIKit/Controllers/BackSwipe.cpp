/*
 * Lets a drag from the screen's edge pull the top page aside and uncover the one before it.
 * gestureRecognizerShouldBegin admits the drag; panned then calls begin once, follow while the
 * finger moves and letGo at the end, which pops the page or slides it back. A set page_ means that
 * a swipe is under way, and it is cleared together with pageBefore_.
 */
#include "Platform/UIKit/Controllers/BackSwipe.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

void BackSwipe::init(Weak<UINavigationController> navigationController) {
  UIScreenEdgePanGestureRecognizer::init(TargetAction(this, &BackSwipe::panned));
  navigationController_ = std::move(navigationController);
  setEdges(UIRectEdge::left | UIRectEdge::right);
  setDelegate(weak<UIGestureRecognizerDelegate>(this));
}

bool BackSwipe::gestureRecognizerShouldBegin(UIGestureRecognizer&) {
  const auto stack = navigationController_.lock();
  // There must be a page to go back to, and no other transition may be running.
  if (!stack || stack->viewControllers().size() < 2 || stack->transitionCoordinator()) return false;
  if (stack->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::mac) return false;
  const auto view = stack->view();
  if (stack->topViewController()->view()->superview() != this->view()) return false;  // somebody has taken it
  const auto [x, y] = velocity(nullptr);
  const bool isFromLeft = location(view.get()).x < view->bounds().midX();
  // Left to right, the drag has to start in the left half and move right; right to left, the
  // reverse. It must also be more sideways than up or down.
  return isFromLeft != view->isRightToLeft() && std::abs(x) > std::abs(y) && (x > 0) == isFromLeft;
}

void BackSwipe::panned() {
  const auto stack = navigationController_.lock();
  if (state() == State::began) begin(*stack);
  // After a swipe was given up, the rest of the same gesture ends here.
  if (!page_) return;
  const auto top = stack ? stack->topViewController() : nullptr;
  if (!top || top->view() != page_ || stack->transitionCoordinator()) {  // others were faster
    page_ = nullptr;
    // A running transition is left to steer the bar itself.
    if (!stack || !stack->transitionCoordinator()) bar_->setPages(std::nullopt);
    return std::exchange(pageBefore_, nullptr)->removeFromSuperview();
  }
  if (state() == State::ended || state() == State::cancelled) return letGo(*stack);
  follow(translation(nullptr).x / distanceOut());
}

void BackSwipe::begin(const UINavigationController& stack) {
  const auto pages = stack.viewControllers();
  page_ = pages.back()->view();
  const auto& before = pages[pages.size() - 2];
  bar_ = stack.navigationBar();
  opacity_ = pages.back()->navigationItem()->barOpacity();
  opacityBefore_ = before->navigationItem()->barOpacity();
  pageBefore_ = before->isViewLoaded() ? before->view()->snapshotView(false) : nullptr;
  // A page that has not been loaded is not loaded for this; an empty view stands in.
  if (!pageBefore_) pageBefore_ = make<UIView>();
  pageBefore_->setFrame(page_->frame());
  page_->superview()->insertSubviewBelow(pageBefore_, *page_);
}

// Negative from right to left, so that dividing by it gives a positive share and multiplying moves
// the page left. At least 1 wide, to avoid dividing by zero.
CGFloat BackSwipe::distanceOut() const {
  return std::max<CGFloat>(page_->bounds().width(), 1) * (page_->isRightToLeft() ? -1 : 1);
}

void BackSwipe::follow(CGFloat share) {
  share = std::clamp(share, 0.0, 1.0);
  const auto move = [this](UIView& page, CGFloat by) {  // between pixels it would look soft
    page.setTransform(CGAffineTransform::translation(roundToViewScale(by * distanceOut(), *page_), 0));
  };
  move(*page_, share);
  // Starts shifted by shareOfLowerPage of the width and arrives at 0 together with share 1.
  move(*pageBefore_, (share - 1) * shareOfLowerPage);
  bar_->setPages(UINavigationBar::Pages{opacityBefore_, opacity_, share, false, true});
  bar_->layoutIfNeeded();
}

void BackSwipe::letGo(UINavigationController& stack) {
  constexpr double foresight = 0.2, duration = 0.25;
  // Looks 0.2 seconds ahead: 100 dragged at 600 a second gives 220, or 0.56 of 390, and pops; 150
  // dragged but moving back at 200 gives 110 and returns.
  const auto target = page_->transform().tx + velocity(nullptr).x * foresight;
  if (state() == State::ended && target / distanceOut() > 0.5) {
    stack.popViewController(true);
    pageBefore_->removeFromSuperview();
  } else {
    UIView::animate(
        duration, [this] { follow(0); },
        [before = pageBefore_, bar = bar_](bool) {
          before->removeFromSuperview();
          bar->setPages(std::nullopt);
        });
  }
  page_ = pageBefore_ = nullptr;
}

}
