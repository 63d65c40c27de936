/*
 * Reads JSON values into fields and models, and notes each mistake with its place in the document.
 * A ModelReader stands on one value and knows the reader above it, from which it gets its
 * location. The take methods check the basic types, and the readValue functions build the richer
 * ones on them. All of them return false for a value that doesn't fit, once the reason is in the
 * context's incidents. model() chooses a class, lets it read itself from this reader and gives up
 * the result if it isn't complete.
 */
#include "AppFamily/MercatorKit/Base/ModelReader.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/LanguageAwareString.h"
#include "AppFamily/KestrelEngine/Metrics.h"
#include "AppFamily/MercatorKit/Base/CharacterReferences.h"
#include "AppFamily/MercatorKit/Base/ModelTypes.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::MercatorKit {

constexpr int deepestLevel = 64;  // a model in a model in a model …
constexpr std::size_t longestShownText = 40;

static std::string shortened(const std::string& text) {
  return text.size() <= longestShownText ? text : text.substr(0, byteRange(text, {0, longestShownText}).length) + "…";
}

const JSON* ModelReader::find(const char* key) const {
  // The key is noted before it is looked up, so keys that the document lacks are among those asked
  // for. Each is kept once for an object.
  if (asked_) {
    auto& keys = (*asked_)[&json_];
    if (std::ranges::find(keys, key) == keys.end()) keys.push_back(key);
  }
  const auto* found = json_.find(key);
  // A null counts like a key that isn't there.
  return found && !found->isNull() ? found : nullptr;
}

// Built from the root down, which itself has no name: "items", then "items[3]", then
// "items[3].title".
std::string ModelReader::location() const {
  if (!parent_) return {};
  const auto above = parent_->location();
  if (!key_) return above + "[" + std::to_string(index_) + "]";
  return above.empty() ? key_ : above + "." + key_;
}

void ModelReader::report(std::string title, std::string message) const {
  constexpr std::size_t mostIncidents = 100;  // a broken document may have one in each of a million values
  // The first hundred incidents are kept as they are, the next one has its message replaced by the
  // notice below, and with 101 in the list all later ones are dropped here.
  if (context_.incidents.size() > mostIncidents) return;
  if (context_.incidents.size() == mostIncidents) message = "There are more mistakes, from here on";
  context_.incidents.push_back({std::move(title), std::move(message), location()});
}

// The result is always false, so that a caller can report and fail in one return statement.
bool ModelReader::mismatch(const std::string& wanted) const {
  report("Wrong value", "This should be " + wanted + ", not a value of type " + json_.typeName());
  return false;
}

bool ModelReader::isTooDeep() const {
  // Level 64 can still be read, 65 is refused. This bounds the recursion, however deep a document
  // goes.
  if (depth_ <= deepestLevel) return false;
  report("Unusable value", "There are too many levels");
  return true;
}

bool ModelReader::take(std::string& field) {
  const auto* text = json_.string();
  if (!text) return mismatch("a text");
  // Broken UTF-8 is decoded and encoded anew, so the field gets valid text. The types below that
  // start as texts, such as addresses and colours, get theirs from here as well.
  field = withoutOverrides(isUTF8(*text) ? *text : utf8(codePoints(*text)));
  return true;
}

void dropFormatting(std::string& text, bool isOnOneLine) { text = withoutFormatting(text, isOnOneLine); }
void dropFormatting(LanguageAwareString& text, bool isOnOneLine) {
  // Made anew from the plain text, so attributes of the old string aren't carried over.
  text = {AttributedString(withoutFormatting(text.string(), isOnOneLine))};
}

bool ModelReader::take(bool& field) {
  if (!json_.isBoolean()) return mismatch("true or false");
  field = json_.boolean();
  return true;
}

bool ModelReader::take(double& field) {
  // NAN stands in for a value that is no number, so one test refuses it together with infinite
  // ones.
  const double number = json_.isNumber() ? json_.number() : NAN;
  if (!std::isfinite(number)) return mismatch("a number");
  field = number;
  return true;
}

bool ModelReader::take(float& field) {
  double number = 0;
  if (!take(number)) return false;
  // Has to come before the conversion, which is undefined for a double beyond the range of float,
  // such as 1e39.
  if (std::abs(number) > std::numeric_limits<float>::max()) return mismatch("a smaller number");
  field = float(number);
  return true;
}

bool ModelReader::takeInteger(std::int64_t& field, std::int64_t least, std::int64_t most) const {
  std::optional<std::int64_t> number;
  if (json_.isInteger()) {
    number = json_.integer();
  } else if (json_.isNumber()) {
    const auto value = json_.number();
    // 3.0 counts as 3, while 3.5 is refused. Below 1e15 a double holds whole numbers exactly and
    // the conversion can't overflow.
    if (std::abs(value) < 1e15 && std::trunc(value) == value) number = std::int64_t(value);
  }
  if (!number || *number < least || *number > most) return mismatch("a whole number in its range");
  field = *number;
  return true;
}

bool ModelReader::take(JSON& field) {
  // What the field holds beforehand decides: one that starts as an object accepts nothing else,
  // any other takes each kind of value.
  if (field.isObject() && !json_.isObject()) return mismatch("an object");
  field = json_;
  return true;
}

std::optional<std::string_view> ModelReader::name() const {
  const auto* text = json_.string();
  return text ? std::optional<std::string_view>(*text) : std::nullopt;
}

std::optional<std::size_t> ModelReader::caseIndex(const std::vector<std::string>& names) const {
  const auto name = this->name();
  // An empty name in the list marks a case that can't be chosen by name. An empty text in the
  // document therefore matches nothing, and the message below leaves such cases out.
  const auto found = name && !name->empty() ? std::find(names.begin(), names.end(), *name) : names.end();
  if (found != names.end()) return found - names.begin();
  // The comma runs mismatch for its report and then returns nothing.
  if (!name) return mismatch("a name"), std::nullopt;
  std::vector<std::string> known;
  std::ranges::copy_if(names, std::back_inserter(known), [](const auto& each) { return !each.empty(); });
  report("Unknown name", "\"" + shortened(std::string(*name)) + "\" isn't known here, only " + joined(known, ", "));
  return std::nullopt;
}

Ref<Model> ModelReader::model(ModelMaker maker) {
  if (!json_.isObject()) return mismatch("an object"), nullptr;
  if (isTooDeep()) return nullptr;
  if (const JSON* type = find("type")) {
    const auto name = ModelReader(*type, *this, "type").name();
    // A "type" in the document goes before the maker that was passed in. If it is unknown or no
    // text, the model fails instead of falling back to that maker.
    maker = name ? modelMaker(*name) : nullptr;
    if (!maker) {
      report("Unknown type", "There is no type " + shortened(name ? std::string(*name) : type->typeName()));
      return nullptr;
    }
  }
  auto model = maker();
  // Set before the reading, as its value afterwards decides whether the model is returned.
  isComplete_ = true;
  model->read(*this);
  return isComplete_ ? model : nullptr;
}

bool readValue(ModelReader& in, OrrinId& value) {
  // Whole numbers are accepted as identifiers and kept as text, so 42 and "42" give the same one.
  if (in.json().isInteger()) {
    std::int64_t number = 0;
    if (!in.take(number)) return false;
    value = {std::to_string(number)};
    return true;
  }
  return in.take(value.stringValue);
}

bool readValue(ModelReader& in, EpisodeListType& value) {
  // The short form: a text alone is the kind, and the other fields keep their values.
  if (in.json().string()) return in.take(value.kind);
  in.required("kind", value.kind);
  in("podcastUuid", value.podcastUuid);
  in("stationUuid", value.stationUuid);
  in("stationShowUuid", value.stationShowUuid);
  in("title", asLine(value.title));
  return true;
}

bool readValue(ModelReader& in, URL& value) {
  std::string text;
  if (!in.take(text)) return false;
  // Parsed into a variable of its own, so a wrong address leaves the field as it was.
  const auto url = URL::parse(text);
  if (!url) return in.mismatch("an address");
  value = *url;
  return true;
}

bool readValue(ModelReader& in, Ref<UIColor>& value) {
  std::string text;
  if (!in.take(text)) return false;
  const auto color = colorFromHex(text);
  if (!color) return in.mismatch("a colour of six digits");
  value = color;
  return true;
}

bool readValue(ModelReader& in, HexColor& value) {
  Ref<UIColor> color;
  if (!readValue(in, color)) return false;
  const auto fixed = color->cgColor();
  // Rounded, not cut off: a part that comes to 50.9999 after the multiplication has to give 51.
  const auto byte = [](CGFloat part) { return std::uint8_t(std::lround(part * 255)); };
  value = {byte(fixed.red), byte(fixed.green), byte(fixed.blue)};
  return true;
}

bool readValue(ModelReader& in, LanguageAwareString& value) {
  std::string text;
  if (!in.take(text)) return false;
  value = {AttributedString(std::move(text))};
  return true;
}

// What is no whole address names a cover in the library. With a slash, it was hardly meant to.
static void checkAddress(ModelReader& in, const std::string& of) {
  // "show-1" passes as a name, and anything with a colon passes too. "pictures.example/1.png" has
  // a slash but no scheme and is reported. The value is kept even then.
  if (of.find('/') == of.npos || of.find(':') != of.npos) return;
  const auto url = URL::parse(of);
  if (!url || !url->scheme())  // "//pictures.example/1.png" has got one
    in.report("Wrong address", "The address of a picture has to begin with https://");
}

bool readValue(ModelReader& in, ArtworkModel& value) {
  // A text alone is the address, and size, colours and style keep their values.
  if (in.json().string()) {
    const bool isRead = in.take(value.urlTemplate);
    checkAddress(in, value.urlTemplate);
    return isRead;
  }
  if (!in.json().isObject()) return in.mismatch("an artwork");
  in.required("urlTemplate", value.urlTemplate);
  checkAddress(in, value.urlTemplate);
  in("width", value.width);
  in("height", value.height);
  in("backgroundColor", value.backgroundColor);
  std::vector<Ref<UIColor>> textColors;
  in("textColors", textColors);
  // Colours beyond the room in the model are ignored, and places without one keep what they had.
  std::copy_n(textColors.begin(), std::min(textColors.size(), value.textColors.size()), value.textColors.begin());
  in("style", value.style);
  in("crop", value.crop.code);
  in("format", value.format);
  in("accessibilityTitle", asLine(value.accessibilityTitle));
  return true;
}

bool readValue(ModelReader& in, ImpressionMetrics& value) {
  in.required("id", value.id.element);
  in("parentID", value.parentID);
  in("fields", value.fields);
  return true;
}

bool readValue(ModelReader& in, MetricsData& value) {
  std::vector<std::string> including, excluding;
  in("topic", value.topic);
  in("shouldFlush", value.shouldFlush);
  in.required("fields", value.fields);
  in("includingFields", including);
  in("excludingFields", excluding);
  in("contextualOrrinId", value.contextualOrrinId);
  // The lists start out empty, so a document without these keys leaves the fields empty, whatever
  // they held before.
  value.includingFields = {including.begin(), including.end()};
  value.excludingFields = {excluding.begin(), excluding.end()};
  return true;
}

bool readValue(ModelReader& in, ActionMetrics& value) {
  // Neither key below is required, so nothing else here would insist on an object.
  if (!in.json().isObject()) return in.mismatch("an object");
  in("data", value.data);
  in("custom", value.custom);
  return true;
}

bool readValue(ModelReader& in, PageMetrics& value) {
  // Starts as an object so that take refuses anything else. The whole value becomes the fields,
  // without a key around them.
  JSON fields = JSON::object();
  if (!in.take(fields)) return false;
  value.pageFields = std::move(fields);
  return true;
}

}
