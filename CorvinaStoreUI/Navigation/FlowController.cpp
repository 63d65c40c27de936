/*
 * Walks up the responder chain to the first flow controller on offer, passing over providers that
 * have none, and ends at the shared root.
 */
#include "CorvinaStoreUI/Navigation/FlowController.h"

#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "Platform/UIKit/UIResponder.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<FlowController> nearestFlowController(UIResponder& responder) {
  for (auto next = strong(&responder); next; next = next->next()) {
    const auto provider = as<FlowControllerProvider>(next);
    if (auto controller = provider ? provider->flowController() : nullptr) return controller;
  }
  return RootFlowController::shared();
}

}
