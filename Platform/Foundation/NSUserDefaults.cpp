/*
 * Keeps named suites of settings in memory and, once a suite has a file, stores its changes there
 * after a pause. A call to set notes the change for the file, updates the values, sends the new
 * boolean to the key's publisher and then posts a notification. Only changed keys are handed to
 * the file, so that two holders of the same file keep each other's settings.
 */
#include "Platform/Foundation/NSUserDefaults.h"

#include <algorithm>
#include <filesystem>
#include <utility>
#include <vector>

#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/TableFile.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {

const Logger logger("Foundation", "Defaults");

std::map<std::string, Ref<NSUserDefaults>>& suites() {
  static auto& suites = *new std::map<std::string, Ref<NSUserDefaults>>;
  return suites;
}

// Numbers count unless they are zero, and strings if they say yes or true in any ASCII case or
// parse as a number other than zero. So "YES" and "2.5" are true, while "0", "on" and an array are
// false.
bool isTrue(const JSON& value) {
  if (value.isBoolean()) return value.boolean();
  if (value.isNumber()) return value.number() != 0;
  if (!value.string()) return false;
  auto text = *value.string();
  std::ranges::transform(text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
  return text == "yes" || text == "true" || parseDouble(text).value_or(0) != 0;
}

}

Ref<NSUserDefaults> NSUserDefaults::standard() { return suite({}); }

Ref<NSUserDefaults> NSUserDefaults::suite(const std::string& name) {
  // A suite is made when its name is first asked for. The empty name is the standard suite.
  auto& suite = suites()[name];
  if (!suite) suite = make<NSUserDefaults>();
  return suite;
}

std::optional<JSON> NSUserDefaults::object(const std::string& key) const {
  const auto* found = values_.find(key);
  return found ? std::optional(*found) : std::nullopt;
}

std::optional<std::string> NSUserDefaults::string(const std::string& key) const { return stringAt(values_, key); }

std::optional<double> NSUserDefaults::number(const std::string& key) const { return numberAt(values_, key); }

std::optional<JSON> NSUserDefaults::dictionary(const std::string& key) const { return objectAt(values_, key); }

bool NSUserDefaults::boolForKey(const std::string& key) const { return isTrue(values_[key]); }

void NSUserDefaults::set(const std::string& key, JSON value) {
  if (!file_.empty()) {
    // Noted before the value is moved away below, and with null for a removal, so that the key
    // disappears from the file as well.
    changes_[key] = value;
    writeSoon();
  }
  if (value.isNull()) {
    values_.erase(key);
  } else {
    values_[key] = std::move(value);
  }
  // Keeps the suite alive while subscribers run, as one of them may drop the last other reference.
  const auto self = strong(this);
  if (const auto subject = boolSubjects_.find(key); subject != boolSubjects_.end()) {
    subject->second->send(boolForKey(key));
  }
  NotificationCenter::defaultCenter().post(NSUserDefaultsDidChangeNotification, self);
}

void NSUserDefaults::remove(const std::string& key) { set(key, nullptr); }

Combine::AnyPublisher<bool> NSUserDefaults::boolPublisher(const std::string& key) {
  auto& subject = boolSubjects_[key];
  // Starts with the current value, which new subscribers get at once. Later writes of the key send
  // again even if the boolean stays the same.
  if (!subject) subject = make<Combine::CurrentValueSubject<bool>>(boolForKey(key));
  return *subject;
}

void NSUserDefaults::keepIn(const std::string& file) {
  file_ = file;
  std::error_code failure;
  if (!std::filesystem::is_directory(std::filesystem::absolute(file, failure).parent_path(), failure))
    logger.error("There is no folder for %{public}s", file);
  // The file's table replaces all values in memory, and changes still waiting for a former file
  // are dropped. Publishers hear the new state, but no notification is posted.
  values_ = tableIn(file);
  changes_.clear();
  for (const auto& [key, subject] : boolSubjects_) subject->send(boolForKey(key));
}

void NSUserDefaults::writeSoon() {  // somebody may be dragging what they say
  constexpr TimeInterval pause = 1;
  // Each change starts the pause anew. Changes at 0, 0.9 and 1.8 seconds lead to a single write at
  // 2.8.
  if (writing_) writing_->cancel();
  // Held weakly, so a waiting write does not prolong the life of its suite.
  writing_ = make<DispatchWorkItem>(weakly(this, &NSUserDefaults::writeFile));
  DispatchQueue::main().asyncAfter(pause, writing_);
}

void NSUserDefaults::writeAll() {
  // Does not wait for the pause. A write still queued then finds no changes and returns.
  for (const auto& [name, suite] : suites()) suite->writeFile();
}

void NSUserDefaults::writeFile() {
  if (changes_.empty()) return;
  if (const auto written = changeTable(file_, changes_)) {
    changes_.clear();
  } else {  // tried again together with the next changes
    logger.error("Could not store the defaults: %{public}@", written.error()->description());
  }
}

void NSUserDefaults::resetAll() {
  const auto all = suites();
  for (const auto& [name, suite] : all) {
    // Forgetting the file first keeps the removals below in memory, so what is stored stays as it
    // is.
    suite->file_.clear();
    suite->changes_.clear();
    // The keys are collected beforehand because remove erases from the very table that would be
    // iterated.
    std::vector<std::string> keys;
    for (const auto& [key, value] : suite->values_.items()) keys.push_back(key);
    for (const auto& key : keys) suite->remove(key);
  }
}

}
