#include <benchmark/benchmark.h>

#include <string>
#include <vector>

#include "AppFamily/Testing.h"
#include "CorvinaStoreUI/Text/ExpandableTextView.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/NSStringDrawing.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace {

using namespace CorvinaStoreUI;

constexpr int count = 1000;

// Scrolls 1,000 different descriptions past, twice. Each is measured and laid out as it comes into view, and the second
// time its measure is known. The time is that of one.
template <bool paints> void scrollExpandableTextsPast(benchmark::State& state) {
  constexpr CGFloat width = 340, height = 66;
  resetFamily();
  std::vector<Paragraph::Text> texts;
  for (int i = 0; i < count; i++)
    texts.push_back({.content = {"Episode " + std::to_string(i) +
                                 " is a conversation about the sea and those who cross it in small boats, alone, for "
                                 "no better reason than that it is there and that the wind is fair. Each week a sailor "
                                 "tells of one night on the water, and of what was only thought to be heard."}});
  {
    const auto window = make<UIWindow>();
    window->makeKeyAndVisible();
    const auto page = make<UIScrollView>(window->bounds());
    page->setContentSize({width, count * height});
    window->addSubview(page);
    std::vector<Ref<ExpandableTextView>> views;  // used again, as cells are
    for (CGFloat y = 0; y < page->bounds().height() + height; y += height) {
      views.push_back(make<ExpandableTextView>());
      page->addSubview(views.back());
    }
    const auto context = make<CGContext>(window->bounds().size, 2, true);
    const auto measured = measurementCount();
    int next = 0;
    for (auto _ : state) {
      const auto& view = views[next % views.size()];
      view->setFrame({0, next % count * height, width, height});
      view->setText(texts[next % count], true, true);
      page->setContentOffset({0, std::max(0.0, (next % count + 1) * height - page->bounds().height())});
      window->layoutIfNeeded();
      if (paints) window->paint(*context);
      next++;
    }
    if (measurementCount() - measured != count) state.SkipWithError("A description wasn't measured just once");
    window->setHidden(true);
  }
  resetFamily();
}
BENCHMARK(scrollExpandableTextsPast<false>)->Iterations(2 * count)->Unit(benchmark::kMicrosecond);
BENCHMARK(scrollExpandableTextsPast<true>)->Iterations(2 * count)->Unit(benchmark::kMicrosecond);

}
