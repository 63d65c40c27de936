/*
 * Holds JSON values in a variant and converts between them and text with the help of nlohmann's
 * library. Reading goes from parseJSON through a depth check to Builder, which takes the library's
 * events and assembles values on a stack of levels. Writing copies the value into a library
 * document and dumps that. Objects keep two parallel vectors, sorted keys and their values, which
 * have to change together. Const lookups answer a shared null for absent members, while changing
 * ones create them.
 */
#include "Platform/Foundation/JSON.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <ostream>

// Has to stand before the library's header, which reads it.
#define JSON_USE_IMPLICIT_CONVERSIONS 0
#include <nlohmann/json.hpp>

#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

namespace {
using Library = nlohmann::json;

constexpr int deepestLevel = 512;

// Never destroyed, so a reference to it stays valid until the program ends. It lets chains such as
// value["x"]["y"] run through missing members.
const JSON& nothing() {
  static const auto& value = *new JSON;
  return value;
}

// Builds a document from what the library finds in a text, step by step.
class Builder : public Library::json_sax_t {
 public:
  JSON document;
  std::string failure;

  bool null() override { return add(nullptr); }
  bool boolean(bool value) override { return add(value); }
  bool number_integer(std::int64_t value) override { return add(value); }
  bool number_unsigned(std::uint64_t value) override { return add(value); }
  bool number_float(double value, const std::string&) override { return add(value); }
  bool string(std::string& value) override { return add(std::move(value)); }
  bool binary(Library::binary_t&) override { return false; }
  bool start_object(std::size_t) override { return open(); }
  bool start_array(std::size_t) override { return open(); }
  // The key waits in its level until the next value arrives, which may be a whole nested object.
  bool key(std::string& key) override {
    levels_.back().key = std::move(key);
    return true;
  }
  // The map hands over its keys sorted, so each insertion appends instead of moving earlier
  // members. The level has to go before add, which would otherwise put the object into itself
  // instead of its parent.
  bool end_object() override {
    JSON object = JSON::object();
    for (auto& [key, value] : levels_.back().members) object[key] = std::move(value);  // each at the end
    levels_.pop_back();
    return add(std::move(object));
  }
  bool end_array() override {
    JSON array(std::move(levels_.back().elements));
    levels_.pop_back();
    return add(std::move(array));
  }
  bool parse_error(std::size_t, const std::string&, const Library::exception& exception) override {
    std::string_view message = exception.what();
    // Cuts off the library's own prefix and keeps the readable rest; a message without one is kept
    // whole.
    const auto prefix = message.find("] ");  // "[json.exception.parse_error.101] "
    failure = message.substr(prefix == message.npos ? 0 : prefix + 2);
    return false;
  }

 private:
  // An object or array that is still open. An object gets a key before its first value and an
  // array never has one, which is how add tells them apart.
  struct Level {
    std::optional<std::string> key{};
    std::map<std::string, JSON> members{};
    std::vector<JSON> elements{};
  };

  bool open() {
    levels_.emplace_back();
    return true;
  }
  bool add(JSON value) {
    // With no level open the value is the document itself.
    if (levels_.empty()) {
      document = std::move(value);
    } else if (auto& level = levels_.back(); level.key) {
      // A repeated key keeps its last value: {"b": 1, "b": 2} gives 2.
      level.members.insert_or_assign(*level.key, std::move(value));
    } else {
      level.elements.push_back(std::move(value));
    }
    return true;
  }

  std::vector<Level> levels_;
};

// Copies recursively, one call per nesting level. Integers are asked for before numbers, since
// isNumber holds for both and would turn 2 into 2.0.
Library forLibrary(const JSON& value) {
  if (value.isNull()) return nullptr;
  if (value.isBoolean()) return value.boolean();
  if (value.isInteger()) return value.integer();
  if (value.isNumber()) return value.number();
  if (const auto* text = value.string()) return *text;
  auto result = value.isArray() ? Library::array() : Library::object();
  if (value.isArray()) {
    for (const auto& element : value) result.push_back(forLibrary(element));
  } else {
    for (const auto& [key, member] : value.items()) result[key] = forLibrary(member);
  }
  return result;
}

// Counts open brackets outside of quoted texts before anything is built, because copying and
// destroying nested values takes stack for each level. 512 levels pass and 513 don't. Whether the
// brackets match is left to the parser.
bool isTooDeep(std::string_view text) {
  int level = 0;
  bool isQuoted = false;
  for (std::size_t at = 0; at < text.size(); ++at) {
    char character = text[at];
    if (character == '"') isQuoted = !isQuoted;
    if (isQuoted) {
      // Skips the character behind a backslash, so that an escaped quote doesn't end the text.
      at += character == '\\';
      continue;
    }
    if (character == '[' || character == '{') ++level;
    if (character == ']' || character == '}') --level;
    if (level > deepestLevel) return true;
  }
  return false;
}

}

JSON::JSON(std::nullptr_t) : value_(nullptr) {}
JSON::JSON(bool value) : value_(value) {}
JSON::JSON(int value) : value_(std::int64_t(value)) {}
JSON::JSON(unsigned value) : value_(std::int64_t(value)) {}
JSON::JSON(long value) : value_(std::int64_t(value)) {}
JSON::JSON(unsigned long value) : value_(double(value)) {
  // Values above the largest signed 64-bit integer stay doubles and may lose their last digits.
  if (std::in_range<std::int64_t>(value)) value_ = std::int64_t(value);
}
JSON::JSON(double value) : value_(value) {}
// Without this overload a literal would turn into true, as a pointer converts to bool before it
// converts to a string class.
JSON::JSON(const char* text) : value_(std::string(text)) {}
JSON::JSON(std::string_view text) : value_(std::string(text)) {}
JSON::JSON(std::string text) : value_(std::move(text)) {}
JSON::JSON(std::vector<JSON> elements) : value_(std::move(elements)) {}

// A list whose elements are all pairs starting with a text becomes an object, any other an array.
// {{"b", 2}} is thus an object and {1, 2} an array. A list of such pairs that is meant as an array
// needs JSON::array.
JSON::JSON(std::initializer_list<JSON> values) {
  const bool isObject = std::ranges::all_of(
      values, [](const JSON& value) { return value.isArray() && value.size() == 2 && value[0].string(); });
  *this = isObject ? object(values) : array(values);
}

JSON JSON::array(std::initializer_list<JSON> elements) { return std::vector<JSON>(elements); }

// Each member has to be an array of a text and a value, since the text is dereferenced unchecked.
// For a repeated key the last one counts.
JSON JSON::object(std::initializer_list<JSON> members) {
  JSON result;
  result.value_ = Object();
  for (const auto& member : members) result[*member[0].string()] = member[1];
  return result;
}

JSON::JSON(const JSON&) = default;
JSON::JSON(JSON&&) noexcept = default;
JSON& JSON::operator=(const JSON&) = default;
JSON& JSON::operator=(JSON&&) noexcept = default;
JSON::~JSON() = default;

bool JSON::isNull() const { return std::holds_alternative<std::nullptr_t>(value_); }
bool JSON::isBoolean() const { return std::holds_alternative<bool>(value_); }
bool JSON::isNumber() const { return isInteger() || std::holds_alternative<double>(value_); }
bool JSON::isInteger() const { return std::holds_alternative<std::int64_t>(value_); }
bool JSON::isArray() const { return std::holds_alternative<std::vector<JSON>>(value_); }
bool JSON::isObject() const { return std::holds_alternative<Object>(value_); }

std::string JSON::typeName() const {
  // The names follow the order of the variant's alternatives; integers and doubles are both
  // "number".
  constexpr const char* names[] = {"null", "boolean", "number", "number", "string", "array", "object"};
  return names[value_.index()];
}

bool JSON::boolean() const {
  const auto* value = std::get_if<bool>(&value_);
  return value && *value;
}

double JSON::number() const {
  if (const auto* whole = std::get_if<std::int64_t>(&value_)) return double(*whole);
  const auto* value = std::get_if<double>(&value_);
  return value ? *value : 0;
}

// A double gives 0 here, even a whole one such as 2.0. Ask isInteger first, or use number, which
// takes both.
std::int64_t JSON::integer() const {
  const auto* value = std::get_if<std::int64_t>(&value_);
  return value ? *value : 0;
}

const std::string* JSON::string() const { return std::get_if<std::string>(&value_); }
std::string* JSON::string() { return std::get_if<std::string>(&value_); }

// Iterating over an object visits its values; items gives the keys too. Other types have a null
// begin and a size of 0, so loops over them end at once.
const JSON* JSON::begin() const {
  if (const auto* object = std::get_if<Object>(&value_)) return object->values.data();
  const auto* elements = std::get_if<std::vector<JSON>>(&value_);
  return elements ? elements->data() : nullptr;
}
const JSON* JSON::end() const { return begin() + size(); }
// The value isn't const here, so the cast takes back no more than what as_const added.
JSON* JSON::begin() { return const_cast<JSON*>(std::as_const(*this).begin()); }
JSON* JSON::end() { return begin() + size(); }

std::size_t JSON::size() const {
  if (const auto* object = std::get_if<Object>(&value_)) return object->values.size();
  const auto* elements = std::get_if<std::vector<JSON>>(&value_);
  return elements ? elements->size() : 0;
}

const JSON& JSON::element(std::size_t index) const {
  if (index >= size()) fatalError("JSON has no element " + std::to_string(index));
  return begin()[index];
}

// A null turns into an array first, so a new member can be filled directly:
// value["c"].push_back(1).
void JSON::push_back(JSON element) {
  if (isNull()) value_ = std::vector<JSON>();
  auto* elements = std::get_if<std::vector<JSON>>(&value_);
  if (!elements) fatalError("Only arrays grow by elements, not a JSON " + typeName());
  elements->push_back(std::move(element));
}

const JSON* JSON::find(std::string_view key) const {
  const auto* object = std::get_if<Object>(&value_);
  if (!object) return nullptr;
  // Relies on the keys being sorted; the position found is also that of the value.
  const auto found = std::ranges::lower_bound(object->keys, key);
  const bool isThere = found != object->keys.end() && *found == key;
  return isThere ? &object->values[found - object->keys.begin()] : nullptr;
}

JSON* JSON::find(std::string_view key) { return const_cast<JSON*>(std::as_const(*this).find(key)); }

const JSON& JSON::operator[](std::string_view key) const {
  const auto* member = find(key);
  return member ? *member : nothing();
}

// Creates a missing member with a null value, and turns a null into an object first. Inserting may
// move the other values, so references to them don't outlast it.
JSON& JSON::operator[](std::string_view key) {
  if (isNull()) value_ = Object();
  auto* object = std::get_if<Object>(&value_);
  if (!object) fatalError("Only objects have members, not a JSON " + typeName());
  auto& [keys, values] = *object;
  // Keys that arrive in order are appended without a search.
  const bool isLast = keys.empty() || keys.back() < key;
  const auto place = isLast ? keys.end() : std::ranges::lower_bound(keys, key);
  // Taken before the insertion, which invalidates the iterator.
  const auto index = place - keys.begin();
  // If the key isn't beyond the last one, the search found a place before the end, so it can be
  // dereferenced.
  if (isLast || *place != key) {
    keys.emplace(place, key);
    values.emplace(values.begin() + index);
  }
  return values[index];
}

// Leaves a member that is already there as it is, even if it is null.
void JSON::emplace(std::string_view key, JSON value) {
  if (!contains(key)) (*this)[key] = std::move(value);
}

// Replaces whole members and doesn't merge nested objects.
void JSON::update(const JSON& object) {
  for (const auto& [key, value] : object.items()) (*this)[key] = value;
}

void JSON::erase(std::string_view key) {
  if (const auto* member = find(key)) erase(member);
}

// The part has to lie in this value, as its distance from begin is the index to remove. For an
// object the key at that index goes too.
void JSON::erase(const JSON* part) {
  const auto index = part - begin();
  auto* object = std::get_if<Object>(&value_);
  if (object) object->keys.erase(object->keys.begin() + index);
  auto& parts = object ? object->values : std::get<std::vector<JSON>>(value_);
  parts.erase(parts.begin() + index);
}

// The pairs refer to this value's own keys and members, so they hold until it changes or goes
// away.
std::vector<std::pair<const std::string&, const JSON&>> JSON::items() const& {
  std::vector<std::pair<const std::string&, const JSON&>> items;
  if (const auto* object = std::get_if<Object>(&value_))
    for (std::size_t index = 0; index < object->keys.size(); ++index)
      items.emplace_back(object->keys[index], object->values[index]);
  return items;
}

std::string JSON::dump(int indentation) const {
  // Invalid UTF-8 is written as U+FFFD; the library would throw by default.
  return forLibrary(*this).dump(indentation, ' ', false, Library::error_handler_t::replace);
}

// Numbers compare by value, so 2 equals 2.0. Two integers are compared as such, because doubles
// can't tell large neighbours apart. For objects the keys have to match as well as the values, and
// two nulls come out equal as empty ranges.
bool operator==(const JSON& one, const JSON& other) {
  if (one.isInteger() && other.isInteger()) return one.integer() == other.integer();
  if (one.isNumber() && other.isNumber()) return one.number() == other.number();
  if (one.value_.index() != other.value_.index()) return false;
  if (one.isBoolean()) return one.boolean() == other.boolean();
  if (const auto* text = one.string()) return *text == *other.string();
  const auto* object = std::get_if<JSON::Object>(&one.value_);
  return (!object || object->keys == std::get<JSON::Object>(other.value_).keys) && std::ranges::equal(one, other);
}

std::ostream& operator<<(std::ostream& stream, const JSON& value) { return stream << value.dump(); }

Result<JSON> parseJSON(std::string_view text) {
  if (isTooDeep(text)) return make<Error>("JSON is nested too deeply");
  Builder builder;
  if (Library::sax_parse(text, &builder)) return std::move(builder.document);
  return make<Error>(builder.failure);
}

Result<std::string> contentsOf(const URL& file) {
  std::error_code failure;
  auto path = file.path();
  if (file.scheme() != "file" || !std::filesystem::is_regular_file(path, failure))
    return make<Error>("No file at " + file.absoluteString());
  std::ifstream stream(path, std::ios::binary);
  // Reads from the buffer directly, so the end of the file sets no error flag. What the next line
  // finds is a file that couldn't be opened.
  std::string contents{std::istreambuf_iterator<char>(stream), {}};
  if (!stream) return make<Error>("Can't read " + file.absoluteString());
  return contents;
}

// A missing file is an empty table without a log line. One that can't be read, parsed or isn't an
// object is logged and gives an empty table too.
JSON tableIn(const std::string& file) {
  std::error_code failure;
  if (!std::filesystem::exists(file, failure)) return JSON::object();
  auto contents = contentsOf(URL::file(file));
  auto parsed = contents ? parseJSON(contents.value()) : Result<JSON>(contents.error());
  if (parsed && parsed.value().isObject()) return parsed.value();
  Logger().error("%{public}s isn't a table: %{public}@", file, parsed ? "no object" : parsed.error()->description());
  return JSON::object();
}

std::optional<std::string> stringAt(const JSON& object, std::string_view key) {
  const auto* text = object[key].string();
  return text ? std::optional(*text) : std::nullopt;
}

std::optional<double> numberAt(const JSON& object, std::string_view key) {
  const auto& value = object[key];
  // Booleans count as 1 and 0.
  if (value.isBoolean()) return value.boolean();
  return value.isNumber() ? std::optional(value.number()) : std::nullopt;
}

std::optional<JSON> objectAt(const JSON& object, std::string_view key) {
  const auto& value = object[key];
  return value.isObject() ? std::optional(value) : std::nullopt;
}

std::optional<JSON> arrayAt(const JSON& object, std::string_view key) {
  const auto& value = object[key];
  return value.isArray() ? std::optional(value) : std::nullopt;
}

// A text on its own appears without quotes; inside an array or object it keeps them.
std::string Description<JSON>::of(const JSON& value) {
  const auto* text = value.string();
  return text ? *text : value.dump();
}

}
