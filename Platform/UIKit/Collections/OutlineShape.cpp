/*
 * Keeps an outline as a flat list of rows with levels, in which a row's branch is the row and all
 * deeper ones right after it. Adding and moving keep branches in one piece, so the levels alone
 * tell which row lies below which. Callers pass numbers of rows that exist.
 */
#include "Platform/UIKit/Collections/OutlineShape.h"

#include <algorithm>
#include <limits>
#include <numeric>

namespace CorvinaKit {

NSInteger OutlineShape::endOfBranch(NSInteger row) const {
  auto isOutside = [level = rows_[row].level](const Row& other) { return other.level <= level; };
  return std::find_if(rows_.begin() + row + 1, rows_.end(), isOutside) - rows_.begin();
}

NSInteger OutlineShape::append(NSInteger count, std::optional<NSInteger> parent) {
  auto at = parent ? endOfBranch(*parent) : NSInteger(rows_.size());
  rows_.insert(rows_.begin() + at, count, Row{.level = parent ? rows_[*parent].level + 1 : 0});
  return at;
}

void OutlineShape::remove(NSInteger row) {
  // The end has to be found before any level changes, since endOfBranch() reads the levels.
  for (auto below = row + 1, end = endOfBranch(row); below < end; below++) rows_[below].level--;
  rows_.erase(rows_.begin() + row);
}

bool OutlineShape::isParent(NSInteger row) const { return endOfBranch(row) > row + 1; }

OutlineShape::Order OutlineShape::order() const {
  Order order;
  std::vector<NSInteger> hidden;
  // The level of the closed row whose branch is being passed, or the maximum if there is none.
  // Hidden rows don't touch it, so an open row below a closed one can't show its children.
  auto closedLevel = std::numeric_limits<NSInteger>::max();
  for (std::size_t i = 0; i < rows_.size(); i++) {
    auto& row = rows_[i];
    bool isHidden = row.level > closedLevel;
    (isHidden ? hidden : order.rows).push_back(i);
    if (!isHidden) closedLevel = row.isExpanded ? std::numeric_limits<NSInteger>::max() : row.level;
  }
  order.shown = order.rows.size();
  order.rows.insert(order.rows.end(), hidden.begin(), hidden.end());
  order.places.resize(order.rows.size());
  for (std::size_t i = 0; i < order.rows.size(); i++) order.places[order.rows[i]] = i;
  return order;
}

std::vector<NSInteger> OutlineShape::move(NSInteger row, NSInteger to) {
  auto level = rows_[row].level, first = row, end = endOfBranch(row);
  while (first > 0 && rows_[first - 1].level >= level) first--;
  auto target = first;
  // Going down, the branch lands after the last sibling that begins at or before `to`; going up,
  // after the last one that begins before it. Without such a sibling it becomes the first child.
  for (auto sibling = first; sibling < NSInteger(rows_.size()) && rows_[sibling].level == level;
       sibling = endOfBranch(sibling))
    if (sibling != row && (to > row ? sibling <= to : sibling < to)) target = endOfBranch(sibling);
  std::vector<NSInteger> places(rows_.size());
  std::iota(places.begin(), places.end(), 0);
  auto rotate = [&](auto& list) {
    auto begin = list.begin();
    if (target >= end) {
      std::rotate(begin + row, begin + end, begin + target);
    } else {
      std::rotate(begin + target, begin + row, begin + end);
    }
  };
  rotate(rows_);
  // The same rotation over 0, 1, 2 and so on leaves in each place the number of the row that stood
  // there before.
  rotate(places);
  return places;
}

}
