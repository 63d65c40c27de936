/*
 * Gathers impressions in the order they come, the same element under the same parent only once.
 */
#include "AppFamily/KestrelEngine/Metrics.h"

namespace CorvinaKit::KestrelEngine {

ImpressionMetrics ImpressionMetrics::withParentID(std::optional<std::string> parentID) const {
  auto copy = *this;
  copy.parentID = std::move(parentID);
  return copy;
}

void ImpressionsTracker::add(const ImpressionMetrics& metrics) {
  if (seen_.emplace(metrics.id.element, metrics.parentID).second) impressions_.push_back(metrics);
}

// seen_ must go too, else earlier impressions could not be added again.
void ImpressionsTracker::removeAllImpressions() {
  impressions_.clear();
  seen_.clear();
}

}
