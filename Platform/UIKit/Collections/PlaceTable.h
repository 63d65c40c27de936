// Finds the places of identifiers by their hashes, without keeping the identifiers a second time.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "Platform/Foundation/NSRange.h"

class PlaceTable {  // open addressing with linear probing
 public:
  struct Place {
    NSInteger section = 0, item = 0;
  };
  template <class IsThere>  // (Place): whether the identifier that is looked for stands there
  std::optional<Place> find(std::size_t hash, const IsThere& isThere) const {
    if (slots_.empty()) return std::nullopt;
    for (auto i = start(hash); slots_[i].isUsed(); i = next(i)) {
      auto& slot = slots_[i];
      if (slot.hash == std::uint32_t(hash) && isThere(Place{slot.section, slot.item}))
        return Place{slot.section, slot.item};
    }
    return std::nullopt;
  }
  void insert(std::size_t hash, Place place);

 private:
  struct Slot {
    std::uint32_t hash = 0;
    std::int32_t section = -1, item = 0;
    bool isUsed() const { return section >= 0; }
  };
  std::size_t start(std::size_t hash) const;
  std::size_t next(std::size_t slot) const { return (slot + 1) & (slots_.size() - 1); }
  void put(const Slot& slot);

  std::vector<Slot> slots_{};  // a power of two, at least half of them free
  std::size_t used_ = 0;
};
