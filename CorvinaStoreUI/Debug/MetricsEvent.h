// A recorded metrics event with its fields in three groups, so that what tells it from others can be found at a glance.
#pragma once

#include <set>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/JSON.h"

namespace CorvinaKit::CorvinaStoreUI {

class TermCollector {  // finds the groups by looking at all events
 public:
  void collectTermsFrom(const std::vector<JSON>& events);
  const std::set<std::string>& commonTerms() const { return commonTerms_; }  // keys that say little
  const std::set<std::string>& timingTerms() const { return timingTerms_; }

 private:
  std::set<std::string> commonTerms_, timingTerms_;
};

class MetricsEvent {
 public:
  explicit MetricsEvent(JSON fields, const TermCollector& terms = {});
  const std::vector<std::string>& sortedElementKeys() const { return elementKeys_; }
  const std::vector<std::string>& sortedTimingKeys() const { return timingKeys_; }  // the earliest first
  const std::vector<std::string>& sortedCommonKeys() const { return commonKeys_; }
  std::string eventType() const { return stringAt(fields_, "eventType").value_or(""); }
  std::string pageContext() const { return stringAt(fields_, "pageContext").value_or(""); }
  JSON operator[](const std::string& key) const;  // a text to show, or else an array or object

 private:
  JSON fields_;
  std::vector<std::string> elementKeys_, timingKeys_, commonKeys_;
};

}
