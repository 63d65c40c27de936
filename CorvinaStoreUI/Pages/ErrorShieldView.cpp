/*
 * Joins an ErrorPresenter, which holds the error, to a UIContentUnavailableView, which displays
 * it. reload() carries the title, the message and one button from the first to the second, and
 * coming into a window makes the presenter update and the texts be announced.
 */
#include "CorvinaStoreUI/Pages/ErrorShieldView.h"

#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/UIKit/Accessibility/Announcements.h"
#include "Platform/UIKit/UIContentUnavailableView.h"

namespace CorvinaKit::CorvinaStoreUI {

void ErrorShieldView::init(CGRect frame) {
  // The presenter and the error view are made before anything else, since reload() and
  // layoutSubviews() use them without a check for null.
  presenter_ = make<ErrorPresenter>(make<NetworkObserver>(), ErrorPresenter::ReachabilityType::network);
  errorView_ = make<UIContentUnavailableView>(CGRect(), "");
  UIView::init(frame);
  setBackgroundColor(Theme::backgroundColor());
  presenter_->setView(weak<ErrorPresenterView>(this));
  addSubview(errorView_);
}

void ErrorShieldView::init(Ref<Error> error, Block retryHandler) {
  init();
  retryHandler_ = std::move(retryHandler);
  presenter_->setError(std::move(error));
}

void ErrorShieldView::reload() {
  errorView_->setTitle(presenter_->title());
  errorView_->setMessage(presenter_->message());
  // One button serves three ends, by rank: settings, then sign-in, then retry. A signed-out error
  // without a network and without a settings URL falls through to retry, if there is a handler.
  if (const auto settings = presenter_->settingsURL()) {
    errorView_->setButtonTitle(localizedString("ACTION_SETTINGS"));
    errorView_->setButtonAction(
        [url = *settings] { LSApplicationWorkspace::defaultWorkspace().openSensitiveURL(url); });
  } else if (as<SignedOutError>(presenter_->error()) && NetworkObserver::isReachable()) {
    errorView_->setButtonTitle(localizedString("ACCOUNT_SIGN_IN"));
    errorView_->setButtonAction(
        weakly(this, [](ErrorShieldView& self) { askForAccount(self.presenter_->error(), self); }));
  } else if (retryHandler_) {
    errorView_->setButtonTitle(localizedString("ERROR_RETRY"));
    errorView_->setButtonAction(retryHandler_);
  } else {
    // Clears what an earlier reload() may have left on the button.
    errorView_->setButtonTitle(std::nullopt);
    errorView_->setButtonAction({});
  }
}

void ErrorShieldView::internetDidBecomeReachable() {
  if (const auto retry = retryHandler_) retry();  // a copy, since it usually ends this view
}

void ErrorShieldView::willMoveToWindow(UIWindow* window) {
  UIView::willMoveToWindow(window);
  if (!window) return;
  // The announcement reads its texts back from errorView_, so the update has to come first.
  presenter_->update();
  announce(errorView_->title(), errorView_->message());
}

void ErrorShieldView::layoutSubviews() {
  UIView::layoutSubviews();
  errorView_->setFrame(bounds());
}

}
