#include "Host/Database.h"

#include <sqlite3.h>

#include <filesystem>
#include <system_error>

#include "Platform/Foundation/Logger.h"

namespace Host {
namespace {

const std::string memory = ":memory:";

void report(const std::string& what, sqlite3* database) {
  Logger("Host", "Database").error("%{public}s: %{public}s", what, std::string(sqlite3_errmsg(database)));
}

// With the log of its latest changes, which SQLite would else take for the new file's.
bool putAside(const std::string& file) {
  auto kept = file + ".damaged";
  for (int number = 2; std::filesystem::exists(kept); ++number) kept = file + ".damaged" + std::to_string(number);
  std::error_code failure, isMissing;
  std::filesystem::rename(file, kept, failure);
  if (!failure)
    for (const auto* log : {"-wal", "-shm"}) std::filesystem::rename(file + log, kept + log, isMissing);
  return !failure;
}

int isFault(void*, int, char** values, char**) { return std::string_view(values[0]) != "ok"; }  // ends the check

void bind(sqlite3_stmt* statement, int place, const JSON& value) {
  if (value.isNull()) {
    sqlite3_bind_null(statement, place);
  } else if (value.isInteger() || value.isBoolean()) {
    sqlite3_bind_int64(statement, place, value.isBoolean() ? value.boolean() : value.integer());
  } else if (value.isNumber()) {
    sqlite3_bind_double(statement, place, value.number());
  } else {
    const auto text = value.string() ? *value.string() : value.dump();
    sqlite3_bind_text(statement, place, text.data(), int(text.size()), SQLITE_TRANSIENT);
  }
}

JSON column(sqlite3_stmt* statement, int place) {
  switch (sqlite3_column_type(statement, place)) {
    case SQLITE_NULL:
      return nullptr;
    case SQLITE_INTEGER:
      return long(sqlite3_column_int64(statement, place));
    case SQLITE_FLOAT:
      return sqlite3_column_double(statement, place);
    default:
      return std::string(reinterpret_cast<const char*>(sqlite3_column_text(statement, place)),
                         std::size_t(sqlite3_column_bytes(statement, place)));
  }
}

}

void Database::init(const std::string& file) {
  if (!open(file)) open(memory);
}

Database::~Database() {
  for (const auto& [_, statement] : statements_) sqlite3_finalize(statement);
  sqlite3_close(database_);
}

bool Database::open(const std::string& file) {
  // Changes survive the end of the app at any moment. Another window waits for its turn.
  constexpr auto settings = "PRAGMA busy_timeout = 2000; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;";
  auto state = sqlite3_open(file.c_str(), &database_);
  if (state == SQLITE_OK) state = sqlite3_exec(database_, settings, nullptr, nullptr, nullptr);
  if (state == SQLITE_OK) state = sqlite3_exec(database_, "PRAGMA quick_check(1)", isFault, nullptr, nullptr);
  if (state == SQLITE_OK) return true;
  report(file + " can't be used", database_);
  sqlite3_close(std::exchange(database_, nullptr));
  const bool isDamaged = state == SQLITE_NOTADB || state == SQLITE_CORRUPT || state == SQLITE_ABORT;
  return isDamaged && putAside(file) && open(file);
}

std::vector<JSON> Database::run(const std::string& text, const JSON& values) {
  auto& statement = statements_[text];
  if (!statement) sqlite3_prepare_v2(database_, text.c_str(), -1, &statement, nullptr);
  for (int place = 1; place <= sqlite3_bind_parameter_count(statement); ++place)
    bind(statement, place, values[std::string_view(sqlite3_bind_parameter_name(statement, place) + 1)]);
  std::vector<JSON> rows;
  auto state = sqlite3_step(statement);
  for (; state == SQLITE_ROW; state = sqlite3_step(statement)) {
    auto row = JSON::object();
    for (int place = 0; place < sqlite3_column_count(statement); ++place)
      row[sqlite3_column_name(statement, place)] = column(statement, place);
    rows.push_back(std::move(row));
  }
  if (state != SQLITE_DONE) report(text, database_);
  sqlite3_reset(statement);
  return rows;
}

}
