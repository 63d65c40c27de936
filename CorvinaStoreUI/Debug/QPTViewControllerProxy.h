// Lets speed tests go to a page and scroll it.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UITabBarController;

namespace CorvinaStoreUI {

class FlowController;
class PerformanceTestable;
struct PerformanceTestCase;

struct QPTViewControllerProxy {
  Ref<UITabBarController> tabBarController{};
  Ref<FlowController> flowController{};

  // Goes where the test wants to be, which takes three seconds if a page has to be shown. Null: nothing to test there.
  Ref<PerformanceTestable> prepareForTesting(const PerformanceTestCase& testCase) const;
};

}

}
