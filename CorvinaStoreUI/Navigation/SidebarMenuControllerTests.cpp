/*
 * Runs a whole test app on simulated devices, drives the sidebar with pointer and key input and
 * reads back its visible rows, its selection and the page. start() builds an app with two
 * stations; a test may call it again for another device, which then finds the settings saved
 * before, as the system is reset once per test. Library calls are recorded, and the tests send the
 * station lists themselves. The main run loop has to run before results are read, since the
 * sidebar applies a menu after a short delay.
 */
#include "CorvinaStoreUI/Navigation/SidebarMenuController.h"

#include <gmock/gmock.h>

#include <algorithm>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Primitives/UserDefaults.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/Timer.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Collections/UIListContentConfiguration.h"
#include "Platform/UIKit/Controllers/UIAlertController.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UITabBarItem.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/MenuPresenter.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using Tab = NavigationTab::Kind;

Ref<StationDetail> station(const std::string& uuid, const std::string& title, int episodes = 0) {
  const auto station = make<StationDetail>();
  station->setUuid(uuid);
  station->setTitle(title);
  station->setEpisodeCount(episodes);
  return station;
}

// Gives the recorded station action three children, so that a station's menu has entries to draw.
// All three open the same page, as just their titles matter for the look.
struct EpisodesWithMenus : RecordingEpisodeController {
  Ref<Action> stationAction(Ref<StationDetail> station) override {
    const auto action = RecordingEpisodeController::stationAction(station);
    std::vector<Ref<Action>> children;
    for (const auto* title : {"Play", "Station Settings", "Delete Station"}) {
      children.push_back(make<FlowAction>(FlowPage::stationSettings, station));
      children.back()->setTitle(title);
    }
    action->setMenuChildren(children);
    return action;
  }
};

std::string titleOf(const UICollectionViewCell& cell) {
  const auto content = cell.contentConfiguration();
  const auto list = content ? content->as<UIListContentConfiguration>() : std::nullopt;
  return list ? list->text.value_or("") : "";
}

struct SidebarMenuControllerTest : testing::Test {
  SidebarMenuControllerTest() { resetSystem(); }

  void start(const Device& device) {
    app = make<TestApp>(device);
    library = app->graph()->inject<RecordingLibrary>();
    setStations({station("1", "Morning", 3), station("2", "Evening")});
  }
  // Running for a second is far more than the 0.01 s by which the sidebar delays a new menu, so
  // the rows are in place when this returns.
  void setStations(std::vector<Ref<StationDetail>> stations) {
    library->stations()->send(std::move(stations));
    RunLoop::main().run(1);
  }
  Ref<UICollectionView> list() const { return app->sidebar()->collectionView(); }
  Ref<UICollectionViewCell> row(const std::string& title) const {
    for (const auto& cell : list()->visibleCells())
      if (titleOf(*cell) == title) return cell;
    // Reports the failure but still returns a cell, so that callers can dereference the result and
    // the test goes on.
    ADD_FAILURE() << "There is no row " << title;
    return make<UICollectionViewCell>();
  }
  // Includes the group's heading, so element 0 is the heading and element 1 the first row below
  // it. Section 1 is the library and section 2 the stations; rows that aren't visible are left
  // out.
  std::vector<std::string> titles(int section, bool onlySelected = false) const {
    std::vector<std::string> titles;
    for (const auto& path : list()->indexPathsForVisibleItems())
      if (const auto cell = list()->cellForItem(path);
          path.section() == section && (cell->isSelected() || !onlySelected))
        titles.push_back(titleOf(*cell));
    return titles;
  }
  std::vector<std::string> selected() const {
    std::vector<std::string> titles;
    for (const auto& path : list()->indexPathsForSelectedItems()) titles.push_back(titleOf(*list()->cellForItem(path)));
    return titles;
  }
  void tap(const std::string& title) {
    InputDispatcher::shared().tap(row(title).get());
    RunLoop::main().run(2);
  }
  void tapEdit() {
    InputDispatcher::shared().tap(app->sidebar()->editButtonItem()->view().get());
    RunLoop::main().run(1);
  }
  void toggleGroup(const std::string& title) {  // by its arrow
    const auto header = row(title);
    InputDispatcher::shared().tap(header.get(), CGPoint{header->bounds().width() - 20, header->bounds().midY()});
    RunLoop::main().run(1);
  }
  // The x chooses where the row is gripped: near the right edge for the handle shown while
  // editing, or further left on the Mac, where the row itself is dragged.
  void drag(const std::string& title, const std::string& to, CGFloat x) {
    const auto from = row(title), target = row(to);
    const auto end = target->convertTo(CGPoint{x, target->bounds().midY() + 4}, list().get());
    InputDispatcher::shared().drag(list().get(), from->convertTo(CGPoint{x, from->bounds().midY()}, list().get()), end);
    RunLoop::main().run(1);
  }
  static void pressSecondary(const Ref<UIView>& view, CGPoint at) {
    const auto point = view->convertTo(at, nullptr);
    InputDispatcher::shared().pressed(point, PointerButton::secondary);
    InputDispatcher::shared().released(point);
  }
  std::optional<NavigationTab> tabOfPage() const {
    const auto page = as<NavigationTabIdentifiable>(app->page());
    return page ? page->navigationTabIdentifier() : std::nullopt;
  }

  Ref<TestApp> app;
  Ref<RecordingLibrary> library;
};

TEST_F(SidebarMenuControllerTest, aTapShowsTheTabAndLinksMoveTheSelection) {
  start(Device::tablet());
  EXPECT_THAT(selected(), ElementsAre("Listen Now"));
  tap("Shows");
  EXPECT_EQ(tabOfPage(), Tab::shows);
  EXPECT_THAT(selected(), ElementsAre("Shows"));

  // A page on top of Shows makes the stack two deep, and tapping the row that is already selected
  // goes back to its first page.
  app->run(make<FlowAction>(FlowPage::channels));
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
  tap("Shows");
  EXPECT_EQ(app->stack()->viewControllers().size(), 1u);

  app->run(make<TabChangeAction>(Tab::search));
  EXPECT_THAT(selected(), ElementsAre("Search"));
  app->run(make<TabChangeAction>(Tab::topCharts));  // it has no row
  // A new menu makes the sidebar look for the row of the shown tab again. Top charts have none, so
  // nothing may be selected.
  setStations({});
  EXPECT_THAT(selected(), IsEmpty());
}

TEST_F(SidebarMenuControllerTest, showsWhatTheListenerChoseInHisOrder) {
  start(Device::tablet());
  tap("Channels");
  tapEdit();
  EXPECT_EQ(selected().size(), 6u);  // shown ones are checked
  // Two of the six checks are taken away here. Listen Now lies outside the library and New Station
  // is an action, so neither reacts while editing, and 6 - 2 = 4 checks remain.
  tap("Channels");
  tap("Saved");
  tap("Listen Now");  // always there
  tap("New Station");
  EXPECT_FALSE(app->splitView()->presentedViewController());
  drag("Shows", "Recently Updated", list()->bounds().width() - 45);
  EXPECT_EQ(titles(1)[1], "Shows");
  setStations({station("1", "Morning")});  // comes in the middle
  // At this width the app uses its tab bar. Coming back must find the unsaved edit as it was, with
  // its order and its four checks.
  app->resize(400);
  app->resize(Device::tablet().size.width);
  EXPECT_EQ(selected().size(), 4u);
  EXPECT_EQ(titles(1)[1], "Shows");

  tapEdit();
  EXPECT_THAT(titles(1), ElementsAre("Library", "Shows", "Recently Updated", "Downloaded", "Latest Episodes"));
  EXPECT_EQ(tabOfPage(), Tab::shows);  // channels aren't there any more
  EXPECT_THAT(selected(), ElementsAre("Shows"));

  // Hidden items return as unchecked rows: the heading and six items make seven titles, with four
  // checks.
  tapEdit();
  EXPECT_EQ(titles(1).size(), 7u);
  EXPECT_EQ(selected().size(), 4u);
  tapEdit();
  EXPECT_THAT(selected(), ElementsAre("Shows"));
}

TEST_F(SidebarMenuControllerTest, aClosedGroupStaysClosed) {
  start(Device::tablet());
  tap("Shows");
  toggleGroup("Library");
  // A new station rebuilds the library group as well, and that must not open it.
  setStations({station("3", "Noon")});
  EXPECT_THAT(titles(1), ElementsAre("Library"));
  // Saved has no row while its group is closed, so it can be selected only once the group opens
  // and the row is displayed.
  app->run(make<TabChangeAction>(Tab::bookmarks));
  toggleGroup("Library");
  EXPECT_THAT(selected(), ElementsAre("Saved"));
  toggleGroup("Library");
  tapEdit();  // the listener couldn't open it now
  EXPECT_EQ(selected().size(), 6u);
}

TEST_F(SidebarMenuControllerTest, stationsAreMadeChangedAndDeleted) {
  start(Device::tablet());
  // The identifier is the same but title and count are new: the row has to be drawn anew, though
  // it stands for the same station.
  setStations({station("1", "Early", 4), station("2", "Evening")});  // renamed
  EXPECT_THAT(titles(2), ElementsAre("Stations", "Early", "Evening", "New Station"));
  EXPECT_EQ(as<UICollectionViewListCell>(row("Early"))->accessories().back().text, "4");

  tap("New Station");
  EXPECT_THAT(selected(), ElementsAre("Listen Now"));
  auto alert = as<UIAlertController>(app->splitView()->presentedViewController());
  ASSERT_TRUE(alert);
  alert->tap(*alert->actions().back());
  RunLoop::main().run(2);
  EXPECT_EQ(tabOfPage(), Tab::listen);

  tap("New Station");
  alert = as<UIAlertController>(app->splitView()->presentedViewController());
  ASSERT_TRUE(alert);
  EXPECT_FALSE(alert->actions().front()->isEnabled()) << "it has no name yet";
  InputDispatcher::shared().type("Noon");
  alert->tap(*alert->actions().front());
  RunLoop::main().run(2);
  EXPECT_THAT(library->calls(), Contains("createStation(Noon)"));
  // The app went to the new station before the list contained it; its row is selected when it
  // arrives.
  setStations({station("1", "Early"), station("2", "Evening"), station("Noon", "Noon")});
  EXPECT_THAT(selected(), ElementsAre("Noon"));
  const auto settings = as<FlowNavigationController>(app->splitView()->presentedViewController());
  ASSERT_TRUE(settings);
  EXPECT_EQ(settings->topViewController()->title(), "station settings Noon");
  settings->dismiss(false);

  const auto evening = row("Evening");
  // Swiping 160 points to the left uncovers the delete button. The row has moved along, so a point
  // 30 past its right edge lies on the button.
  InputDispatcher::shared().drag(evening.get(), {200, 20}, {40, 20});
  RunLoop::main().run(1);
  InputDispatcher::shared().tap(list().get(),
                                evening->convertTo(CGPoint{evening->bounds().width() + 30, 20}, list().get()));
  RunLoop::main().run(1);
  EXPECT_EQ(library->calls().back(), "deleteStation(2)");

  // What counts here is that Noon, whose page is shown, is missing; station 2 may still be in the
  // list.
  setStations({station("1", "Early"), station("2", "Evening")});  // without the one on screen
  EXPECT_THAT(selected(), ElementsAre("Listen Now"));
  EXPECT_EQ(tabOfPage(), Tab::listen);
  setStations({station("1", "Early"), station("2", "Evening"), station("Noon", "Noon")});

  tapEdit();
  drag("Noon", "Early", list()->bounds().width() - 25);
  EXPECT_EQ(library->calls().back(), "reorderStations([Noon, 1, 2])");
  drag("Noon", "New Station", list()->bounds().width() - 25);
  EXPECT_EQ(titles(2).back(), "New Station");
}

TEST_F(SidebarMenuControllerTest, aStationNamedInAWindowThatBecameNarrowLeadsToTheLibrary) {
  // Both ways to close the alert are tried, making the station and giving it up. Either way the
  // tab bar must end at the library, although tab 0 is picked in the meantime.
  for (const bool isMade : {true, false}) {
    start(Device::tablet());
    tap("Shows");
    tap("New Station");
    InputDispatcher::shared().type("Noon");
    app->resize(400);
    const auto alert = as<UIAlertController>(app->splitView()->presentedViewController());
    ASSERT_TRUE(alert);
    app->tabBar()->setSelectedIndex(0);
    alert->tap(isMade ? *alert->actions().front() : *alert->actions().back());
    RunLoop::main().run(2);
    EXPECT_EQ(app->stack()->tabBarItem()->tag(), NavigationTab(Tab::library).intValue());
    EXPECT_EQ(app->splitView()->presentedViewController() != nullptr, isMade) << "its settings";
  }
}

// What the listener is busy with goes away, and the width changes on top of it.
TEST_F(SidebarMenuControllerTest, rowsMayGoWhileTheyAreUsed) {
  auto& input = InputDispatcher::shared();
  // Four states are entered and left open: a swiped row, a menu, an alert and a drag. Each one
  // starts from a new app.
  const std::vector<std::function<void()>> uses = {
      [&] {
        input.drag(row("Evening").get(), {200, 20}, {40, 20});
      },  // its delete button shows
      [&] {
        pressSecondary(row("Morning"), {40, 10});
      },
      [&] { tap("New Station"); },
      [&] {
        tapEdit();
        // Taken after editing began, when the handle is there, 25 points from the right edge. The
        // drag isn't released here; that comes after the rows are gone.
        const auto handle = row("Evening")->convertTo(CGPoint{row("Evening")->bounds().width() - 25, 20}, nullptr);
        input.pressed(handle);
        input.pointerMoved({handle.x, handle.y - 30});
        input.pointerMoved({handle.x, handle.y - 60});
      }};
  for (const auto& use : uses) {
    start(Device::tablet());
    use();
    setStations({});
    app->resize(400);
    input.released({100, 100});
    app->resize(Device::tablet().size.width);
    app->sidebar()->setEditing(false, true);
    RunLoop::main().run(1);
    EXPECT_THAT(titles(2), ElementsAre("Stations", "New Station"));
    EXPECT_THAT(selected(), ElementsAre("Listen Now"));
  }
}

TEST_F(SidebarMenuControllerTest, theMacSearchesAtTheTop) {
  auto low = Device::mac();
  // In a window just 400 high, a sidebar that took Page Down could scroll its search field away.
  low.size = {800, 400};
  start(low);
  const auto search = app->searchSuggestions();
  EXPECT_EQ(search->storeDataProvider(), app->graph()->inject<StoreDataProvider>());
  app->splitView()->makeSearchFieldFirstResponder();
  EXPECT_TRUE(search->field()->isFirstResponder());
  InputDispatcher::shared().keyPressed({Key::pageDown});
  RunLoop::main().run(1);
  EXPECT_TRUE(search->field()->isFirstResponder()) << "the page scrolls, not the sidebar";
  const auto ended = search->ended();
  InputDispatcher::shared().type("his");
  setStations({});  // doesn't disturb who types
  EXPECT_THAT(titles(2), IsEmpty());
  EXPECT_EQ(search->ended(), ended);

  // Acts as if a suggestion was chosen. The search page has no row on the Mac, so no row stays
  // selected, and going there doesn't end the search.
  search->delegate()->handleSuggestionAction(make<TabChangeAction>(Tab::search));
  RunLoop::main().run(2);
  EXPECT_EQ(tabOfPage(), Tab::search);
  EXPECT_THAT(selected(), IsEmpty());
  // A session that ends and the same account signing in again are no departure. Signing out is
  // one, and it ends the search once.
  ACAccountStore::setActiveAccount("ida");
  ACAccountStore::sessionDidEnd();
  ACAccountStore::setActiveAccount("ida");
  EXPECT_EQ(search->ended(), ended);
  ACAccountStore::setActiveAccount(std::nullopt);
  EXPECT_EQ(search->ended(), ended + 1) << "nobody reads what ida has searched for";
  tap("Browse");
  EXPECT_GT(search->ended(), ended + 1);
}

TEST_F(SidebarMenuControllerTest, onTheMacAGroupShowsItsArrowUnderThePointer) {
  start(Device::mac());
  // Finds the arrow as the control among the heading's subviews, or nothing while there is none.
  // Its label tells whether it would open or close the group.
  const auto arrow = [&]() -> std::optional<std::string> {
    for (const auto& view : row("Library")->subviews())
      if (as<UIControl>(view)) return view->accessibilityLabel();
    return std::nullopt;
  };
  const auto point = [&](const Ref<UIView>& at, CGFloat x) {
    InputDispatcher::shared().pointerMoved(at->convertTo(CGPoint{x, at->bounds().midY()}, nullptr));
    RunLoop::main().run(0.5);
  };
  EXPECT_FALSE(arrow());
  point(row("Library"), 20);
  EXPECT_EQ(arrow(), "Collapse");
  point(row("Channels"), 20);
  EXPECT_FALSE(arrow());
  toggleGroup("Library");
  point(row("Browse"), 20);
  EXPECT_EQ(arrow(), "Expand") << "a closed group would be lost without";
}

TEST_F(SidebarMenuControllerTest, onTheMacArrowsThatComeBackToARowLeaveItsPageAsItIs) {
  start(Device::mac());
  tap("Latest Episodes");
  // The second page shows whether a key chooses the tab anew: that would leave just one page.
  app->run(make<FlowAction>(FlowPage::channels));
  const auto pagesAfter = [&](Key key) {
    InputDispatcher::shared().keyPressed({key});
    RunLoop::main().run(1);
    return app->stack()->viewControllers().size();
  };
  // Down goes from the last library row to the Stations heading, which takes the focus but not the
  // selection. Up returns to the row, which is still selected, so both pages stay. One more up
  // chooses Downloaded, with its single page.
  EXPECT_EQ(pagesAfter(Key::down), 2u) << "at a heading";
  EXPECT_EQ(pagesAfter(Key::up), 2u);
  EXPECT_EQ(pagesAfter(Key::up), 1u);
  EXPECT_THAT(selected(), ElementsAre("Downloaded"));
}

TEST_F(SidebarMenuControllerTest, onTheMacAHeldArrowEndsAtTheLastRow) {
  start(Device::mac());
  tap("Browse");
  // Thirty presses run past the last row. Those that arrive there still have to count as handled,
  // or they would go on to the page.
  for (int i = 0; i < 30; ++i)
    EXPECT_TRUE(InputDispatcher::shared().keyPressed({.key = Key::down, .isRepeated = i > 0})) << "it is for no page";
  RunLoop::main().run(1);
  EXPECT_EQ(selected().size(), 1u);
}

TEST_F(SidebarMenuControllerTest, theMacReordersAtOnceAndKeepsHiddenPlaces) {
  // Shows is hidden on the tablet, and that choice is saved. The Mac app started next reads the
  // same settings, as nothing resets them in between.
  start(Device::tablet());
  tapEdit();
  tap("Shows");
  tapEdit();
  start(Device::mac());
  EXPECT_EQ(sidebarColumnWidth(*NSUserDefaults::standard()), app->splitView()->primaryColumnWidth());
  drag("Channels", "Recently Updated", 60);
  EXPECT_THAT(titles(1),
              ElementsAre("Library", "Channels", "Recently Updated", "Saved", "Downloaded", "Latest Episodes"));
  // Back on the tablet, editing brings out the hidden item: Shows stands between Recently Updated
  // and Saved, although the Mac reordered the library without a row for it.
  start(Device::tablet());
  tapEdit();
  EXPECT_THAT(titles(1), ElementsAre("Library", "Channels", "Recently Updated", "Shows", "Saved", "Downloaded",
                                     "Latest Episodes"));
}

TEST_F(SidebarMenuControllerTest, stationsHaveMenus) {
  start(Device::mac());
  const auto opensMenu = [&](const Ref<UIView>& view, CGPoint at) {
    pressSecondary(view, at);
    RunLoop::main().run(1);
    const auto isOpen = MenuPresenter::shared().isOpen();
    MenuPresenter::shared().close();
    RunLoop::main().run(1);
    return isOpen;
  };
  EXPECT_TRUE(opensMenu(row("Morning"), {40, 10}));
  EXPECT_TRUE(opensMenu(row("Stations"), {40, 10}));
  EXPECT_FALSE(opensMenu(row("Shows"), {40, 10}));
  // A point 10 above the lower edge lies below the last row, where the interaction on the view
  // itself answers.
  EXPECT_TRUE(opensMenu(app->sidebar()->view(), {40, app->sidebar()->view()->bounds().height() - 10}));
}

// Open, being edited and with a menu, beside each other.
TEST_F(SidebarMenuControllerTest, looksRightInEachForm) {
  std::vector<Ref<SidebarMenuController>> sidebars;
  const auto graph =
      testObjectGraph()->adding(Dependency::satisfying<EpisodeControllerProtocol>(make<EpisodesWithMenus>()));
  graph->inject<RecordingLibrary>()->stations()->send({station("1", "Morning", 3), station("2", "Evening")});
  const auto show = [&](const Ref<UIWindow>& window) {
    const auto root = make<UIViewController>();
    window->setRootViewController(root);
    window->setTintColor(Theme::appTintColor());
    const auto isPhone = UITraitCollection::current().userInterfaceIdiom == UIUserInterfaceIdiom::phone;
    // The columns share the window with a gap of 10: a width of 1200 gives frames 390 wide at 0,
    // 400 and 800. The middle one, i == 1, is edited; a phone has just column 0, so none is edited
    // there.
    const auto count = isPhone ? 1 : 3;  // it hardly ever shows on phones
    const auto width = window->bounds().width() / count;
    sidebars.clear();
    for (int i = 0; i < count; i++) {
      const auto sidebar = sidebars.emplace_back(make<SidebarMenuController>(graph));
      sidebar->setTitle("Corvina");
      sidebar->setSearchSuggestionsController(make<TestSearchSuggestions>());
      const auto stack = make<UINavigationController>();
      stack->setViewControllers({sidebar});
      root->addChild(stack);
      stack->view()->setFrame({i * width, 0, width - 10, window->bounds().height()});
      root->view()->addSubview(stack->view());
      stack->didMove(root);
      sidebar->setEditing(i == 1, false);
    }
    window->makeKeyAndVisible();
    RunLoop::main().run(1);
  };
  // Repeats so that each form gets its menu, over a station of the last sidebar. It waits while
  // the cell isn't there yet or a menu is open.
  const auto menus = Timer::scheduled(1.2, true, [&] {  // each form closes it
    const auto list = sidebars.back()->collectionView();
    const auto station = list->cellForItem({1, 2});
    if (station && !MenuPresenter::shared().isOpen()) pressSecondary(station, {120, 20});
  });
  showInEachForm("sidebar", show, [&](const Ref<UIWindow>& window, const std::string& form) {
    SCOPED_TRACE(form);
    EXPECT_THAT(cutTexts(*window), IsEmpty());
  });
  // The timer's block refers to sidebars, so it must stop before they go out of scope.
  menus->invalidate();
}

}
}
