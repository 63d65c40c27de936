// What the navigation asks of the host's tab bar controller.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/Foundation/Object.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit::CorvinaStoreUI {

class FlowTabBarControllerProtocol : public virtual FlowControllerProvider {
 public:
  virtual void setFlowController(Ref<FlowController> controller) = 0;
  virtual void setActionRunner(Ref<ActionRunner> runner) = 0;
  virtual CGFloat additionalBottomInset() const = 0;  // for the pages, as above a mini player
};

}
