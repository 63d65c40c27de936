// Shows destinations as pages of one stack.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/BaseFlowController.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UINavigationController;

namespace CorvinaStoreUI {

class FlowNavigationController;

// Works on the navigation controller given to init(), which must come before other calls. What
// doesn't belong in the stack goes to the base class.
class NavigationFlowController : public BaseFlowController {
 public:
  void init(const Ref<UINavigationController>& navigationController, Ref<BaseObjectGraph> graph);
  void show(const FlowDestination& destination, const FlowPresentationHints& hints, const Referrer& referrer) override;
  void dismiss(const Ref<UIViewController>& controller, FlowAnimationBehavior animate) override;
  void pop(FlowAnimationBehavior animate) override;

 protected:
  // The flow controller of a split view around the stack, if there is one, else what the base
  // class finds.
  Ref<FlowController> outerFlowController() const override;

 private:
  // Null if the target is no navigation controller.
  Ref<UINavigationController> navigationController() const;
};

// An empty stack that shows destinations in itself.
Ref<FlowNavigationController> makeFlowNavigationController(Ref<BaseObjectGraph> graph);

}

}
