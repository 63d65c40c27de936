// Whole pages of the catalogue's kind: shelves that scroll sideways, and lists.
#include <benchmark/benchmark.h>

#include <chrono>
#include <string>
#include <vector>

#include "AppFamily/MercatorKit/Store/Page.h"
#include "Benchmarks/Times.h"
#include "CorvinaStoreUI/Shelves/Testing.h"

using namespace CorvinaKit;

namespace {

using namespace CorvinaStoreUI;

// Every fourth shelf, from number 3 on, is a vertical list of episodes and the others scroll
// sideways, so 60 shelves have 15 lists. Items are named after their shelf, such as "shelf 3/5",
// which keeps identifiers unique across the page.
JSON document(int shelves, int items) {
  JSON list = JSON::array();
  for (int i = 0; i < shelves; i++) {
    const auto identifier = "shelf " + std::to_string(i);
    JSON shelf{{"identifier", identifier},
               {"itemKind", i % 4 == 3 ? "episode" : "largeLockup"},
               {"orientation", i % 4 == 3 ? "vertical" : "horizontal"},
               {"header", {{"title", identifier}}},
               {"impressionMetrics", {{"id", identifier}}},
               {"items", JSON::array()}};
    for (int item = 0; item < items; item++) {
      const auto name = identifier + "/" + std::to_string(item);
      shelf["items"].push_back(JSON{{"identifier", name}, {"title", name}, {"impressionMetrics", {{"id", name}}}});
    }
    list.push_back(std::move(shelf));
  }
  return {{"id", "page"}, {"shelves", std::move(list)}};
}

// Expects a sound document, as value() needs a page to have been read.
std::vector<ModernShelf> shelves(const JSON& document) {
  JSONContext context;
  return fromJSON<Page>(document, context).value()->shelves();
}

template <class Work> double milliseconds(const Work& work) {
  const auto start = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

void openPage(benchmark::State& state) {  // from the document to the first layout
  const auto page = document(state.range(0), 20);
  for (auto _ : state) {
    // A new page for each pass, so nothing is left over from the one before. Reading the document
    // and tearing the page down are part of the time.
    ShelvesTestPage shown;
    shown.show(shelves(page));
    // Guards against timing a page that came up empty or nearly so.
    if (shown.view->visibleCells().size() < 6) state.SkipWithError("Cells are missing");
  }
}
BENCHMARK(openPage)->Arg(60)->Arg(6000)->Unit(benchmark::kMillisecond);

void scrollPage(benchmark::State& state) {  // down and up again, 40 points at a time
  ShelvesTestPage page;
  page.show(shelves(document(state.range(0), 20)));
  page.scroll(0);  // below what the phone's status bar covers
  std::vector<double> times;
  double step = 40;
  for (auto _ : state) {
    const auto y = page.view->contentOffset().y + step;
    // Turns round before either end is passed; the scroll below then goes the other way from the
    // current offset.
    if (y < 0 || y > page.view->contentSize().height - page.view->bounds().height()) step = -step;
    // Times each scroll by itself, so that reportTimes gets the single values and slow frames
    // don't vanish in a mean.
    times.push_back(milliseconds([&] { page.scroll(page.view->contentOffset().y + step); }));
  }
  reportTimes(state, "", std::move(times));
}
BENCHMARK(scrollPage)->Arg(60)->Arg(6000)->Iterations(3000)->Unit(benchmark::kMillisecond);

void changeOneShelf(benchmark::State& state) {
  auto content = shelves(document(state.range(0), 20));
  ShelvesTestPage page;
  // Shown once before the timing, so that the passes measure an update and not the opening.
  page.show(content);
  int names = 0;
  for (auto _ : state) {
    // The name is new in each pass, so exactly one item differs from what is shown. This needs at
    // least two shelves, and four items in the second.
    content[1].items[3] = testLockup("new " + std::to_string(names++));
    page.show(content);
  }
}
BENCHMARK(changeOneShelf)->Arg(60)->Arg(6000)->Unit(benchmark::kMillisecond);

void moveAllShelves(benchmark::State& state) {  // one comes on top and goes again
  const auto content = shelves(document(state.range(0), 20));
  auto longer = content;
  // The extra shelf at the front shifts the index of all others by one, while their identifiers
  // stay the same.
  longer.insert(longer.begin(), testShelf("top", 20));
  ShelvesTestPage page;
  bool isLonger = false;
  // The flag is flipped before it is tested, so odd passes show the longer list and even ones the
  // shorter.
  for (auto _ : state) page.show((isLonger = !isLonger) ? longer : content);
}
BENCHMARK(moveAllShelves)->Arg(60)->Arg(6000)->Unit(benchmark::kMillisecond);

}
