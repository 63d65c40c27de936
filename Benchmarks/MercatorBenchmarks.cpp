/*
 * Measures the way from store documents to models and pages. One benchmark reads a page of 1,200
 * items from JSON, one turns a long HTML description into rich text, and one opens a shelves page
 * over a document held in memory and then announces changes to it. Documents are built before the
 * timed loops, so their cost stays out of the results.
 */
#include <benchmark/benchmark.h>

#include "AppFamily/CorvinaUI/Fonts.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Presenters/ShelvesPagePresenter.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataCache.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderWrapper.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"

using namespace CorvinaKit;

using namespace MercatorKit;

// Builds 60 shelves of 20 items, each item with an icon, impression metrics and a click action, so
// that nested models are read too.
static JSON largePage() {
  JSON shelves = JSON::array();
  for (int shelf = 0; shelf < 60; ++shelf) {
    JSON items = JSON::array();
    for (int item = 0; item < 20; ++item) {
      // Numbers run on across shelves, so no two items share an identifier: item 5 of shelf 2 is
      // 45, and the last is 1199.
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
    // A fresh context for each pass keeps the incidents of one reading apart from the next. Any
    // incident stops the benchmark, as a page read in part would give a time that means little.
    JSONContext context{.tellsVersionsApart = true};
    benchmark::DoNotOptimize(fromJSON<Page>(document, context));
    if (!context.incidents.empty()) state.SkipWithError("The page isn't sound");
  }
}
BENCHMARK(readPageOf60ShelvesWith20Items)->Unit(benchmark::kMillisecond);

static void readDescriptionOfAShow(benchmark::State& state) {
  std::string description;
  // The length is the argument. With 300 and 3,000 paragraphs, a cost that grows faster than the
  // text shows as more than ten times the time.
  for (int paragraph = 0; paragraph < state.range(); ++paragraph)
    description += "<p>It takes the <b>night train</b> south, and asks who else is on it.</p>";
  JSONContext context;
  // Reading the header happens once, outside the loop; what is timed is richDescription alone. The
  // call to value() needs the reading to have succeeded.
  const auto header = fromJSON<ShowHeader>({{"title", "Night Trains"}, {"description", description}}, context).value();
  for (auto _ : state)
    benchmark::DoNotOptimize(header->richDescription(CorvinaUI::Fonts::body(), CorvinaUI::Fonts::bodyEmph()));
}
BENCHMARK(readDescriptionOfAShow)->ArgName("paragraphs")->Arg(300)->Arg(3000)->Unit(benchmark::kMillisecond);

// As after its first sync: the page of all shows is open, and the host tells of each that it is followed now.
static void followShowsAtOnce(benchmark::State& state) {
  // The maker set below belongs to the whole process, so the family is reset before this benchmark
  // and again after it.
  resetFamily();
  const auto url = *URL::parse("library://shows");
  JSON items = JSON::array();
  for (int show = 0; show < state.range(); ++show)
    items.push_back({{"identifier", std::to_string(show)}, {"title", "Night Trains " + std::to_string(show)}});
  // The document has to be in place before the page loads, since the page asks for this same URL.
  const auto provider = make<FileStoreDataProvider>(".");
  provider->setDocument(url, {{"id", "shows"}, {"shelves", {{{"itemKind", "largeLockup"}, {"items", items}}}}});
  // Whatever configuration is asked for, the answer is this one provider, so the announcements
  // below come from the provider the page reads. It is captured by reference, so the maker may be
  // called only while this function runs.
  StoreDataProviderFactory::setMaker([&](const auto&) { return provider; });
  const auto configuration = make<ClientConfiguration>(nullptr, nullptr, make<NetworkObserver>());
  const auto store =
      make<StoreDataProviderWrapper>(make<StoreDataProviderFactory>(configuration), nullptr, make<StoreDataCache>());
  const auto page = make<ShelvesPagePresenter>(
      make<BaseObjectGraph>("Test", std::vector{Dependency::satisfying<StoreDataProviderProtocol>(store)}), url);
  page->viewDidLoad();
  // Gives the page time to load and show its shelf before the timing starts.
  RunLoop::main().run(1);
  for (auto _ : state) {
    // All announcements are made before the loop runs again. With 300 shows, reading the page anew
    // for each would mean 300 * 300 = 90,000 items in a pass, so the gap between the two arguments
    // tells whether they are taken together.
    for (int show = 0; show < state.range(); ++show) provider->announce(url);
    RunLoop::main().run(1);
  }
  resetFamily();
}
BENCHMARK(followShowsAtOnce)->ArgName("shows")->Arg(30)->Arg(300)->Unit(benchmark::kMillisecond);
