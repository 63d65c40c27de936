/*
 * Groups the fields of metrics events and turns their values into text. TermCollector first finds
 * the common and timing keys over all events; MetricsEvent then files each of its keys in one
 * group and formats values when asked.
 */
#include "CorvinaStoreUI/Debug/MetricsEvent.h"

#include <algorithm>
#include <utility>

#include "Platform/Foundation/Date.h"
#include "Platform/Foundation/Describe.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Regards case: "eventTime" is a timing key, "timestamp" is not.
bool isTimingKey(const std::string& key) { return key.find("Time") != key.npos; }

// Turns "7.0" into "7" and leaves "0.5" alone.
std::string plainNumber(const JSON& number) {
  auto text = describe(number);
  if (text.ends_with(".0")) text.resize(text.size() - 2);
  return text;
}

}

void TermCollector::collectTermsFrom(const std::vector<JSON>& events) {
  if (events.empty()) return;
  // Starts from the first event's keys, from which the loop strikes those another event lacks: {a,
  // b} and {a, c} leave a.
  if (commonTerms_.empty())
    for (const auto& [key, value] : events.front().items()) commonTerms_.insert(key);
  for (const auto& event : events) {
    for (const auto& [key, value] : event.items())
      if (isTimingKey(key)) timingTerms_.insert(key);
    std::erase_if(commonTerms_, [&](const auto& key) { return !event.contains(key); });
  }
  for (const auto* distinctive : {"eventType", "type", "pageContext"}) commonTerms_.erase(distinctive);
  // The MetricsEvent constructor asks for common terms first, so a timing key left here would
  // never reach its group.
  for (const auto& key : timingTerms_) commonTerms_.erase(key);
  // Added last, as these count as common even when some events lack them.
  commonTerms_.insert({"xpPostFrequency", "xpSendMethod", "clientCorrelationKey", "clientId", "windowInnerHeight",
                       "windowInnerWidth", "resourceRevNum"});
}

MetricsEvent::MetricsEvent(JSON fields, const TermCollector& terms) : fields_(std::move(fields)) {
  for (const auto& [key, value] : fields_.items())
    (terms.commonTerms().contains(key)   ? commonKeys_
     : terms.timingTerms().contains(key) ? timingKeys_
                                         : elementKeys_)
        .push_back(key);
  // Orders by value, not name.
  std::ranges::stable_sort(timingKeys_, {}, [this](const auto& key) { return fields_[key].number(); });
}

JSON MetricsEvent::operator[](const std::string& key) const {
  const auto& value = fields_[key];
  if (value.isNumber()) {
    constexpr double millisecondsPerSecond = 1000;
    // Times are in milliseconds: 1500 becomes 1.5 seconds.
    return isTimingKey(key) ? dateText({value.number() / millisecondsPerSecond}, "dd/MM HH:mm:ss.SS")
                            : plainNumber(value);
  }
  if (value.isBoolean()) return value.boolean() ? "1" : "0";
  return value.isNull() ? JSON("Null") : value;
}

}
