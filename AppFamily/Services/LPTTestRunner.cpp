/*
 * Drives scrolling and resizing for measurements: both note where they start, move away and back
 * over 120 frames, then call the completion. The last frame has part 0, so the view or window ends
 * as it began.
 */
#include "AppFamily/Services/LPTTestRunner.h"

#include <algorithm>
#include <memory>

#include "AppFamily/CorvinaFoundation/SharedValue.h"
#include "Platform/Foundation/Timer.h"
#include "Platform/Graphics/UITraitCollection.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::Services {

bool& LPTTestRunner::isLumenAvailable() {
  static auto& isAvailable = sharedValue(true);
  return isAvailable;
}

// Calls `step` once a frame for two seconds with 0 … 1 … 0, then the completion.
static void thereAndBack(std::function<void(CGFloat)> step, Block completion) {
  constexpr int frames = 120;
  // The block needs the timer that is made from it, so it shares a slot filled afterwards. The
  // slot is weak, or timer and block would keep each other alive.
  const auto timer = std::make_shared<Weak<Timer>>();
  *timer = Timer::scheduled(1.0 / 60, true, [=, frame = 0]() mutable {
    ++frame;
    // Frame 30 gives 0.5, frame 60 gives 1 and frame 120 gives 0.
    step(1 - std::abs(1 - 2.0 * frame / frames));
    if (frame < frames) return;
    timer->lock()->invalidate();
    if (completion) completion();
  });
}

void LPTTestRunner::scroll(const Ref<UIScrollView>& view, Block completion) {
  const auto start = view->contentOffset();
  const auto room =
      view->contentSize().height + view->adjustedContentInset().bottom - view->bounds().height() - start.y;
  // At most two screens, and none if the content has no room left below.
  const auto distance = std::clamp(room, 0.0, 2 * view->bounds().height());
  thereAndBack(
      [=](CGFloat part) {
        view->setContentOffset({start.x, start.y + part * distance});
      },
      std::move(completion));
}

void LPTTestRunner::resize(const Ref<UIWindow>& window, Block completion) {
  const auto size = window->bounds().size;
  const auto traits = window->traitCollection();
  thereAndBack(
      [=](CGFloat part) {
        // Narrows to three quarters at the turn, so 400 becomes 300; the height stays.
        window->resize({size.width * (1 - part / 4), size.height}, traits);
      },
      std::move(completion));
}

}
