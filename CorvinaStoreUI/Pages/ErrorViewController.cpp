#include "CorvinaStoreUI/Pages/ErrorViewController.h"

#include "CorvinaStoreUI/Pages/ErrorShieldView.h"
#include "CorvinaStoreUI/Pages/Orientations.h"

namespace CorvinaKit::CorvinaStoreUI {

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
