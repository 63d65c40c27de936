/*
 * Measures two busy paths of the app family: the state transition of one episode while 200
 * episodes have observers, and 10,000 click events on their way from a metrics controller to a
 * recorder. The first also checks that a transition stays with its own episode. The second runs
 * the main loop after each batch and adds up the fields that arrive.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "Platform/Foundation/RunLoop.h"

using namespace CorvinaKit;

namespace {

using namespace MercatorKit;

void changeOneOfTwoHundredEpisodes(benchmark::State& state) {
  const auto controller = make<EpisodeStateController<EpisodePlayState>>();
  std::vector<Ref<Object>> views;
  std::vector<int> calls(200);
  for (int i = 0; i < 200; ++i) {
    // The observer is registered with this object, which views keeps alive through the timed loop.
    views.push_back(make<Object>());
    controller->stateMachine(OrrinId{std::to_string(i)})->addStateTransitionObserver(views.back(), [&calls, i](auto&) {
      ++calls[i];
    });
  }
  // Grows with each pass, so no transition repeats the position before it.
  double position = 0;
  for (auto _ : state)
    controller->stateMachine(OrrinId{"100"})->transition({EpisodePlayState::Current{.position = ++position}});
  // The other 199 counters must stand at exactly 1: one call from subscribing, and none from the
  // transitions of episode "100".
  for (int i = 0; i < 200; ++i)
    if (i != 100 && calls[i] != 1) state.SkipWithError("Others heard of it");
}
BENCHMARK(changeOneOfTwoHundredEpisodes);

struct CountingRecorder : Object, MetricsRecorder {
  void record(const JSON& event) override { fieldCount += event.size(); }
  std::size_t fieldCount = 0;
};

void recordTenThousandMetricsEvents(benchmark::State& state) {
  const auto recorder = make<CountingRecorder>();
  const auto graph = make<BaseObjectGraph>();
  const auto configuration = make<ClientConfiguration>(nullptr, recorder, nullptr);
  const auto controller =
      make<MetricsController>(graph->addingAllDependencies(makeMetricsDependencies(graph, configuration)));
  // The click events below ask for page fields, so the page is set before the first one is
  // recorded.
  controller->setPage(make<NativeMetricsPage>(PageFields{"1535809341", MetricsPageType::upsell}));
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i)
      controller->record({ClickMetricsEvent{"play", {{"targetId", i}}, {pageFieldsRequest}}.metricsData()});
    RunLoop::main().run(0);
  }
  benchmark::DoNotOptimize(recorder->fieldCount);
}
BENCHMARK(recordTenThousandMetricsEvents)->Unit(benchmark::kMillisecond);

}
