#include <benchmark/benchmark.h>

#include "AppFamily/MercatorKit/Store/Page.h"

using namespace CorvinaKit;

using namespace MercatorKit;

static JSON largePage() {
  JSON shelves = JSON::array();
  for (int shelf = 0; shelf < 60; ++shelf) {
    JSON items = JSON::array();
    for (int item = 0; item < 20; ++item) {
      const auto number = std::to_string(shelf * 20 + item);
      items.push_back(
          {{"identifier", number},
           {"title", "Night Trains " + number},
           {"subtitles", {"Travel", "Weekly"}},
           {"orrinId", number},
           {"icon",
            {{"urlTemplate", "https://catalogue.example/art/" + number + "/{w}x{h}{c}.{f}"},
             {"width", 600},
             {"height", 600},
             {"backgroundColor", "#203040"}}},
           {"impressionMetrics", {{"id", number}, {"fields", {{"kind", "lockup"}}}}},
           {"clickAction",
            {{"type", "FlowAction"}, {"page", "podcast"}, {"pageUrl", "https://catalogue.example/show/" + number}}}});
    }
    shelves.push_back({{"identifier", std::to_string(shelf)},
                       {"itemKind", "largeLockup"},
                       {"header", {{"title", "Travel"}}},
                       {"items", std::move(items)}});
  }
  return {{"id", "large"}, {"shelves", std::move(shelves)}};
}

static void readPageOf60ShelvesWith20Items(benchmark::State& state) {
  const auto document = largePage();
  for (auto _ : state) {
    JSONContext context{.tellsVersionsApart = true};
    benchmark::DoNotOptimize(fromJSON<Page>(document, context));
    if (!context.incidents.empty()) state.SkipWithError("The page isn't sound");
  }
}
BENCHMARK(readPageOf60ShelvesWith20Items)->Unit(benchmark::kMillisecond);
