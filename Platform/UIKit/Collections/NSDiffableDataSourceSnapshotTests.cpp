/*
 * Tests snapshots by a fixed example and against a plain model, and outlines by appending, moving
 * and removing rows. A Show equals another by its id alone and shares its hash with many, so
 * finding one takes a real comparison, and the title tells which of two equal ones was kept.
 * PlainSnapshot goes through the same random steps as the real snapshots, and both must agree
 * after every round.
 */
#include "Platform/UIKit/Collections/NSDiffableDataSourceSnapshot.h"

#include <gmock/gmock.h>

#include <algorithm>
#include <optional>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "Platform/Foundation/Logger.h"

namespace CorvinaKit {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {
struct Show {  // what it is called doesn't tell it from others
  int id = 0;
  std::string title{};
  bool operator==(const Show& other) const { return id == other.id; }
};
}

}

template <> struct std::hash<CorvinaKit::Show> {
  std::size_t operator()(const CorvinaKit::Show& show) const { return show.id % 100; }  // a weak one, so that many meet
};

namespace CorvinaKit {

namespace {
TEST(SnapshotTest, keepsTheFirstOfDoubledIdentifiersAndFindsEveryPlace) {
  NSDiffableDataSourceSnapshot<std::string, Show> snapshot;
  snapshot.appendSections({"new", "all", "new"});
  std::vector<Show> shows(2000);
  for (int i = 0; i < 2000; i++) shows[i].id = i;
  // Without a section the items go to the last one, which is "all" since the second "new" was
  // dropped.
  snapshot.appendItems({shows.begin() + 500, shows.end()});
  snapshot.appendItems({shows.begin(), shows.begin() + 500}, "new");
  LogCapture log;
  snapshot.appendItems({{7, "again"}, {2000, "one more"}, {2000, "and again"}}, "all");
  snapshot.appendItems({{3000}}, "unknown");
  // One line each for the 7 that already stands in "new", for the second 2000 and for the unknown
  // section. The doubled "new" isn't among them, as the capture starts after it.
  EXPECT_THAT(log.lines(), SizeIs(3));

  EXPECT_THAT(snapshot.sectionIdentifiers(), ElementsAre("new", "all"));
  EXPECT_EQ(snapshot.itemIdentifiers("all").back().title, "one more");
  EXPECT_THAT(snapshot.itemIdentifiers("unknown"), IsEmpty());
  EXPECT_EQ(snapshot.itemIdentifiers().size(), 2001);
  for (auto& show : shows) {
    auto place = snapshot.place(show);
    ASSERT_TRUE(place);
    EXPECT_EQ(place->section, show.id < 500 ? 0 : 1);
    EXPECT_EQ(snapshot.item(*place).id, show.id);
  }
  EXPECT_FALSE(snapshot.place({3000}));
}

// What snapshots promise, without any shortcut.
struct PlainSnapshot {
  std::vector<std::pair<int, std::vector<Show>>> sections{};

  auto find(int section) {
    return std::ranges::find(sections, section, [](auto& each) { return each.first; });
  }
  std::optional<std::pair<NSInteger, NSInteger>> place(const Show& show) const {
    for (std::size_t section = 0; section < sections.size(); section++) {
      auto& items = sections[section].second;
      if (auto found = std::ranges::find(items, show); found != items.end())
        return std::pair<NSInteger, NSInteger>(section, found - items.begin());
    }
    return std::nullopt;
  }
  void appendSection(int section) {
    if (find(section) == sections.end()) sections.push_back({section, {}});
  }
  // place() runs again for each item, after the ones before it were added, so an identifier
  // doubled within the same list is dropped too.
  void appendItems(const std::vector<Show>& items, int toSection) {
    for (auto& item : items)
      if (find(toSection) != sections.end() && !place(item)) find(toSection)->second.push_back(item);
  }
};

TEST(SnapshotTest, agreesWithAPlainModelWhateverItShares) {
  using Snapshot = NSDiffableDataSourceSnapshot<int, Show>;
  // The seed is fixed, so a round that fails can be repeated.
  std::mt19937 random(3);
  auto below = [&](std::size_t limit) { return int(random() % limit); };
  int titles = 0;
  auto shows = [&](int count) {
    std::vector<Show> shows(count);
    // Every title is used once, while ids come from only 400 numbers and often meet. Comparing
    // titles therefore shows whether the first of two equal items was kept.
    for (auto& show : shows) show = {below(400), std::to_string(titles++)};
    return shows;
  };
  // A failed ASSERT only leaves this lambda; the check for failures at the end of each round is
  // what stops the test.
  auto check = [](const Snapshot& snapshot, const PlainSnapshot& plain) {
    ASSERT_EQ(snapshot.numberOfSections(), plain.sections.size());
    for (std::size_t i = 0; i < plain.sections.size(); i++) {
      auto& [section, items] = plain.sections[i];
      EXPECT_EQ(snapshot.sectionIdentifier(i), section);
      EXPECT_EQ(snapshot.indexOfSection(section), NSInteger(i));
      EXPECT_TRUE(std::ranges::equal(snapshot.itemIdentifiers(section), items, {}, &Show::title, &Show::title));
    }
    // Goes through all ids that can occur, so that those which were dropped or never added must be
    // missing from both.
    for (int id = 0; id < 400; id++) {
      auto place = snapshot.place({id});
      EXPECT_EQ(place ? std::optional(std::pair(place->section, place->item)) : std::nullopt, plain.place({id}));
    }
  };

  LogCapture log;
  // Each round changes a copy of one pair and writes it over a random one. Snapshots that came
  // from the same one thus live on side by side, and checking all five shows whether a change to
  // one reached another.
  std::vector<std::pair<Snapshot, PlainSnapshot>> copies(5);
  for (int round = 0; round < 2000; round++) {
    auto [snapshot, plain] = copies[below(copies.size())];
    auto section = below(30);
    // A third of the rounds append a section, two ninths append items, and the other four ninths
    // rebuild the snapshot from its groups.
    if (below(3) == 0) {
      snapshot.appendSections({section});
      plain.appendSection(section);
    } else if (below(3) == 0) {
      auto items = shows(below(10));
      snapshot.appendItems(items, section);
      plain.appendItems(items, section);
    } else {  // some groups change, some move, some leave, and some may be there twice
      auto groups = snapshot.groups();
      for (int i = below(3); i > 0 && !groups.empty(); i--) groups[below(groups.size())].edit().items = shows(below(6));
      if (below(3) == 0) groups.push_back({{section, shows(below(6))}});
      if (below(3) == 0 && !groups.empty()) groups.erase(groups.begin() + below(groups.size()));
      if (below(9) == 0 && !groups.empty()) groups.push_back(groups[below(groups.size())]);
      if (below(4) == 0) std::ranges::shuffle(groups, random);
      snapshot = snapshot.with(groups);
      plain = {};
      for (auto& group : groups) {
        // The first group of a section wins; a later one is left out with all its items, even
        // those that stand nowhere else.
        if (plain.find(group->section) != plain.sections.end()) continue;
        plain.appendSection(group->section);
        plain.appendItems(group->items, group->section);
      }
    }
    copies[below(copies.size())] = {snapshot, plain};
    for (auto& [copy, plainCopy] : copies) check(copy, plainCopy);
    if (testing::Test::HasFailure()) return;
  }
}

TEST(SnapshotTest, rowsOfAnOutlineStayBelowTheirParents) {
  NSDiffableDataSourceSectionSnapshot<std::string> outline;
  outline.append({"a", "b"});
  outline.append({"a1", "a2", "a3"}, "a");
  outline.append({"b1"}, "b");
  outline.append({"a2x"}, "a2");
  outline.append({"lost"}, "nobody");
  outline.append({"a1"}, "b");
  outline.expand({"a"});
  EXPECT_THAT(outline.items(), ElementsAre("a", "a1", "a2", "a2x", "a3", "b", "b1"));
  auto order = outline.shape().order();
  // Only "a" is open. Row 3 (a2x) lies below the closed a2 and row 6 (b1) below the closed "b", so
  // these two come after the five that are shown.
  EXPECT_THAT(order.rows, ElementsAre(0, 1, 2, 4, 5, 3, 6));
  EXPECT_EQ(order.shown, 5);

  outline.move(2, 6);  // not out of its parent
  EXPECT_THAT(outline.items(), ElementsAre("a", "a1", "a3", "a2", "a2x", "b", "b1"));
  // Row 0 is the parent itself, so a2 can only become its first child, and a2x comes along.
  outline.move(3, 0);
  EXPECT_THAT(outline.items(), ElementsAre("a", "a2", "a2x", "a1", "a3", "b", "b1"));
  outline.move(0, 5);
  EXPECT_THAT(outline.items(), ElementsAre("b", "b1", "a", "a2", "a2x", "a1", "a3"));

  outline.removeIf([](auto& item) { return item == "a2"; });
  outline.collapse({"a"});
  EXPECT_THAT(outline.items(), ElementsAre("b", "b1", "a", "a2x", "a1", "a3"));
  // a2x moved up a level when a2 went. With both "a" and "b" closed, only these two are shown.
  EXPECT_EQ(outline.shape().order().shown, 2);
}
}

}
