// A stack of pages with a flow controller and an action runner, which everything inside it finds. All stacks of the
// interface are of this kind.
#pragma once

#include <vector>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"

namespace CorvinaKit::CorvinaStoreUI {

class FlowNavigationController : public UINavigationController, public virtual FlowControllerProvider {
 public:
  void init();
  Ref<FlowController> flowController() override { return flowController_; }
  void setFlowController(Ref<FlowController> controller) { flowController_ = std::move(controller); }
  Ref<ActionRunner> actionRunner() override { return actionRunner_; }

  void viewWillLayoutSubviews() override;
  UIEdgeInsets edgeInsetsForChild(const UIViewController& child) const override;
  Ref<UIViewController> childForStatusBarStyle() const override;
  UIInterfaceOrientationMask supportedInterfaceOrientations() const override;
  std::vector<Ref<UIViewController>> popToRootViewController(bool animated) override;  // a lone page scrolls to its top
  Ref<UIViewController> firstPage() const;  // the stack's own, also while a link has taken its place
  void keepFirstPage();  // before a link takes its place: popping to the root leads back to it
  void bringBackFirstPage();  // below the page that took its place

 private:
  Ref<FlowController> flowController_;
  Ref<ActionRunner> actionRunner_;
  Ref<UIViewController> replacedFirstPage_;
};

}
