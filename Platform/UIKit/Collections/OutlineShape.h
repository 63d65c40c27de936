// Which rows of a list lie below which, and which of them are open. Parents stand before their children.
#pragma once

#include <optional>
#include <vector>

#include "Platform/Foundation/NSRange.h"

namespace CorvinaKit {

class OutlineShape {
 public:
  struct Order {
    std::vector<NSInteger> rows{};  // those below open parents first, then the hidden ones
    std::vector<NSInteger> places{};  // of each row in that list
    NSInteger shown = 0;
  };

  NSInteger append(NSInteger count, std::optional<NSInteger> parent);  // answers where the new rows begin
  void remove(NSInteger row);  // its children take its place
  bool isParent(NSInteger row) const;
  bool isExpanded(NSInteger row) const { return rows_[row].isExpanded; }
  void setExpanded(NSInteger row, bool isExpanded) { rows_[row].isExpanded = isExpanded; }
  Order order() const;

  // Brings a row with all below it as near to another's place as its parent allows. Answers the old places.
  std::vector<NSInteger> move(NSInteger row, NSInteger to);

 private:
  struct Row {
    NSInteger level = 0;
    bool isExpanded = false;
  };
  NSInteger endOfBranch(NSInteger row) const;

  std::vector<Row> rows_{};
};

}
