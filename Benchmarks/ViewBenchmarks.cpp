/*
 * Times a window with a scroll view of a thousand coloured rows: a layout pass with nothing to do,
 * a scrolled frame, a painted frame, and the building of it all. Page sets up the same scene for
 * each, and clears the UIKit state before and after itself so that no benchmark inherits windows
 * from another.
 */
#include <benchmark/benchmark.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

using namespace CorvinaKit;

namespace {
struct Page {
  Page() {
    resetUIKit();
    window = make<UIWindow>(CGRect(0, 0, 390, 844));
    window->setHidden(false);
    scrollView = make<UIScrollView>(window->bounds());
    scrollView->setContentSize({390, 40'000});
    window->addSubview(scrollView);
    // Rows are 36 high at steps of 40, so the last one ends at 999 * 40 + 36 = 39996, just inside
    // the content height.
    for (int i = 0; i < 1'000; i++) {
      auto view = make<UIView>(CGRect(16, i * 40, 358, 36));
      view->setBackgroundColor(i % 2 ? UIColor::systemFill() : UIColor::systemBackground());
      scrollView->addSubview(view);
    }
    // Gives work queued by the setup its turn now, before a benchmark starts to count.
    RunLoop::main().run(0);
  }
  // Runs while the two members below still hold their views, as members are destroyed after this
  // body.
  ~Page() { resetUIKit(); }
  Ref<UIWindow> window{};
  Ref<UIScrollView> scrollView{};
};

void passOverUnchangedViews(benchmark::State& state) {
  Page page;
  for (auto _ : state) page.window->layoutIfNeeded();
}
BENCHMARK(passOverUnchangedViews);

void scrollOneFrame(benchmark::State& state) {
  Page page;
  CGFloat y = 0;
  for (auto _ : state) {
    // Moves 7 points a frame until 30002, the first step not below 30000, then jumps back to 0.
    page.scrollView->setContentOffset({0, y = y < 30'000 ? y + 7 : 0});
    RunLoop::main().turn();
  }
}
BENCHMARK(scrollOneFrame);

void paintScrolledFrame(benchmark::State& state) {
  Page page;
  page.scrollView->setContentOffset({0, 5'000});
  auto context = make<CGContext>(page.window->bounds().size, 2, true);
  for (auto _ : state) page.window->paint(*context);
}
BENCHMARK(paintScrolledFrame)->Unit(benchmark::kMillisecond);

void buildAndShow1000Views(benchmark::State& state) {
  // The temporary dies at the end of the statement, so its destructor is counted too.
  for (auto _ : state) Page();
}
BENCHMARK(buildAndShow1000Views)->Unit(benchmark::kMillisecond);
}
