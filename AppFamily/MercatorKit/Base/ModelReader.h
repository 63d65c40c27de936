// Reads fields from JSON that comes from outside. What doesn't fit leaves its field alone and is reported once.
// Included where models read themselves, not in their headers.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <limits>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

#include "AppFamily/MercatorKit/Base/Model.h"
#include "AppFamily/Names.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIColor;
class URL;

namespace CorvinaFoundation {
struct EpisodeListType;
struct OrrinId;
}
namespace CorvinaUI {
struct ArtworkModel;
struct HexColor;
struct LanguageAwareString;
}
namespace KestrelEngine {
struct ActionMetrics;
struct ImpressionMetrics;
struct MetricsData;
struct PageMetrics;
}

namespace MercatorKit {

// The keys that models asked an object of a document for, there or not. Nobody reads its other keys.
using AskedKeys = std::map<const JSON*, std::vector<std::string>>;

// A field with a text for the listener: in("title", asLine(title_)). Its formatting is dropped.
template <class T> struct ShownText {
  T& field;
  bool isOnOneLine = true;
};
template <class T> ShownText<T> asLine(T& field) { return {field}; }
template <class T> ShownText<T> asLines(T& field) { return {field, false}; }
void dropFormatting(std::string& text, bool isOnOneLine);
void dropFormatting(LanguageAwareString& text, bool isOnOneLine);
template <class T> void dropFormatting(std::vector<T>& texts, bool isOnOneLine) {
  for (auto& text : texts) dropFormatting(text, isOnOneLine);
}
template <class T> void dropFormatting(std::optional<T>& text, bool isOnOneLine) {
  if (text) dropFormatting(*text, isOnOneLine);
}

class ModelReader {  // reads one value of a document
 public:
  ModelReader(const JSON& json, JSONContext& context, AskedKeys* asked = nullptr)
      : json_(json), context_(context), asked_(asked) {}

  template <class T> void operator()(const char* key, T&& field) {
    if (const JSON* value = find(key)) ModelReader(*value, *this, key).take(field);
  }
  template <class T, class Number> void inRange(const char* key, T& field, Number least, Number most) {
    with(key, [&](ModelReader& value) {
      Number number{};
      if (!value.take(number)) return;
      if (number >= least && number <= most) {
        field = number;
      } else {
        value.report("Number out of range", "This should be from " + describe(least) + " to " + describe(most));
      }
    });
  }
  // Without this key the model isn't made.
  template <class T> void required(const char* key, T&& field) {
    const JSON* value = find(key);
    if (!value) report("Missing field", std::string("There is no \"") + key + "\"");
    if (!value || !ModelReader(*value, *this, key).take(field)) isComplete_ = false;
  }
  template <class Read>
  void with(const char* key, const Read& read) {  // calls `read` with a reader for the value, if there is one
    const JSON* value = find(key);
    if (!value) return;
    ModelReader reader(*value, *this, key);
    read(reader);
  }
  bool isComplete() const { return isComplete_; }

  const JSON& json() const { return json_; }
  const JSONContext& context() const { return context_; }
  void report(std::string title, std::string message) const;

  // The whole value. False, with a report, when it doesn't fit; then the field keeps what it had.
  template <class T> bool take(T& field);
  template <class T> bool take(ShownText<T>& text);
  bool take(std::string& field);
  bool take(bool& field);
  bool take(double& field);
  bool take(float& field);
  bool take(JSON& field);  // a field that starts as an object takes only objects
  // The element's reader for each element of a list; false when it is none.
  template <class Read> bool forEach(const Read& read, std::size_t most = std::numeric_limits<std::size_t>::max()) {
    if (!json_.isArray()) return mismatch("a list");
    if (isTooDeep()) return false;
    if (json_.size() > most) report("Too many values", "Only the first " + describe(most) + " are read");
    for (std::size_t index = 0; index < std::min(json_.size(), most); ++index) {
      ModelReader element(json_[index], *this, nullptr, index);
      read(element);
    }
    return true;
  }
  Ref<Model> model(ModelMaker maker);  // null, with a report, when it can't be made
  bool mismatch(const std::string& wanted) const;  // reports, and is false

 private:
  ModelReader(const JSON& json, ModelReader& parent, const char* key, std::size_t index = 0)
      : json_(json),
        context_(parent.context_),
        asked_(parent.asked_),
        parent_(&parent),
        key_(key),
        index_(index),
        depth_(parent.depth_ + 1) {}
  const JSON* find(const char* key) const;  // null for a missing value and for null
  std::string location() const;
  bool isTooDeep() const;
  bool takeInteger(std::int64_t& field, std::int64_t least, std::int64_t most) const;
  std::optional<std::string_view> name() const;  // of an enumerator or a class
  std::optional<std::size_t> caseIndex(const std::vector<std::string>& names) const;

  const JSON& json_;
  JSONContext& context_;
  AskedKeys* asked_;
  const ModelReader* parent_ = nullptr;
  const char* key_ = nullptr;
  std::size_t index_ = 0;
  int depth_ = 0;
  bool isComplete_ = true;
};

// What the family's values look like in a document.
bool readValue(ModelReader& in, OrrinId& value);  // a text or a whole number
bool readValue(ModelReader& in, EpisodeListType& value);  // an object, or only the kind
bool readValue(ModelReader& in, URL& value);
bool readValue(ModelReader& in, Ref<UIColor>& value);  // "#4A90D9"
bool readValue(ModelReader& in, HexColor& value);
bool readValue(ModelReader& in, LanguageAwareString& value);
bool readValue(ModelReader& in, ArtworkModel& value);  // an object, or only the template
bool readValue(ModelReader& in, ImpressionMetrics& value);
bool readValue(ModelReader& in, MetricsData& value);
bool readValue(ModelReader& in, ActionMetrics& value);
bool readValue(ModelReader& in, PageMetrics& value);

template <class T> constexpr bool isModelRef = false;
template <class T> constexpr bool isModelRef<Ref<T>> = std::is_base_of_v<Model, T>;
template <class T> constexpr bool isOptional = false;
template <class T> constexpr bool isOptional<std::optional<T>> = true;
template <class T> constexpr bool isList = false;
template <class T> constexpr bool isList<std::vector<T>> = true;

template <class T> bool ModelReader::take(ShownText<T>& text) {
  if (!take(text.field)) return false;
  dropFormatting(text.field, text.isOnOneLine);
  return true;
}

template <class T> bool ModelReader::take(T& field) {
  if constexpr (isOptional<T>) {
    typename T::value_type value{};
    if (!take(value)) return false;
    field = std::move(value);
  } else if constexpr (isList<T>) {  // without its bad elements
    T list;
    const auto add = [&](ModelReader& element) {
      typename T::value_type value{};
      if (element.take(value)) list.push_back(std::move(value));
    };
    if (!forEach(add)) return false;
    field = std::move(list);
  } else if constexpr (isModelRef<T>) {
    using Class = typename T::element_type;
    const auto model = this->model(newModel<Class>);
    if (!model) return false;
    auto fitting = as<Class>(model);
    if (!fitting) return mismatch("a " + typeName<Class>());
    field = std::move(fitting);
  } else if constexpr (std::is_enum_v<T>) {  // by name
    const auto index = caseIndex(caseNames<T>());
    if (!index) return false;
    field = T(*index);
  } else if constexpr (std::is_integral_v<T>) {
    std::int64_t number = 0;
    if (!takeInteger(number, std::int64_t(std::numeric_limits<T>::min()),
                     std::is_same_v<T, std::uint64_t> ? std::numeric_limits<std::int64_t>::max()
                                                      : std::int64_t(std::numeric_limits<T>::max())))
      return false;
    field = T(number);
  } else {
    T value = field;
    if (!readValue(*this, value) || !isComplete_) return false;
    field = std::move(value);
  }
  return true;
}

}

}
