// Checks a catalogue:
//   ReadChangedDocuments FOLDER
// With SEED COUNT behind it, then changes its documents at random to find what outside data could break.
// Each document has a seed of its own, so that a crash can be repeated from the last number printed.
#include <algorithm>
#include <array>
#include <charconv>
#include <filesystem>
#include <iostream>
#include <limits>
#include <random>
#include <set>
#include <utility>

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Metrics/ClickMetricsEvent.h"
#include "AppFamily/MercatorKit/Models/Episode.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/Text.h"

using namespace CorvinaKit;

namespace CorvinaKit::MercatorKit {
namespace {

// Both are bounds for other code: below() excludes its bound, so a document gets 0 to 3 changes,
// and may stay as it was.
constexpr int changesPerDocument = 4, documentsPerLine = 10'000;

// Builds one damaged document per seed. The samples are held by reference, so they must outlive
// this object, and a seed gives the same document again only with the same samples in the same
// order.
class Changer {
 public:
  explicit Changer(const std::vector<JSON>& samples) : samples_(samples) {}

  std::string document(std::uint64_t seed) {
    // Seeding anew here makes a document independent of those built before it, so a run can start
    // at any seed.
    random_.seed(seed);
    JSON document = samples_[below(samples_.size())];
    for (auto changes = below(changesPerDocument); changes > 0; --changes) change(*anyNode(document));
    auto text = document.dump();
    // One text in four comes here and has 0 to 2 bytes overwritten, at places that may fall inside
    // a string, a number or the punctuation.
    if (below(4) == 0 && !text.empty())  // also what is no JSON, or no UTF-8
      for (auto bytes = below(3); bytes > 0; --bytes) text[below(text.size())] = char(below(256));
    return text;
  }

 private:
  // The bound must be at least 1, as 0 would wrap round to the largest size. Callers rule out
  // empty containers first. The standard leaves the distribution's algorithm open, so another
  // standard library may build another document from the same seed.
  std::size_t below(std::size_t bound) { return std::uniform_int_distribution<std::size_t>(0, bound - 1)(random_); }

  // Walks down from the root, stopping at a node with a chance of one in six, or where there is
  // nothing below. The pointer leads into the given document and holds only until that is changed.
  JSON* anyNode(JSON& document) {
    JSON* node = &document;
    while (!node->empty() && below(6) != 0) node = node->begin() + below(node->size());
    return node;
  }

  // An empty node is always replaced. Of the others half are replaced whole, a quarter lose a
  // member and a quarter have one copied.
  void change(JSON& node) {
    if (!node.empty() && below(2) == 0) {
      const auto* member = node.begin() + below(node.size());
      if (below(2) == 0) {
        node.erase(member);
      } else if (node.isArray()) {
        // The copy is made before the array grows, since growing may move the element that the
        // pointer leads to.
        node.push_back(JSON(*member));
      } else {
        // Copied first for the same reason: naming a new member may move the old ones. The value
        // lands under a name that usually expects something else.
        JSON value = *member;
        node[anyName()] = std::move(value);
      }
    } else {
      node = anyValue();
    }
  }

  std::string anyName() {
    static const std::array names{"type",  "identifier",   "items", "clickAction",
                                  "title", "menuChildren", "kind",  "icon"};
    return names[below(names.size())];
  }

  JSON anyValue() {
    // Values at the edges of what readers take: the limits of 64-bit integers, doubles near the
    // largest, a character reference one past Unicode's last code point 10FFFF, an unclosed tag, a
    // colour with a digit that isn't hexadecimal. The vector is never deleted, so no destructor
    // runs at exit.
    static const auto& values = *new std::vector<JSON>{nullptr,
                                                       true,
                                                       0,
                                                       -1,
                                                       7,
                                                       0.5,
                                                       -1e308,
                                                       1e308,
                                                       std::numeric_limits<std::int64_t>::min(),
                                                       std::numeric_limits<std::uint64_t>::max(),
                                                       "",
                                                       "<b>&#x110000;<mark a=\"",
                                                       "https://catalogue.example/%2e%2e/{w}x{h}",
                                                       "FlowAction",
                                                       "LegacyEpisodeLockup",
                                                       "HttpTemplateAction",
                                                       "episode",
                                                       std::string(5000, '<'),
                                                       "#12345g",
                                                       JSON::array(),
                                                       JSON::object(),
                                                       JSON::array({1, "a", nullptr})};
    // A copy, because anyNode() wants a document it may hand out for changing. It has to live
    // until the chosen node is copied into the result.
    JSON sample = samples_[below(samples_.size())];
    return below(3) == 0 ? *anyNode(sample) : values[below(values.size())];
  }

  const std::vector<JSON>& samples_;
  std::mt19937_64 random_;
};

// The results are dropped, as what counts is that the calls return at all. An item is tried as
// several types in turn, since it may be more than one of them.
void use(const Page& page) {  // as cells and presenters do
  for (const auto& shelf : page.shelves()) {
    shelf.showsPageHeader();
    shelf.generateParentLocationFields(0);
    for (const auto& item : shelf.items) {
      const auto identifier = shelf.identifierFor(item);
      if (const auto model = as<ShelfModel>(item)) impressionMetrics(*model, 0, identifier, {});
      const auto clickable = as<ClickableModel>(item);
      const auto action = clickable ? clickable->clickAction() : nullptr;
      if (action) attributedString(action->title().value_or(""), {});
      const auto artwork = as<ArtworkModelProtocol>(item);
      const auto model = artwork ? artwork->artworkModel() : std::nullopt;
      if (model) model->config({100, 100}, UIView::ContentMode::scaleAspectFit).url();
    }
  }
}

// A folder is searched for the words of a show's summary, too, which no row has.
void addSearchedKeys(const JSON& results, AskedKeys& asked) {
  // The keys are found by a value's address, so this must be the very document the reader went
  // through, not a copy of it.
  const auto* shelves = results.find("shelves");
  for (std::size_t shelf = 0; shelves && shelf < shelves->size(); ++shelf) {
    const auto* items = (*shelves)[shelf].find("items");
    for (std::size_t item = 0; items && item < items->size(); ++item)
      if (const auto keys = asked.find(&(*items)[item]); keys != asked.end()) keys->second.push_back("summary");
  }
}

// Misspelt ones, as a rule.
void findUnreadKeys(const JSON& value, const std::string& location, const AskedKeys& asked, JSONContext& context) {
  // The location grows on the way down: "shelves", then "shelves[0]", then "shelves[0].items". The
  // top level has no name, so it gets no leading dot.
  const auto separator = location.empty() ? "" : ".";
  // A value without an entry had no keys asked of it. Its own members aren't reported then, but
  // the search still goes on below them.
  const auto keys = asked.find(&value);
  for (const auto& [key, member] : value.items()) {
    const bool isRead = keys == asked.end() || std::ranges::find(keys->second, key) != keys->second.end();
    if (!isRead) context.incidents.push_back({"Unread key", "Nothing reads this", location + separator + key});
    findUnreadKeys(member, location + separator + key, asked, context);
  }
  for (std::size_t index = 0; value.isArray() && index < value.size(); ++index)
    findUnreadKeys(value[index], location + "[" + std::to_string(index) + "]", asked, context);
}

// Two episodes of a show with one number, and a serial whose play button gives its end away.
void findConfusedEpisodes(const Page& page, JSONContext& context) {
  using Place = std::pair<std::int64_t, std::int64_t>;
  // Places compare by season, then by number. Without a season it is 0, and without a number an
  // episode sorts behind the numbered ones of its season.
  const auto placeOf = [](const auto& episode) {
    constexpr auto last = std::numeric_limits<std::int64_t>::max();  // such as a bonus
    return Place(episode.seasonNumber().value_or(0), episode.episodeNumber().value_or(last));
  };
  std::set<Place> known, open;
  Ref<Episode> first;
  for (const auto& shelf : page.shelves())
    for (const auto& item : shelf.items) {
      // The header may stand before or behind the episodes, as the comparison waits until all
      // shelves are read. With several headers the last one counts.
      if (const auto header = as<ShowHeader>(item)) first = header->episodeToPlay();
      const auto episode = as<LegacyEpisodeLockup>(item);
      if (shelf.itemPresentation.itemKind != ModernShelf::ItemKind::episodeSingleShow || !episode ||
          !episode->episodeNumber())
        continue;
      // Two episodes without a season that both have number 3 give (0, 3) twice, and the second
      // insertion fails. This holds across shelves too.
      if (!known.insert(placeOf(*episode)).second)
        context.incidents.push_back({"Confused episodes", "Another episode has its number", episode->identifier()});
      if (episode->episodeEntitlementState() != ZTEpisodeEntitlementState::notEntitled) open.insert(placeOf(*episode));
    }
  const bool isSerial = first && first->showTypeIsSerial() && first->episodeType() != EpisodeType::trailer;
  // The set is sorted, so its first place is the earliest episode that can be played. With (1, 1)
  // and (1, 2) open, a button for (1, 2) is reported. If (1, 1) isn't entitled, it isn't in the
  // set and the button is fine.
  if (isSerial && !open.empty() && *open.begin() < placeOf(*first))
    context.incidents.push_back(
        {"Confused episodes", "The serial doesn't begin with its first episode", first->uuid()});
}

std::size_t countMistakes(const std::filesystem::path& file, const JSON& document) {
  JSONContext context;
  AskedKeys asked;
  // Reading comes first because it fills both the incidents and the asked keys, which the searches
  // below rely on. Unread keys are looked for even if no page results.
  const auto page = as<Page>(ModelReader(document, context, &asked).model(newModel<Page>));
  if (file.parent_path().filename() == "search") addSearchedKeys(document, asked);
  findUnreadKeys(document, "", asked, context);
  if (page) findConfusedEpisodes(*page, context);
  for (const auto& [title, message, location] : context.incidents)
    std::cerr << file.string() << ": " << (location.empty() ? "" : location + ": ") << message << '\n';
  return context.incidents.size();
}

// A page for each pair of items: large ones would only take time.
void cut(JSON document, std::vector<JSON>& pages) {
  // Taking the shelves out leaves a shell with the page's other members, which is filled anew for
  // each pair. The caller has made sure that there are shelves.
  const JSON shelves = std::exchange(document["shelves"], JSON::array());
  for (JSON shelf : shelves) {
    const JSON items = std::exchange(shelf["items"], JSON::array());
    // Five items give the pairs 0 and 1, 2 and 3, 4 and 4: an odd last item is doubled. A shelf
    // without items adds no page.
    for (std::size_t item = 0; item < items.size(); item += 2) {
      shelf["items"] = JSON::array({items[item], items[std::min(item + 1, items.size() - 1)]});
      document["shelves"] = JSON::array({shelf});
      pages.push_back(document);
    }
  }
}

// Here pages counts the files with shelves, while samples holds the smaller pages cut from them.
// Files that can't be read or parsed count as mistakes as well.
struct Catalogue {
  std::vector<JSON> samples{};
  std::size_t pages = 0, mistakes = 0;
};

Catalogue check(const std::filesystem::path& folder) {
  Catalogue catalogue;
  for (const auto& file : std::filesystem::recursive_directory_iterator(folder)) {
    if (file.path().extension() != ".json") continue;
    const auto text = contentsOf(URL::file(std::filesystem::absolute(file.path())));
    // A failure to read is passed on as if parsing had failed, so that both are reported in one
    // place below.
    const auto document = text ? parseDocument(text.value()) : text.error();
    // Text can parse and still not be UTF-8. That is one mistake, and the document is checked
    // further all the same.
    if (document && !isUTF8(text.value())) {
      std::cerr << file.path().string() << ": This isn't UTF-8\n";
      ++catalogue.mistakes;
    }
    if (!document) {
      std::cerr << file.path().string() << ": " << document.error()->localizedDescription() << '\n';
      ++catalogue.mistakes;
    } else if (!document.value().contains("shelves")) {
      std::cout << file.path().string() << " has no shelves, so it is no page\n";
    } else {
      ++catalogue.pages;
      catalogue.mistakes += countMistakes(file.path(), document.value());
      cut(document.value(), catalogue.samples);
    }
  }
  return catalogue;
}

// Changes begin only once the catalogue has no mistakes. Afterwards the result is 0 whatever the
// number of incidents, since damaged documents are bound to cause some.
int readChangedDocuments(const std::filesystem::path& folder, std::uint64_t seed, std::uint64_t count) {
  const auto [samples, pagesInFolder, mistakes] = check(folder);
  std::cout << "Pages: " << pagesInFolder << ", mistakes: " << mistakes << std::endl;
  if (mistakes > 0 || pagesInFolder == 0) return 1;
  if (count == 0 || samples.empty()) return 0;
  Changer changer(samples);
  std::uint64_t pages = 0, incidents = 0;
  for (std::uint64_t number = 0; number < count; ++number) {
    // The line is flushed at once, so it is still seen after a crash. From seed 500 it shows 500,
    // then 10500, and the crash lies within the 10,000 seeds from the last one.
    if (number % documentsPerLine == 0) std::cout << "From seed " << seed + number << std::endl;
    const auto document = parseDocument(changer.document(seed + number));
    if (!document) continue;
    JSONContext context;
    const auto page = fromJSON<Page>(document.value(), context);
    // Counted before the page is looked at, so that documents which give no page add their
    // incidents too.
    incidents += context.incidents.size();
    if (!page) continue;
    use(*page.value());
    ++pages;
  }
  std::cout << count << " documents, " << pages << " pages, " << incidents << " incidents\n";
  return 0;
}

// Reads the leading digits: "12x" gives 12. Text without any, or a number too large for 64 bits,
// leaves 0, which as COUNT means that the catalogue is only checked.
std::uint64_t number(std::string_view text) {
  std::uint64_t number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

}
}

int main(int argc, char** argv) {
  // SEED and COUNT go together, so one without the other leads to the usage line. Without both,
  // the count is 0 and nothing is changed.
  if ((argc == 2 || argc == 4) && std::filesystem::is_directory(argv[1]))
    return MercatorKit::readChangedDocuments(argv[1], argc == 4 ? MercatorKit::number(argv[2]) : 0,
                                             argc == 4 ? MercatorKit::number(argv[3]) : 0);
  std::cerr << "ReadChangedDocuments FOLDER [SEED COUNT]\n";
  return 1;
}
