/*
 * Tries the database on real files: values that come back, damage, a full disk, a place that can't
 * be written and a second connection. Most steps make a new Database, so that what they read has
 * gone through the file and not through the memory of an object. Damage is made by writing to the
 * file directly, and the expected names and log lines show which way the opening took. The handler
 * runs on the main queue, so the run loop must turn before its calls are counted.
 */
#include "Host/Database.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>
#include <fstream>
#include <thread>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/UUID.h"

namespace Host {
namespace {

class DatabaseTest : public testing::Test {
 protected:
  DatabaseTest() {
    resetFamily();
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
  }
  ~DatabaseTest() override { std::filesystem::remove_all(folder); }

  // The random name keeps runs at the same time apart. folder stands before file, which is built
  // from it as the members are initialized in this order.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("corvina-database-" + UUID::random().uuidString());
  const std::string file = folder / "library.db";
};

TEST_F(DatabaseTest, keepsValuesAsTheyAre) {
  // 1L << 40 needs more than 32 bits, and the quote in the text would end a literal if values were
  // pasted into the statement.
  const JSON values{{"text", "'; DROP TABLE kept; --"}, {"number", 0.1}, {"whole", 1L << 40}, {"list", {1, "a"}}};
  make<Database>(file)->run("CREATE TABLE kept (text, number, whole, list, missing)");
  make<Database>(file)->run("INSERT INTO kept VALUES (:text, :number, :whole, :list, :missing)", values);
  const auto rows = make<Database>(file)->run("SELECT * FROM kept");
  ASSERT_EQ(rows.size(), 1u);
  for (const auto* name : {"text", "number", "whole"}) EXPECT_EQ(rows[0][name], values[name]);
  EXPECT_EQ(rows[0]["list"], R"([1,"a"])");
  EXPECT_TRUE(rows[0]["missing"].isNull());
}

TEST_F(DatabaseTest, putsDamagedFilesAsideAndGoesOn) {
  LogCapture log;
  for (const auto* kept : {"library.db.damaged", "library.db.damaged2"}) {
    // 52 characters and 4096 dots make the 4148 bytes expected below. Each pass meets a further
    // damaged file, so the second gets the number 2.
    std::ofstream(file, std::ios::trunc) << "This was a library once, and long enough to be one: "
                                         << std::string(4096, '.');
    make<Database>(file)->run("CREATE TABLE kept (value)");
    EXPECT_EQ(std::filesystem::file_size(folder / kept), 4148u);
  }
  const auto large = make<Database>(file);
  large->run("INSERT INTO kept VALUES (:text)", {{"text", std::string(1 << 20, 'x')}});
  large->close();
  // Cuts the file to 512 KiB, less than its text of 1 MiB, so its header promises more pages than
  // there are.
  std::filesystem::resize_file(file, 1 << 19);  // as after a full disk
  EXPECT_TRUE(make<Database>(file)->run("SELECT name FROM sqlite_master").empty());
  EXPECT_TRUE(std::filesystem::exists(folder / "library.db.damaged3"));
  EXPECT_EQ(log.lines().size(), 3u);

  const auto later = make<Database>(file);  // damage inside, which only a statement finds
  later->run("CREATE TABLE kept (value)");
  later->run("INSERT INTO kept VALUES (:text)", {{"text", std::string(1 << 20, 'x')}});
  later->close();
  // Overwrites 8 KiB in the middle of the text. The start of the file stays whole, so opening it
  // finds nothing.
  std::fstream(file, std::ios::in | std::ios::out | std::ios::binary).seekp(1 << 19) << std::string(8192, '!');
  // Damage takes two openings: here the statement fails and leaves the mark, and the next opening
  // checks the file and puts it aside.
  EXPECT_TRUE(make<Database>(file)->run("SELECT * FROM kept").empty());
  EXPECT_TRUE(make<Database>(file)->run("SELECT name FROM sqlite_master").empty());
  EXPECT_TRUE(std::filesystem::exists(folder / "library.db.damaged4"));
}

TEST_F(DatabaseTest, tellsOnceThatNothingCanBeKept) {
  int told = 0;
  const auto tell = [&] { ++told; };
  const auto database = make<Database>(file);
  database->setFailureHandler(tell);
  EXPECT_TRUE(database->change([&] { database->run("CREATE TABLE kept (value)"); }));
  database->run("PRAGMA max_page_count = 3");  // as on a full disk
  const JSON large{{"text", std::string(1 << 20, 'x')}};
  // RETURNING gives a row when the insert succeeds, so an empty result means that it failed.
  const auto insert = [&] { return database->run("INSERT INTO kept VALUES (:text) RETURNING 1", large); };
  EXPECT_TRUE(insert().empty());
  RunLoop::main().run(0);
  EXPECT_EQ(told, 1);
  // The first insert works, the second fails and the third is skipped; the first must be gone
  // afterwards too.
  EXPECT_FALSE(database->change([&] {
    database->run("INSERT INTO kept VALUES (1)");
    insert();
    database->run("INSERT INTO kept VALUES (2)");
  }));
  EXPECT_TRUE(database->run("SELECT * FROM kept").empty()) << "all or nothing";
  RunLoop::main().run(0);
  // Still 1: the handler was given away at the first failure.
  EXPECT_EQ(told, 1);

  std::filesystem::create_directory(folder / "folder");  // nothing is damaged, but nothing can be kept
  LogCapture log;
  // A folder can't be opened as a database, but that isn't damage, so it must keep its name.
  const auto unkept = make<Database>(folder / "folder");
  ASSERT_EQ(log.lines().size(), 1u);
  EXPECT_EQ(log.lines()[0].message, (folder / "folder").string() + " can't be used: unable to open database file");
  // Set only after the failure, and told all the same.
  unkept->setFailureHandler(tell);
  EXPECT_EQ(unkept->run("SELECT 1 AS one")[0]["one"], 1);
  EXPECT_TRUE(std::filesystem::is_directory(folder / "folder"));
  RunLoop::main().run(0);
  EXPECT_EQ(told, 2);
}

TEST_F(DatabaseTest, showsWhatIsThereWhereNothingCanBeWritten) {
  const auto written = make<Database>(file);
  written->run("CREATE TABLE kept (value)");
  written->run("INSERT INTO kept VALUES (1)");
  written->close();
  // The folder stands where SQLite would put its log, so the file can't be set up for writing and
  // its rows are copied into memory.
  std::filesystem::create_directory(file + "-wal");  // as on a disk that can only be read
  const auto database = make<Database>(file);
  EXPECT_TRUE(database->change([&] { database->run("INSERT INTO kept VALUES (2)"); }));
  EXPECT_EQ(database->run("SELECT * FROM kept").size(), 2u);
  // A new object reads the file again: the second row was only in the memory of the other.
  EXPECT_EQ(make<Database>(file)->run("SELECT * FROM kept").size(), 1u);
}

TEST_F(DatabaseTest, waitsForAnotherThatIsAtWork) {
  const auto first = make<Database>(file);
  // In this mode the lock stays after a statement and is released only by close.
  first->run("PRAGMA locking_mode = EXCLUSIVE");
  first->run("CREATE TABLE kept (value)");
  std::thread end([&] {
    // 100 ms is well within the 2000 that opening waits.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    first->close();
  });
  const auto second = make<Database>(file);
  end.join();
  EXPECT_EQ(second->run("SELECT name FROM sqlite_master").size(), 1u);
}

TEST_F(DatabaseTest, standsInOneFileOnceItIsClosed) {
  const auto database = make<Database>(file);
  database->run("CREATE TABLE kept (value)");
  database->close();
  // Copies the file without any log beside it. The object still lives, so it is close alone that
  // has brought the table into the file.
  std::filesystem::copy_file(file, folder / "copy.db");
  EXPECT_EQ(make<Database>(folder / "copy.db")->run("SELECT name FROM sqlite_master").size(), 1u);
}

}
}
