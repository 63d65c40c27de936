// What stands in the shelves of the library's pages: questions to its database.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "Host/Names.h"
#include "Platform/Foundation/JSON.h"

namespace Host {

struct LibraryList {
  static constexpr int rowsOfAPage = 100;

  std::string page{}, shelf{};  // "*" is the uuid in the address, which a condition calls :of
  std::string table{}, condition{}, order{};  // the greatest first
  bool isAscending = false;
  int most = 0;  // 0: it goes on with the next page

  std::string conditionWith(const std::string& filter) const;  // such as "unplayed"; none: all
  std::string statement(const std::string& filter = {}) const;
  JSON values() const;  // that the statement asks for, for the first rows
};

std::span<const LibraryList> libraryLists();
const LibraryList* libraryListIn(const std::string& path, const std::string& shelf);
std::optional<std::string> uuidIn(const std::string& path, const std::string& page);  // none: it's another page

}
