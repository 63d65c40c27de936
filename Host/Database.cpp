/*
 * Keeps JSON rows in an SQLite file and goes on in memory when that file can't be used. Opening
 * sets up a connection with its own collation and functions; a damaged file is renamed and a new
 * one takes its place, while other failures lead to a copy in memory. Statements go through run,
 * which caches them by their text, and change wraps several of them in one transaction. Errors
 * meet in fail, which sets the flag that stops the rest of a change, marks a corrupt file for the
 * next opening and tells the failure handler.
 */
#include "Host/Database.h"

#include <sqlite3.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <system_error>
#include <utility>

#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/Text.h"
#include "Platform/Foundation/URL.h"

namespace Host {
namespace {

const std::string memory = ":memory:";

// With the log of its latest changes, which SQLite would else take for the new file's.
bool putAside(const std::string& file) {
  // Earlier files are kept: "library.db.damaged" comes first, then "library.db.damaged2", then
  // "library.db.damaged3".
  auto kept = file + ".damaged";
  for (int number = 2; std::filesystem::exists(kept); ++number) kept = file + ".damaged" + std::to_string(number);
  // The logs have an error code of their own, because a missing one is no failure.
  std::error_code failure, isMissing;
  std::filesystem::rename(file, kept, failure);
  if (!failure)
    for (const auto* log : {"-wal", "-shm"}) std::filesystem::rename(file + log, kept + log, isMissing);
  return !failure;
}

// Stands beside a file in which damage was found. To check a large file at each start would take seconds.
std::string suspicionOf(const std::string& file) { return file + "-suspect"; }

int compare(void*, int size, const void* text, int otherSize, const void* other) {
  return localizedCompare({static_cast<const char*>(text), std::size_t(size)},
                          {static_cast<const char*>(other), std::size_t(otherSize)});
}

std::string_view textOf(sqlite3_value* value) {
  // The text has to be fetched before its size, since fetching may convert the value and change
  // the number of bytes. SQL NULL gives a null pointer and becomes an empty text.
  const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(value));
  return {text ? text : "", std::size_t(sqlite3_value_bytes(value))};
}

void makeSearchable(sqlite3_context* context, int, sqlite3_value** values) {
  const auto words = searchableText(textOf(values[0]));
  // SQLITE_TRANSIENT makes SQLite take a copy, as words is gone after the return.
  sqlite3_result_text(context, words.data(), int(words.size()), SQLITE_TRANSIENT);
}

void findWords(sqlite3_context* context, int, sqlite3_value** values) {
  sqlite3_result_int(context, hasWords(textOf(values[0]), textOf(values[1])));
}

// A result other than 0 makes sqlite3_exec return SQLITE_ABORT, which open counts as damage.
int isFault(void*, int, char** values, char**) { return std::string_view(values[0]) != "ok"; }  // ends the check

bool copy(const std::string& address, sqlite3* to) {
  sqlite3* from = nullptr;
  int state = sqlite3_open_v2(address.c_str(), &from, SQLITE_OPEN_READONLY | SQLITE_OPEN_URI, nullptr);
  if (auto* copying = state == SQLITE_OK ? sqlite3_backup_init(to, "main", from, "main") : nullptr) {
    // -1 copies all pages in one step. Only that ends in SQLITE_DONE, so a source that didn't open
    // or a copy that broke off returns false.
    state = sqlite3_backup_step(copying, -1);
    sqlite3_backup_finish(copying);
  }
  sqlite3_close(from);
  return state == SQLITE_DONE;
}

// SQLite has no booleans or lists: true is kept as 1, and {1, "a"} as the text [1,"a"], which
// column gives back as a string.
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
  if (!open(file)) leaveFile();
}

Database::~Database() { close(); }

bool Database::open(const std::string& file) {
  // Changes survive the end of the app at any moment.
  const std::string shared = "PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL;";
  auto state = prepare(file, shared);
  // With an exclusive lock set before WAL begins, SQLite keeps the index of the log in its own
  // memory and needs no "-shm" file.
  if (state == SQLITE_IOERR || state == SQLITE_FULL) {  // on a full disk, for what windows share
    close();
    state = prepare(file, "PRAGMA locking_mode = EXCLUSIVE;" + shared);
  }
  if (state == SQLITE_OK) return true;
  // Must come before close, as fail reads the message from the connection.
  fail(file + " can't be used");
  close();
  const bool isDamaged = state == SQLITE_NOTADB || state == SQLITE_CORRUPT || state == SQLITE_ABORT;
  // Once the file is renamed its name is free, so the second open creates an empty database. If
  // renaming fails, it ends here.
  return isDamaged && putAside(file) && open(file);
}

int Database::prepare(const std::string& file, const std::string& settings) {
  constexpr int patience = 2000, pause = 20;  // in milliseconds, while another window is at work
  std::error_code failure;
  // Removing the mark also tells whether it was there, so one suspicion causes one check.
  const bool isSuspected = std::filesystem::remove(suspicionOf(file), failure);
  file_ = file;
  if (const auto state = sqlite3_open(file.c_str(), &database_); state != SQLITE_OK) return state;
  // Collation and functions belong to the connection, not to the file, so each opening registers
  // them again.
  sqlite3_create_collation(database_, "localized", SQLITE_UTF8, nullptr, compare);
  sqlite3_create_function(database_, "searchableText", 1, SQLITE_UTF8, nullptr, makeSearchable, nullptr, nullptr);
  sqlite3_create_function(database_, "hasWords", 2, SQLITE_UTF8, nullptr, findWords, nullptr, nullptr);
  const auto set = [&] { return sqlite3_exec(database_, settings.c_str(), nullptr, nullptr, nullptr); };
  auto state = set();
  // At most 2000 / 20 = 100 more tries; another error ends the loop at once.
  for (int waited = 0; state == SQLITE_BUSY && waited < patience; waited += pause) {
    sqlite3_sleep(pause);
    state = set();
  }
  sqlite3_busy_timeout(database_, patience);  // which some of the settings ignore
  if (state != SQLITE_OK || !isSuspected) return state;
  return sqlite3_exec(database_, "PRAGMA quick_check(1)", isFault, nullptr, nullptr);
}

void Database::leaveFile() {
  close();
  // Opening the one in memory overwrites file_, so the name is saved first.
  const auto left = file_;
  open(memory);
  copyFrom(left);
  // During init no handler is set yet; the flag lets setFailureHandler tell it later.
  hasLeftFile_ = true;
  tellFailure();
}

void Database::copyFrom(const std::string& file) {
  const auto address = URL::file(file).absoluteString();
  if (!copy(address + "?mode=ro", database_)) copy(address + "?immutable=1", database_);  // without its latest changes
  // Also checks what a broken copy left behind. If that is faulty, an empty database replaces it.
  if (sqlite3_exec(database_, "PRAGMA quick_check(1)", isFault, nullptr, nullptr) == SQLITE_OK) return;
  close();
  open(memory);
}

void Database::close() {
  // Statements go first, since sqlite3_close refuses a connection that still has some. The
  // exchanges leave nothing behind, so closing again, as the destructor does, has no effect.
  for (const auto& [_, statement] : std::exchange(statements_, {})) sqlite3_finalize(statement);
  sqlite3_close(std::exchange(database_, nullptr));
}

void Database::setFailureHandler(Block handler) {
  failureHandler_ = std::move(handler);
  if (hasLeftFile_) tellFailure();
}

void Database::tellFailure() {
  // Taking the handler out means that it is called once; async keeps it from running in the middle
  // of a statement.
  if (auto handler = std::exchange(failureHandler_, nullptr)) DispatchQueue::main().async(std::move(handler));
}

void Database::fail(const std::string& what) {
  Logger("Host", "Database").error("%{public}s: %{public}s", what, std::string(sqlite3_errmsg(database_)));
  // Outside a change this stays false, so one failed statement doesn't stop the next.
  hasFailed_ = isChanging_;
  const auto state = sqlite3_errcode(database_);
  if (state == SQLITE_CORRUPT) std::ofstream(suspicionOf(file_)).flush();
  const auto faultsOfTheDisk = {SQLITE_FULL,     SQLITE_IOERR, SQLITE_READONLY,
                                SQLITE_CANTOPEN, SQLITE_BUSY,  SQLITE_CORRUPT};
  if (std::ranges::count(faultsOfTheDisk, state)) tellFailure();
}

// Takes the write lock at the start. After a failure run skips the remaining statements and COMMIT
// too. The flag has to be cleared before ROLLBACK, or that would be skipped as well; it isn't
// needed where SQLite has already rolled back by itself. Changes can't be nested, as BEGIN fails
// inside a transaction.
bool Database::change(const std::function<void()>& statements) {
  isChanging_ = true;
  run("BEGIN IMMEDIATE");
  statements();
  run("COMMIT");
  isChanging_ = false;
  const bool isDone = !std::exchange(hasFailed_, false);
  if (!isDone && !sqlite3_get_autocommit(database_)) run("ROLLBACK");
  return isDone;
}

std::vector<JSON> Database::run(const std::string& text, const JSON& values) {
  if (hasFailed_) return {};
  // The text is the key, so values belong in parameters: written into the text, each would add
  // another statement that stays until close.
  auto& statement = statements_[text];
  if (!statement) sqlite3_prepare_v2(database_, text.c_str(), -1, &statement, nullptr);
  // Places count from 1, and + 1 skips the colon: ":title" takes values["title"]. A name without a
  // value is bound as null, so nothing stays from an earlier run.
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
  if (state != SQLITE_DONE) {
    fail(text);
    // Rows read before the error are dropped, so callers never get half a result.
    rows.clear();
  }
  // Ends the reading, which would otherwise keep its lock, and readies the statement for its next
  // use.
  sqlite3_reset(statement);
  return rows;
}

}
