/*
 * Sends a written review to the store and closes the form afterwards. submit posts the text to the
 * URL given to init and turns the answer into an error or null for the completion, while the
 * delegate dismisses the form and confirms a finished review. From appearing to disappearing the
 * form holds back rebootstrap notifications.
 */
#include "CorvinaStoreUI/Reviews/ComposeReviewViewController.h"

#include <utility>

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Controls/Presentation/HUDViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

void ComposeReviewViewController::init(const URL& url, Ref<StoreDataProvider> storeDataProvider) {
  url_ = url;
  storeDataProvider_ = std::move(storeDataProvider);
  SKComposeReviewViewController::init(url);
}

void ComposeReviewViewController::submit(const std::string& review,
                                         std::function<void(const Ref<Error>& error)> completion) {
  const auto finish = [completion = std::move(completion)](ComposeReviewViewController& self,
                                                           const Result<JSONObject>& answer) {
    const auto refusal = refusalIn(answer);
    // A refusal that brings its own description is not reported, just passed on to the completion.
    if (refusal && !refusal->errorDescription()) reportFailure(refusal, self.url_);  // as it may quote the review
    completion(refusal);
    // Comes after the completion, so the form has already heard the result when an account is
    // asked for.
    askForAccount(answer.error(), *self.view());
  };
  storeDataProvider_->send({{"body", review}}, url_)->then(weakly(this, finish));
}

void ComposeReviewViewController::viewWillAppear(bool animated) {
  SKComposeReviewViewController::viewWillAppear(animated);
  // Paired with the call in viewDidDisappear; one without the other would leave the delay
  // unbalanced.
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
  // The HUD waits for the end of the dismissal, so it doesn't appear over a form that is still
  // closing.
  presenter->dismiss(true, [didFinishSubmitting] {
    if (didFinishSubmitting) make<HUDViewController>(HUDType::composedReview())->present();
  });
}

}
