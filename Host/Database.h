// An SQLite database that speaks JSON: a row is an object, and so are the values that a statement names, ":title".
// "COLLATE localized" sorts as the listener's language does; hasWords(searchableText(text), term) searches.
#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "Host/Names.h"
#include "Platform/Foundation/JSON.h"
#include "Platform/Foundation/Object.h"

struct sqlite3;
struct sqlite3_stmt;

namespace Host {

class Database : public Object {
 public:
  ~Database() override;
  // ":memory:" lasts as long as the object. So do changes to a file that can't be used; a damaged one is put aside
  // first.
  void init(const std::string& file = ":memory:");
  std::vector<JSON> run(const std::string& statement, const JSON& values = {});  // one that fails is logged: no rows
  bool change(const std::function<void()>& statements);  // keeps all that they do, or nothing
  void leaveFile();  // goes on without it, with what can be read there
  void close();  // in order: all of it stands in its one file then
  void setFailureHandler(Block handler);  // called once, on a later turn, when something can't be kept

 private:
  bool open(const std::string& file);
  int prepare(const std::string& file, const std::string& settings);
  void copyFrom(const std::string& file);
  void fail(const std::string& what);
  void tellFailure();

  std::string file_;
  sqlite3* database_ = nullptr;
  std::unordered_map<std::string, sqlite3_stmt*> statements_;  // read once
  bool isChanging_ = false, hasFailed_ = false;  // the second for the rest of a change
  bool hasLeftFile_ = false;
  Block failureHandler_;
};

}
