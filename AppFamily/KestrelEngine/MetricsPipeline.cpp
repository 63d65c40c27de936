/*
 * Turns metrics data into events: the builder makes the fields with the aggregator's help, the
 * linter checks them, and the recorder gets what the linter lets through. The first step runs in
 * the caller, the others later on the main queue.
 */
#include "AppFamily/KestrelEngine/MetricsPipeline.h"

#include <utility>

#include "Platform/Foundation/DispatchQueue.h"

namespace CorvinaKit::KestrelEngine {

MetricsFieldsAggregator MetricsFieldsAggregator::addingOptOutProvider(Ref<MetricsFieldsProvider> provider,
                                                                      std::string forRequest) const {
  auto copy = *this;
  copy.providers.push_back({std::move(provider), std::move(forRequest), false});
  return copy;
}

MetricsFieldsAggregator MetricsFieldsAggregator::addingOptInProvider(Ref<MetricsFieldsProvider> provider,
                                                                     std::string forRequest) const {
  auto copy = *this;
  copy.providers.push_back({std::move(provider), std::move(forRequest), true});
  return copy;
}

// Providers write into the same object in the order they were added, so a later one meets the
// fields of those before it.
JSON MetricsFieldsAggregator::fields(const MetricsData& data, const JSON& context) const {
  JSON fields = JSON::object();
  for (const auto& [provider, request, isOptIn] : providers) {
    // A provider added for "user" as opt-in runs only if includingFields has "user"; as opt-out it
    // runs unless excludingFields has it.
    const bool isWanted = isOptIn ? data.includingFields.contains(request) : !data.excludingFields.contains(request);
    if (isWanted) provider->addFields(fields, context);
  }
  return fields;
}

void MetricsPipeline::init(Ref<MetricsFieldsBuilder> builder, MetricsFieldsAggregator aggregator,
                           Ref<MetricsEventLinter> linter, Ref<MetricsEventRecorder> recorder) {
  builder_ = std::move(builder);
  aggregator_ = std::move(aggregator);
  linter_ = std::move(linter);
  recorder_ = std::move(recorder);
}

void MetricsPipeline::processAsync(const MetricsData& data, const JSON& context) {
  // The block keeps the pipeline, so that no event is lost with the page that sent it.
  DispatchQueue::main().async(
      [self = strong(this), fields = builder_->fields(data, aggregator_, context), topic = data.topic] {
        if (const auto event = self->linter_->process(fields)) self->recorder_->record(*event, topic);
      });
}

}
