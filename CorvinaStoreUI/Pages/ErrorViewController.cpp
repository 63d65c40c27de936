/*
 * Makes an ErrorShieldView the page's view and lets a change to a signed-in account run the
 * shield's retry handler. The handler is looked up at the time of the change, so one set later
 * counts too.
 */
#include "CorvinaStoreUI/Pages/ErrorViewController.h"

#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Pages/ErrorShieldView.h"
#include "CorvinaStoreUI/Pages/Orientations.h"

namespace CorvinaKit::CorvinaStoreUI {

void ErrorViewController::init(ErrorPresenter::ReachabilityType reachabilityType) {
  reachabilityType_ = reachabilityType;
  UIViewController::init();
}

void ErrorViewController::loadView() {
  // A second run would replace the shield, and with it the error and the handler it was given.
  if (isViewLoaded()) return;
  const auto shield = make<ErrorShieldView>();
  setView(shield);
  accountSubscription_ = ACAccountStore::changes().receiveOnMain().sink(
      weakly(shield.get(), [](ErrorShieldView& self, const std::optional<std::string>& account) {
        const auto retry = self.retryHandler();
        if (account && retry) retry();
      }));
}

UIInterfaceOrientationMask ErrorViewController::supportedInterfaceOrientations() const {
  return pageOrientations(traitCollection());
}

}
