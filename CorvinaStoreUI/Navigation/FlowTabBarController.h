// A tab bar controller for a host without a mini player.
#pragma once

#include <utility>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarControllerProtocol.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"

namespace CorvinaKit::CorvinaStoreUI {

// Keeps the flow controller and the action runner that the host sets, and hands them out to
// whoever asks from inside the tabs. Until the setters have run, both getters give null.
class FlowTabBarController : public UITabBarController, public FlowTabBarControllerProtocol {
 public:
  Ref<FlowController> flowController() override { return flowController_; }
  void setFlowController(Ref<FlowController> controller) override { flowController_ = std::move(controller); }
  Ref<ActionRunner> actionRunner() override { return actionRunner_; }
  void setActionRunner(Ref<ActionRunner> runner) override { actionRunner_ = std::move(runner); }
  // Nothing lies above the bar here, so pages need no extra room at their end.
  CGFloat additionalBottomInset() const override { return 0; }

  void viewWillAppear(bool animated) override;
  UIInterfaceOrientationMask supportedInterfaceOrientations() const override;
  // The selected page decides on the status bar. This is null while no page is selected.
  Ref<UIViewController> childForStatusBarStyle() const override { return selectedViewController(); }

 private:
  Ref<FlowController> flowController_;
  Ref<ActionRunner> actionRunner_;
};

}
