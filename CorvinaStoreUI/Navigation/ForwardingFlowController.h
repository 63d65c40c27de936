// Leaves all that subclasses don't do to the flow controller around it.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::CorvinaStoreUI {

class ForwardingFlowController : public Object, public FlowController {
 public:
  void show(const FlowDestination& destination, const FlowPresentationHints& hints, const Referrer& referrer) override;
  void change(const NavigationTab& tab, const Actions& execute, bool popToRoot, bool preserveTransientView,
              bool userInitiated) override;
  void dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) override;
  void pop(FlowAnimationBehavior animate) override;

 protected:
  virtual Ref<FlowController> outerFlowController() const = 0;  // null at the root
};

}
