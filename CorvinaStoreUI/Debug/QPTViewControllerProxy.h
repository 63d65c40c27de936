#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UITabBarController;

namespace CorvinaStoreUI {

class FlowController;
class PerformanceTestable;
struct PerformanceTestCase;

struct QPTViewControllerProxy {  // for speed tests: what they steer the interface with
  Ref<UITabBarController> tabBarController{};
  Ref<FlowController> flowController{};

  // Goes where the test wants to be, which takes three seconds if a page has to be shown. Null: nothing to test there.
  Ref<PerformanceTestable> prepareForTesting(const PerformanceTestCase& testCase) const;
};

}
