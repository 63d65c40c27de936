#pragma once

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {

// Around a presented controller: its actions run as if they came from somewhere else, mostly the page that opened it.
class FlowRedirectionWrapperViewController : public UIViewController, public ActionRunnerProvider {
 public:
  void init(Ref<UIViewController> child, Weak<UIResponder> customNextResponder);
  const Ref<UIViewController>& child() const { return child_; }
  Ref<ActionRunner> actionRunner() override;
  void viewDidLoad() override;
  CGSize preferredContentSize() const override;
  void setPreferredContentSize(CGSize size) override;

 private:
  Ref<UIViewController> child_;
  Weak<UIResponder> customNextResponder_;
};

}
