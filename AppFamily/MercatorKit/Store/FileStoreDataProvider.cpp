/*
 * Answers requests to the store from a folder of JSON files and pictures. A load looks for a
 * failure first, then for a document set in memory, then for a file, narrows a copy of it by the
 * term and filter of the address, and settles a promise with the result. Documents and failures
 * are kept by address without the query, so one entry serves all queries. init has to run first,
 * as it sets the folder and makes the subject that tells of changes.
 */
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"

#include <algorithm>

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

// Stores first and tells afterwards, so that a listener who loads at once gets the new document.
// url is moved in the last step, after its use as a key.
void FileStoreDataProvider::setDocument(URL url, JSONObject document) {
  documents_.insert_or_assign(withoutQuery(url), std::move(document));
  announce(std::move(url));
}

void FileStoreDataProvider::announce(URL url) { changes_->send(std::move(url)); }

void FileStoreDataProvider::setDelay(double seconds) { delay_ = seconds; }

void FileStoreDataProvider::setFailure(URL url, Ref<Error> error) {
  if (error) {
    failures_.insert_or_assign(withoutQuery(url), std::move(error));
  } else {
    failures_.erase(withoutQuery(url));
  }
}

Combine::AnyPublisher<URL> FileStoreDataProvider::changes() { return *changes_; }

// An empty value counts as none: "?term=" leaves the page whole, and "?term=&term=a" gives "a".
std::optional<std::string> FileStoreDataProvider::queryValue(const URL& url, std::string_view name) {
  for (const auto& item : url.queryItems().value_or(std::vector<QueryItem>()))
    if (item.name == name && item.value && !item.value->empty()) return item.value;
  return std::nullopt;
}

void FileStoreDataProvider::putTitlesFirst(JSON& items, const std::string& term) {
  std::stable_partition(items.begin(), items.end(), [&](const JSON& item) {
    return hasWords(searchableText(stringAt(item, "title").value_or("")), term);
  });
}

template <class Condition> static void keepItems(JSON& page, const std::string& term, const Condition& isKept) {
  auto* shelves = page.find("shelves");
  if (!shelves || !shelves->isArray()) return;
  for (auto& shelf : *shelves) {
    auto items = arrayAt(shelf, "items");
    if (!items) continue;
    FileStoreDataProvider::putTitlesFirst(*items, term);
    // In a search, titles that match have been put first, so the one item that a topSearchResult
    // keeps is such a title if there is one.
    const std::size_t most = stringAt(shelf, "itemKind") == "topSearchResult" ? 1 : items->size();
    auto& kept = shelf["items"] = JSON::array();
    for (auto& item : *items)
      if (kept.size() < most && isKept(item)) kept.push_back(std::move(item));
  }
}

static bool findInTranscript(JSON& item, const std::string& term) {
  const auto transcript = stringAt(item, "transcript");
  if (!transcript) return false;
  const auto found = looseRange(*transcript, term, true);
  if (!found) {
    item.erase("transcript");
    return false;
  }
  constexpr NSInteger most = 24;  // before it, so that a row of two lines shows it
  auto before = substring(*transcript, {0, found->location});
  // Positions count UTF-16 units. With 57 before the hit, the 24 from 33 on are kept, say "would
  // leave for the old ". The cut may fall inside a word, so everything up to the first space goes
  // too, which leaves "… leave for the old ". Without a space the whole stretch goes, and "… "
  // alone is left.
  if (found->location > most) {
    const auto last = substring(before, {found->location - most, most});
    before = "… " + last.substr(std::min(last.find(' '), last.size() - 1) + 1);
  }
  const auto end = found->location + found->length;
  item["transcript"] = before + "<mark>" + substring(*transcript, *found) + "</mark>" +
                       substring(*transcript, {end, utf16Length(*transcript) - end});
  return true;
}

// Each text ends with a line break, so that the end of one and the start of the next don't form a
// word. Subtitles that are no text are skipped.
std::string FileStoreDataProvider::searchedText(const JSON& item) {
  auto texts = arrayAt(item, "subtitles").value_or(JSON::array());
  for (const char* key : {"title", "showTitle", "transcript"}) texts.push_back(stringAt(item, key).value_or(""));
  texts.push_back(withoutMarkup(stringAt(item, "summary").value_or("")));
  std::string all;
  for (const auto& text : texts)
    if (text.string()) all += searchableText(*text.string()) + "\n";
  return all;
}

bool FileStoreDataProvider::isFound(JSON& item, const std::string& term) {
  // The transcript has to go first: if it doesn't match, it is removed before searchedText looks
  // at the item. A term may spread over fields: "noir, fict" matches a title with Noir and a
  // subtitle with Fiction.
  return findInTranscript(item, term) || hasWords(searchedText(item), term);
}

static std::optional<std::string> isolatedName(std::string component) {  // that can't lead elsewhere
  // The dot rules out . and .. along with hidden files. A NUL would end the path early in calls to
  // the system.
  const bool isName = !component.empty() && !component.starts_with('.') && component.find('\0') == component.npos;
  return isName ? std::optional(std::move(component)) : std::nullopt;
}

std::optional<std::filesystem::path> FileStoreDataProvider::path(const URL& url) const {
  // Decoded first, as an escaped slash is one too.
  const bool isLibrary = url.scheme() == "library";
  const auto names = (isLibrary ? "library/" + url.host().value_or("") : "") + url.path();
  auto path = folder_;
  // Starts behind a leading slash. Going on while start equals the size lets an empty name after a
  // last slash be seen, so "/" and "/browse/" have no path.
  for (std::size_t start = names.starts_with('/'); start <= names.size();) {
    const auto end = std::min(names.find('/', start), names.size());
    const auto name = isolatedName(names.substr(start, end - start));
    if (!name) return std::nullopt;
    path /= *name;
    start = end + 1;
  }
  return path;
}

bool FileStoreDataProvider::hasDocument(const URL& url) const {
  const auto path = this->path(url);
  std::error_code failure;
  return documents_.contains(withoutQuery(url)) || (path && std::filesystem::exists(path->string() + ".json", failure));
}

std::optional<URL> FileStoreDataProvider::file(const URL& url) const {
  const auto path = this->path(url);
  return path ? std::optional(URL::file(*path)) : std::nullopt;
}

static Result<std::string> fileContents(const std::filesystem::path& path, const std::filesystem::path& folder) {
  std::error_code failure;
  // On failure the size is the largest number there is, so failure has to be asked first, or a
  // missing file would be called too large.
  const auto size = std::filesystem::file_size(path, failure);
  const auto name = path.lexically_relative(folder).string();
  if (failure) return make<Error>("There is no " + name);
  if (size > largestDocument) return make<Error>(name + " is too large");
  return contentsOf(URL::file(path));
}

static std::optional<MCRBagContract> readContract(const std::filesystem::path& file) {
  const auto text = fileContents(file, file.parent_path());
  const auto document = text ? parseDocument(text.value()) : text.error();
  if (!document) return std::nullopt;
  JSONContext context;
  MCRBagContract contract;
  ModelReader in(document.value(), context);
  in("lostkeyURL", contract.lostkeyURL);
  in.with("explicitContentBadgeTreatment", [&](ModelReader& treatment) {
    treatment("stringCharacter", contract.explicitContentBadgeTreatment.stringCharacter);
  });
  return contract;
}

void FileStoreDataProvider::init(std::filesystem::path folder) {
  folder_ = std::move(folder);
  contract_ = readContract(folder_ / "bag.json");
  changes_ = make<Combine::PassthroughSubject<URL>>();
}

// A failure that was set goes before everything else, also for the library, which needs no
// network.
Ref<Error> FileStoreDataProvider::failure(const URL& url) const {
  if (const auto failure = failures_.find(withoutQuery(url)); failure != failures_.end()) return failure->second;
  const bool needsNetwork = url.scheme() != "library";
  return needsNetwork && !NetworkObserver::isReachable() ? make<Error>("There is no network") : nullptr;
}

Result<JSONObject> FileStoreDataProvider::storedDocument(const URL& url) const {
  if (auto failure = this->failure(url)) return failure;
  if (const auto known = documents_.find(withoutQuery(url)); known != documents_.end()) return known->second;
  const auto path = this->path(url);
  if (!path) return make<Error>("There is no document at this address");
  const auto text = fileContents(path->string() + ".json", folder_);
  return text ? parseDocument(text.value(), url) : text.error();
}

template <class T> Later<T> FileStoreDataProvider::later(Result<T> result) const {
  const auto promise = make<Promise<T>>();
  if (delay_ > 0) {
    RunLoop::main().perform([promise, result = std::move(result)] { promise->settle(result); }, delay_);
  } else {
    promise->settle(std::move(result));  // a promise answers in a later turn anyway
  }
  return promise;
}

Result<JSONObject> FileStoreDataProvider::document(const URL& url) {
  const auto stored = storedDocument(url);
  if (!stored) return stored;
  // A copy, so that a search leaves the stored document whole. With both a term and a filter, the
  // second goes through what the first has kept.
  auto page = stored.value();
  if (const auto term = queryValue(url, "term"))
    keepItems(page, *term, [&](JSON& item) { return isFound(item, *term); });
  if (const auto filter = queryValue(url, "filter"))
    keepItems(page, "", [&](const JSON& item) {
      const auto filters = arrayAt(item, "filters").value_or(JSON::array());
      return std::find(filters.begin(), filters.end(), *filter) != filters.end();
    });
  return page;
}

// A listener makes stations while the app runs: without a document they are empty.
static bool isStation(const URL& url) { return url.scheme() == "library" && url.host() == "station"; }

Later<JSONObject> FileStoreDataProvider::load(StoreRequest request) {
  auto result = document(request.url);
  // Asks for the failure once more, to tell a store that can't be reached from one that has no
  // such document. Just the second may be made up for: by {} for a request other than GET, by an
  // empty page for a station. A GET for a station whose file exists but can't be read stays an
  // error.
  const bool isAnswered = !failure(request.url);
  if (!result && request.method != "GET" && isAnswered) result = JSONObject::object();
  if (!result && isStation(request.url) && !hasDocument(request.url) && isAnswered)
    result = JSONObject{{"id", request.url.lastPathComponent()}, {"shelves", JSON::array()}};
  requests_.push_back(std::move(request));
  return later(std::move(result));
}

Later<std::string> FileStoreDataProvider::loadData(URL url) {
  requests_.push_back({.url = url});
  if (auto failure = this->failure(url)) return later(Result<std::string>(failure));
  const auto path = this->path(url);  // the last component only tells the size
  if (!path) return later(Result<std::string>(make<Error>("There is no picture at this address")));
  // "art/1/300x300bb.jpg" leads to art/1, so the ending in the address has no say in which file is
  // read.
  const auto name = path->parent_path().string();
  std::error_code failure;
  const bool isPNG = !std::filesystem::exists(name + ".jpg", failure);  // also if there is neither
  return later(fileContents(name + (isPNG ? ".png" : ".jpg"), folder_));
}

}
