#pragma once

#include <utility>

#include "AppFamily/MercatorKit/Actions/ActionRunner.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"

namespace CorvinaKit::CorvinaStoreUI {

// A tap never selects a tab by itself: it runs an action, for which the host may first close its player.
class RootTabBarControllerDelegate : public Object, public UITabBarControllerDelegate {
 public:
  void init(Ref<ActionRunner> actionRunner) { actionRunner_ = std::move(actionRunner); }
  bool tabBarControllerShouldSelect(UITabBarController& tabBar, UIViewController& controller) override;

 private:
  Ref<ActionRunner> actionRunner_;
};

}
