/*
 * Shows a view as a controller's content, in a HostingView made on loading that keeps to the safe
 * area.
 */
#include "Platform/Vellum/Hosting/HostingController.h"

#include <utility>

#include "Platform/Vellum/Hosting/HostingView.h"

namespace CorvinaKit::Vellum {

void HostingController::init(View rootView) {
  UIViewController::init();
  rootView_ = std::move(rootView);
}

void HostingController::loadView() {
  auto view = make<HostingView>(rootView_);
  view->setKeepsToSafeArea(true);
  setView(view);
}

}
