/*
 * Serves an app's pages from a folder of JSON documents and a database of what the listener has.
 * Library addresses get shelves filled with rows, while store pages are adapted on the way out:
 * own ratings, the episode to go on with, and what a subscription opens. What is sent is kept
 * before the request is answered. While pages are built, shown_, offering_ and continued_ record
 * which of them rest on which lists, products and shows; later changes use these records to
 * announce just the pages concerned. Covers are loaded and cached separately.
 */
#include "Host/SampleCatalogue.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <optional>
#include <span>
#include <utility>

#include "AppFamily/KestrelEngine/Promise.h"
#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "Host/LibraryLists.h"
#include "Host/SampleLibrary.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIScreen.h"

namespace Host {
namespace {

// Converts between the two forms of a rating, a count of stars and a part of one. keepReview
// divides by it and showOwnRatings multiplies, so both have to use the same number.
constexpr int mostStars = 5;

std::string pathOf(const URL& url) { return url.host().value_or("") + url.path(); }

std::optional<std::string> reviewedShow(const URL& url) {  // by its number in the store
  return uuidIn(pathOf(url), storeWebHost + "/reviews/mine/*");
}

// Items.

JSON symbol(const std::string& name) { return {{"urlTemplate", "symbol://" + name}, {"width", 24}, {"height", 24}}; }

JSON stationDetail(const JSON& station) {
  return {{"type", "StationDetail"}, {"uuid", station["uuid"]}, {"title", station["title"]}};
}

std::string addressOfStation(const JSON& station) { return "library://station/" + *station["uuid"].string(); }

// The item column holds JSON as text. A missing or unreadable one becomes an empty object, so
// callers can look up members without checking.
JSON keptItem(const JSON& row) {  // as the catalogue has it
  const auto item = parseJSON(stringAt(row, "item").value_or(""));
  return item ? item.value() : JSON::object();
}

JSON itemOf(const JSON& row, const LibraryList& list) {
  const auto& title = row["title"];
  if (list.table == "station")
    return {{"type", "FlowAction"},
            {"identifier", row["uuid"]},
            {"page", "station"},
            {"pageUrl", addressOfStation(row)},
            {"title", title},
            {"artwork", symbol("play.circle")},
            {"pageData", stationDetail(row)}};
  // Hints carry only a term to search for, not the item that the row keeps.
  if (list.page == "search/hints") return {{"identifier", row["uuid"]}, {"title", title}, {"term", title}};
  auto item = keptItem(row);
  // Outside the search results, a show's subtitles shrink to one: the count of new episodes if
  // there are any, otherwise the first subtitle. With 3 unplayed it tells of 3 new episodes, with
  // 0 it names the maker.
  if (list.table == "show" && list.page != "search/results") {
    const auto unplayed = row["unplayed"].integer();
    const auto maker = item["subtitles"][0];
    item["subtitles"] =
        JSON::array({unplayed > 0 ? JSON(localizedFormattedString("NEW_EPISODES_FORMAT", unplayed)) : maker});
  }
  return item;
}

// Identifier and title come from the row, artwork and action from the item kept in it, so the row
// must have been selected with its item column.
JSON episodeCount(const JSON& show, const JSON& count) {  // a shelf above them
  const auto lockup = keptItem(show);
  const JSON item{{"identifier", show["uuid"]},
                  {"title", show["title"]},
                  {"artwork", lockup["icon"]},
                  {"action", lockup["clickAction"]},
                  {"libraryEpisodesCountText", localizedFormattedString("EPISODES_FORMAT", count.integer())}};
  return {{"identifier", "count"}, {"itemKind", "showEpisodeCountHeader"}, {"items", JSON::array({item})}};
}

}

JSON menuOfStation(const JSON& station) {
  const JSON settings{{"type", "FlowAction"},
                      {"page", "stationSettings"},
                      {"title", localizedString("STATION_SETTINGS")},
                      {"pageData", stationDetail(station)}};
  const JSON removal{{"type", "HttpAction"},
                     {"title", localizedString("STATION_SWIPE_TO_DELETE_TITLE")},
                     {"presentationStyle", ActionPresentationStyle::destructive},
                     {"request", {{"url", addressOfStation(station)}, {"method", "DELETE"}}}};
  // The order matters: makeStationPage reaches the removal as menuChildren[1] to add what follows
  // it.
  return {{"type", "MenuAction"}, {"menuChildren", JSON::array({settings, removal})}};
}

void SampleCatalogue::init(std::filesystem::path folder, Ref<Database> database) {
  FileStoreDataProvider::init(std::move(folder));
  database_ = std::move(database);
  // Held by reference, so that asyncImage can hand the cache to its callbacks without their
  // needing this object.
  covers_ = make<Cache<std::string, Ref<UIImage>>>(true, pictureCacheLimit, memoryOf);
}

// Pages.

Result<JSONObject> SampleCatalogue::document(const URL& url) {
  if (auto failure = this->failure(url)) return failure;
  auto loaded = url.scheme() == "library" ? libraryDocument(url) : FileStoreDataProvider::document(url);
  // A review is served even when the folder has no document for it: the failure then becomes an
  // empty object. What the listener wrote replaces members of the same name, and none of the steps
  // for pages apply.
  if (const auto show = reviewedShow(url)) {
    auto review = loaded ? loaded.value() : JSON::object();
    review.update(writtenReview(*show));
    return review;
  }
  if (!loaded) return loaded;
  auto page = loaded.value();
  showOwnRatings(page);
  // Here the page itself is the offer, so there is nothing left to show. Offers within a page are
  // handled by showToSubscriber.
  if (offersWhatIsOwned(page, url)) return make<Error>("What this offers is the listener's already");
  // Has to come before showToSubscriber: it copies the next episode as the catalogue has it,
  // possibly as notEntitled, and only the step after it opens that episode to a subscriber. The
  // other way round, the episode would look locked.
  continueShows(page, url);
  showToSubscriber(page, url);
  return page;
}

Result<JSONObject> SampleCatalogue::libraryDocument(const URL& url) {
  // A stored document serves as the layout, looked up without its query. Only when there is none
  // is a page made, and if that isn't possible either, the failure of the lookup is passed on.
  const auto stored = FileStoreDataProvider::document(withoutQuery(url));
  auto page = stored ? stored.value() : makePage(url);
  if (page.isNull()) return stored;
  // Without the query, all filters, terms and later parts of a page count as one, so a change
  // announces it once.
  shown_.insert(withoutQuery(url));
  fill(page, url);
  return page;
}

// Gives null for an address that belongs to no list of episodes, or whose station or show isn't in
// the database; libraryDocument takes this as a page that doesn't exist.
JSON SampleCatalogue::makePage(const URL& url) {  // of one show or station
  const auto path = pathOf(url), filter = queryValue(url, "filter").value_or("");
  if (const auto station = uuidIn(path, "station/*")) return makeStationPage(*station);
  const auto* list = libraryListIn(path, "episodes");
  if (!list) return nullptr;
  const JSON of{{"of", *uuidIn(path, list->page)}};
  const auto shows = database_->run("SELECT * FROM show WHERE uuid = :of", of);
  if (shows.empty()) return nullptr;
  // Counts under the same condition and filter as the list, so the header changes with the filter.
  // At zero the header is left out.
  const auto counted = database_->run("SELECT count(*) AS count FROM episode WHERE " + list->conditionWith(filter), of);
  const auto count = counted.empty() ? JSON(0) : counted[0]["count"];
  auto shelves = JSON::array();
  if (count.integer() > 0) shelves.push_back(episodeCount(shows[0], count));
  // Has no items yet: fill() recognises the identifier and puts the rows in.
  shelves.push_back({{"identifier", "episodes"}, {"itemKind", "episodeSingleShow"}});
  return {{"id", path}, {"title", shows[0]["title"]}, {"shelves", shelves}};
}

JSON SampleCatalogue::makeStationPage(const std::string& uuid) {
  const auto stations = database_->run("SELECT * FROM station WHERE uuid = :uuid", {{"uuid", uuid}});
  if (stations.empty()) return nullptr;
  auto shelves = JSON::array();
  for (const auto& show : database_->run(
           "SELECT show.* FROM member JOIN show ON show.uuid = show WHERE station = :uuid ORDER BY updated DESC",
           {{"uuid", uuid}})) {
    auto items = JSON::array();
    // In SQL the comparison is 0 or 1, so finished episodes go last: at 100 of 1800 seconds it is
    // 0, at 1800 of 1800 it is 1. Within each group a serial goes from old to new; other shows
    // have the newest first.
    const std::string order = show["isSerial"].integer() != 0 ? "position >= duration, date" : "date DESC";
    for (const auto& row :
         database_->run("SELECT item FROM episode WHERE show = :uuid ORDER BY " + order + " LIMIT 4", show)) {
      auto item = keptItem(row);
      // No show is named in these settings, and episodesAfter takes such a list as the whole
      // station, so playback goes on beyond this show.
      item["playAction"]["settings"] = {{"listType", {{"kind", "stationShow"}, {"stationUuid", uuid}}}};
      items.push_back(std::move(item));
    }
    const JSON all{{"type", "StationShowEpisodesFlowAction"},
                   {"page", "stationShowEpisodes"},
                   {"title", localizedString("SEE_ALL")},
                   {"stationUuid", uuid},
                   {"podcastUuid", show["uuid"]},
                   {"stationShowUuid", show["uuid"]},
                   {"podcastTitle", show["title"]}};
    shelves.push_back({{"identifier", show["uuid"]},
                       {"itemKind", "episodeMultiShow"},
                       {"header", {{"title", show["title"]}, {"action", {{"kind", "titleLink"}, {"action", all}}}}},
                       {"items", items}});
  }
  auto menu = menuOfStation(stations[0]);
  menu["artwork"] = symbol("ellipsis.circle");
  // Added only here, since deleting the station leaves its own page with nothing to show.
  menu["menuChildren"][1]["successAction"] = {{"type", "NavigateBackAction"}};
  return {{"id", uuid},
          {"title", stations[0]["title"]},
          {"flowPage", "station"},
          {"headerButtonItems", JSON::array({{{"kind", "action"}, {"action", menu}}})},
          {"shelves", shelves}};
}

// A serial is listed and heard from its first episode on.
LibraryList SampleCatalogue::inOrder(LibraryList list, const std::string& path) const {
  const JSON of{{"of", *uuidIn(path, list.page)}};
  // The list is a copy, so the shared definition keeps its direction. If the id belongs to
  // something other than a serial, such as a station, the query finds no row and the order stays.
  if (list.table == "episode" && !database_->run("SELECT 1 FROM show WHERE uuid = :of AND isSerial", of).empty())
    list.isAscending = true;
  return list;
}

// Replaces the items of the shelves that belong to a list and passes the others through. A place
// in the query marks a later part of the page, and that part holds only what continues.
void SampleCatalogue::fill(JSON& page, const URL& url) {
  const auto path = pathOf(url), filter = queryValue(url, "filter").value_or(""),
             term = queryValue(url, "term").value_or("");
  const auto place = queryValue(url, "place");  // of the last row that the page before has shown
  auto shelves = JSON::array();
  for (const auto& layout : page["shelves"]) {
    const auto* known = libraryListIn(path, stringAt(layout, "identifier").value_or(""));
    if (!known && !place) shelves.push_back(withoutHidden(layout));
    // On later parts, shelves without a list and those with a fixed maximum are left out; they
    // were complete on the first part.
    if (!known || (place && known->most > 0)) continue;
    const auto list = inOrder(*known, path);
    auto values = list.values();
    values.update({{"of", *uuidIn(path, list.page)}, {"term", term}});
    if (place) values.update({{"place", *place}, {"uuid", queryValue(url, "uuid").value_or("")}});
    const auto rows = database_->run(list.statement(filter), values);
    auto items = JSON::array();
    for (const auto& row : rows) {
      auto item = itemOf(row, list);
      // Searching can also return rows that match only through their show. These are dropped
      // unless they contain the term themselves; hints are all kept.
      const bool isItselfFound = isFound(item, term);
      if (isItselfFound || list.page == "search/hints") items.push_back(std::move(item));  // of a show that was found
    }
    putTitlesFirst(items, term);  // of this page: later ones may have more
    // Items written in the layout follow the rows from the database.
    for (const auto& own : layout["items"]) items.push_back(own);
    shelves.push_back(layout);
    shelves[shelves.size() - 1]["items"] = std::move(items);
    // A short result is the last one. The rows are counted, not the items, because items may have
    // been dropped above while more rows still wait. A result of exactly rowsOfAPage gets a next
    // page, even if that turns out empty.
    if (list.most > 0 || rows.size() < LibraryList::rowsOfAPage) continue;
    // The next request starts from the last row by its place and uuid. Each value is encoded, as a
    // term with an ampersand would otherwise end early.
    page["nextPageUrl"] = withoutQuery(url).absoluteString() + "?filter=" + percentEncoded(filter, "") +
                          "&term=" + percentEncoded(term, "") +
                          "&place=" + percentEncoded(describe(rows.back()["place"]), "") +
                          "&uuid=" + percentEncoded(*rows.back()["uuid"].string(), "");
  }
  page["shelves"] = std::move(shelves);
}

std::string settingThatHides(const std::string& item) { return "hidesHighlight." + item; }

JSON SampleCatalogue::withoutHidden(const JSON& shelf) {
  auto items = JSON::array();
  for (const auto& item : shelf["items"]) {
    // A highlight's own identifier goes before that of the item, and an item with neither can't be
    // hidden.
    const auto highlight = stringAt(item["highlight"], "socialHighlight");
    const auto name = highlight ? highlight : stringAt(item, "identifier");
    if (!name || !isOn(settingThatHides(*name))) items.push_back(item);
  }
  auto shown = shelf;
  // A shelf that came without items stays without them instead of getting an empty array.
  if (shelf.contains("items")) shown["items"] = std::move(items);
  return shown;
}

// A setting is on as long as a row of its name exists; no value is read, so turning it off means
// removing the row.
bool SampleCatalogue::isOn(const std::string& setting) const {
  return !database_->run("SELECT 1 FROM setting WHERE name = :name", {{"name", setting}}).empty();
}

// Reviews.

JSON SampleCatalogue::writtenReview(const std::string& show) const {
  const auto known = database_->run("SELECT written FROM review WHERE show = :show", {{"show", show}});
  // No review, an unreadable one or one that isn't an object all give an empty object, so callers
  // can merge into the result.
  const auto review = parseJSON(known.empty() ? "{}" : stringAt(known[0], "written").value_or(""));
  return review && review.value().isObject() ? review.value() : JSON::object();
}

// Stars that are tapped come as a number of them in a text, those of a whole review as a part of one.
bool SampleCatalogue::keepReview(const std::string& show, const JSON& sent) {
  auto review = writtenReview(show);
  // Only the members that were sent are replaced, so tapping stars leaves a text written earlier
  // in place.
  review.update(sent);
  // A tapped "4" is stored as 4 / 5 = 0.8. The rating of a whole review is a number, not a text,
  // so it skips this line and isn't divided again.
  if (const auto stars = stringAt(sent, "rating")) review["rating"] = std::atof(stars->c_str()) / mostStars;
  // RETURNING gives a row for an insert as well as for an update, so an empty result means that
  // nothing was kept, and the request is refused.
  const auto kept = database_->run(
      "INSERT INTO review (show, written) VALUES (:show, :review) "
      "ON CONFLICT (show) DO UPDATE SET written = excluded.written RETURNING show",
      {{"show", show}, {"review", review.dump()}});
  const auto pages = database_->run(
      "SELECT storeUrl AS url FROM show WHERE orrinId = :show "
      "UNION SELECT 'library://show/' || uuid FROM show WHERE orrinId = :show",  // of who follows it
      {{"show", show}});
  for (const auto& row : pages)
    if (const auto page = URL::parse(stringAt(row, "url").value_or(""))) announce(*page);
  return !kept.empty();
}

void SampleCatalogue::showOwnRatings(JSON& page) const {
  auto* shelves = page.find("shelves");
  if (!shelves) return;
  for (auto& shelf : *shelves) {
    // Read as const, because the other operator[] is the one that can add members, as the
    // assignments below do.
    if (std::as_const(shelf)["itemKind"] != "tapToRate") continue;
    for (auto& item : shelf["items"]) {
      const auto url = URL::parse(stringAt(std::as_const(item)["rateAction"], "url").value_or(""));
      const auto show = url ? reviewedShow(*url) : std::nullopt;
      if (!show) continue;
      const auto written = writtenReview(*show);
      if (!written.contains("rating")) continue;  // the document may know it
      // 0.8 becomes 4 stars. Rounding matters, since a product slightly below a whole number would
      // lose a star if it were cut off. With 0 stars the title stays as it was.
      const auto stars = int(std::lround(written["rating"].number() * mostStars));
      item["rating"] = stars;
      if (stars > 0) item["title"] = localizedString("TAP_TO_RATE_RATING_ADDED");
    }
  }
}

// Subscriptions.

std::string settingThatOwns(const std::string& product) { return "owns." + product; }

// Asking also records the page under the product, whatever the answer is. offersDidChange depends
// on this, so code that builds a page should ask here and not through isOn.
bool SampleCatalogue::isOwned(const std::string& product, const URL& shownOn) {
  offering_[product].insert(withoutQuery(shownOn));
  return isOn(settingThatOwns(product));
}

// Works for a page, an item or a banner alike. The first of the two actions that names a product
// decides, and something without a product is no offer.
bool SampleCatalogue::offersWhatIsOwned(const JSON& offer, const URL& page) {
  for (const auto* action : {"action", "primaryAction"})
    if (const auto product = stringAt(offer[action]["pageData"], "productId")) return isOwned(*product, page);
  return false;
}

// The pointers lead into the page itself, so changes through them reach it. The shelves must stay
// where they are while the pointers are in use.
static std::vector<JSON*> itemsIn(JSON& page) {  // of each shelf
  std::vector<JSON*> all;
  if (auto* shelves = page.find("shelves"))
    for (auto& shelf : *shelves)
      if (auto* items = shelf.find("items")) all.push_back(items);
  return all;
}

// An episode that isn't for everybody comes without this button.
static void showDownloadButton(JSON& place, const JSON& ofEpisode) {
  auto* buttons = place.find("headerButtonItems");
  if (!buttons) return;
  // The download button goes first and the existing ones keep their order behind it.
  auto all = JSON::array({{{"kind", "download"}, {"uuid", ofEpisode["uuid"]}}});
  for (auto& button : *buttons) all.push_back(std::move(button));
  *buttons = std::move(all);
}

// Subscribers are offered nothing that is theirs, and the episodes that come with it are open to them.
void SampleCatalogue::showToSubscriber(JSON& page, const URL& url) {
  const auto allItems = itemsIn(page);
  // Goes from the last item to the first, so that erasing one doesn't shift those still to be
  // visited. The condition also ends at once for an empty shelf.
  for (auto* items : allItems)
    for (auto place = items->size(); place-- > 0;) {
      auto& item = (*items)[place];
      const auto& offers = std::as_const(item);
      if (offersWhatIsOwned(offers["upsellBanner"], url)) {  // a show
        for (const auto* part : {"upsellBanner", "secondaryButtonAction", "secondaryButtonSubtitle"}) item.erase(part);
        item["entitlementBadge"] = true;
      }
      if (offersWhatIsOwned(offers["banner"], url)) {  // a channel
        item.erase("buttonCaption");
        item["offerType"] = "subscribed";
      }
      // Has to be the last step, because item refers to nothing valid once it is erased.
      if (offersWhatIsOwned(offers, url)) items->erase(&item);
    }
  // A second pass, over what is left. An item may be an episode itself or hold one as
  // episodeToPlay. Ownership is asked last, so the page is recorded only for episodes that are
  // locked.
  for (auto* items : allItems)
    for (auto& item : *items)
      for (auto* episode : {&item, item.find("episodeToPlay")})
        if (auto* state = episode ? episode->find("episodeEntitlementState") : nullptr;
            state && *state == "notEntitled" && isOwned(productFor(stringAt(*episode, "orrinId").value_or("")), url)) {
          *state = "entitled";
          // An episode with header buttons of its own gets the download button in two places,
          // there and in the header of the page.
          if (!episode->contains("headerButtonItems")) continue;
          showDownloadButton(*episode, *episode);
          showDownloadButton(page, *episode);
        }
}

// A channel c1 gives plan.c1, which settingThatOwns turns into the setting owns.plan.c1. Joining
// text with a NULL gives NULL in SQL, so a show without a channel ends like an unknown episode.
std::string SampleCatalogue::productFor(const std::string& episode) const {
  const auto known = database_->run(
      "SELECT 'plan.' || channel AS product FROM episode JOIN show ON show.uuid = show WHERE episode.orrinId = "
      ":episode",
      {{"episode", episode}});
  return known.empty() ? "" : stringAt(known[0], "product").value_or("");
}

// An episode that the database doesn't know counts as open. This uses isOn directly, as there is
// no page to record.
bool SampleCatalogue::isOpen(const std::string& episode) const {
  const auto known = database_->run("SELECT item FROM episode WHERE orrinId = :episode", {{"episode", episode}});
  return known.empty() || keptItem(known[0])["episodeEntitlementState"] != "notEntitled" ||
         isOn(settingThatOwns(productFor(episode)));
}

void SampleCatalogue::offersDidChange(const std::string& product) {
  // The set is emptied before anything is announced; pages that load again enter themselves anew
  // through isOwned.
  for (const auto& url : std::exchange(offering_[product], {})) announce(url);
}

// What plays a show.

std::optional<std::string> SampleCatalogue::episodeToPlay(const std::string& ofShow) const {
  // The name may be either of a show's two identifiers. The row found here serves as the
  // parameters of the query below: here is the date of the episode heard last, or 0 if none was,
  // and plan is the setting that opens the channel.
  const auto shows = database_->run(
      "SELECT uuid, isSerial, :plans || channel AS plan, ifnull((SELECT date FROM episode WHERE show = show.uuid AND "
      "heard IS NOT NULL ORDER BY heard DESC LIMIT 1), 0) AS here FROM show WHERE uuid = :name OR orrinId = :name",
      {{"name", ofShow}, {"plans", settingThatOwns("plan.")}});
  if (shows.empty()) return std::nullopt;
  // IS compares a missing state as false instead of NULL, so episodes without one sort as open.
  const std::string isLocked =
      "json_extract(item, '$.episodeEntitlementState') IS 'notEntitled' AND :plan NOT IN (SELECT name FROM setting)";
  // The later ones are those that were heard, that are locked, and that lie before the listener's place. Trailers are
  // for those who have heard nothing else.
  const std::string place = "position >= duration OR (type IS 'trailer' AND date < :here), " + isLocked +
                            ", date < :here, CASE type WHEN 'trailer' THEN 2 WHEN 'bonus' THEN 1 ELSE 0 END, date";
  // In a serial last heard at date 200, with 100 and 300 unfinished, 300 wins because it doesn't
  // lie before 200; once 300 is finished, 100 follows. Other shows give their newest open episode.
  // IS NOT keeps episodes that have no media type, which a plain comparison would drop.
  const auto episodes = database_->run(
      "SELECT uuid, json_extract(item, '$.episodeType') AS type FROM episode WHERE show = :uuid AND "
      "json_extract(item, '$.mediaType') IS NOT 'document' ORDER BY " +
          (shows[0]["isSerial"].integer() != 0 ? place : isLocked + ", date DESC") + " LIMIT 1",
      shows[0]);
  return episodes.empty() ? std::nullopt : stringAt(episodes[0], "uuid");
}

// As the catalogue has it. The page loads again when another one follows.
JSON SampleCatalogue::nextInShowOf(const std::string& episode, const URL& shownOn) {
  const auto shows = database_->run("SELECT show FROM episode WHERE orrinId = :episode", {{"episode", episode}});
  const auto next = shows.empty() ? std::nullopt : episodeToPlay(*shows[0]["show"].string());
  if (!next) return nullptr;
  auto& shown = continued_[*shows[0]["show"].string()];
  // listsDidChange compares this with a fresh answer of episodeToPlay to find out whether the
  // recorded pages are out of date.
  shown.episode = *next;
  shown.pages.insert(withoutQuery(shownOn));
  const auto known = database_->run("SELECT item FROM episode WHERE uuid = :uuid", {{"uuid", *next}});
  return known.empty() ? JSON() : keptItem(known[0]);
}

// What plays a show, on its page or on a large card, goes on where the listener is.
void SampleCatalogue::continueShows(JSON& page, const URL& url) {
  for (auto* items : itemsIn(page))
    for (auto& item : *items) {
      // The two kinds of item keep the episode in different places: a showcase in the episodeOffer
      // of its playAction, a show's page in that of its playEpisodeAction or, without such an
      // action, in episodeToPlay.
      const bool isShowcase = item.contains("overlayCaption");
      auto* action = item.find(isShowcase ? "playAction" : "playEpisodeAction");
      auto* episode = action ? action->find("episodeOffer") : item.find("episodeToPlay");
      const auto next = episode ? nextInShowOf(stringAt(*episode, "orrinId").value_or(""), url) : JSON();
      if (next.isNull()) continue;
      for (const auto* key : {"uuid", "orrinId", "title", "mediaType", "duration", "episodeType", "seasonNumber",
                              "episodeNumber", "episodeEntitlementState"}) {
        // Erased first, so that a member the next episode lacks, such as a seasonNumber, doesn't
        // stay behind from the one before.
        episode->erase(key);
        if (next.contains(key)) (*episode)[key] = next[key];
      }
      // The action has to name the same episode as the offer inside it, so its id and metrics are
      // replaced as well.
      if (action)
        action->update({{"contentId", next["orrinId"]}, {"actionMetrics", next["playAction"]["actionMetrics"]}});
      if (isShowcase) item["overlayCaption"] = next["title"];
    }
}

// Changes. Who hears of one asks in a later turn, so what is gone through here stays as it is.

void SampleCatalogue::listsDidChange(const std::string& column) {
  for (const auto& url : shown_) {
    const auto path = pathOf(url);
    // The column is searched as plain text in each statement. A longer name can match too, as date
    // does within updated, which costs a needless announcement but misses none.
    if (std::ranges::any_of(libraryLists(), [&](const LibraryList& each) {
          return uuidIn(path, each.page) && each.statement().find(column) != std::string::npos;
        }))
      announce(url);
  }
  // Only shows whose next episode is now a different one concern their pages. The pages are taken
  // out of the record and return to it when nextInShowOf runs for them again.
  for (auto& [show, shown] : continued_)
    if (episodeToPlay(show) != shown.episode)
      for (const auto& url : std::exchange(shown.pages, {})) announce(url);
}

bool SampleCatalogue::keep(const StoreRequest& request) {
  // Null for store addresses and also when the library is gone; changes to stations are then
  // skipped.
  const auto library = request.url.scheme() == "library" ? library_.lock() : nullptr;
  const auto path = pathOf(request.url);
  if (const auto station = uuidIn(path, "station/*"); library && station && request.method == "DELETE")
    library->deleteStation(*station);
  // A deletion ends here as well and counts as kept.
  if (request.method != "POST") return true;
  const auto parsed = parseJSON(request.body);
  const auto sent = parsed && parsed.value().isObject() ? parsed.value() : JSON::object();
  if (const auto show = reviewedShow(request.url)) return keepReview(*show, sent);
  // Refuses only when the library was there and didn't create the station; other requests go
  // through.
  return !library || path != "stations" || library->createStation(stringAt(sent, "title").value_or(""));
}

Later<JSONObject> SampleCatalogue::load(StoreRequest request) {
  const bool willFail = failure(request.url) != nullptr;  // then nothing has changed
  // What was sent is kept before loading, so the answer already contains the change. A request
  // that is going to fail doesn't reach keep() at all.
  if (willFail || keep(request)) return FileStoreDataProvider::load(std::move(request));
  const auto refusal = make<Promise<JSONObject>>();
  refusal->reject(make<Error>("What was sent can't be kept"));
  return refusal;
}

// Gives the unplayed episodes that follow one in the list it is played from, using the same
// definitions as the pages, so that playback and display agree on the order. A list that isn't
// known gives nothing.
std::vector<std::string> SampleCatalogue::episodesAfter(const std::string& uuid, const EpisodeListType& in) {
  const auto isWholeStation = in.kind == EpisodeListType::Kind::stationShow && in.stationShowUuid.empty();
  const auto path = isWholeStation ? "station/" + in.stationUuid : "episodes/" + in.description();
  const auto* known = libraryListIn(path, "episodes");
  if (!known) return {};
  const JSON of{{"of", *uuidIn(path, known->page)}, {"uuid", uuid}};
  auto list = inOrder(*known, path);
  // Leaves documents out, as episodeToPlay does. Only this copy of the list is changed.
  list.condition += " AND json_extract(item, '$.mediaType') IS NOT 'document'";
  // Computes the episode's place from its own row instead of looking for it in the list, because
  // the unplayed filter may no longer include it.
  const auto here = database_->run("SELECT " + list.order + " AS place FROM episode WHERE uuid = :uuid", of);
  auto values = list.values();
  values.update(of);
  if (!here.empty()) values.update(here[0]);
  std::vector<std::string> next;
  for (const auto& row : database_->run(list.statement("unplayed"), values)) next.push_back(*row["uuid"].string());
  return next;
}

// Covers.

namespace {
// Sizes are rounded to whole numbers, so requests for 59.6 and 60.2 share the entry for 60.
std::string keyOfCover(const std::string& show, CGSize size) {
  return show + " " + std::to_string(std::lround(size.width)) + " " + std::to_string(std::lround(size.height));
}
}

Ref<UIImage> SampleCatalogue::imageInMemory(std::string forKey, CGSize size) {
  return covers_->get(keyOfCover(forKey, size)).value_or(nullptr);
}

void SampleCatalogue::asyncImage(std::string forKey, CGSize size, Completion completion) {
  const auto url = URL::parse("https://catalogue.example/art/" + forKey + "/cover");
  // A cover in memory is still delivered through the queue, so the caller gets it after this call
  // has returned. An address that can't be parsed takes the same way and normally ends with a null
  // cover.
  if (!url || imageInMemory(forKey, size))
    return DispatchQueue::main().async(
        [cover = imageInMemory(forKey, size), forKey, completion] { completion(cover, forKey); });
  // Read here and captured, so that the decoding below needn't ask the screen.
  const auto scale = UIScreen::main()->scale();
  loadData(*url)->then([=, covers = covers_](const Result<std::string>& file) {
    if (!file) return completion(nullptr, forKey);
    // Decoding is kept apart from the function it returns, which alone touches the cache and calls
    // the completion.
    DispatchQueue::main().performBeside([=, data = file.value()] {
      const auto cover = UIImage::withData(std::as_bytes(std::span(data)), scale, size);
      return [=] {
        // A picture that couldn't be decoded isn't cached, so the next request tries again.
        if (cover) covers->set(keyOfCover(forKey, size), cover);
        completion(cover, forKey);
      };
    });
  });
}

}
