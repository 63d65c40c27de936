/*
 * Runs one speed test on a scroll view through LPTTestRunner, chosen by the type held in the test
 * case. What prevents a test is reported to the harness's runner, while the end of a scroll or
 * resize is told by a printed line.
 */
#include "CorvinaStoreUI/Pages/PerformanceTestable.h"

#include "AppFamily/Services/LPTTestRunner.h"
#include "CorvinaStoreUI/Pages/PerformanceTestCase.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {

void performTest(const Ref<UIScrollView>& view, const PerformanceTestCase& testCase, PerformanceTestRunner& runner) {
  // Asked before the type is looked at, so it fails every kind of test.
  if (!LPTTestRunner::isLumenAvailable()) return runner.fail(testCase, "Lumen not available");
  if (std::holds_alternative<ScrollTest>(testCase.type))
    return LPTTestRunner::scroll(view, [] { printLine("Scroll Finished"); });
  if (!std::holds_alternative<ResizeTest>(testCase.type)) return;
  // A resize acts on the window, not the view, so the view has to be on screen by now.
  const auto window = view->window();
  if (!window) return runner.fail(testCase, "Not attached to a window, cannot resize.");
  LPTTestRunner::resize(window, [] { printLine("Resize Finished"); });
}

}
