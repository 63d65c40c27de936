// Lengths in a row, such as the heights of sections: where each begins, and which one lies at a position, stay cheap
// while lengths change. Each entry of the tree holds the sum of a stretch whose size is the lowest bit of its place.
#pragma once

#include <cstddef>
#include <vector>

namespace CorvinaKit {

class RunningSums {
 public:
  RunningSums() = default;
  explicit RunningSums(std::vector<double> lengths);
  std::size_t size() const { return lengths_.size(); }
  double length(std::size_t index) const { return lengths_[index]; }
  double before(std::size_t index) const;  // the sum of all lengths before it
  double total() const { return before(size()); }
  void set(std::size_t index, double length);
  std::size_t firstEndingAfter(double position) const;  // or there, if that has no length; the size if none does

 private:
  std::vector<double> lengths_{}, sums_{};
};

}
