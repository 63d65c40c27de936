#include "Platform/Foundation/JSON.h"

#include <fstream>
#include <iterator>

#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/URL.h"

namespace {
constexpr int deepestLevel = 512;

bool isTooDeep(std::string_view text) {
  int level = 0;
  bool isQuoted = false;
  for (std::size_t at = 0; at < text.size(); ++at) {
    char character = text[at];
    if (character == '"') isQuoted = !isQuoted;
    if (isQuoted) {
      at += character == '\\';
      continue;
    }
    if (character == '[' || character == '{') ++level;
    if (character == ']' || character == '}') --level;
    if (level > deepestLevel) return true;
  }
  return false;
}

const JSON* member(const JSON& object, const std::string& key) {
  if (!object.is_object()) return nullptr;
  auto found = object.find(key);
  return found == object.end() ? nullptr : &*found;
}
}

Result<JSON> parseJSON(std::string_view text) {
  if (isTooDeep(text)) return make<Error>("JSON is nested too deeply");
  try {
    return JSON::parse(text);
  } catch (const JSON::exception& exception) {
    std::string_view message = exception.what();
    auto prefix = message.find("] ");  // "[json.exception.parse_error.101] "
    return make<Error>(std::string(message.substr(prefix == message.npos ? 0 : prefix + 2)));
  }
}

Result<std::string> contentsOf(const URL& file) {
  std::error_code failure;
  auto path = file.path();
  if (file.scheme() != "file" || !std::filesystem::is_regular_file(path, failure))
    return make<Error>("No file at " + file.absoluteString());
  std::ifstream stream(path, std::ios::binary);
  std::string contents{std::istreambuf_iterator<char>(stream), {}};
  if (!stream) return make<Error>("Can't read " + file.absoluteString());
  return contents;
}

JSON tableIn(const std::filesystem::path& file) {
  std::error_code failure;
  if (!std::filesystem::exists(file, failure)) return JSON::object();
  auto contents = contentsOf(URL::file(file));
  auto parsed = contents ? parseJSON(contents.value()) : Result<JSON>(contents.error());
  if (parsed && parsed.value().is_object()) return parsed.value();
  Logger().error("%{public}s isn't a table: %{public}@", file.string(),
                 parsed ? "no object" : parsed.error()->description());
  return JSON::object();
}

std::optional<std::string> stringAt(const JSON& object, const std::string& key) {
  auto value = member(object, key);
  return value && value->is_string() ? std::optional(value->get<std::string>()) : std::nullopt;
}

std::optional<double> numberAt(const JSON& object, const std::string& key) {
  auto value = member(object, key);
  if (value && value->is_boolean()) return value->get<bool>();
  return value && value->is_number() ? std::optional(value->get<double>()) : std::nullopt;
}

std::optional<JSON> objectAt(const JSON& object, const std::string& key) {
  auto value = member(object, key);
  return value && value->is_object() ? std::optional(*value) : std::nullopt;
}

std::optional<JSON> arrayAt(const JSON& object, const std::string& key) {
  auto value = member(object, key);
  return value && value->is_array() ? std::optional(*value) : std::nullopt;
}

std::string Description<JSON>::of(const JSON& value) {
  if (value.is_string()) return value.get<std::string>();
  return value.dump(-1, ' ', false, JSON::error_handler_t::replace);
}
