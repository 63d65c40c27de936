/*
 * Checks that a metrics pipeline turns events into recorded fields on a later turn of the run
 * loop, and that an impressions tracker leaves out repeats. Small doubles play the stages an event
 * passes through: providers take fields from the context, the builder merges in the event's own,
 * the linter may drop the result, and the recorder keeps what is left as text.
 */
#include "AppFamily/KestrelEngine/MetricsPipeline.h"

#include <gmock/gmock.h>

#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Testing.h"

namespace CorvinaKit::KestrelEngine {
namespace {

using testing::ElementsAre;

class NamedProvider : public Object, public MetricsFieldsProvider {
 public:
  void init(std::string name) { name_ = std::move(name); }
  void addFields(JSON& fields, const JSON& context) override { fields[name_] = context["page"]; }

 private:
  std::string name_;
};
class MergingBuilder : public Object, public MetricsFieldsBuilder {
 public:
  JSON fields(const MetricsData& data, const MetricsFieldsAggregator& aggregator, const JSON& context) override {
    auto fields = aggregator.fields(data, context);
    fields.update(data.fields);
    return fields;
  }
};
class DroppingLinter : public Object, public MetricsEventLinter {
 public:
  std::optional<JSON> process(JSON fields) override {
    // An empty optional drops the event, so event b below, which carries "drop", does not reach
    // the recorder.
    return fields.contains("drop") ? std::nullopt : std::optional(fields);
  }
};
class ListRecorder : public Object, public MetricsEventRecorder {
 public:
  // Topic and fields become one string, so a single comparison covers both, and their order.
  void record(const JSON& fields, const std::string& topic) override { events.push_back(topic + fields.dump()); }
  std::vector<std::string> events;
};

TEST(MetricsPipeline, buildsChecksAndRecordsEventsOnALaterTurn) {
  resetFoundation();
  const auto recorder = make<ListRecorder>();
  // An event gets "base" unless it excludes it, and "referral" if it asks for it: a ends up with
  // the first, c with the second.
  const auto aggregator = MetricsFieldsAggregator()
                              .addingOptOutProvider(make<NamedProvider>("base"), "base")
                              .addingOptInProvider(make<NamedProvider>("referral"), "referral");
  auto pipeline = make<MetricsPipeline>(make<MergingBuilder>(), aggregator, make<DroppingLinter>(), recorder);
  const JSON context = {{"page", "shows"}};
  pipeline->processAsync({.topic = "a", .fields = {{"n", 1}}}, context);
  pipeline->processAsync({.topic = "b", .fields = {{"drop", true}}}, context);
  pipeline->processAsync({.topic = "c", .includingFields = {"referral"}, .excludingFields = {"base"}}, context);
  EXPECT_TRUE(recorder->events.empty());
  pipeline = nullptr;  // events outlive whoever sent them
  // The queued events are processed in this turn, although the pipeline variable was cleared
  // before it.
  RunLoop::main().run(0);
  EXPECT_THAT(recorder->events, ElementsAre(R"(a{"base":"shows","n":1})", R"(c{"referral":"shows"})"));
}

TEST(ImpressionsTracker, keepsOneImpressionForEachIdAndParent) {
  const auto tracker = make<ImpressionsTracker>();
  const ImpressionMetrics impression{.id = {"show"}};
  const auto inShelf = impression.withParentID("shelf");
  // Both impressions come twice. They share the id "show" and differ in the parent alone, which is
  // enough to count as two.
  for (const auto& each : {impression, inShelf, impression, inShelf}) tracker->add(each);
  EXPECT_THAT(tracker->impressions(), ElementsAre(impression, inShelf));
  tracker->removeAllImpressions();
  // Removal also forgets what was seen, or this repeat would be left out.
  tracker->add(inShelf);
  EXPECT_THAT(tracker->impressions(), ElementsAre(inShelf));
}

}
}
