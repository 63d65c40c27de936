/*
 * Turns a pull on the scroll view around it into a refresh. While the pull lasts, follow() fades
 * the wheel in; release() starts refreshing if the pull was long enough, and the wheel then turns
 * until endRefreshing() is called.
 */
#include "Platform/UIKit/UIRefreshControl.h"

#include <algorithm>

#include "Platform/UIKit/UIActivityIndicatorView.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

void UIRefreshControl::init(CGRect frame) {
  UIControl::init(frame);
  setAutoresizingMask(AutoresizingMask::flexibleWidth);
  wheel_ = make<UIActivityIndicatorView>(UIActivityIndicatorView::Style::medium);
  // Keeps the resting wheel from being hidden, so that its alpha alone decides what follow()
  // shows.
  wheel_->setHidesWhenStopped(false);
  wheel_->setAlpha(0);
  wheel_->setFrame(bounds());
  wheel_->setAutoresizingMask(AutoresizingMask::flexibleWidth | AutoresizingMask::flexibleHeight);
  addSubview(wheel_);
}

Ref<UIScrollView> UIRefreshControl::scrollView() const { return as<UIScrollView>(superview()); }
bool UIRefreshControl::isRefreshing() const { return isRefreshing_; }

void UIRefreshControl::beginRefreshing() {
  if (isRefreshing_) return;
  isRefreshing_ = true;
  wheel_->setAlpha(1);
  wheel_->startAnimating();
  if (auto view = scrollView()) view->keepAtRest(true);
}

void UIRefreshControl::endRefreshing() {
  if (!isRefreshing_) return;
  isRefreshing_ = false;
  wheel_->stopAnimating();
  wheel_->setAlpha(0);
  if (auto view = scrollView()) view->keepAtRest(true);
}

void UIRefreshControl::follow(CGFloat pulled) {
  if (!isRefreshing_) wheel_->setAlpha(std::clamp<CGFloat>(pulled / height, 0, 1));
}

void UIRefreshControl::release(CGFloat pulled) {
  if (isRefreshing_ || pulled < height) return;
  // Comes before the action, which thus finds isRefreshing() true and may even end the refresh at
  // once. Calling beginRefreshing() directly sends no action.
  beginRefreshing();
  sendActions(Event::valueChanged);
}

}
