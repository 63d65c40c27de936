#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"

#include <utility>

namespace CorvinaKit::MercatorKit {

std::optional<LocationFields> LocationFields::from(const ImpressionMetrics& metrics) {
  if (metrics.id.element.empty()) return std::nullopt;
  LocationFields location{metrics.fields};
  location.fields["id"] = metrics.id.element;
  return location;
}

JSON ChildAndParentLocation::json() const {
  auto places = JSON::array({child.fields});
  if (parent) places.push_back(parent->fields);
  return places;
}

MetricsData ClickMetricsEvent::metricsData() const {
  MetricsData data{.topic = defaultEventTopic, .fields = fields, .includingFields = includingFields};
  data.fields.emplace("eventType", "click");
  data.fields.emplace("name", name);
  return data;
}

ClickMetricsEvent ClickMetricsEvent::makeSearchContextMenu(const std::string& itemIdentifier, JSON metricsFields) {
  metricsFields.update({{"actionType", "contextMenu"}, {"targetId", itemIdentifier}});
  return {"searchContextMenu", std::move(metricsFields), {pageFieldsRequest}};
}

MetricsFieldsContext MetricsFieldsContext::createFieldsContext(Ref<ImpressionsTracker> impressionsTracker,
                                                               JSON fields) {
  MetricsFieldsContext context{std::move(fields)};
  if (!impressionsTracker) return context;
  auto& impressions = context.values[impressionsRequest] = JSON::array();
  for (const auto& seen : impressionsTracker->impressions()) {
    auto impression = seen.fields;
    impression["id"] = seen.id.element;
    if (seen.parentID) impression["parentId"] = *seen.parentID;
    impressions.push_back(std::move(impression));
  }
  return context;
}

MetricsFieldsContext MetricsFieldsContext::addingValue(JSON value, const std::string& property) const {
  auto copy = *this;
  copy.values[property] = std::move(value);
  return copy;
}

}
