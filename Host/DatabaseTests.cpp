#include "Host/Database.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/Logger.h"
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

  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("corvina-database-" + UUID::random().uuidString());
  const std::string file = folder / "library.db";
};

TEST_F(DatabaseTest, keepsValuesAsTheyAre) {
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
    std::ofstream(file, std::ios::trunc) << "This was a library once, and long enough to be one: "
                                         << std::string(4096, '.');
    make<Database>(file)->run("CREATE TABLE kept (value)");
    EXPECT_EQ(std::filesystem::file_size(folder / kept), 4148u);
  }
  const auto large = make<Database>(file);
  large->run("INSERT INTO kept VALUES (:text)", {{"text", std::string(1 << 20, 'x')}});
  large->run("PRAGMA wal_checkpoint(TRUNCATE)");
  std::filesystem::resize_file(file, 1 << 19);  // as after a full disk
  EXPECT_TRUE(make<Database>(file)->run("SELECT name FROM sqlite_master").empty());
  EXPECT_TRUE(std::filesystem::exists(folder / "library.db.damaged3"));
  EXPECT_EQ(log.lines().size(), 3u);

  std::filesystem::create_directory(folder / "folder");  // nothing is damaged, but nothing can be kept
  EXPECT_EQ(make<Database>(folder / "folder")->run("SELECT 1 AS one")[0]["one"], 1);
  EXPECT_TRUE(std::filesystem::is_directory(folder / "folder"));
}

}
}
