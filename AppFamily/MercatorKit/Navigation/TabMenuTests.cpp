/*
 * Checks the menu that TabMenuProvider sends, and how tabs and items are found. Menus are compared
 * as text, with " |" between the groups and a star for an alternate glyph. Defaults, storage tip
 * and stations are changed in turn, and each step expects exactly the menus it causes.
 */
#include "AppFamily/MercatorKit/Navigation/TabMenu.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/NSUserDefaults.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;
using Kind = NavigationTab::Kind;

// Gives each test a fresh graph and a provider for the sidebar that keeps its order in the
// standard defaults.
struct TabMenuTest : testing::Test {
  TabMenuTest() {
    resetFamily();
    graph = testObjectGraph();
  }
  Ref<TabMenuProvider> provider() const {
    return make<TabMenuProvider>(graph, NSUserDefaults::standard(), *storageTip, InterfaceMode::sidebar);
  }
  Ref<BaseObjectGraph> graph;
  // Has a value from the start; without one the combined stream would hold back the first menu.
  Combine::Subject<bool> storageTip = make<Combine::CurrentValueSubject<bool>>(false);
};

TEST_F(TabMenuTest, hearsOfEveryChangeWithoutItsProvider) {
  std::vector<std::string> menus;
  // The provider is a temporary that nothing here holds after this statement, while the
  // subscription lives to the end of the test.
  const auto subscription = provider()->sections().sink([&](const std::vector<TabMenu::Section>& sections) {
    std::string menu;
    for (const auto& section : sections) {
      menu += menu.empty() ? "" : " |";
      // Hidden items are still in the section but left out of the text.
      for (const auto& item : section.items)
        if (item.isShown) menu += " " + item.tab.stringValue() + (item.usesAlternateGlyph ? "*" : "");
    }
    menus.push_back(menu);
  });
  // Having both charts and search expects a sidebar that isn't on a Mac.
  const std::string main = " listen browse charts search |", library = " recentlyUpdated shows channels bookmarks";
  // Takes the menus collected so far and empties the list, so each expectation sees only what came
  // since the last, and a menu too many fails it.
  const auto next = [&] { return std::exchange(menus, {}); };
  EXPECT_THAT(next(), ElementsAre(main + library + " downloadedEpisodes latestEpisodes |"));
  storageTip->send(true);
  EXPECT_THAT(next(), ElementsAre(main + library + " downloadedEpisodes* latestEpisodes |"));

  auto items = TabMenu::items(TabMenu::Group::library, InterfaceMode::sidebar);
  // Moves the last two to the front: downloaded, latest, recently updated, shows, channels,
  // bookmarks. Hence the indices 1 and 4 below.
  std::rotate(items.begin(), items.begin() + 4, items.end());
  items[1].isShown = items[4].isShown = false;  // latest episodes and channels
  provider()->save(items);
  EXPECT_THAT(next(), ElementsAre(main + " downloadedEpisodes* recentlyUpdated shows bookmarks |"));
  provider()->show(Kind::channels);
  // Channels return between shows and bookmarks, where they were saved, and the latest episodes
  // stay hidden.
  EXPECT_THAT(next(), ElementsAre(main + " downloadedEpisodes*" + library + " |"));
  // The defaults announce this change too, but the library items stay equal, so no menu may
  // follow.
  NSUserDefaults::standard()->set("something else", 1);
  EXPECT_TRUE(next().empty());

  const auto station = make<StationDetail>();
  station->setUuid("s");
  graph->inject<RecordingLibrary>()->stations()->send({station});
  EXPECT_THAT(next(), ElementsAre(main + " downloadedEpisodes*" + library + " | station"));
}

// Stored values of the wrong shape must leave the items in their usual order: a text, a list of
// useless entries, and an object in place of a list.
TEST_F(TabMenuTest, survivesWhatElseMayBeStored) {
  for (const JSON& stored :
       {JSON("text"), JSON::array({1, JSON::object(), {{"tab", "gone"}}}), JSON{{"tab", "shows"}}}) {
    NSUserDefaults::standard()->set("tabMenuLibraryItems", stored);
    std::vector<TabMenu::Section> menu;
    const auto subscription = provider()->sections().sink([&](const auto& sections) { menu = sections; });
    EXPECT_EQ(menu.at(1).items, TabMenu::items(TabMenu::Group::library, InterfaceMode::sidebar)) << stored;
  }
}

// Fails if two cases share a number, since the search would return the first of them.
TEST_F(TabMenuTest, eachTabIsFoundByItsNumberInTheBar) {
  for (const auto tab : allCases<Kind>())
    EXPECT_EQ(NavigationTab::fromIntValue(NavigationTab(tab).intValue()), NavigationTab(tab)) << caseName(tab);
}

TEST_F(TabMenuTest, findsTheItemOfATab) {
  EXPECT_FALSE(TabMenu::item(Kind::charts, InterfaceMode::tabBar));
  EXPECT_EQ(TabMenu::item(Kind::charts, InterfaceMode::sidebar)->accessibilityIdentifier(), "tab.charts");
  const auto station = make<StationDetail>();
  station->setUuid("s");
  EXPECT_EQ(TabMenu::item({Kind::station, station}, InterfaceMode::tabBar)->uniqueID(), "station.s");
  // Without a detail there is no station to make an item from, and the fixed lists have none.
  EXPECT_FALSE(TabMenu::item(Kind::station, InterfaceMode::tabBar));
}

}
}
