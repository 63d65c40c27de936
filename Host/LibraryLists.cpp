/*
 * Turns a page's path and a shelf's name into an SQL query on the library. libraryListIn() finds
 * the entry in a fixed table, uuidIn() takes the variable part out of the path, and the entry's
 * statement() and values() then give the text and the first parameters to bind. Lists without a
 * fixed length are read in pages, each going on behind the place and uuid of the last row. The
 * conditions rely on the columns that Host/LibraryTables.cpp creates.
 */
#include "Host/LibraryLists.h"

#include <algorithm>
#include <limits>
#include <utility>

namespace Host {
namespace {

// The plus keeps SQLite from going through all shows: by date, it has found a page of a large library at once.
const std::string isFollowed = "followed IS NOT NULL",
                  isOfFollowed = "+show IN (SELECT uuid FROM show WHERE followed IS NOT NULL)",
                  isUnplayed = "position < duration", title = "title COLLATE localized",
                  hasTerm = " AND hasWords(words, :term)",
                  isOfShow =
                      "show = :of AND (position < duration OR NOT EXISTS "
                      "(SELECT 1 FROM setting WHERE name = 'hidesPlayed.' || :of))";

// Of a serial only the episode that the listener has reached.
const std::string isReached =
    "NOT EXISTS (SELECT 1 FROM show AS serial JOIN episode AS earlier ON earlier.show = serial.uuid WHERE "
    "serial.uuid = episode.show AND isSerial AND earlier.date < episode.date AND earlier.position < earlier.duration)";

// What was begun, and what the listener's settings add.
const std::string isUpNext =
    "uuid IN (SELECT uuid FROM episode WHERE heard IS NOT NULL AND position < duration "
    "UNION SELECT uuid FROM setting CROSS JOIN episode "
    "WHERE name = 'upNext.saved' AND saved IS NOT NULL AND position < duration "
    "UNION SELECT * FROM (SELECT uuid FROM setting CROSS JOIN episode "
    "WHERE name = 'upNext.new' AND position < duration AND " +
    isReached + " AND " + isOfFollowed + " ORDER BY date DESC LIMIT 12))";

// Each entry gives page, shelf, table, condition, order, direction and length. The filter and the
// paging are appended to a condition with AND, so one with an OR at its top level needs
// parentheses of its own, as isOfShow has. The strings used here must stand above in this file,
// because they are initialised in that order.
const LibraryList lists[] = {
    {"listen", "up-next", "episode", isUpNext, "max(ifnull(heard, 0), ifnull(saved, 0), date)", false, 12},
    {"listen", "new", "episode", "position = 0 AND heard IS NULL AND " + isReached + " AND " + isOfFollowed, "date",
     false, 12},
    {"library", "stations", "station", "true", "place", true, 1000},
    {"library", "shows", "show", isFollowed, "updated"},
    {"recentlyUpdated", "shows", "show", isFollowed, "updated"},
    {"recentlyAdded", "shows", "show", isFollowed, "followed"},
    {"shows", "shows", "show", isFollowed, title, true},
    {"channels", "channels", "channel", "uuid IN (SELECT channel FROM show WHERE followed IS NOT NULL)", title, true},
    {"episodes/latest", "episodes", "episode", isOfFollowed, "date"},
    {"episodes/unplayed", "episodes", "episode", isUnplayed + " AND " + isOfFollowed, "date"},
    {"episodes/played", "episodes", "episode", "heard IS NOT NULL AND position >= duration", "heard"},
    {"episodes/bookmarks", "episodes", "episode", "saved IS NOT NULL", "saved"},
    {"episodes/saved", "episodes", "episode", "saved IS NOT NULL", "saved"},
    {"episodes/downloaded", "episodes", "episode", "downloaded IS NOT NULL", "downloaded"},
    {"show/*", "episodes", "episode", isOfShow, "date", false, 6},
    {"show/*/episodes", "episodes", "episode", isOfShow, "date"},
    {"episodes/showEpisodes/*", "episodes", "episode", isOfShow, "date"},
    {"episodes/stationShow/*", "episodes", "episode", isOfShow, "date"},
    {"episodes/showUnplayed/*", "episodes", "episode", "show = :of AND " + isUnplayed, "date"},
    {"episodes/showDownloaded/*", "episodes", "episode", "show = :of AND downloaded IS NOT NULL", "date"},
    {"station/*", "episodes", "episode", "show IN (SELECT show FROM member WHERE station = :of) AND " + isReached,
     "date"},
    {"search/hints", "hints", "show", isFollowed + hasTerm, title, true, 12},
    {"search/results", "shows", "show", isFollowed + hasTerm, "updated", false, LibraryList::rowsOfAPage},
    {"search/results", "channels", "channel",
     "uuid IN (SELECT channel FROM show WHERE followed IS NOT NULL) AND hasWords(searchableText(title), :term)", title,
     true, LibraryList::rowsOfAPage},
    {"search/results", "episodes", "episode", isOfFollowed + hasTerm, "date"},
};

// These conditions name columns that only the episode table has, so a filter suits only lists of
// episodes.
const std::pair<std::string, std::string> filters[] = {{"unplayed", isUnplayed},
                                                       {"played", "position >= duration"},
                                                       {"downloaded", "downloaded IS NOT NULL"},
                                                       {"saved", "saved IS NOT NULL"}};

}

std::span<const LibraryList> libraryLists() { return lists; }

// The result points into the fixed table and stays valid while the program runs; it is null if no
// entry fits. For the shelf "episodes", "show/abc" finds the entry with six rows, and
// "show/abc/episodes" the one that goes on in pages.
const LibraryList* libraryListIn(const std::string& path, const std::string& shelf) {
  const auto found = std::ranges::find_if(
      lists, [&](const LibraryList& each) { return each.shelf == shelf && uuidIn(path, each.page).has_value(); });
  return found == std::end(lists) ? nullptr : found;
}

std::optional<std::string> uuidIn(const std::string& path, const std::string& page) {
  const auto star = page.find('*');
  if (star == page.npos) return path == page ? std::optional(std::string()) : std::nullopt;
  const auto after = page.size() - star - 1;
  // The length is compared first, so that the parts before and after the star can't overlap and
  // the subtraction below can't wrap around. An empty uuid, as in "show/", is refused too.
  if (path.size() <= star + after || !path.starts_with(page.substr(0, star)) || !path.ends_with(page.substr(star + 1)))
    return std::nullopt;
  auto uuid = path.substr(star, path.size() - star - after);
  return uuid.find('/') == uuid.npos ? std::optional(std::move(uuid)) : std::nullopt;
}

// Values come from outside and are bound, so only what stands above becomes part of a statement.
std::string LibraryList::conditionWith(const std::string& filter) const {
  // An unknown or empty filter leaves the condition as it is, so the list shows all its rows.
  const auto found = std::ranges::find(filters, filter, &std::pair<std::string, std::string>::first);
  return found == std::end(filters) ? condition : condition + " AND " + found->second;
}

// For an order of "date", descending and in pages, this ends in "AND (date, uuid) < (:place,
// :uuid) ORDER BY place DESC, uuid DESC LIMIT :most". Conditions with :of or :term need these
// bound as well, which values() doesn't do.
std::string LibraryList::statement(const std::string& filter) const {
  auto text = "SELECT *, " + order + " AS place";
  // In the inner query the bare "show" is the episode's column, while "show.uuid" belongs to the
  // row outside.
  if (table == "show")
    text += ", (SELECT count(*) FROM episode WHERE show = show.uuid AND position < duration) AS unplayed";
  text += " FROM " + table + " WHERE " + conditionWith(filter);
  const std::string direction = isAscending ? " ASC" : " DESC";
  // Comparing the pair lets rows of the same place follow each other by uuid, with none repeated
  // or skipped between pages. Its direction must agree with ORDER BY. A row whose order value is
  // NULL fails the comparison and is left out.
  if (most == 0) text += " AND (" + order + ", uuid) " + (isAscending ? ">" : "<") + " (:place, :uuid)";
  return text + " ORDER BY place" + direction + ", uuid" + direction + " LIMIT :most";
}

JSON LibraryList::values() const {
  constexpr auto farthest = std::numeric_limits<double>::infinity();  // texts come behind all numbers
  // The place lies before every possible first row, so the first page needs no statement of its
  // own. To go on, bind the place and uuid of the last row read.
  return {{"place", isAscending ? -farthest : farthest}, {"uuid", ""}, {"most", most > 0 ? most : rowsOfAPage}};
}

}
