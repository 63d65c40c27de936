#include "CorvinaStoreUI/Reviews/ComposeReviewViewController.h"

#include "AppFamily/MercatorKit/Base/Support.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"

namespace CorvinaStoreUI {

void ComposeReviewViewController::viewWillAppear(bool animated) {
  SKComposeReviewViewController::viewWillAppear(animated);
  MCRRebootstrapCoordinator::sharedCoordinator().beginDelayingNotifications();
}

void ComposeReviewViewController::viewDidDisappear(bool animated) {
  SKComposeReviewViewController::viewDidDisappear(animated);
  MCRRebootstrapCoordinator::sharedCoordinator().endDelayingNotifications();
}

void ComposeReviewDelegate::reviewComposeViewController(SKComposeReviewViewController& controller,
                                                        bool didFinishSubmitting) {
  const auto presenter = controller.presentingViewController();
  if (!presenter) return;
  presenter->dismiss(true, [didFinishSubmitting] {
    if (didFinishSubmitting) make<HUDViewController>(HUDType::composedReview())->present();
  });
}

}
