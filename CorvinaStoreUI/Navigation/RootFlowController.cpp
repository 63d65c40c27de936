#include "CorvinaStoreUI/Navigation/RootFlowController.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/SharedValue.h"

namespace CorvinaStoreUI {

static Ref<RootFlowController>& sharedController() {
  static auto& controller = sharedValue(Ref<RootFlowController>());
  return controller;
}
Ref<RootFlowController> RootFlowController::shared() { return sharedController(); }
void RootFlowController::setShared(Ref<RootFlowController> controller) { sharedController() = std::move(controller); }

}
