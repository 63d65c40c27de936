/*
 * Checks the controller on a test page with a real collection view. Most tests show some shelves,
 * change them and then compare what the converter finds, which cells are still the same objects,
 * or when the completion runs. Identifiers carry the expectations: an item or shelf that keeps its
 * identifier must keep its cell or its place. Changes that animate end later, so those tests run
 * the main run loop before they look at the result.
 */
#include "CorvinaStoreUI/Pages/CollectionController.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelUI/Automation.h"
#include "CorvinaStoreUI/Shelves/ModernTitleHeaderView.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionViewDataSource.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using Presentation = ModernShelf::ItemPresentation;

const Presentation rows{.itemKind = ModernShelf::ItemKind::largeLockup};
const Presentation header{.itemKind = ModernShelf::ItemKind::roomUber};
const Presentation sideways{.itemKind = ModernShelf::ItemKind::brick,
                            .orientation = Presentation::Orientation::horizontal};

// The items are named after the shelf and counted from 0, so shelf("a", 2) holds "a 0" and "a 1".
ModernShelf shelf(const std::string& identifier, int items, const Presentation& presentation = rows) {
  return testShelf(identifier, items, presentation);
}

struct CollectionControllerTest : testing::Test {
  CollectionControllerTest() { resetSystem(); }

  // Flattens the page into one list: each shelf is followed by its items. The loops have no count
  // and end where the converter finds nothing, so they also rely on its answer for a place past
  // the end.
  static std::vector<std::string> shown(const ShelvesTestPage& page) {  // "shelf" and its items
    std::vector<std::string> names;
    const auto& converter = page.collection->converter();
    for (NSInteger section = 0; const auto shelf = converter.section(section); section++) {
      names.push_back(shelf->identifier);
      for (NSInteger item = 0; const auto found = converter.item(IndexPath(item, section)); item++)
        names.push_back(found->identifier());
    }
    return names;
  }
};

// Shelf a holds a 0 twice, and a second shelf a comes last. The first of each stays and the later
// one is dropped with a message. The empty shelf disappears without one, hence two lines and not
// three.
TEST_F(CollectionControllerTest, showsWhatHasAnIdentifierOfItsOwn) {
  ShelvesTestPage page;
  auto twice = shelf("a", 2);
  twice.items.push_back(testLockup("a 0"));
  const LogCapture log;
  page.show({twice, shelf("empty", 0), shelf("b", 1), shelf("a", 1)});
  EXPECT_THAT(shown(page), ElementsAre("a", "a 0", "a 1", "b", "b 0"));
  ASSERT_EQ(log.lines().size(), 2);
  EXPECT_EQ(log.lines()[0].publicMessage, "item (a-a 0) in section (a) is duplicated, dropping");
  EXPECT_EQ(log.lines()[1].publicMessage, "section (a) is duplicated, dropping");
}

// Joined by a hyphen, "tales" with "long-night" and "tales-long" with "night" both give
// "tales-long-night". The two items must still count as different.
TEST_F(CollectionControllerTest, tellsItemsOfTwoShelvesApart) {
  ShelvesTestPage page;
  auto tales = shelf("tales", 0), longTales = shelf("tales-long", 0);
  tales.items = {testLockup("long-night"), testLockup("short")};
  longTales.items = {testLockup("night"), testLockup("day")};
  page.show({tales, longTales});
  // Removes one of the pair. If the two were mixed up, "night" would go too or show the wrong
  // cell.
  tales.items.erase(tales.items.begin());
  page.show({tales, longTales});
  EXPECT_THAT(shown(page), ElementsAre("tales", "short", "tales-long", "night", "day"));
  // Compares the cells with the data, because the list of names alone wouldn't reveal a cell left
  // over from the other item.
  for (const auto& path : page.view->indexPathsForVisibleItems())
    EXPECT_EQ(automationSemantics(*page.view->cellForItem(path)).attributes.at(2).second,
              page.collection->converter().item(path)->identifier());
}

// Shelf and items keep their identifiers and only the kind changes. The old cell would have the
// wrong type, so another one must stand in its place.
TEST_F(CollectionControllerTest, anotherKindOfShelfHasOtherCells) {
  ShelvesTestPage page;
  auto changing = shelf("a", 2);
  page.show({changing});
  const auto before = page.view->cellForItem(IndexPath(0, 0));
  changing.itemPresentation.itemKind = ModernShelf::ItemKind::circleList;
  page.show({changing});
  EXPECT_NE(page.view->cellForItem(IndexPath(0, 0)), before);
}

// The shelves asked for differ from the shown ones in items and presentation, so only the
// identifier can lead to them.
TEST_F(CollectionControllerTest, findsShelvesByTheirIdentifiersAlone) {
  CollectionConverter converter;
  EXPECT_FALSE(converter.section(0));
  {
    ShelvesTestPage page;
    page.show({shelf("a", 1), shelf("b", 2)});
    converter = page.collection->converter();
    EXPECT_EQ(converter.index(shelf("b", 0, header)), 1);
    EXPECT_EQ(converter.sectionBefore(shelf("b", 0))->identifier, "a");
    EXPECT_FALSE(converter.sectionAfter(shelf("b", 0)));
    EXPECT_FALSE(converter.sectionBefore(shelf("a", 0)));
    EXPECT_FALSE(converter.sectionAfter(shelf("unknown", 0)));
    // An index path is written as item, section. Two shelves are shown, so section 2 is the first
    // one past the end.
    for (const auto& path : {IndexPath(), IndexPath(0, -1), IndexPath(0, 2)}) EXPECT_FALSE(converter.section(path));
    // Shelf a has one item and b has two, so item 1 of a and item 2 of b are both just past the
    // end.
    for (const auto& path : {IndexPath(1), IndexPath(2, 1), IndexPath(-1, 0)}) EXPECT_FALSE(converter.item(path));
  }
  // The page has gone with its scope, but this copy of the converter remains. It must then find
  // nothing, and reload() must do nothing.
  EXPECT_FALSE(converter.section(0));
  EXPECT_FALSE(converter.indexPath(shelf("a", 0)));
  converter.reload(testLockup("a 0"), shelf("a", 0));
}

TEST_F(CollectionControllerTest, changesOnlyWhatHasANewIdentifier) {
  ShelvesTestPage page;
  auto changing = shelf("a", 3);
  page.show({changing});
  const auto first = page.view->cellForItem(IndexPath(0, 0));
  int completions = 0;
  // Another object with the same identifier, which isn't a change. The cell stays, and the
  // completion has already run when apply() returns.
  changing.items[0] = testLockup("a 0");
  page.collection->apply({changing}, true, [&] { completions++; });
  EXPECT_EQ(completions, 1);
  EXPECT_EQ(page.view->cellForItem(IndexPath(0, 0)), first);

  // Asking for the reload by name does replace the cell, though the identifier is still the same.
  page.collection->converter().reload(changing.items[0], changing);
  page.window->layoutIfNeeded();
  EXPECT_NE(page.view->cellForItem(IndexPath(0, 0)), first);

  changing.items.erase(changing.items.begin());
  page.collection->apply({changing}, true, [&] { completions++; });
  // Removing an item animates, so the second completion needs time to arrive.
  RunLoop::main().run(1);
  EXPECT_EQ(completions, 2);
  EXPECT_THAT(shown(page), ElementsAre("a", "a 1", "a 2"));
}

// Shelves come and go above a long list that is scrolled to 1500, and the item in the middle of
// the screen must stay where it is, with and without animation.
TEST_F(CollectionControllerTest, whatIsReadStaysInPlaceWhileThePageChangesAboveIt) {
  for (const auto animated : {false, true}) {
    SCOPED_TRACE(animated);
    ShelvesTestPage page;
    const auto list = shelf("list", 40, {.itemKind = ModernShelf::ItemKind::episode});
    // First one shelf is added above the list, then another above that, and at last both go at
    // once.
    const std::vector<std::vector<ModernShelf>> changes{
        {shelf("wide", 9, sideways), list}, {shelf("new", 3), shelf("wide", 9, sideways), list}, {list}};
    page.show({list});
    page.scroll(1500);
    const auto read = [&] {
      const auto paths = page.view->indexPathsForVisibleItems();
      return page.collection->converter().item(paths.at(paths.size() / 2));
    }();
    // Measured in the window and not in the collection view, whose content offset is meant to
    // change. Empty if the item is no longer on screen.
    const auto place = [&]() -> std::optional<double> {
      for (const auto& path : page.view->indexPathsForVisibleItems())
        if (page.collection->converter().item(path) == read)
          return page.view->cellForItem(path)->convertTo(CGPoint(), nullptr).y;
      return std::nullopt;
    };
    const auto before = place().value();
    for (const auto& shelves : changes) {
      page.collection->apply(shelves, animated);
      // Ten looks at intervals of 0.05 seconds cover half a second, so a jump in the middle of an
      // animation is noticed too, not just a wrong end.
      for (int step = 0; step < 10; step++) {
        ASSERT_TRUE(place());
        EXPECT_NEAR(*place(), before, 1) << step;
        RunLoop::main().run(0.05);
      }
    }
  }
}

// Compares the shelves as objects. a and c only trade places and must remain the same objects,
// while b gets a header and d loses an item.
TEST_F(CollectionControllerTest, copiesOnlyShelvesThatAreNotTheSame) {
  ShelvesTestPage page;
  std::vector shelves{shelf("a", 2), shelf("b", 2), shelf("c", 2, sideways), shelf("d", 2)};
  page.show(shelves);
  const auto& converter = page.collection->converter();
  // Taken before the change. The converter is a reference and answers from the new state
  // afterwards.
  const auto a = converter.section(0), c = converter.section(2);
  shelves[1].header = Header{.title = "B"};
  shelves[3].items.pop_back();
  std::swap(shelves[0], shelves[2]);
  page.show(shelves);
  EXPECT_EQ(converter.section(2), a);
  EXPECT_EQ(converter.section(0), c);
  EXPECT_EQ(converter.section(1)->header, shelves[1].header);
  EXPECT_THAT(shown(page), ElementsAre("c", "c 0", "c 1", "b", "b 0", "b 1", "a", "a 0", "a 1", "d", "d 0"));
}

// The shelves keep their identifiers while their headers change, so the collection view has no
// reason of its own to ask for the headers again.
TEST_F(CollectionControllerTest, aHeaderInSightFollowsItsShelf) {
  ShelvesTestPage page;
  std::vector shelves{shelf("a", 2), shelf("b", 2)};
  shelves[1].header = Header{.title = "Shows"};
  page.show(shelves);
  const auto titles = [&] {
    // A sorted set, so the expected titles are in alphabetical order and say nothing about their
    // places on the page.
    std::set<std::string> titles;
    for (const auto& view : page.view->subviews())
      if (const auto header = as<ModernTitleHeaderView>(view); header && !header->isHidden())
        titles.insert(header->accessibilityTitleLabel()->text().value_or("-"));
    return titles;
  };
  EXPECT_THAT(titles(), ElementsAre("Shows"));
  // The subtitle needs room, so the page has to grow: the header must be measured again and not
  // just get a new text.
  shelves[1].header = Header{.title = "Shows", .subtitle = "2 new"};
  const auto height = page.view->contentSize().height;
  page.show(shelves);
  EXPECT_GT(page.view->contentSize().height, height);
  shelves[0].header = Header{.title = "Stations"};
  shelves[1].header->title = "All Shows";
  page.show(shelves);
  EXPECT_THAT(titles(), ElementsAre("All Shows", "Stations"));
  // Text and order change in one step, so each header has to find its shelf at the new place.
  shelves[0].header->title = "My Stations";
  std::swap(shelves[0], shelves[1]);
  page.show(shelves);
  EXPECT_THAT(titles(), ElementsAre("All Shows", "My Stations"));
}

// Applies two changes while the collection view is still at work. The second returns to what is
// shown, so it looks like no change at all, yet it must overrule the first that waits.
TEST_F(CollectionControllerTest, takesBackAChangeThatStillWaits) {
  struct Delegate : ShelvesDelegate {
    std::function<void()> onDisplay{};
    void willDisplay(UICollectionView& view, const Ref<UICollectionViewCell>& cell, const IndexPath& path) override {
      ShelvesDelegate::willDisplay(view, cell, path);
      // Cleared before it is called, because the changes that it makes may display further cells
      // and come back here.
      if (onDisplay) std::exchange(onDisplay, nullptr)();
    }
  };
  ShelvesTestPage page;
  const auto delegate = make<Delegate>(page.presenter, nullptr, page.metrics, page.graph);
  // Replaces the page's controller by one that has this delegate.
  page.collection = make<CollectionController>(page.graph, page.provider, page.view, delegate);
  const std::vector shelves{shelf("a", 2)};
  delegate->onDisplay = [&] {  // in the middle of the collection view's own work
    page.collection->apply({shelf("b", 1)}, false);
    page.collection->apply(shelves, false);
  };
  page.show(shelves);
  EXPECT_THAT(shown(page), ElementsAre("a", "a 0", "a 1"));
}

// On the Mac a page without a sideways section gets the clearfix shelf. An empty sideways shelf is
// dropped and so doesn't count, while one with an item makes the extra shelf needless.
TEST_F(CollectionControllerTest, theMacHasASectionThatScrollsSideways) {
  Device::mac().becomeCurrent();
  ShelvesTestPage page;
  page.show({});
  EXPECT_THAT(shown(page), ElementsAre("clearfix"));
  page.show({shelf("a", 1), shelf("empty", 0, sideways)});
  EXPECT_THAT(shown(page), ElementsAre("a", "a 0", "clearfix"));
  page.show({shelf("a", 1, sideways)});
  EXPECT_THAT(shown(page), ElementsAre("a", "a 0"));
}

// The table tells which changes may animate. A header that comes or changes its items must not,
// even if the caller asks for it; one that goes may.
TEST_F(CollectionControllerTest, headersUnderTheNavigationBarDontMove) {
  struct Case {
    std::string name;
    std::vector<ModernShelf> from, to;
    bool animates;
  };
  const auto list = shelf("list", 2), longer = shelf("list", 3);
  const auto top = shelf("top", 1, header), otherTop = shelf("top", 2, header);
  for (const auto& [name, from, to, animates] : {Case{"a longer list", {list}, {longer}, true},
                                                 {"a new header", {list}, {top, list}, false},
                                                 {"another item in the header", {top, list}, {otherTop, list}, false},
                                                 {"a header that goes", {top, list}, {list}, true}}) {
    SCOPED_TRACE(name);
    ShelvesTestPage page;
    page.show(from);
    auto isComplete = false;
    page.collection->apply(to, true, [&] { isComplete = true; });
    // The completion shows the difference: without animation it has run when apply() returns, with
    // animation it runs later.
    EXPECT_EQ(isComplete, !animates);
    RunLoop::main().run(1);
    EXPECT_TRUE(isComplete);
  }
}

TEST_F(CollectionControllerTest, aHeaderStandsAboveAllShelves) {
  ShelvesTestPage page;
  // Forces a layout first, since the collection view creates and removes the header only then.
  const auto shownHeader = [&](const std::string& kind) {
    page.window->layoutIfNeeded();
    const auto view = as<ModernTitleHeaderView>(page.view->supplementaryView(kind, IndexPath(0)));
    return view ? *view->accessibilityTitleLabel()->text() : "none";
  };
  page.show({shelf("a", 1)});
  page.collection->setInlineHeader({Header{.title = "Shows"}});
  EXPECT_EQ(shownHeader("CollectionControllerInlineHeader"), "Shows");
  // Same size, so the view that is already there has to take the new title.
  page.collection->setInlineHeader({Header{.title = "Channels"}});
  EXPECT_EQ(shownHeader("CollectionControllerInlineHeader"), "Channels");
  // The medium size has another element kind, so the large header must be gone and not stand
  // beside the new one.
  page.collection->setInlineHeader({Header{.title = "Episodes"}, false});
  EXPECT_EQ(shownHeader("CollectionControllerInlineHeader"), "none");
  EXPECT_EQ(shownHeader("CollectionControllerInlineMediumHeader"), "Episodes");
  page.collection->setInlineHeader({});
  EXPECT_EQ(shownHeader("CollectionControllerInlineMediumHeader"), "none");
}

TEST_F(CollectionControllerTest, thePresenterLearnsWhatIsMovedAndPicks) {
  std::vector<std::string> log;
  // Notes the shelf and its first item after the move, which is enough to see the new order.
  const auto noting = [&](const std::string& what) {
    return [&log, what](const ModernShelf& shelf, const std::vector<ModernShelf::Item>& items) {
      log.push_back(what + " " + shelf.identifier + ": " + items.at(0)->identifier());
    };
  };
  // Only "a 2" is refused, so one shelf shows both answers of canReorder.
  ReorderingExtension<ModernShelf> reordering{
      .canReorder = [](const auto& item, const ModernShelf&) { return item->identifier() != "a 2"; },
      .didReorder = noting("did"),
      .willReorder = noting("will")};
  const auto selection = make<MultiSelectableExtension<ModernShelf>>();
  ShelvesTestPage page;
  page.collection =
      make<CollectionController>(page.graph, page.provider, page.view, page.delegate, reordering, selection);
  page.show({shelf("a", 3)});
  const auto dataSource = page.view->dataSource();
  EXPECT_TRUE(dataSource->canMoveItemAt(IndexPath(0, 0)));
  EXPECT_FALSE(dataSource->canMoveItemAt(IndexPath(2, 0)));
  // Moves a 0 to place 1, so a 1 comes first. Both handlers see this final order, the one for
  // "will" before the one for "did".
  dataSource->moveItem(IndexPath(0, 0), IndexPath(1, 0));
  EXPECT_THAT(log, ElementsAre("will a: a 1", "did a: a 1"));

  // With a selection extension, several items can be selected only during editing.
  page.view->setEditing(true);
  selection->selectItem(IndexPath(1, 0));
  // The shelf has three items, so there is no cell for item 7. The call must leave the selection
  // as it is.
  selection->selectItem(IndexPath(7, 0));
  EXPECT_THAT(page.view->indexPathsForSelectedItems(), ElementsAre(IndexPath(1, 0)));
}

}
}
