// Writes what the documents of a catalogue may hold, as the readers themselves say it when they are tried out:
//   DescribeDocuments FILE
// With --check before the file it only says whether that is what stands there.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iostream>
#include <iterator>
#include <map>
#include <optional>
#include <set>
#include <sstream>

#include "AppFamily/MercatorKit/Base/ModelReader.h"
#include "AppFamily/MercatorKit/Base/ModelTypes.h"
#include "AppFamily/MercatorKit/Shelves/ModernShelf.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Text.h"

using namespace CorvinaKit;

namespace CorvinaKit::MercatorKit {
namespace {

// This text goes out word for word at the head of the page, so a change here makes --check fail
// until the page is written again. Its links to Items, Actions, Other objects and Names lead to
// headings that Description::text() passes to table(), and have to change together with them.
constexpr auto introduction = R"(# What a catalogue may hold

- [Addresses](#addresses): what the interface asks for, and what your server answers
- [Items](#items): what shelves show
- [Actions](#actions): what a tap does; [Links](#links): which pages it opens
- [Other objects](#other-objects): pages, shelves, artwork, and all else that stands behind a key
- [Names](#names), for keys that take one of many; [Texts](#texts), and where they take markup

A catalogue is a folder of JSON documents and pictures. `https://catalogue.example/show/a?page=2` is `show/a.json` there, `library://shows` is `library/shows.json`, and the picture `https://catalogue.example/art/a/{w}x{h}.png` is `art/a.png` or `art/a.jpg`. Other formats aren't read.

A document is a page with shelves, and each shelf has items of one kind:

```json
{
  "id": "browse", "title": "Browse",
  "shelves": [{
    "identifier": "new", "itemKind": "largeLockup", "header": {"title": "New Shows"},
    "items": [{
      "title": "The Lighthouse Log", "orrinId": "1002",
      "icon": {"urlTemplate": "https://catalogue.example/art/the-lighthouse-log/{w}x{h}.png", "style": "roundedRect"},
      "clickAction": {"type": "FlowAction", "page": "page", "pageUrl": "https://catalogue.example/show/the-lighthouse-log"}
    }]
  }]
}
```

The `orrinId` is the number of a show, a channel or an episode in the store. What has none in a list can't be followed or saved there, and an episode's row doesn't show whether it plays.

In the tables below, a key with a star has to be there; without a word behind it, it is a text. What isn't plain about a key stands at the end of its row. `DescribeDocuments` writes this page, from the code that reads the documents.

What doesn't fit is left out, and the log says where and why. `ReadChangedDocuments FOLDER` checks a whole folder, and names keys that nothing reads, too. It fails if there is a mistake, or no page.

A document has at most 4 MB. A longer list goes on at its `nextPageUrl`, and rows need no more than the first sentences of a summary.

What a page shows is kept while the app runs. A page that is opened, or returned to, with a document that is older than five minutes shows it, asks for it again, and takes over what has changed. An app that wants another time overrides `StoreDataProvider::timeUntilOld`.

## Addresses

What the interface itself opens. Links lead to all other pages.

| address | what it answers |
|---|---|
| `browse`, `charts`, `search` | the pages of these tabs |
| `search/hints?term=…`, `search/results?term=…` | what is found, while somebody types and after Enter; also under `library://`. In a catalogue that lies in a folder, the words of a show's `summary` are searched, too, though no row shows it |
| `library://listen`, `library`, `shows`, `channels`, `highlights`, `recentlyAdded`, `recentlyUpdated` | the pages of the library |
| `library://episodes/latest`, `bookmarks`, `downloaded`, `saved`, `played`, `unplayed` | its episodes, with `?filter=unplayed` only some. The tabs are the first three; "Saved" asks for `bookmarks` |
| `library://episodes/showEpisodes/UUID`, `showUnplayed/UUID`, `showDownloaded/UUID`, `stationShow/UUID` | those of one show, the last in a station, by its `stationShowUuid` |
| `library://show/UUID`, `library://show/UUID/episodes`, `library://station/UUID` | what is in it |
| `account` | of who is signed in: `{"links": [{"title": "Redeem a Code", "action": {…}}]}` |
| `account/session` | to a sent `accountName` and `password`: `{}`, or an `error` for the log, which the listener sees if HTTP's status is 5xx. `DELETE` signs out |
| `reviews/mine/SHOW` | what the listener has written of a show, by its number: `title`, `body`, `nickname` and `rating`, a number up to 1; before that `{}`. A new one is sent there |
| where a review, a rating or another `HttpAction` is sent | `{}`, or an `error` if the store hasn't taken it: for the listener if it was a review, else for the log |
| `offers/CHANNEL` | whether one can try it, by its number: `{"offers": [{"isFreeTrial": true}]}`; may be missing |
| `upsell/SHOW` | what the player offers for a show, by its number: the keys of an `episodeUpsellBanner`; may be missing |

Where the store asks for a session that is missing or has ended (HTTP's 401), the provider answers a `SignedOutError`: nobody is signed in any more, and the pages that need an account ask for it. What the listener has opened and typed stays until somebody else signs in. The settings keep who is signed in, so the provider keeps the session's cookies, too. Signing in, signing out and a `SignedOutError` each end the session before: the provider forgets it and its cookies, also those that an earlier answer still brings.
)";

// Kept by hand: unlike the tables, nothing here is asked of the readers, so what a page needs has
// to be changed here, too. It begins with a line break because it follows straight on the last row
// of the actions, and a heading needs an empty line before it.
constexpr auto links = R"(
## Links

What the `page` of a `FlowAction` needs. Without that it opens nothing, or a page that says so, and the log names it. All others need nothing.

| page | needs |
|---|---|
| `page`, `room`, `topLevelPage`, `modernTopCharts`, `unknown` | `pageUrl`, the address of a document. A show that is in the library opens there |
| `podcast`, `showEpisodes`, `showDownloadedEpisodes`, `showUnplayedEpisodes`, `showSettings` | `pageUrl`, the UUID of a show in the library |
| `episodeDetails` | `pageUrl`, the UUID of an episode in the library |
| `seeAllEpisodes` | `pageUrl`, the UUID of a show; `pageData`, the name of a filter |
| `station`, `stationSettings` | `pageData`, a `StationDetail`; the first also `pageUrl` |
| `stationEpisodeDetails`, `stationShowEpisodes` | an action of type `StationEpisodeDetailsFlowAction` or `StationShowEpisodesFlowAction`; the first also `pageUrl`, the UUID of an episode |
| `channel`, `reviews`, `longDescription`, `upsell` | `pageData`: a `ChannelDetail`, `ReviewsPage`, `LongDescription` or `UpsellInformation` |
| `singleSubscriptionConfirmation`, `multipleSubscriptionConfirmation` | `pageData`: an `UpsellInformation`, or a list of `LegacyChannelLockup` |
| `writeReview` | `pageUrl`, where the `body` of a review is sent |
| `writeReviewMac` | `pageUrl` with `?id=`, the show's number, by which `reviews/mine/SHOW` is asked; `pageData`, its name |
| `finance`, `financeSubscriptions` | `pageUrl`, a page of the web |
| `libraryTab`, `sharedWithYou`, `viewController` | an app that opens them in its code: a document can't fill them |
)";

// Also kept by hand. It closes the page, straight after the last row of the names.
constexpr auto texts = R"(
## Texts

Texts may stand in a document as a feed has them.

- These take markup: the `description` of a show's header, `channelDescription`, an episode's `summary`, `secondSummary` and `transcript`, and the `content` of a paragraph that isn't `plain`. `<b>`, `<a href>`, lists and all tags that make lines count; without any that do, the text's own lines are kept. Rows show it on one line; `<mark timestamp>` plays from there in them, and nowhere else.
- A `plain` paragraph shows what stands there. All other texts for the listener drop only formatting that has an end, such as `<b>New</b>`, so that `std::vector<int>` stays what it is. `&amp;` is `&` there, too.
)";

// The row is compared with the first name of a table row, without its backquotes. Several notes
// with the same row are appended to it in the order of the array, each after a line break.
struct Note {
  std::string_view row, text;
};
// What isn't plain about a key, by the first name in its row.
constexpr Note notes[] = {
    {"FlowAction", "What each `page` needs stands under [Links](#links)"},
    {"Page", "`flowPage` with `topLevelPage`: the title is large, as that of a tab"},
    {"PlayAction",
     "Buttons pause the episode by the `orrinId` of the `episodeOffer`, by the `contentId`, or by the `orrinId` of the "
     "episode that the item is"},
    {"UpsellInformation", "`productId` is what one buys. The offer closes once the listener has it"},
    {"artwork",
     "`crop` with `sr`: the picture fills its place, and its edges may be cut off. Without it all of it shows, and the "
     "rest of the place stays empty"},
    {"artwork",
     "`style` with `roundedRect`: the corners are round. Without a word, or where a text stands for the artwork, those "
     "in lists are square"},
    {"channelUber", "`channelDescription` shows in wide windows, if the `offerType` is `paid`"},
    {"channelUber",
     "`primaryArtwork` with `logo` shows in place of the name, also if it can't be loaded. With `cover`, or without a "
     "word, the name shows alone"},
    {"circleLockup",
     "A `topSearchResult`, or a lockup in a list of several kinds, is a show, unless its `type` is "
     "`LegacyEpisodeLockup` or `LegacyChannelLockup`"},
    {"episodeUber", "The `title` of the `providerAction` names who provides the episode"},
    {"header", "`action` with `titleLink`: the title of the shelf leads on, unless all items of its row are in sight"},
    {"headerButtonItems",
     "`item` is the show, the channel or the episode that the header of the page shows. An episode needs its "
     "`playAction` if its menu is to play it"},
    {"headerButtonItems",
     "`action` with a `FlowAction` to the page `account` is how listeners sign in and out. Without it, only what needs "
     "an account asks them to sign in"},
    {"metadata", "`ratings` show from 31 on, `genre` never: a genre shows as `title`"},
    {"presentationContext", "`push`: the page opens in the tab, with a way back; without a word that is what most do"},
    {"presentationContext", "`present…`: it opens over the others"},
    {"presentationContext", "`select`: the tab shows whose page it is. What is none of a tab opens over the others"},
    {"presentationContext",
     "`replaceTopView`, `replace`: it takes the place of this page, or of all pages of the tab. The tab's button leads "
     "back to its own"},
    {"ratings", "`countsPerStar` begins with those who gave five stars"},
    {"showUber",
     "`providerTitle` names who provides the show in wide headers. Narrow ones show the `title` of the "
     "`providerAction`, or the `providerTitle` if that has none"},
    {"showUber",
     "`primaryArtwork` with `logo`: the name stands in the `backgroundArtwork`, and narrow headers show neither name "
     "nor cover beside it"},
    {"showUber",
     "`followAction` shows no button: `follow` among the `headerButtonItems` of the page does. With "
     "`legacyFollowAction` and `offerDisplayProperties` it stands in the wide headers of a Mac"},
    {"tapToRate",
     "The first of the `parameters` of the `rateAction` takes the number of stars, such as `\"4\"`; without one they "
     "can't be sent"},
};

const std::string sampleText = "://[";  // no name, no address and no colour

// A place in a document, as incidents name it. All lists on the way have one element.
JSON& valueAt(JSON& document, std::string_view location) {
  // Steps that the document lacks are made on the way, so a place can be asked about before it
  // exists. With an empty document, "shelves[0].items[0]" becomes an object with "shelves", a list
  // of one object, whose "items" is a list with a single null. An empty location gives the
  // document itself.
  auto* value = &document;
  while (!location.empty()) {
    if (location.starts_with("[0]")) {
      // An empty list counts as missing, too, and gets a null as its first element, since indexing
      // an empty list would have nothing to refer to. A list that has elements keeps them.
      if (value->empty()) *value = JSON::array({nullptr});
      value = &(*value)[0];
      location.remove_prefix(3);
    } else {
      if (location.starts_with('.')) location.remove_prefix(1);
      // A key ends at the next dot or bracket, or at the end of the location: "header.title" gives
      // "header", then "title" once the dot has been dropped.
      const auto end = std::min(location.find_first_of(".["), location.size());
      value = &(*value)[location.substr(0, end)];
      location.remove_prefix(end);
    }
  }
  return *value;
}

// What one trial reading tells. All descriptions are worked out by comparing such answers for
// different values at the same place.
struct Answer {  // of the readers, about one place
  std::vector<std::string> keys{};  // that they ask for
  std::set<std::string> missing{};
  // The last message about exactly this place, empty if there was none. kind() and namesAt() cut
  // what they need out of its wording, so they depend on how the readers phrase it.
  std::string complaint{};
};

// Reads a document and gathers what was asked for, and complained about, at one place in it. A
// given value is put there first; without one, what stands there stays. The document is a copy, so
// the caller's isn't changed by the trial.
Answer ask(JSON document, const std::string& location, const std::optional<JSON>& value = {}) {
  auto& place = valueAt(document, location);
  if (value) place = *value;
  JSONContext context;
  AskedKeys asked;
  ModelReader(document, context, &asked).model(newModel<Page>);  // or of another type, if the document names one
  // The asked keys are found by the address of the value, not by its path. So the document mustn't
  // be copied or changed between valueAt() and this line, or the address would belong to something
  // else.
  Answer answer{.keys = asked[&place]};
  // The type is told by the row itself. Without this it would be among the keys that shapes are
  // compared by, and an object that reads nothing else wouldn't count as one without keys.
  std::erase(answer.keys, "type");
  for (const auto& [title, message, where] : context.incidents) {
    // Trial documents are nearly empty, so other places in them may raise incidents as well. These
    // say nothing about the value in question.
    if (where != location) continue;
    answer.complaint = message;
    // The name of a missing key is what stands between the first and the last quotation mark of
    // the message. For a message without any, find() gives npos and the sum wraps to 0, which does
    // no harm, as the result is used for missing fields alone.
    const auto start = message.find('"') + 1;
    if (title == "Missing field") answer.missing.insert(message.substr(start, message.rfind('"') - start));
  }
  return answer;
}

// If the start is there but the end isn't, the rest of the text is returned: the length then gets
// very large, and substr() stops at the end of the text.
std::string between(const std::string& text, std::string_view start, std::string_view end) {  // empty without the start
  const auto found = text.find(start);
  if (found == text.npos) return "";
  const auto first = found + start.size();
  return text.substr(first, text.find(end, first) - first);
}

std::string code(const std::string& name) { return "`" + name + "`"; }

// Works out the tables by trying the readers. The constructor collects a shape for each type and
// each kind of item, then describes them one after the other; describing a key that holds an
// object may add further shapes to the end of the list, which are described in their turn. Objects
// that are asked for the same keys share a shape. text() may only be called on the finished whole,
// since shapes refer to each other by their keys and names.
class Description {
 public:
  Description() {
    auto types = modelTypes();
    std::ranges::stable_sort(types, {}, &std::string::size);  // others speak of the simplest of those that are alike
    // It comes in after the sorting, so that it is first whatever the length of the others. The
    // shape with its keys thereby has it as its first name, which is the one that isAction() and
    // nameOf() look at.
    types.insert(types.begin(), "Action");
    for (const auto& type : types) add(type, {{"type", type}}, "");
    for (const auto kind : allCases<ModernShelf::ItemKind>()) {
      // The kind of an item is known from its shelf, so the item is tried within a whole page. It
      // is an empty object, which the readers can then ask for all they want.
      const JSON shelf{{"identifier", "a"}, {"itemKind", caseName(kind)}, {"items", JSON::array({JSON::object()})}};
      add(caseName(kind), {{"id", "a"}, {"shelves", JSON::array({shelf})}}, "shelves[0].items[0]");
    }
    // The loop goes by index and works on a copy because describe() can reach add(), which may
    // enlarge the vector and move its elements. A reference or an iterator would then be left
    // dangling. Writing the copy back loses nothing: places met on the way add names to new
    // shapes, not to known ones.
    for (std::size_t index = 0; index < shapes_.size(); ++index) {  // finds others on the way
      auto shape = shapes_[index];
      describe(shape);
      shapes_[index] = std::move(shape);
    }
  }

  std::string text() const {
    // These are sets, so the rows of each table come out sorted by their text, and the page
    // doesn't depend on the order in which shapes were found.
    Rows items, actions, others, names;
    for (const auto& shape : shapes_) {
      // A shape that has both types and kinds gets two rows: one with its keys, and one that
      // refers to it. For actions the keys stand with the types, for all others with the kinds.
      // nameOf() chooses by the same rule, so that the reference leads to the row with the keys.
      const auto about = keysOf(shape), sameAs = "as " + code(nameOf(shape));
      if (isAction(shape)) {
        actions.insert(row(shape.names, about));
        if (!shape.kinds.empty()) items.insert(row(shape.kinds, sameAs));
      } else if (shape.kinds.empty()) {
        others.insert(row(shape.names, about));
      } else {
        items.insert(row(shape.kinds, about));
        if (!shape.names.empty()) others.insert(row(shape.names, sameAs));
      }
    }
    // The map goes from the list to the key, so here they change places: the key begins the row,
    // and the list is what is said about it.
    for (const auto& [list, key] : names_) names.insert(row({key}, list));
    return introduction +
           table("Items",
                 "By the `itemKind` of their shelf. `./run --url https://catalogue.example/gallery` shows them all.",
                 "kind", "keys", items) +
           table("Actions", "By their `type`, without which a tap does nothing.", "type", "keys", actions) + links +
           table("Other objects", "By the key that they stand behind, or by their `type`.", "object", "keys", others) +
           table("Names", "For keys that take one of many.", "key", "names", names) + texts;
  }

 private:
  // Either names or kinds has at least one entry, as add() names each new shape; nameOf() relies
  // on that. The document and the location stay with it, so that the readers can be asked again
  // about the same place.
  struct Shape {  // objects that are asked for the same keys
    std::vector<std::string> names{}, kinds{};  // types or keys; kinds of items
    JSON document{};  // with one of them
    std::string location{};
    // Finished descriptions, with star and kind, not bare keys. They are empty until describe()
    // has run.
    std::vector<std::string> keys{};
    std::string more{};  // keys that it only has with some names
  };
  using Rows = std::set<std::string>;

  static std::string row(const std::vector<std::string>& names, const std::string& about) {
    std::vector<std::string> all;
    std::ranges::transform(names, std::back_inserter(all), code);
    auto row = "| " + joined(all, ", ") + " | " + about;
    for (const auto& note : notes)
      if (note.row == names[0]) row.append("<br>").append(note.text);
    return row + " |\n";
  }
  static std::string table(const std::string& title, const std::string& about, const std::string& first,
                           const std::string& second, const Rows& rows) {
    auto text = "\n## " + title + "\n\n" + about + "\n\n| " + first + " | " + second + " |\n|---|---|\n";
    for (const auto& row : rows) text += row;
    return text;
  }

  // A shape with all the keys of another is described by the keys that it adds.
  std::string keysOf(const Shape& shape) const {
    constexpr std::size_t fewestShared = 3;
    // Of all shapes whose keys are the beginning of this one's, the longest is taken. With a, b,
    // c, d, e here, and others that have a, b, c and a, b, c, d, the second wins and what remains
    // is "and e". Each candidate has to be longer than the one before, and the first needs at
    // least three keys. As whole descriptions are compared, a key that has a star in one and none
    // in the other ends what they share.
    const Shape* base = nullptr;
    for (const auto& other : shapes_) {
      const bool isLonger = other.keys.size() >= (base ? base->keys.size() + 1 : fewestShared);
      if (isLonger && other.keys.size() < shape.keys.size() &&
          std::equal(other.keys.begin(), other.keys.end(), shape.keys.begin()))
        base = &other;
    }
    // The base is strictly shorter than the shape, so at least one key is left to be named after
    // "and".
    if (!base) return joined(shape.keys, ", ") + shape.more;
    return "as " + code(nameOf(*base)) + ", and " +
           joined({shape.keys.begin() + std::ptrdiff_t(base->keys.size()), shape.keys.end()}, ", ") + shape.more;
  }
  static bool isAction(const Shape& shape) { return !shape.names.empty() && shape.names[0].ends_with("Action"); }
  static std::string nameOf(const Shape& shape) {
    return shape.kinds.empty() || isAction(shape) ? shape.names[0] : shape.kinds[0];
  }

  // The shape of the object at the place, which is new or known by another name.
  Shape& add(const std::string& name, const JSON& document, const std::string& location) {
    // The next free index is handed in with the keys. If they are new, it is the index that the
    // push_back() below fills; if they are known, it is ignored and the old one is found.
    const auto [known, isNew] = shapeOf_.try_emplace(ask(document, location).keys, shapes_.size());
    if (isNew) shapes_.push_back({.document = document, .location = location});
    auto& shape = shapes_[known->second];
    const bool isItem = location == "shelves[0].items[0]";
    auto& names = isItem ? shape.kinds : shape.names;
    // Types and kinds are listed under all their names. A key inside another object names a shape
    // only if it is the first to lead there; otherwise the description of that key refers to the
    // name the shape already has.
    const bool isNamed = isNew || isItem || location.empty();
    if (isNamed && !std::ranges::count(names, name)) names.push_back(name);
    // The reference holds until the next shape is added, so callers should take what they need
    // from it at once, as object() does with the name.
    return shape;
  }

  static std::string inside(const std::string& location, const std::string& key) {
    return location.empty() ? key : location + "." + key;
  }

  void describe(Shape& shape) {
    // What has to be there shows when it is absent, so an empty object is tried. A shape at the
    // top keeps its own document, because the type in it decides which reader is asked. For a
    // shelf the empty object matters: its document already holds an identifier and a kind, which
    // wouldn't be reported as missing.
    const auto missing =
        ask(shape.document, shape.location, shape.location.empty() ? shape.document : JSON::object()).missing;
    auto keys = ask(shape.document, shape.location).keys;
    // The loop runs over a copy, since addKeysByName() erases from the list that is described
    // afterwards.
    for (const auto& key : std::vector(keys)) addKeysByName(key, shape, keys);
    for (const auto& key : keys) shape.keys.push_back(describe(key, shape.document, shape.location, missing));
  }
  std::string describe(const std::string& key, const JSON& document, const std::string& location,
                       const std::set<std::string>& missing) {
    const auto kind = this->kind(document, inside(location, key));
    return code(key) + (missing.contains(key) ? "\\*" : "") + (kind.empty() ? "" : " " + kind);
  }

  // What an object is asked for can depend on a name in it, as a button's keys on its `kind`. Those leave the others.
  void addKeysByName(const std::string& key, Shape& shape, std::vector<std::string>& others) {
    const auto location = inside(shape.location, key);
    const auto names = namesAt(shape.document, location);
    if (names.empty()) return;
    // Each name is put into a document of its own, which is kept with the answer: keys that are
    // asked for with this name alone can be described only in a document that has it.
    std::vector<std::pair<JSON, Answer>> answers;
    for (const auto& name : names) {
      auto document = shape.document;
      valueAt(document, location) = name;
      answers.emplace_back(document, ask(document, shape.location));
    }
    const auto isCommon = [&](const std::string& each) {
      return std::ranges::all_of(answers, [&](const auto& of) { return std::ranges::count(of.second.keys, each); });
    };
    // What isn't asked for with every name leaves the common list, and is told below with the
    // names that it belongs to.
    std::erase_if(others, [&](const auto& each) { return !isCommon(each); });
    // Names that add the same keys share one entry. If a and b add x, and c adds y, the result is
    // "; with a, b: x; with c: y". It is a vector instead of a map, so that the entries keep the
    // order of the names.
    std::vector<std::pair<std::string, std::vector<std::string>>> namesByKeys;
    for (std::size_t index = 0; index < names.size(); ++index) {
      const auto& [document, answer] = answers[index];
      std::vector<std::string> own;
      for (const auto& each : answer.keys)
        if (!isCommon(each)) own.push_back(describe(each, document, shape.location, answer.missing));
      if (own.empty()) continue;
      const auto keys = joined(own, ", ");
      auto known = std::ranges::find(namesByKeys, keys, [](const auto& each) { return each.first; });
      if (known == namesByKeys.end()) known = namesByKeys.insert(known, {keys, {}});
      known->second.push_back(code(names[index]));
    }
    for (const auto& [keys, of] : namesByKeys) shape.more += "; with " + joined(of, ", ") + ": " + keys;
  }

  // The kind of value there, in words; empty for a text.
  std::string kind(const JSON& document, const std::string& location) {
    if (location == "shelves[0].items") return "list (items of that kind)";
    // The number 7.5 is no list, text, object or whole number, so a reader that wants one of these
    // says so in its complaint. If there is none, the number was taken, and the kind is "number".
    const auto answer = ask(document, location, 7.5);
    const auto wanted = between(answer.complaint, "This should be ", ", not a value");
    if (wanted == "a list") {
      // The element is asked about in the same way, one level deeper, so lists of lists come out
      // nested. An empty answer means a text and has to be written out here, as the brackets would
      // otherwise be empty.
      const auto element = kind(document, location + "[0]");
      return "list (" + (element.empty() ? "text" : element) + ")";
    }
    // Some readers may ask a number for keys instead of complaining about it. That shows an object
    // as well.
    if (!answer.keys.empty() || wanted == "an object" || wanted == "an artwork") return object(document, location);
    if (wanted == "a text" || wanted == "a name") return text(document, location);
    return wanted.empty() ? "number" : wanted == "a whole number in its range" ? "whole number" : wanted;
  }

  std::string object(JSON document, const std::string& location) {
    // The document goes along with the place, so that a new shape can be read from the top later
    // on. If an object holds one like itself, add() finds the known shape by its keys; this is
    // what lets the loop in the constructor come to an end.
    auto& place = valueAt(document, location);
    place = JSON::object();
    if (location == "shelves[0]") place = {{"identifier", "a"}, {"itemKind", "linkList"}};  // else it asks for no more
    if (ask(document, location).keys.empty()) return "any object";
    const auto name = nameOf(add(lastKey(location), document, location));
    // When the shape has the name of the key itself, the reader finds it in the tables under that
    // key, and "object" is enough.
    return name == lastKey(location) ? "object" : code(name);
  }

  static std::vector<std::string> namesAt(const JSON& document, const std::string& location) {  // that are known there
    constexpr std::string_view separator = ", ";
    std::vector<std::string> names;
    // The names are cut out of the complaint about a text that is none of them. Where any text is
    // taken, or something else is wanted, the phrase is absent and the list stays empty.
    auto rest = between(ask(document, location, sampleText).complaint, "isn't known here, only ", "\n");
    while (!rest.empty()) {
      names.push_back(rest.substr(0, rest.find(separator)));
      // The name and the separator behind it are dropped together. From "a, b" the first round
      // leaves "b"; the second has no separator to drop, but erase() stops at the end and leaves
      // nothing.
      rest.erase(0, names.back().size() + separator.size());
    }
    return names;
  }

  std::string text(const JSON& document, const std::string& location) {
    const auto names = namesAt(document, location);
    // Without names, the complaint may still say what the text has to be. If it was taken without
    // one, the result is empty, which kind() passes on as a plain text.
    if (names.empty())
      return between(ask(document, location, sampleText).complaint, "This should be ", ", not a value");
    constexpr std::size_t longestList = 100;
    // Names that take fewer than 100 characters with their separators stand in the row itself;
    // longer lists move to the table of names.
    if (const auto list = joined(names, " / "); list.size() < longestList) return "(" + list + ")";
    // try_emplace() keeps the entry that is there, so all keys with the same list refer to the
    // first of them, and the list is printed once.
    return "one of the [names](#names) of " +
           code(names_.try_emplace(joined(names, ", "), lastKey(location)).first->second);
  }

  static std::string lastKey(const std::string& location) {
    // Without a dot, rfind() gives npos, and adding 1 wraps to 0: the whole location is the key.
    // So "shelves[0].items[0]" gives "items", and "shelves[0]" gives "shelves".
    const auto key = location.substr(location.rfind('.') + 1);
    return key.substr(0, key.find('['));
  }

  // It grows while it is described, so indices stay valid and references don't.
  std::vector<Shape> shapes_;
  // The order of the keys counts: the same keys asked for in another order make another shape.
  std::map<std::vector<std::string>, std::size_t> shapeOf_;  // by their keys
  std::map<std::string, std::string> names_;  // lists of them, and the first key that takes one
};

int describeDocuments(const std::string& program, const std::filesystem::path& file, bool isCheck) {
  const auto text = Description().text();
  // A note is lost without a word if its row was renamed, or if another name now comes first in
  // that row. So each is looked for in the finished text. This is a warning, which leaves the exit
  // code as it is.
  for (const auto& note : notes)
    if (text.find(note.text) == text.npos) std::cerr << "No row begins with " << note.row << ": " << note.text << '\n';
  if (isCheck) {
    std::stringstream present;
    // A file that can't be opened leaves this empty, so it is reported as out of date like one
    // with other contents.
    present << std::ifstream(file).rdbuf();
    if (present.str() == text) return 0;
    std::cerr << file.filename().string() << " is out of date. This writes it again:\n  " << program << " "
              << file.string() << '\n';
    return 1;
  }
  std::ofstream stream(file);
  stream << text;
  // Flushing before the result is chosen brings write errors to light. A file that couldn't be
  // opened ends up here with 1, too.
  return stream.flush() ? 0 : 1;
}

}
}

int main(int argc, char** argv) {
  const std::vector<std::string> arguments(argv + 1, argv + argc);
  const bool isCheck = !arguments.empty() && arguments.front() == "--check";
  // With --check two arguments are needed, else one. A lone --check therefore isn't taken for a
  // file name, but leads to the line on usage and to 1.
  if (arguments.size() == (isCheck ? 2 : 1)) return MercatorKit::describeDocuments(argv[0], arguments.back(), isCheck);
  std::cerr << "DescribeDocuments [--check] FILE\n";
  return 1;
}
