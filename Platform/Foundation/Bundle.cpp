/*
 * Finds an app's texts, tables and resources in a folder or among files compiled into the program.
 * Both ways of making a bundle end in the same init, which reads the information and the texts
 * once and takes the locale from the former. Lookups of a text go through the bundle's own table,
 * then the shared fallback, then the value given by the caller.
 */
#include "Platform/Foundation/Bundle.h"

#include <filesystem>

#include "Platform/Foundation/Format.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {
Ref<Bundle>& mainBundle() {
  static auto& bundle = *new Ref<Bundle>;
  return bundle;
}

Ref<Bundle>& fallbackBundle() {
  static auto& bundle = *new Ref<Bundle>;
  return bundle;
}
}

void Bundle::init(std::string folder) {
  folder_ = std::move(folder);
  std::error_code failure;
  // An empty folder name is allowed and stays silent: it stands for compiled-in files or an empty
  // main bundle.
  if (!folder_.empty() && !std::filesystem::is_directory(folder_, failure))
    Logger().error("There is no folder %{public}s for texts and pictures", folder_);
  info_ = table("Info.json");
  strings_ = table("Strings.json");
  locale_ = {stringAt(info_, "language").value_or("en")};
}

void Bundle::init(Files files) {
  // Has to come first, because the other init already reads its tables from these files.
  files_ = std::move(files);
  init(std::string());
}

Ref<Bundle> Bundle::main() {
  // After setMain(nullptr) the next call makes a new empty bundle, so the result isn't null.
  if (!mainBundle()) mainBundle() = make<Bundle>(std::string());
  return mainBundle();
}

void Bundle::setMain(Ref<Bundle> bundle) { mainBundle() = std::move(bundle); }

Ref<Bundle> Bundle::fallback() { return fallbackBundle(); }

void Bundle::setFallback(Ref<Bundle> bundle) { fallbackBundle() = std::move(bundle); }

std::string Bundle::bundleIdentifier() const { return stringAt(info_, "identifier").value_or(""); }

std::optional<std::string> Bundle::displayName() const {
  return stringAt(localizedInfoDictionary().value_or(JSON()), "CFBundleDisplayName");
}

std::optional<JSON> Bundle::localizedInfoDictionary() const { return objectAt(info_, "localized"); }

std::optional<URL> Bundle::url(const std::string& resource, const std::string& extension) const {
  // The name is checked with its extension: "wave" and "/../Info.json" give "wave./../Info.json",
  // which is refused for its slash. The view of length 2 includes the null character, at which a
  // system call would cut the path.
  auto name = extension.empty() ? resource : resource + "." + extension;
  // Names can come from outside and must not lead out of the folder.
  bool isName =
      !resource.empty() && !name.starts_with('.') && name.find_first_of(std::string_view("/\0", 2)) == name.npos;
  const auto file = folder_ + "/" + name;
  std::error_code failure;
  if (!isName || folder_.empty() || !std::filesystem::is_regular_file(file, failure)) return std::nullopt;
  return URL::file(file);
}

std::optional<std::string> Bundle::contents(const std::string& file) const {
  if (const auto found = files_.find(file); found != files_.end()) return std::string(found->second);
  const auto address = url(file, "");
  const auto read = address ? std::optional(contentsOf(*address)) : std::nullopt;
  return read && *read ? std::optional(read->value()) : std::nullopt;
}

JSON Bundle::table(const std::string& file) const {
  if (const auto address = url(file, "")) return tableIn(address->path());
  // A missing file reads as "{}", and broken JSON or JSON that isn't an object also ends as an
  // empty table.
  const auto parsed = parseJSON(contents(file).value_or("{}"));
  return parsed && parsed.value().isObject() ? parsed.value() : JSON::object();
}

std::string Bundle::localizedString(const std::string& key, const std::string& value) const {
  if (auto text = stringAt(strings_, key)) return *text;
  if (auto forms = objectAt(strings_, key)) {
    // Plural texts become one string with a part for each of pluralForms, in that order. A missing
    // form takes "other"; without "other" the entry counts as not found.
    std::vector<std::string> texts;
    if (const auto other = stringAt(*forms, "other"))
      for (const auto& form : pluralForms()) texts.push_back(stringAt(*forms, form).value_or(*other));
    if (!texts.empty()) return joined(texts, {&pluralSeparator, 1});
  }
  // The comparison keeps the fallback from asking itself without end.
  if (const auto next = fallback(); next && next.get() != this) return next->localizedString(key, value);
  return value.empty() ? key : value;
}

}
