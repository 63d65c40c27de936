/*
 * Tests the delegate on a test page with a window, a collection view and recording services. A
 * test shows shelves, then taps, scrolls or resizes, and checks what arrived at the action runner,
 * the impressions tracker, the presenter or the episode controller. Steps that finish later need
 * the run loop to turn before the check. The tests of menus use a fixture of their own, which
 * rebuilds the delegate around a recording episode controller. Index paths are written with the
 * item first and the section second.
 */
#include "CorvinaStoreUI/Shelves/ShelvesDelegate.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Two columns of this shelf fit into the page, and the rest comes into sight by scrolling
// sideways.
const ModernShelf::ItemPresentation sideways{.itemKind = ModernShelf::ItemKind::largeLockup,
                                             .orientation = ModernShelf::ItemPresentation::Orientation::horizontal};
const ModernShelf::ItemPresentation rows{.itemKind = ModernShelf::ItemKind::episode};

// Resets the shared system state before each test, so that one test doesn't see what another has
// left.
struct ShelvesDelegateTest : testing::Test {
  ShelvesDelegateTest() { resetSystem(); }
  // Returns the identifiers of the impressions since the last call and clears the tracker. Some
  // tests call it just to clear, and ignore the result.
  std::vector<std::string> newImpressions(const ShelvesTestPage& page) {
    std::vector<std::string> seen;
    for (const auto& impression : page.metrics->impressionsTracker()->impressions())
      seen.push_back(impression.id.element);
    page.metrics->impressionsTracker()->removeAllImpressions();
    return seen;
  }
};

TEST_F(ShelvesDelegateTest, asksForLargerArtworkInAWindowThatGrows) {
  std::vector<CGFloat> widths;
  auto shelf = testShelf("shelf", 1, sideways);
  // Stands in for loading and records the width that is asked for.
  as<LegacyLockup>(shelf.items[0])->setIcon(ArtworkModel{.fetchImage = [&](CGSize size, auto&&...) {
    widths.push_back(size.width);
  }});
  ShelvesTestPage page;
  // The first show asks at 380. At 390 the picture is still good enough, and at 460 it has been
  // outgrown, which makes two requests in all.
  for (const CGFloat width : {380, 390, 460}) {
    page.window->setFrame({0, 0, width, 844});
    page.show({shelf});
    // Gives the requests time to be made before the width changes again.
    RunLoop::main().run(0.1);
  }
  ASSERT_EQ(widths.size(), 2) << "a little more isn't worth it";
  // The window has grown by 460 / 380, about 1.21, and the picture has to keep up with it.
  EXPECT_GT(widths[1], 1.2 * widths[0]);
}

// Covers an item without an action, one with a plain action and a search action, which also has to
// learn its position.
TEST_F(ShelvesDelegateTest, aTapRunsTheActionOfItsItem) {
  const auto search = make<SearchAction>();
  const auto open = make<Action>();
  auto shelf = testShelf("shelf", 3, rows);
  shelf.items[1] = testLockup("open", open);
  // The action is itself the item here. It comes after the three items of the shelf and so has
  // index 3.
  shelf.items.push_back(search);
  ShelvesTestPage page;
  page.show({shelf});
  // Clears the runner first, so that the result belongs to this tap alone, and checks that the tap
  // leaves no selection behind.
  const auto tap = [&](int item) {
    page.controller->runner->actions.clear();
    page.view->tapItem(IndexPath(item, 0));
    EXPECT_THAT(page.view->indexPathsForSelectedItems(), IsEmpty());
    return page.controller->runner->actions;
  };
  EXPECT_THAT(tap(0), IsEmpty());
  EXPECT_THAT(tap(1), ElementsAre(open));
  EXPECT_THAT(tap(3), ElementsAre(search));
  EXPECT_EQ(search->position(), 3);
}

// One shelf is claimed by the extension and the other isn't, so a tap has to be told apart by its
// shelf.
TEST_F(ShelvesDelegateTest, whatTheMultipleSelectionClaimsStaysSelected) {
  const auto extension = make<MultiSelectableExtension<ModernShelf>>();
  std::vector<std::string> told;
  const auto name = [](const ModernShelf::Item& item) { return item->identifier(); };
  extension->claims = [](const auto&, const auto& shelf) { return shelf.identifier == "claimed"; };
  // Refuses the second item of the claimed shelf, which must then neither be selected nor
  // reported.
  extension->isSelectable = [=](const auto& item, const auto&) { return name(item) != "claimed 1"; };
  extension->didSelect = [&](const auto& item, const auto&, const auto& cell) {
    // The sign shows which callback ran: + for a selection that came with its cell, ? for one
    // without, and - for the end of a selection.
    told.push_back((cell ? "+" : "?") + name(item));
  };
  extension->didDeselect = [&](const auto& item, const auto&) { told.push_back("-" + name(item)); };

  ShelvesTestPage page;
  page.delegate->setMultiSelectableExtension(extension);
  // With single selection, a tap on another item would replace the selected one, and a second tap
  // on the same item wouldn't deselect it.
  page.view->setAllowsMultipleSelection(true);
  auto free = testShelf("free", 0, rows);
  free.items = {testLockup("open", make<Action>())};
  page.show({testShelf("claimed", 2, rows), free});
  // The first tap selects, the second is refused, and the third runs an action and leaves no
  // selection. That makes one selected path and one action.
  for (const auto& path : {IndexPath(0, 0), IndexPath(1, 0), IndexPath(0, 1)}) page.view->tapItem(path);
  EXPECT_THAT(page.view->indexPathsForSelectedItems(), ElementsAre(IndexPath(0, 0)));
  EXPECT_EQ(page.controller->runner->actions.size(), 1);
  // The second tap on a selected item ends its selection.
  page.view->tapItem(IndexPath(0, 0));
  EXPECT_THAT(told, ElementsAre("+claimed 0", "-claimed 0"));
}

// Shelves count under their own identifier, next to their items.
TEST_F(ShelvesDelegateTest, impressionsAreWhatCameIntoSight) {
  ShelvesTestPage page;
  page.show({testShelf("wide", 9, sideways), testShelf("list", 60, rows)});
  const auto first = newImpressions(page);
  EXPECT_THAT(first, testing::IsSupersetOf({"wide", "wide 0", "wide 1", "list", "list 0"}));
  EXPECT_THAT(first, testing::Not(testing::Contains("wide 2")));  // two columns fit

  const auto sight = page.view->bounds().height();
  // Two heights down, the first shelf and the start of the list are out of sight and mustn't be
  // counted again.
  page.scroll(2 * sight);
  const auto list = newImpressions(page);
  EXPECT_THAT(list, testing::Not(testing::Contains(testing::AnyOf("wide", "wide 0", "list 0"))));
  EXPECT_FALSE(list.empty());

  page.scroll(0);
  // Drops what going back to the top has brought, so that the next result holds just the sideways
  // scroll.
  newImpressions(page);
  // Puts item 2 at the left edge. With two columns, 2 and 3 are in sight; 0 and 1 have gone by,
  // and 4 hasn't come yet.
  page.view->scrollToItem(IndexPath(2, 0), UICollectionView::ScrollPosition::left, false);
  page.window->layoutIfNeeded();
  const auto sideways = newImpressions(page);
  EXPECT_THAT(sideways, testing::IsSupersetOf({"wide 2", "wide 3"}));
  EXPECT_THAT(sideways, testing::Not(testing::Contains(testing::AnyOf("wide 0", "wide 1", "wide 4"))));
}

TEST_F(ShelvesDelegateTest, impressionsEndWithTheirItem) {
  ShelvesTestPage page;
  auto shelf = testShelf("list", 4, rows);
  page.show({shelf});
  // Still held here, so its impression can't end merely because the item has been destroyed.
  const auto removed = shelf.items[1];
  shelf.items.erase(shelf.items.begin() + 1);
  page.show({shelf});
  page.collection->converter().reload(shelf.items[0], shelf);  // its new cell comes before the old one goes
  RunLoop::main().run(1);

  newImpressions(page);
  // Bounds this large take in everything that is still tracked, so an impression left behind by
  // the removed item would show up. The item whose cell was reloaded has to be there exactly once.
  page.metrics->impressionsCalculator()->setViewBounds({0, 0, 10000, 10000});
  EXPECT_THAT(newImpressions(page), UnorderedElementsAre("list", "list 0", "list 2", "list 3"));
}

TEST_F(ShelvesDelegateTest, anotherCalculatorHearsOfWhatIsDisplayedNext) {
  ShelvesTestPage page;
  page.show({testShelf("list", 60, rows)});
  // Uses the same tracker as the old calculator, so newImpressions sees what either of them
  // reports.
  const auto calculator = make<ImpressionsCalculator>(page.metrics->impressionsTracker());
  calculator->setVisible(true);
  page.metrics->setImpressionsCalculator(calculator);
  newImpressions(page);
  // The first scroll displays new cells, and with them the new calculator is taken up. The second
  // has to reach it through the scroll coordinator, which the check of the bounds shows.
  page.scroll(1000);
  page.scroll(1100);
  EXPECT_EQ(calculator->viewBounds(), page.view->bounds());
  EXPECT_THAT(newImpressions(page), testing::Contains("list"));
}

// An item whose actions have impressions of their own.
struct LockupWithActions : LegacyLockup {
  std::vector<Ref<Action>> actions{};
  std::vector<Ref<Action>> impressionableActions() const override { return actions; }
};

// An item with such actions is counted by them and not by its own identifier, which is why a and b
// alone are missing from the results.
TEST_F(ShelvesDelegateTest, theActionsOfAnItemCountInItsPlace) {
  ShelvesTestPage page;
  auto shelf = testShelf("list", 1, rows);
  const auto addItem = [&](const std::string& name) {
    const auto item = make<LockupWithActions>();
    // Has to differ from item to item, since a shelf drops an item whose identifier it already
    // has.
    item->setIdentifier(name);
    item->setImpressionMetrics(ImpressionMetrics{.id = {name}});
    for (const auto* action : {" plays", " opens"}) {
      item->actions.push_back(make<Action>());
      item->actions.back()->setImpressionMetrics(ImpressionMetrics{.id = {name + action}});
    }
    shelf.items.push_back(item);
    page.show({shelf});
  };
  addItem("a");
  EXPECT_THAT(newImpressions(page), UnorderedElementsAre("list", "list 0", "a plays", "a opens"));
  const auto calculator = make<ImpressionsCalculator>(page.metrics->impressionsTracker());
  calculator->setVisible(true);
  page.metrics->setImpressionsCalculator(calculator);
  // Just the cell of b is new, so the new calculator hears of b and the shelf, but not of the
  // cells that were displayed before.
  addItem("b");
  EXPECT_THAT(newImpressions(page), UnorderedElementsAre("list", "b plays", "b opens"));
}

// Has a next page without end, and counts how often it is asked. It is loading from the first
// request until a test sets asked back to 0, which makes it ready for another.
struct PaginatedPresenterOfLittle : ModernPagePresenter, PaginatedPresenter {
  int asked = 0;
  bool isLoadingNextPage() const override { return asked > 0; }
  bool hasNextPage() const override { return true; }
  void loadNextPage() override { asked++; }
};

TEST_F(ShelvesDelegateTest, aPageThatIsTooShortToScrollAsksForMore) {
  const auto presenter = make<PaginatedPresenterOfLittle>();
  ShelvesTestPage page(presenter);
  page.show({testShelf("list", 1, rows)});
  // Nothing has scrolled: showing the content was enough for one request.
  EXPECT_EQ(presenter->asked, 1);

  Device small{.size = {390, 100}};
  // At a height of 100 the two rows are meant to overflow, so that a scroll event at the top is no
  // reason to ask.
  page.turn(small);
  page.show({testShelf("list", 2, rows)});
  RunLoop::main().run(1);
  presenter->asked = 0;
  page.scroll(0);
  EXPECT_EQ(presenter->asked, 0);
  // Now the content just fits and can't be scrolled. No new cell appears, so the change of size
  // alone has to lead to the request.
  small.size.height = page.view->contentSize().height;  // with the same cells in sight
  page.turn(small);
  RunLoop::main().run(1);
  EXPECT_EQ(presenter->asked, 1);

  presenter->asked = 0;
  page.show({testShelf("list", 1, rows)});  // as when the rest has been deleted: there is no new cell
  RunLoop::main().run(1);
  EXPECT_EQ(presenter->asked, 1);
}

// A menu.

struct MenuController : RecordingEpisodeController {
  // The identifiers for which the latest menu was asked.
  std::vector<std::string> selected{};
  Ref<UIContextMenuConfiguration> contextMenuConfiguration(Model, std::vector<Model> models, const PresentationSource&,
                                                           const InteractionContext&, bool,
                                                           std::vector<Ref<UIAction>>) override {
    selected.clear();
    for (const auto& model : models) selected.push_back(as<ModernShelfItem>(model)->identifier());
    // The tests look just at whether there is a menu, so it needs no content.
    return make<UIContextMenuConfiguration>("", nullptr, nullptr);
  }
};

// The delegate takes its episode controller from the graph in init. The page's own delegate is
// therefore replaced by one made with a graph that has the recording controller, and the
// collection controller is made anew to go with it.
struct ShelvesDelegateMenuTest : ShelvesDelegateTest {
  ShelvesDelegateMenuTest() {
    const auto graph = page.graph->adding(Dependency::satisfying<EpisodeControllerProtocol>(episodes));
    page.delegate = make<ShelvesDelegate>(page.presenter, nullptr, page.metrics, graph);
    page.collection = make<CollectionController>(graph, page.provider, page.view, page.delegate);
    page.show({shelf});
  }
  // Asks the delegate directly, without a gesture, as the view would do before it asks for a
  // preview.
  ShelvesDelegate::Menu menu(const IndexPath& path) {
    return page.delegate->contextMenuConfigurationForItemAt(*page.view, path, {5, 5});
  }
  Ref<MenuController> episodes = make<MenuController>();
  ShelvesTestPage page;
  ModernShelf shelf = testShelf("list", 5, rows);
};

TEST_F(ShelvesDelegateMenuTest, isForTheSelectedItemsIfItsOwnIsAmongThem) {
  // Selected in the order 3, 1 but expected as 1, 3: the menu follows the order of the view's
  // index paths.
  for (const auto item : {3, 1}) page.view->selectItem(IndexPath(item, 0), false, {});
  EXPECT_TRUE(menu(IndexPath(1, 0)));
  EXPECT_THAT(episodes->selected, ElementsAre("list 1", "list 3"));
  EXPECT_TRUE(menu(IndexPath(2, 0)));
  EXPECT_THAT(episodes->selected, ElementsAre("list 2"));
  // The same item had a menu a moment ago, so it is the editing that rules it out.
  page.view->setEditing(true);
  EXPECT_FALSE(menu(IndexPath(1, 0)));
}

// The item is removed while its menu is open. The preview has to be null then, but the cell still
// has to leave its menu look.
TEST_F(ShelvesDelegateMenuTest, losesItsPreviewWithItsItem) {
  shelf = testShelf("cards", 5, {.itemKind = ModernShelf::ItemKind::editorialCard});
  page.show({shelf});
  const auto open = menu(IndexPath(1, 0));
  // Held for the whole test, so that the cell can be looked at after its item has gone, and so
  // that the delegate's weak reference still finds it.
  const auto cell = page.view->cellForItem(IndexPath(1, 0));
  const auto hasLine = [&] {  // not in a menu
    return std::ranges::none_of(cell->subviews(), [](const auto& view) { return view->alpha() == 0; });
  };
  EXPECT_TRUE(hasLine());
  const auto preview = page.delegate->previewForHighlightingContextMenu(*page.view, open);
  ASSERT_TRUE(preview);
  EXPECT_EQ(preview->view(), cell);
  EXPECT_FALSE(hasLine());
  // Another item moves up to index 1, so the path of the menu is valid but belongs to another
  // cell.
  shelf.items.erase(shelf.items.begin() + 1);
  page.show({shelf});
  EXPECT_FALSE(page.delegate->previewForDismissingContextMenu(*page.view, open));
  // The line is back although there was no preview, because the look is reset before the cell's
  // place is checked.
  EXPECT_TRUE(hasLine());
}

}
}
