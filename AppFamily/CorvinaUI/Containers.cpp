#include "AppFamily/CorvinaUI/Containers.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/Layout/UILayoutGuide.h"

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
  UIView::init();
  addConstrainedSubviews(*this, {wrapping});
  const auto margins = layoutMarginsGuide();
  NSLayoutConstraint::activate({wrapping->leadingAnchor().constraintEqualTo(margins->leadingAnchor()),
                                wrapping->trailingAnchor().constraintEqualTo(margins->trailingAnchor()),
                                wrapping->centerYAnchor().constraintEqualTo(centerYAnchor())});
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
