/*
 * Holds a path of indexes, with the section first and the item second. The accessors answer
 * NSNotFound for paths with fewer than two indexes, so a path of one index has neither section nor
 * item.
 */
#include "Platform/Foundation/IndexPath.h"

#include "Platform/Foundation/Describe.h"

namespace CorvinaKit {

IndexPath::IndexPath(NSInteger index) : indexes{index} {}
// Takes the item first but stores the section first: (7, 1) becomes [1, 7].
IndexPath::IndexPath(NSInteger item, NSInteger section) : indexes{section, item} {}

NSInteger IndexPath::count() const { return NSInteger(indexes.size()); }
NSInteger IndexPath::section() const { return count() < 2 ? NSNotFound : indexes[0]; }
NSInteger IndexPath::item() const { return count() < 2 ? NSNotFound : indexes[1]; }
NSInteger IndexPath::row() const { return item(); }

std::string IndexPath::description() const { return describe(indexes); }

}

std::size_t std::hash<CorvinaKit::IndexPath>::operator()(const CorvinaKit::IndexPath& path) const {
  std::size_t hash = 0;
  // Folds the indexes in one by one, starting from 0, which is also the hash of an empty path.
  for (auto index : path.indexes) hash = CorvinaKit::hashOf(hash, index);
  return hash;
}
