/*
 * Hosts views and view controllers inside others. One controller fills its view with a wrapped
 * view, one scroll view centres its content while there is room, and the containment helpers add,
 * swap and remove child controllers with the parent notifications in the order UIKit expects.
 */
#include "AppFamily/CorvinaUI/Containers.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"

namespace CorvinaKit::CorvinaUI {

void OverlayViewController::init(Ref<UIView> wrapping) {
  UIViewController::init();
  content_ = std::move(wrapping);
}

void OverlayViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  addFillingSubview(*view(), content_);
}

void VerticallyCenteredView::init(Ref<UIView> wrapping) {
  content_ = std::move(wrapping);
  UIScrollView::init();
  setContentInsetAdjustmentBehavior(ContentInsetAdjustmentBehavior::never);  // the margins hold the safe area
  addSubview(content_);
}

void VerticallyCenteredView::layoutSubviews() {
  UIScrollView::layoutSubviews();
  const auto [width, height] = bounds().size;
  const auto margins = layoutMargins();
  const auto contentWidth = std::max<CGFloat>(width - margins.left - margins.right, 0);
  const auto contentHeight = content_->sizeThatFits({contentWidth, std::numeric_limits<CGFloat>::max()}).height;
  // In a height of 800, content of 200 starts at 300. Content of 780 would start at 10, so a top
  // margin of 50 wins and the content size grows beyond the bounds, which makes it scroll.
  const auto y = std::max(roundToViewScale((height - contentHeight) / 2, *this), margins.top);
  content_->setFrame(CGRect(margins.left, y, contentWidth, contentHeight));
  setContentSize({width, std::max(height, y + contentHeight + margins.bottom)});
}

void VerticallyCenteredView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIScrollView::subviewDidInvalidateIntrinsicContentSize(subview);
  // The frame is computed by hand, so a content change must ask for a new layout.
  setNeedsLayout();
}

void ViewControllerContainment::add(const Ref<UIViewController>& controller, UIViewController& to,
                                    std::optional<CGRect> frame) {
  // A controller that is already a child here stays as it is, and a given frame is then ignored.
  if (!controller || controller->parent().get() == &to) return;
  remove(controller);
  to.addChild(controller);
  if (frame) {
    controller->view()->setFrame(*frame);
    to.view()->addSubview(controller->view());
  } else {
    addFillingSubview(*to.view(), controller->view());
  }
  // addChild announces the move by itself, but its completion has to be reported once the view is
  // in place.
  controller->didMove(strong(&to));
}

void ViewControllerContainment::replace(Ref<UIViewController>& cover, Ref<UIViewController> next,
                                        UIViewController& in) {
  remove(cover);
  cover = std::move(next);
  // Before the view is loaded the new cover is merely stored; the owner has to add it later.
  if (in.isViewLoaded()) add(cover, in);
}

void ViewControllerContainment::remove(const Ref<UIViewController>& controller) {
  if (!controller || !controller->parent()) return;
  controller->willMove(nullptr);
  // Asking for view() would load a view just to remove it.
  if (controller->isViewLoaded()) controller->view()->removeFromSuperview();
  controller->removeFromParent();
}

}
