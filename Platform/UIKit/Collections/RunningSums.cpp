/*
 * A binary indexed tree: building takes linear time, while sums, changes and searches take
 * logarithmic steps.
 */
#include "Platform/UIKit/Collections/RunningSums.h"

#include <bit>
#include <utility>

namespace CorvinaKit {

RunningSums::RunningSums(std::vector<double> lengths) : lengths_(std::move(lengths)), sums_(lengths_) {
  for (std::size_t place = 1; place <= sums_.size(); place++) {
    auto next = place + (place & -place);
    if (next <= sums_.size()) sums_[next - 1] += sums_[place - 1];
  }
}

double RunningSums::before(std::size_t index) const {
  double sum = 0;
  // For index 6 this adds the stretches ending at places 6 and 4, of two and four lengths.
  for (auto place = index; place > 0; place -= place & -place) sum += sums_[place - 1];
  return sum;
}

void RunningSums::set(std::size_t index, double length) {
  auto change = length - std::exchange(lengths_[index], length);
  if (change == 0) return;
  for (auto place = index + 1; place <= sums_.size(); place += place & -place) sums_[place - 1] += change;
}

// Expects no negative lengths. With {10, 0, 5} and position 10 the descent ends at index 2, then
// steps back to the empty one at 1.
std::size_t RunningSums::firstEndingAfter(double position) const {
  std::size_t place = 0;
  double sum = 0;
  for (auto step = std::bit_floor(sums_.size()); step > 0; step /= 2) {
    if (place + step > sums_.size() || sum + sums_[place + step - 1] > position) continue;
    place += step;
    sum += sums_[place - 1];
  }
  while (place > 0 && lengths_[place - 1] == 0) place--;
  return place;
}

}
