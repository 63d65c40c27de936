// A hash table whose copies share its pages: a copy with a few changes costs little, however long the table is. It
// keeps no keys; who searches tells the right entry from others with the same hash.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "Platform/Foundation/CopyOnWrite.h"

namespace CorvinaKit {

template <class Entry> class SharedTable {
 public:
  std::size_t size() const { return size_; }
  void reserve(std::size_t size) {
    auto count = pages_.size();
    while (size > count * entriesPerPage) count *= 4;
    if (count > pages_.size()) spread(count);
  }
  template <class IsRight>  // (const Entry&)
  const Entry* find(std::size_t hash, const IsRight& isRight) const {
    const auto key = keyOf(hash);
    const auto& page = *pages_[pageOf(key)];
    const auto& slot = page.places[page.search(key, isRight)];
    return slot.key ? &slot.entry : nullptr;
  }
  template <class IsRight>  // as in find
  bool insert(std::size_t hash, Entry entry, const IsRight& isRight) {  // false: there is one
    reserve(size_ + 1);
    const auto key = keyOf(hash);
    const bool isNew = pages_[pageOf(key)].edit().insert({key, std::move(entry)}, isRight);
    size_ += isNew;
    return isNew;
  }
  void erase(std::size_t hash, const Entry& entry) {
    const auto isRight = [&](const Entry& other) { return other == entry; };
    if (!find(hash, isRight)) return;
    const auto key = keyOf(hash);
    auto& page = pages_[pageOf(key)].edit();
    page.erase(page.search(key, isRight));
    size_--;
  }

 private:
  static constexpr std::size_t entriesPerPage = 128;
  struct Slot {
    std::uint32_t key = 0;  // 0: free
    Entry entry{};
  };
  struct Page {  // open addressing with linear probing
    std::vector<Slot> places;  // a power of two, at least half of them free
    std::size_t used = 0;
    explicit Page(std::size_t size = 2 * entriesPerPage) : places(size) {}

    std::size_t start(std::uint32_t key) const { return (key >> 1) & (places.size() - 1); }
    std::size_t distance(std::size_t from, std::size_t to) const { return (to - from) & (places.size() - 1); }
    std::size_t next(std::size_t slot) const { return (slot + 1) & (places.size() - 1); }
    template <class IsRight>
    std::size_t search(std::uint32_t key, const IsRight& isRight) const {  // ends at a free one
      auto i = start(key);
      while (places[i].key && !(places[i].key == key && isRight(places[i].entry))) i = next(i);
      return i;
    }
    template <class IsRight> bool insert(Slot slot, const IsRight& isRight) {
      auto& place = places[search(slot.key, isRight)];
      if (place.key) return false;
      place = std::move(slot);
      if (2 * ++used > places.size()) {
        Page larger(2 * places.size());
        for (auto& old : places)
          if (old.key) larger.add(std::move(old));
        *this = std::move(larger);
      }
      return true;
    }
    void add(Slot slot) {
      insert(std::move(slot), [](const Entry&) { return false; });
    }
    void erase(std::size_t gap) {
      for (auto i = next(gap); places[i].key; i = next(i)) {
        if (distance(start(places[i].key), i) < distance(gap, i)) continue;  // a search still reaches it
        places[gap] = std::move(places[i]);
        gap = i;
      }
      places[gap] = {};
      used--;
    }
  };

  // Hashes of numbers are often the numbers themselves; multiplying by the golden ratio spreads them.
  static std::uint32_t keyOf(std::size_t hash) {
    constexpr std::uint64_t goldenRatio = 0x9e3779b97f4a7c15;
    return std::uint32_t(hash * goldenRatio >> 32) | 1;
  }
  std::size_t pageOf(std::uint32_t key) const { return std::uint64_t(key) * pages_.size() >> 32; }
  void spread(std::size_t count) {
    const auto old = std::exchange(pages_, std::vector<CopyOnWrite<Page>>(count));
    for (const auto& page : old)
      for (const auto& slot : page->places)
        if (slot.key) pages_[pageOf(slot.key)].edit().add(slot);
  }

  std::vector<CopyOnWrite<Page>> pages_ = std::vector<CopyOnWrite<Page>>(1);
  std::size_t size_ = 0;
};

}
