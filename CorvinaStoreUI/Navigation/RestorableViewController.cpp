#include "CorvinaStoreUI/Navigation/RestorableViewController.h"

#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaStoreUI {

Ref<UIViewController> restoredViewController(const FlowDestination& destination) {
  const auto window = UIApplication::shared()->delegateWindow();
  const auto root = window ? window->rootViewController() : nullptr;
  const auto flow = root ? nearestFlowController(*root) : nullptr;
  return flow ? flow->viewControllerFor(destination, {}) : nullptr;
}

}
