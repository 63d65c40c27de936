/*
 * Compares SharedTable with a plain vector through random insertions and erasures. Several copies
 * are alive at once, and a changed one overwrites a random other, so a change that leaked through
 * a shared page would show up in a copy that should not have it.
 */
#include "Platform/UIKit/Collections/SharedTable.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <utility>
#include <vector>

namespace CorvinaKit {

namespace {

// A table and all that should be in it.
struct Checked {
  SharedTable<int> table{};
  std::vector<int> entries{};

  void check(std::size_t (&hash)(int), int highest) const {
    EXPECT_EQ(table.size(), entries.size());
    // The highest number is never inserted, so at least one search has to fail. -1 stands for
    // absent, as 0 is a real entry.
    for (int entry = 0; entry <= highest; entry++) {
      const auto* found = table.find(hash(entry), [&](int other) { return other == entry; });
      EXPECT_EQ(found ? *found : -1, std::ranges::count(entries, entry) ? entry : -1);
    }
  }
};

TEST(SharedTableTest, copiesKnowWhatIsInEachOfThem) {
  // Plain numbers, just seven different hashes, and hashes whose low 20 bits are zero. The second
  // leaves it to isRight to tell entries apart.
  std::size_t (*hashes[])(int) = {[](int entry) { return std::size_t(entry); },
                                  [](int entry) { return std::size_t(entry) % 7; },
                                  [](int entry) { return std::size_t(entry) << 20; }};
  for (const auto hash : hashes) {
    // A fixed seed makes each run repeat the same steps.
    std::mt19937 random(1);
    const auto below = [&](std::size_t limit) { return random() % limit; };
    constexpr int highest = 700;
    std::vector<Checked> copies(4);
    for (int round = 0; round < 120; round++) {
      auto changed = copies[below(copies.size())];
      auto& [table, entries] = changed;
      const bool grows = below(2);
      for (auto i = below(100); i > 0; i--) {
        const int entry = below(highest);
        const auto place = std::ranges::find(entries, entry);
        if (grows) {
          const bool isNew = table.insert(hash(entry), entry, [&](int other) { return other == entry; });
          EXPECT_EQ(isNew, place == entries.end());
          if (isNew) entries.push_back(entry);
        } else {
          // Often the entry is absent, and erasing must then change nothing.
          table.erase(hash(entry), entry);
          if (place != entries.end()) entries.erase(place);
        }
      }
      copies[below(copies.size())] = std::move(changed);
      for (const auto& copy : copies) copy.check(*hash, highest);
    }
  }
}

}

}
