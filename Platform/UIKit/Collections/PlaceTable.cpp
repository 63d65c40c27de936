/*
 * Stores where identifiers stand in a table of hashes that grows by doubling; an insert takes the
 * next free slot and doesn't look for an equal entry.
 */
#include "Platform/UIKit/Collections/PlaceTable.h"

#include <algorithm>
#include <bit>
#include <utility>

// Hashes of numbers are often the numbers themselves; multiplying by the golden ratio spreads them.
std::size_t PlaceTable::start(std::size_t hash) const {
  constexpr std::uint32_t goldenRatio = 0x9e3779b9;
  // The top bits of the product choose the slot: with 16 slots the shift is 28, which leaves 4
  // bits, 0 to 15.
  return (std::uint32_t(hash) * goldenRatio) >> (32 - std::countr_zero(slots_.size()));
}

void PlaceTable::put(const Slot& slot) {
  auto i = start(slot.hash);
  while (slots_[i].isUsed()) i = next(i);
  slots_[i] = slot;
}

void PlaceTable::insert(std::size_t hash, Place place) {
  constexpr std::size_t least = 16;
  // Grows before more than half would be used, as with the ninth entry in 16 slots. The search in
  // find() ends at a free slot, so there must be one.
  if (2 * (used_ + 1) > slots_.size())
    for (auto& slot : std::exchange(slots_, std::vector<Slot>(std::max(least, 2 * slots_.size()))))
      if (slot.isUsed()) put(slot);
  put({std::uint32_t(hash), std::int32_t(place.section), std::int32_t(place.item)});
  used_++;
}
