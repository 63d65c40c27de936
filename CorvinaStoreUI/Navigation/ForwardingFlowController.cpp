/*
 * Passes requests on, with their arguments unchanged, to the flow controller that
 * outerFlowController() names. It is asked anew on every call, so a container that has moved is
 * followed. At the root, where it is null, the request ends here without an error. A subclass
 * overrides a method for what it can do itself and calls this one for the rest.
 */
#include "CorvinaStoreUI/Navigation/ForwardingFlowController.h"

namespace CorvinaKit::CorvinaStoreUI {

void ForwardingFlowController::show(const FlowDestination& destination, const FlowPresentationHints& hints,
                                    const Referrer& referrer) {
  if (const auto outer = outerFlowController()) outer->show(destination, hints, referrer);
}

void ForwardingFlowController::change(const NavigationTab& tab, const Actions& execute, bool popToRoot,
                                      bool preserveTransientView, bool userInitiated) {
  if (const auto outer = outerFlowController())
    outer->change(tab, execute, popToRoot, preserveTransientView, userInitiated);
}

void ForwardingFlowController::dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) {
  if (const auto outer = outerFlowController()) outer->dismiss(controller, animate);
}

void ForwardingFlowController::pop(FlowAnimationBehavior animate) {
  if (const auto outer = outerFlowController()) outer->pop(animate);
}

}
