#include "AppFamily/MercatorKit/Metrics/Recorders.h"

#include <algorithm>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "Platform/Foundation/Bundle.h"

namespace CorvinaKit::MercatorKit {

void CompoundMetricsRecorder::record(const JSON& event) {
  for (const auto& recorder : std::vector(recorders_)) recorder->record(event);
}

void CorvinaMetricsEventRecorder::record(const JSON& fields, const std::string& topic) {
  const auto configuration = ClientConfiguration::current();
  const auto recorder = configuration ? configuration->metricsRecorder() : nullptr;
  if (!recorder) return;
  auto event = fields;
  event["topic"] = topic.empty() ? defaultTopic_ : topic;
  recorder->record(event);
}

JSON CorvinaMetricsFieldsBuilder::fields(const MetricsData& data, const MetricsFieldsAggregator& aggregator,
                                         const JSON& context) {
  auto fields = aggregator.fields(data, context);
  for (const auto& [name, value] : context.items())
    if (!value.isArray() && !value.isObject() && !value.isNull()) fields[name] = value;
  if (data.fields.isObject()) fields.update(data.fields);
  return fields;
}

// Queries with their names and values, also of addresses without a scheme, and who logs in where.
static void dropSecrets(std::string& text) {
  const auto query = text.find('?');
  const bool isAddress =
      text.find("://") != text.npos || (std::ranges::none_of(text, [](char character) { return character == ' '; }) &&
                                        query != text.npos && text.find('=', query) != text.npos);
  if (!isAddress) return;
  text.resize(std::min(text.find_first_of("?#"), text.size()));
  for (auto at = text.find("://"); at != text.npos; at = text.find("://", at)) {
    at += 3;
    const auto name = std::string_view(text).substr(at, text.find_first_of("/ ", at) - at);
    if (const auto end = name.rfind('@'); end != name.npos) text.erase(at, end + 1);
  }
}

static void dropSecrets(JSON& value) {
  for (auto& part : value) dropSecrets(part);
  if (auto* text = value.string()) dropSecrets(*text);
}

std::optional<JSON> StoreDataMetricsEventLinter::process(JSON fields) {
  if (fields.empty()) return std::nullopt;
  dropSecrets(fields);
  return fields;
}

void UniversalFieldsProvider::addFields(JSON& fields, const JSON&) {
  fields["app"] = Bundle::main()->bundleIdentifier();
}

struct PageFieldsProvider : Object, MetricsFieldsProvider {
  void addFields(JSON& fields, const JSON& context) override {
    if (const auto page = objectAt(context, "pageFields")) fields.update(*page);
    fields.emplace("pageContext",
                   stringAt(context, "pageContextOverride").value_or(MetricsActivity::current().pageContext));
  }
};
struct ImpressionsProvider : Object, MetricsFieldsProvider {
  void addFields(JSON& fields, const JSON& context) override {
    if (auto impressions = arrayAt(context, impressionsRequest)) fields[impressionsRequest] = *std::move(impressions);
  }
};

MetricsFieldsAggregator registeringCorvinaGenerators(const MetricsFieldsAggregator& aggregator) {
  return aggregator.addingOptInProvider(make<PageFieldsProvider>(), pageFieldsRequest)
      .addingOptInProvider(make<ImpressionsProvider>(), impressionsRequest);
}

std::vector<Dependency> makeMetricsDependencies(Ref<BaseObjectGraph> graph, Ref<ClientConfiguration> configuration) {
  const auto recorder = make<CorvinaMetricsEventRecorder>(defaultEventTopic);
  const auto aggregator = registeringCorvinaGenerators(
      MetricsFieldsAggregator().addingOptOutProvider(make<UniversalFieldsProvider>(), "base"));
  const auto pipeline = make<MetricsPipeline>(make<CorvinaMetricsFieldsBuilder>(), aggregator,
                                              make<StoreDataMetricsEventLinter>(std::move(graph)), recorder);
  return {Dependency::satisfying<CorvinaMetricsEventRecorder>(recorder),
          Dependency::satisfying<ClientConfiguration>(std::move(configuration)),
          Dependency::satisfying<MetricsPipeline>(pipeline)};
}

void PendingAppLaunch::didFinishLaunch(Ref<MetricsPipeline> pipeline) {
  pipeline->processAsync({.topic = defaultEventTopic, .fields = {{"eventType", "launch"}}});
}

}
