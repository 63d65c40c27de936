#include <benchmark/benchmark.h>

#include <vector>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/KestrelEngine/MetricsPipeline.h"
#include "Platform/Foundation/RunLoop.h"

namespace {

using namespace CorvinaFoundation;

void changeOneOfTwoHundredEpisodes(benchmark::State& state) {
  const auto controller = make<EpisodeStateController<EpisodePlayState>>();
  std::vector<Ref<Object>> views;
  std::vector<int> calls(200);
  for (int i = 0; i < 200; ++i) {
    views.push_back(make<Object>());
    controller->stateMachine(OrrinId{std::to_string(i)})->addStateTransitionObserver(views.back(), [&calls, i](auto&) {
      ++calls[i];
    });
  }
  double position = 0;
  for (auto _ : state)
    controller->stateMachine(OrrinId{"100"})->transition({EpisodePlayState::Current{.position = ++position}});
  for (int i = 0; i < 200; ++i)
    if (i != 100 && calls[i] != 1) state.SkipWithError("Others heard of it");
}
BENCHMARK(changeOneOfTwoHundredEpisodes);

struct Provider : Object, MetricsFieldsProvider {
  void addFields(JSON& fields, const JSON& context) override { fields.update(context); }
};
struct Builder : Object, MetricsFieldsBuilder {
  JSON fields(const MetricsData& data, const MetricsFieldsAggregator& aggregator, const JSON& context) override {
    auto fields = aggregator.fields(data, context);
    fields.update(data.fields);
    return fields;
  }
};
struct Linter : Object, MetricsEventLinter {
  std::optional<JSON> process(JSON fields) override { return fields; }
};
struct Recorder : Object, MetricsEventRecorder {
  void record(const JSON& fields, const std::string&) override { size += fields.size(); }
  std::size_t size = 0;
};

void recordTenThousandMetricsEvents(benchmark::State& state) {
  const auto recorder = make<Recorder>();
  const auto pipeline =
      make<MetricsPipeline>(make<Builder>(), MetricsFieldsAggregator().addingOptOutProvider(make<Provider>(), "base"),
                            make<Linter>(), recorder);
  const JSON context = {{"pageId", "1535809341"}, {"pageType", "show"}, {"app", "corvina"}};
  for (auto _ : state) {
    for (int i = 0; i < 10'000; ++i)
      pipeline->processAsync({.topic = "clicks", .fields = {{"eventType", "click"}, {"targetId", i}}}, context);
    RunLoop::main().run(0);
  }
  benchmark::DoNotOptimize(recorder->size);
}
BENCHMARK(recordTenThousandMetricsEvents)->Unit(benchmark::kMillisecond);

}
