/*
 * Makes a page for a destination by asking the flow controller nearest the app's root view
 * controller; without a root or a flow the result is null.
 */
#include "CorvinaStoreUI/Navigation/RestorableViewController.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIViewController> restoredViewController(const FlowDestination& destination) {
  const auto root = appRootViewController();
  const auto flow = root ? nearestFlowController(*root) : nullptr;
  return flow ? flow->viewControllerFor(destination, {}) : nullptr;
}

}
