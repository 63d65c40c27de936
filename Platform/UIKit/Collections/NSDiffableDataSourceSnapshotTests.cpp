#include "Platform/UIKit/Collections/NSDiffableDataSourceSnapshot.h"

#include <gmock/gmock.h>

#include <numeric>

#include "Platform/Foundation/Logger.h"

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
template <> struct std::hash<Show> {
  std::size_t operator()(const Show& show) const { return show.id % 100; }  // a weak one, so that many meet
};

namespace {
TEST(SnapshotTest, KeepsTheFirstOfDoubledIdentifiersAndFindsEveryPlace) {
  NSDiffableDataSourceSnapshot<std::string, Show> snapshot;
  snapshot.appendSections({"new", "all", "new"});
  std::vector<Show> shows(2000);
  for (int i = 0; i < 2000; i++) shows[i].id = i;
  snapshot.appendItems({shows.begin() + 500, shows.end()});
  snapshot.appendItems({shows.begin(), shows.begin() + 500}, "new");
  LogCapture log;
  snapshot.appendItems({{7, "again"}, {2000, "one more"}, {2000, "and again"}}, "all");
  snapshot.appendItems({{3000}}, "unknown");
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

TEST(SnapshotTest, RowsOfAnOutlineStayBelowTheirParents) {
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
  EXPECT_THAT(order.rows, ElementsAre(0, 1, 2, 4, 5, 3, 6));
  EXPECT_EQ(order.shown, 5);

  outline.move(2, 6);  // not out of its parent
  EXPECT_THAT(outline.items(), ElementsAre("a", "a1", "a3", "a2", "a2x", "b", "b1"));
  outline.move(3, 0);
  EXPECT_THAT(outline.items(), ElementsAre("a", "a2", "a2x", "a1", "a3", "b", "b1"));
  outline.move(0, 5);
  EXPECT_THAT(outline.items(), ElementsAre("b", "b1", "a", "a2", "a2x", "a1", "a3"));

  outline.removeIf([](auto& item) { return item == "a2"; });
  outline.collapse({"a"});
  EXPECT_THAT(outline.items(), ElementsAre("b", "b1", "a", "a2x", "a1", "a3"));
  EXPECT_EQ(outline.shape().order().shown, 2);
}
}
