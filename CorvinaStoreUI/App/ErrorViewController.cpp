/*
 * Shows an ErrorShieldView as its whole view, keeps the reachability type it was made with, and
 * takes the orientations it allows from its current traits.
 */
#include "CorvinaStoreUI/App/ErrorViewController.h"

#include "CorvinaStoreUI/App/ErrorShieldView.h"
#include "CorvinaStoreUI/App/Orientations.h"

namespace CorvinaStoreUI {

void ErrorViewController::init(ErrorPresenter::ReachabilityType reachabilityType) {
  reachabilityType_ = reachabilityType;
  UIViewController::init();
}

void ErrorViewController::loadView() {
  if (!isViewLoaded()) setView(make<ErrorShieldView>());
}

UIInterfaceOrientationMask ErrorViewController::supportedInterfaceOrientations() const {
  return pageOrientations(traitCollection());
}

}
