/*
 * Opens the listener's library and fills it from the catalogue. Each opening creates what tables
 * and indexes are missing and writes the catalogue's columns anew, while the listener's columns
 * are filled only as long as user_version is 0. The catalogue has to be written first, because the
 * listener's part updates rows that it has made. A separate function sets the run loop's clock to
 * the catalogue's date.
 */
#include "Host/LibraryTables.h"

#include <chrono>
#include <cstdio>
#include <limits>
#include <vector>

#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "Platform/Foundation/RunLoop.h"

namespace Host {
namespace {

// What the catalogue says is written anew at each start. The rest is the listener's: times, and positions in seconds.
const std::string tables[] = {
    "channel (uuid TEXT PRIMARY KEY, title TEXT, storeUrl TEXT, item TEXT)",
    "show (uuid TEXT PRIMARY KEY, orrinId TEXT, title TEXT, storeUrl TEXT, channel TEXT, isSerial "
    "INTEGER, updated REAL, words TEXT, item TEXT, followed REAL)",
    "episode (uuid TEXT PRIMARY KEY, orrinId TEXT, show TEXT, title TEXT, date REAL, duration REAL, words TEXT, item "
    "TEXT, position REAL DEFAULT 0, heard REAL, saved REAL, downloaded REAL)",
    "station (uuid TEXT PRIMARY KEY, title TEXT, place REAL)",
    "member (station TEXT, show TEXT, PRIMARY KEY (station, show))",  // the shows of a station
    "setting (name TEXT PRIMARY KEY)",  // those that are on
    "review (show TEXT PRIMARY KEY, written TEXT)",  // by the show's number in the store
};
// SQLite uses an index with a WHERE only if the query's own condition implies it. Those here
// repeat conditions from Host/LibraryLists.cpp, so a change there may need one here.
const std::string indexes[] = {
    "showById ON show (orrinId)",
    "episodeById ON episode (orrinId)",
    "episodeFound ON episode (date, uuid, show, words)",  // or a search would read each episode as a whole
    "episodeOfShow ON episode (show, date, position, duration)",
    "episodeHeard ON episode (heard) WHERE heard IS NOT NULL",
    "episodeBegun ON episode (heard) WHERE heard IS NOT NULL AND position < duration",
    "episodeSaved ON episode (saved) WHERE saved IS NOT NULL",
    "episodeDownloaded ON episode (downloaded) WHERE downloaded IS NOT NULL",
};

// Works on its own copy of the row. For a show the last argument stays empty, which does no harm,
// as write() only names the columns it is given.
JSON readable(JSON row, const JSON& show = {}) {
  row.update({{"title", MercatorKit::withoutFormatting(stringAt(row, "title").value_or(""))},
              {"words", MercatorKit::FileStoreDataProvider::searchedText(row["item"])},
              {"show", show}});
  return row;
}

JSON withLength(JSON episode) {  // without one, it would count as heard from the start
  // Written as a negation so that NaN is caught too. With an infinite duration "position <
  // duration" holds for every finite position, so the episode stays unplayed.
  if (!(episode["duration"].number() > 0)) episode["duration"] = std::numeric_limits<double>::infinity();
  return episode;
}

// Inserts a row or, if the uuid is there, changes only the given columns, so followed, position or
// heard survive. For "title" and "item" the end reads "SET title = excluded.title, item =
// excluded.item". Replacing the whole row would lose what the listener has. Table and column names
// go into the text unbound and must come from code; the columns must not be empty, or SET would
// have nothing to set.
void write(Database& database, const std::string& table, const std::vector<std::string>& columns, const JSON& row) {
  std::string names = "uuid", values = ":uuid", changes;
  for (const auto& column : columns) {
    names += ", " + column;
    values += ", :" + column;
    changes += (changes.empty() ? "" : ", ") + column + " = excluded." + column;
  }
  database.run(
      "INSERT INTO " + table + " (" + names + ") VALUES (" + values + ") ON CONFLICT (uuid) DO UPDATE SET " + changes,
      row);
}

// Nothing is deleted here: a show or an episode that the catalogue no longer names keeps its row.
void writeCatalogue(Database& database, const JSON& known) {
  for (const auto& channel : known["channels"]) write(database, "channel", {"title", "storeUrl", "item"}, channel);
  for (const auto& show : known["shows"]) {
    write(database, "show", {"orrinId", "title", "storeUrl", "channel", "isSerial", "updated", "words", "item"},
          readable(show));
    for (const auto& episode : show["episodes"])
      write(database, "episode", {"orrinId", "show", "title", "date", "duration", "words", "item"},
            readable(withLength(episode), show["uuid"]));
  }
}

// Shows and episodes are only updated, so a uuid that the catalogue lacks changes nothing.
void writeListener(Database& database, const JSON& listener) {
  for (const auto& show : listener["shows"])
    database.run("UPDATE show SET followed = :followed WHERE uuid = :uuid", show);
  for (const auto& episode : listener["episodes"])
    database.run(
        "UPDATE episode SET position = :position, heard = :heard, saved = :saved, downloaded = :downloaded "
        "WHERE uuid = :uuid",
        episode);
  for (const auto& station : listener["stations"]) {
    // The count is taken before the row is added, so the stations get the places 0, 1, 2 in the
    // order of the list.
    database.run("INSERT INTO station (uuid, title, place) VALUES (:uuid, :title, (SELECT count(*) FROM station))",
                 station);
    for (const auto& show : station["shows"])
      database.run("INSERT INTO member (station, show) VALUES (:station, :show)",
                   {{"station", station["uuid"]}, {"show", show}});
  }
}

}

Ref<Database> openLibrary(const std::string& file, const JSON& known) {
  const auto database = make<Database>(file);
  // SQLite gives a new file the user_version 0. If the version can't be read, the library doesn't
  // count as new, and the listener's data isn't written over.
  const auto isNew = [&] {
    const auto version = database->run("PRAGMA user_version");
    return !version.empty() && version[0]["user_version"] == 0;
  };
  const auto write = [&] {
    for (const auto& table : tables) database->run("CREATE TABLE IF NOT EXISTS " + table);
    for (const auto& index : indexes) database->run("CREATE INDEX IF NOT EXISTS " + index);
    database->run("DROP INDEX IF EXISTS episodeByDate");  // of earlier versions, which would be used for searches
    writeCatalogue(*database, known);
    if (!isNew()) return;
    writeListener(*database, known["listener"]);
    // Comes last, so that later starts skip the listener's part only once it has been written.
    database->run("PRAGMA user_version = 1");  // by which later tables can know these
  };
  // Only a library that is still new is tried again, away from its file. If writing fails for an
  // older one, it is returned without a second attempt.
  if (!database->change(write) && isNew()) {  // there is no room for it
    database->leaveFile();
    database->change(write);
  }
  return database;
}

void setDateOfCatalogue(const JSON& known) {
  int year = 0;
  unsigned month = 0, day = 0;
  // Without three numbers the clock stays as it is.
  if (std::sscanf(stringAt(known, "date").value_or("").c_str(), "%d-%u-%u", &year, &month, &day) != 3) return;
  const std::chrono::sys_days midnight = std::chrono::year(year) / std::chrono::month(month) / std::chrono::day(day);
  // Noon in UTC, which falls on the same date in time zones from twelve hours behind to eleven
  // ahead. For 1970-01-02 it is 86400 + 43200 = 129600 seconds.
  RunLoop::main().setDate(
      {std::chrono::duration<double>(midnight.time_since_epoch() + std::chrono::hours(12)).count()});
}

}
