#include "AppFamily/CorvinaUI/Containers.h"

#include <algorithm>
#include <limits>

#include "AppFamily/CorvinaUI/Layout.h"

namespace CorvinaUI {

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
  UIView::init();
  addSubview(content_);
}

void VerticallyCenteredView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto room = bounds().inset(layoutMargins());
  const auto height = content_->sizeThatFits({room.width(), std::numeric_limits<CGFloat>::max()}).height;
  const auto y = std::max(roundToViewScale(bounds().midY() - height / 2, *this), room.minY());
  content_->setFrame(CGRect(room.minX(), y, room.width(), height));
}

void VerticallyCenteredView::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
  setNeedsLayout();
}

void ViewControllerContainment::add(const Ref<UIViewController>& controller, UIViewController& to,
                                    std::optional<CGRect> frame) {
  if (!controller || controller->parent().get() == &to) return;
  remove(controller);
  to.addChild(controller);
  if (frame) {
    controller->view()->setFrame(*frame);
    to.view()->addSubview(controller->view());
  } else {
    addFillingSubview(*to.view(), controller->view());
  }
  controller->didMove(strong(&to));
}

void ViewControllerContainment::remove(const Ref<UIViewController>& controller) {
  if (!controller || !controller->parent()) return;
  controller->willMove(nullptr);
  if (controller->isViewLoaded()) controller->view()->removeFromSuperview();
  controller->removeFromParent();
}

}
