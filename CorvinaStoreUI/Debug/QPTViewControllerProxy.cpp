/*
 * Brings the app to the place that a performance test names and answers the object to be tested
 * there. It changes the tab first, then shows the destination if that has no tab of its own, and
 * at last looks for something testable among what is visible.
 */
#include "CorvinaStoreUI/Debug/QPTViewControllerProxy.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/TabManager.h"
#include "CorvinaStoreUI/Pages/PerformanceTestCase.h"
#include "CorvinaStoreUI/Pages/PerformanceTestable.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Controllers/UITabBarController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Keeps the main run loop going for three seconds, so that the page can appear while the caller
// waits. The wait has a fixed length and takes place even if no flow controller was found.
void showForTesting(const FlowDestination& destination, FlowPresentationContext context, UINavigationController& in) {
  if (const auto flow = nearestFlowController(in)) flow->show(destination, {.context = context}, {});
  constexpr double timeToAppear = 3;
  RunLoop::main().run(timeToAppear);
}

Ref<UIViewController> pageToTest(const UINavigationController& stack) {  // of the sheet over it, if there is one
  const auto sheet = as<UINavigationController>(topViewController());
  return sheet ? sheet->visibleViewController() : stack.visibleViewController();
}

}

Ref<PerformanceTestable> QPTViewControllerProxy::prepareForTesting(const PerformanceTestCase& testCase) const {
  const auto flow = as<ParentFlowController>(flowController);
  if (!flow) return nullptr;
  const auto& destination = testCase.flowDestination;
  const auto tabOfDestination = destination ? destination->navigationTab() : std::nullopt;
  const bool isWide = tabBarController->traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::regular;
  // Only a wide window goes to the destination's own tab. A narrow one takes the tab of the test,
  // and a destination that has its own tab isn't shown there at all.
  flow->change(isWide ? tabOfDestination.value_or(testCase.tab) : testCase.tab, {}, testCase.popToRoot, false, true);

  const auto container = flow->tabManager()->tabbedController();
  // Has to be read after the change of tab, which can select another stack.
  const auto stack = container ? container->selectedNavigationController() : nullptr;
  if (!stack) return nullptr;
  // Remembered before the destination appears, as the fallback if what is visible afterwards can't
  // be tested.
  const auto page = stack->visibleViewController();
  if (page) page->loadViewIfNeeded();
  if (destination && !tabOfDestination) showForTesting(*destination, testCase.presentation, *stack);
  // Here the tab bar controller itself is the object to test. The result is null if it isn't
  // testable, although tab and page have changed by then.
  if (std::holds_alternative<NowPlayingTest>(testCase.type)) return as<PerformanceTestable>(tabBarController);
  const auto shown = as<PerformanceTestable>(pageToTest(*stack));
  return shown ? shown : as<PerformanceTestable>(page);
}

}
