// The listener goes through the app by taps and by what taps ask for.
#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Metrics/MetricsController.h"
#include "AppFamily/MercatorKit/Models/ChannelDetail.h"
#include "AppFamily/MercatorKit/Models/PodcastDetail.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "CorvinaStoreUI/App/WelcomeViewController.h"
#include "CorvinaStoreUI/Navigation/FlowNavigationController.h"
#include "CorvinaStoreUI/Navigation/FlowPages.h"
#include "CorvinaStoreUI/Navigation/FlowTabBarController.h"
#include "CorvinaStoreUI/Navigation/ParentFlowController.h"
#include "CorvinaStoreUI/Navigation/RootFlowController.h"
#include "CorvinaStoreUI/Navigation/RootSplitViewController.h"
#include "CorvinaStoreUI/Navigation/SidebarMenuController.h"
#include "CorvinaStoreUI/Navigation/TabBarTabs.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Pages/AnyModernPageViewController.h"
#include "CorvinaStoreUI/Pages/ErrorViewController.h"
#include "CorvinaStoreUI/Primitives/HostingViewController.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Collections/UICollectionView.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationBar.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controllers/UISearchBar.h"
#include "Platform/UIKit/Controllers/UISearchController.h"
#include "Platform/UIKit/Controllers/UITabBar.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Controls/UITextField.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIScrollView.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::Not;
using Tab = NavigationTab::Kind;
using Context = FlowPresentationContext;

// Tests build an app for a device, send it actions or taps, run the main loop until transitions
// and loads have ended, and then look at the stack, the sheet or the labels. The system is reset
// first, since things such as the signed-in account are shared and would carry over from one test
// to the next.
struct NavigationTest : testing::Test {
  NavigationTest() { resetSystem(); }

  // Without a url the action has no page URL at all, and with infer the app chooses the way to
  // open it.
  static Ref<FlowAction> open(FlowPage page, Context context = Context::infer, const std::string& url = {}) {
    const auto action = make<FlowAction>(page);
    action->setPresentationContext(context);
    if (!url.empty()) action->setPageUrl(URL::parse(url));
    return action;
  }
  static Ref<TabChangeAction> change(NavigationTab tab, std::vector<Ref<Action>> actions = {}) {
    return make<TabChangeAction>(std::move(tab), std::move(actions), true);
  }
  // Taps the middle of an item, taking the items as equally wide. In a bar of 400 points with five
  // items, index 1 is tapped at 1.5 * 80 = 120.
  static void tapTab(const TestApp& app, int index) {
    const auto bar = app.tabBar()->tabBar();
    const auto width = bar->bounds().width() / double(bar->items().size());
    InputDispatcher::shared().tap(bar.get(), CGPoint{(index + 0.5) * width, 20});
    RunLoop::main().run(2);
  }
  // Searches depth first for the exact text, a view before what is inside it. Whatever lies in a
  // hidden or fully transparent view is skipped, and null means that nobody could read the text.
  static Ref<UILabel> labelOf(const UIView& view, const std::string& text) {  // as it is read on the screen
    for (const auto& subview : view.subviews()) {
      if (subview->isHidden() || subview->alpha() == 0) continue;
      const auto label = as<UILabel>(subview);
      const auto found = label && label->text() == text ? label : labelOf(*subview, text);
      if (found) return found;
    }
    return nullptr;
  }
  static void tap(const Ref<UIView>& view) {
    // This ends the helper but not the test that called it, so the lines after a missing view
    // still run and may fail too.
    ASSERT_TRUE(view);
    InputDispatcher::shared().tap(view.get());
    RunLoop::main().run(2);
  }
  static void goBack(const TestApp& app) {  // by the arrow, whichever the bar shows
    const auto button = app.stack()->navigationBar()->backButton();
    ASSERT_TRUE(button);
    // Tapped near its left end, since the middle may lie on the title beside the arrow.
    InputDispatcher::shared().tap(button.get(), CGPoint{14, button->bounds().midY()});
    RunLoop::main().run(2);
  }
  static void tapText(const TestApp& app, const std::string& text) {
    // Names the text in the failure, as tap() sees just a null view.
    SCOPED_TRACE(text);
    tap(labelOf(*app.splitView()->view(), text));
  }
  // Empty both for a page that can't carry a tab and for one that has none set.
  static std::optional<NavigationTab> tabOf(const Ref<UIViewController>& page) {
    const auto identifiable = as<NavigationTabIdentifiable>(page);
    return identifiable ? identifiable->navigationTabIdentifier() : std::nullopt;
  }
  // What lies directly on the split view. A controller opened over a sheet is that sheet's own
  // presented controller and isn't seen here.
  static Ref<UIViewController> sheet(const TestApp& app) { return app.splitView()->presentedViewController(); }
};

TEST_F(NavigationTest, tapsChangeTabsAndASecondTapLeadsBack) {
  const auto app = make<TestApp>(Device::phone());
  const auto listen = app->page();
  EXPECT_EQ(tabOf(listen), Tab::listen);
  app->run(open(FlowPage::shows));
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);

  tapTab(*app, 1);
  EXPECT_EQ(tabOf(app->page()), Tab::browse);
  EXPECT_EQ(MetricsActivity::current().pageContext, "Browse");
  // The first tap comes from another tab, so it selects this one and leaves its two pages alone.
  // The next tap hits the selected tab and goes back to the first page.
  tapTab(*app, 0);
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
  tapTab(*app, 0);
  EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(listen));
}

TEST_F(NavigationTest, aDoubleClickOnATabCountsOnce) {
  for (const auto& device : {Device::phone(), Device::tablet()}) {
    const auto app = make<TestApp>(device);
    app->run(open(FlowPage::shows));
    tapText(*app, "Browse");
    const auto listen = labelOf(*app->splitView()->view(), "Listen Now");
    ASSERT_TRUE(listen);
    // Browse is selected, so the first click changes the tab. If the second counted as a tap of
    // its own, it would go back to the first page and leave one page instead of two.
    InputDispatcher::shared().tap(listen.get(), {}, 2);
    RunLoop::main().run(2);
    EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
    // A separate tap still leads back, so the tab isn't left deaf by the double click.
    tapText(*app, "Listen Now");
    EXPECT_EQ(app->stack()->viewControllers().size(), 1u);
  }
}

TEST_F(NavigationTest, aPageThatShowsAlreadyIsntOpenedAgain) {
  const auto app = make<TestApp>(Device::phone());
  const auto charts = open(FlowPage::page, Context::push, "https://catalogue.example/charts");
  app->run(charts);
  const auto page = app->page();
  const LogCapture log;
  // The page on top shows this destination already, so show() returns before it makes a page. The
  // comparison is by identity: an equal new page would fail.
  app->run(charts);
  EXPECT_EQ(app->page(), page);
}

TEST_F(NavigationTest, replacedPagesKeepTheTabsPlaceInTheBar) {
  const auto app = make<TestApp>(Device::phone());
  const auto item = app->stack()->tabBarItem();
  const auto listen = app->page();
  app->run(open(FlowPage::shows));
  // Takes the place of the page on top, so the count stays at two and the tab's first page is
  // untouched.
  app->run(open(FlowPage::channels, Context::replaceTopView));
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
  // Now the first page goes as well. setPages() has the tab keep it aside, and that is what the
  // tap below brings back.
  app->run(open(FlowPage::shows, Context::replace));
  EXPECT_EQ(app->stack()->viewControllers().size(), 1u);
  EXPECT_EQ(app->stack()->tabBarItem(), item);
  tapTab(*app, 0);
  EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(listen))
      << "or nothing would lead there until the next start";
  EXPECT_EQ(app->stack()->tabBarItem(), item);
}

TEST_F(NavigationTest, aTabLeadsBackToItsPageWhateverTookItsPlace) {
  for (const auto context : {Context::replace, Context::replaceTopView}) {
    const auto app = make<TestApp>(Device::tablet());
    // Hides the fixture's helper of the same name: on a wide tablet the tabs are rows of the
    // sidebar and are found by their text.
    const auto tapTab = [&](const std::string& name) { tap(labelOf(*app->sidebar()->view(), name)); };
    tapTab("Browse");
    const auto browse = app->page();
    // Browse is the single page of its stack, so both contexts put the new page in its place.
    app->run(open(FlowPage::shows, context));
    EXPECT_THAT(app->stack()->viewControllers(), Not(Contains(browse)));
    tapTab("Shows");
    EXPECT_NE(app->page(), browse) << "that is a tab of its own";
    tapTab("Browse");
    // The first tap selects the tab and changes nothing in it, so the page that took over still
    // shows. It carries Shows as its tab, though it lies in the stack of Browse.
    EXPECT_EQ(tabOf(app->page()), Tab::shows);
    tapTab("Browse");
    EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(browse));

    app->run(open(FlowPage::page, context, "https://catalogue.example/room/1"));
    const auto room = app->page();
    // The page that took over must survive the move to the narrow form, and so must the one that
    // was kept aside for the tab bar to lead back to.
    app->resize(400);
    EXPECT_EQ(app->page(), room);
    tapText(*app, "Browse");
    EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(browse));

    app->run(open(FlowPage::page, context, "https://catalogue.example/room/1"));
    const auto closing = app->page();  // by itself, as that of a deleted station
    // A first page can't be popped. The page it replaced has to come back, or the tab would go on
    // showing one that has closed itself.
    nearestFlowController(*closing)->dismiss(closing, FlowAnimationBehavior::infer);
    RunLoop::main().run(2);
    EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(browse));
  }
}

TEST_F(NavigationTest, sheetsCloseByTheirButtonAndForOthers) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    const auto app = make<TestApp>(device);
    app->run(open(FlowPage::finance));
    const auto first = as<FlowNavigationController>(sheet(*app));
    ASSERT_TRUE(first);
    // Asked for while the first sheet is open. The new sheet takes its place instead of lying on
    // it, which is why nothing is left once Done is tapped.
    app->run(open(FlowPage::shows, Context::presentModalFormSheet));
    const auto second = as<FlowNavigationController>(sheet(*app));
    ASSERT_TRUE(second);
    EXPECT_NE(first, second);

    const auto done = second->topViewController()->navigationItem()->rightBarButtonItem();
    ASSERT_TRUE(done && done->view());
    InputDispatcher::shared().tap(done->view().get());
    RunLoop::main().run(2);
    EXPECT_FALSE(sheet(*app));
  }
}

TEST_F(NavigationTest, theStoresOwnPageHasOneBar) {
  const auto app = make<TestApp>(Device::phone());
  app->run(open(FlowPage::finance));
  const auto done = labelOf(*app->window(), "Done");
  ASSERT_TRUE(done);
  // The search skips hidden labels, so a second Done that is found now would belong to a second
  // bar.
  done->setHidden(true);
  EXPECT_FALSE(labelOf(*app->window(), "Done"));
}

TEST_F(NavigationTest, whatClosesItselfIsAlwaysASheet) {
  const auto app = make<TestApp>(Device::phone());
  // Even an explicit push ends in a sheet: the stack keeps its one page, and Cancel closes what
  // was opened.
  for (const auto context : {Context::infer, Context::push}) {
    app->run(open(FlowPage::writeReview, context, "https://catalogue.example/reviews/mine/7?id=7"));
    EXPECT_EQ(app->stack()->viewControllers().size(), 1u);
    tap(labelOf(*app->window(), "Cancel"));
    EXPECT_FALSE(sheet(*app));
  }
}

TEST_F(NavigationTest, thePlayerStaysOpenAbovePagesThatChange) {
  // Nothing but the added interface tells this controller from the plain one used beside it.
  struct Player : UIViewController, NowPlayingScreen {};
  const auto app = make<TestApp>(Device::phone());
  const auto page = app->page();
  for (const auto& above : std::vector<Ref<UIViewController>>{make<Player>(), make<UIViewController>()}) {
    app->splitView()->present(above, false);
    runAction(open(FlowPage::shows, Context::push), {}, *page->view());
    RunLoop::main().run(2);
    // The push closes the plain controller and leaves the player. In both cases the page has gone
    // into the stack beneath.
    EXPECT_EQ(sheet(*app) != nullptr, as<Player>(above) != nullptr);
    EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
    // Back to one page with nothing above it, for the next round.
    app->splitView()->dismiss(false);
    app->stack()->popToRootViewController(false);
  }
}

TEST_F(NavigationTest, alertsOpenOverASheetAndLeaveItOpen) {
  const auto app = make<TestApp>(Device::phone());
  app->run(open(FlowPage::finance));
  const auto below = sheet(*app);
  const auto above = make<UIViewController>();
  // Empty hints leave the way of opening to the app. The controller must land on the sheet, not in
  // its place, so the sheet is still the one on the split view.
  RootFlowController::shared()->show({FlowDestination::ViewController{above}}, {}, {});
  RunLoop::main().run(2);
  EXPECT_EQ(sheet(*app), below);
  EXPECT_EQ(below->presentedViewController(), above);
}

TEST_F(NavigationTest, aPageInASheetCanCloseItself) {
  const auto app = make<TestApp>(Device::tablet());
  app->run(open(FlowPage::finance));
  const auto page = as<FlowNavigationController>(sheet(*app))->topViewController();
  // The page is the first in the sheet's stack, so there is nothing to pop to. The request goes
  // outwards, and the whole sheet closes.
  nearestFlowController(*page)->dismiss(page, FlowAnimationBehavior::infer);
  RunLoop::main().run(2);
  EXPECT_FALSE(sheet(*app));
}

TEST_F(NavigationTest, whatIsChosenInACardOpensInThePageBeneath) {
  const auto app = make<TestApp>(Device::phone());
  const auto page = app->page();
  app->run(open(FlowPage::shows, Context::presentCard), page);
  const auto card = as<FlowNavigationController>(sheet(*app));
  ASSERT_TRUE(card);
  // The action starts inside the card, yet its page is pushed onto the stack below and the card
  // goes away.
  runAction(open(FlowPage::channels), {}, *card->topViewController()->view());
  RunLoop::main().run(2);
  EXPECT_FALSE(sheet(*app));
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
}

TEST_F(NavigationTest, onlyTheLastRequestFollowsTheWelcomeScreen) {
  const auto app = make<TestApp>(Device::phone());
  const auto flow = RootFlowController::shared();
  flow->show({FlowDestination::Welcome{}}, {}, {});
  RunLoop::main().run(2);
  const auto stack = as<FlowNavigationController>(sheet(*app));
  const auto welcome = as<WelcomeViewController>(stack->topViewController());
  ASSERT_TRUE(welcome);
  // There is no Done button, so the way on is the screen's own button.
  EXPECT_TRUE(welcome->navigationItem()->rightBarButtonItems().empty());
  // Two requests arrive while the welcome screen is up. Neither may open over it, and the second
  // takes the place of the first, so finance doesn't appear later either.
  flow->show({FlowDestination::Finance{}}, {.context = Context::presentCard}, {});
  flow->show({FlowDestination::ShowSettings{"7"}}, {.context = Context::presentModalPageSheet}, {});
  RunLoop::main().run(2);
  EXPECT_EQ(sheet(*app), stack);

  InputDispatcher::shared().tap(welcome->continueButton().get());
  // Longer than elsewhere, since the welcome screen has to close before the settings can open.
  RunLoop::main().run(3);
  const auto settings = as<FlowNavigationController>(sheet(*app));
  ASSERT_TRUE(settings);
  EXPECT_EQ(settings->topViewController()->title(), "show settings 7");
}

TEST_F(NavigationTest, aLinkToSearchSelectsItsTab) {
  const auto app = make<TestApp>(Device::phone());
  app->run(open(FlowPage::finance));
  // Sent from a page in the sheet. Search is a tab, so the sheet closes and the tab is selected,
  // instead of a page opening in the sheet.
  runAction(open(FlowPage::search), {}, *as<FlowNavigationController>(sheet(*app))->topViewController()->view());
  RunLoop::main().run(2);
  EXPECT_FALSE(sheet(*app));
  EXPECT_EQ(tabOf(app->page()), Tab::search);
}

TEST_F(NavigationTest, openPagesMoveAlongWhenTheWidthChanges) {
  const auto app = make<TestApp>(Device::tablet());
  ASSERT_EQ(app->splitView()->interfaceMode(), InterfaceMode::sidebar);
  app->run(change(Tab::shows));
  const auto shows = app->page();
  EXPECT_EQ(tabOf(shows), Tab::shows);
  app->run(open(FlowPage::page, Context::push, "https://catalogue.example/browse"));
  const auto page = app->page();
  const auto scrollView = page->contentScrollView();
  scrollView->setContentOffset({0, 200});
  RunLoop::main().run(1);
  // Read back instead of taken as 200, since the content may allow less. The check below makes
  // sure that there is a position to lose.
  const auto offset = scrollView->contentOffset().y;
  EXPECT_GT(offset, 100);

  // In the narrow form Shows has no tab of its own and goes under the library. The stack of shows
  // and page becomes library, shows, page.
  app->resize(400);
  EXPECT_EQ(app->splitView()->interfaceMode(), InterfaceMode::tabBar);
  const auto narrow = app->stack()->viewControllers();
  ASSERT_EQ(narrow.size(), 3u);
  EXPECT_EQ(tabOf(narrow[0]), Tab::library);
  EXPECT_EQ(narrow[0]->title(), "Library") << "so that the way back says where it leads";
  EXPECT_EQ(narrow[1], shows);
  EXPECT_EQ(narrow[2], page);
  // A leeway of 60 points, as the layout around the list differs between the two forms.
  EXPECT_NEAR(scrollView->contentOffset().y, offset, 60);

  app->resize(Device::tablet().size.width);
  // The library page was added for the narrow form and is left out again, so Shows has its own two
  // pages as before.
  EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(shows, page));
  EXPECT_NEAR(scrollView->contentOffset().y, offset, 60);
}

TEST_F(NavigationTest, whoSignsOutLeavesNothingOpenWhateverTheWidth) {
  const auto app = make<TestApp>(Device::tablet());
  ACAccountStore::setActiveAccount("ida");
  app->run(change(Tab::shows));
  app->run(open(FlowPage::page, Context::push, "https://catalogue.example/browse"));
  app->run(change(Tab::latestEpisodes));  // both are the library's in a narrow window
  // Two stacks now share one tab, so the pages of at least one are out of sight. Signing out has
  // to clear those too: if they were kept, Shows would come back with two pages.
  app->resize(400);
  ACAccountStore::setActiveAccount(std::nullopt);
  app->resize(Device::tablet().size.width);
  app->run(change(Tab::shows));
  EXPECT_EQ(app->stack()->viewControllers().size(), 1u);
}

TEST_F(NavigationTest, severalChartsInOneStackMoveAlong) {
  const auto app = make<TestApp>(Device::tablet());
  app->run(change(Tab::charts));
  // The stack now holds two pages of charts. Moving them by kind alone would lose one or swap
  // them, so the test compares the objects in their order.
  app->run(open(FlowPage::modernTopCharts, Context::push, "https://catalogue.example/charts"));
  const auto charts = app->stack()->viewControllers();
  ASSERT_EQ(charts.size(), 2u);
  app->resize(400);
  const auto narrow = app->stack()->viewControllers();
  ASSERT_EQ(narrow.size(), 3u);
  // The page of Search goes beneath, as charts have no tab of their own here, and two pages become
  // three.
  EXPECT_EQ(tabOf(narrow[0]), Tab::search);
  EXPECT_THAT(std::vector(narrow.begin() + 1, narrow.end()), testing::ElementsAreArray(charts));
}

TEST_F(NavigationTest, pagesKeepTheirOrderWhenTheWidthChanges) {
  const auto app = make<TestApp>(Device::tablet());
  // Both tabs exist in either form, so no page is added or left out: three pages stay the same
  // three, in the same order.
  for (const auto tab : {Tab::search, Tab::browse}) {
    app->run(change(tab));
    app->run(open(FlowPage::page, Context::push, "https://catalogue.example/genre/comedy"));
    app->run(open(FlowPage::modernTopCharts, Context::push, "https://catalogue.example/charts/comedy"));
    const auto pages = app->stack()->viewControllers();
    ASSERT_EQ(pages.size(), 3u);
    // Written as a floating-point number, since both elements of the list must have one type.
    for (const auto width : {400., Device::tablet().size.width}) {
      app->resize(width);
      EXPECT_THAT(app->stack()->viewControllers(), testing::ElementsAreArray(pages)) << width;
    }
  }
  app->resize(400);
  // The loop ended in Browse, so the stack of Search made the last move out of sight and must
  // still be complete.
  app->run(change(Tab::search));
  EXPECT_EQ(app->stack()->viewControllers().size(), 3u) << "that nobody saw just now";
}

TEST_F(NavigationTest, sheetsStayOpenWhenTheWidthChanges) {
  const auto app = make<TestApp>(Device::tablet());
  app->run(open(FlowPage::finance));
  // Hides the helper open() for the rest of the test. It is compared by identity, so a sheet that
  // was closed and opened anew would fail.
  const auto open = sheet(*app);
  app->resize(400);
  app->resize(Device::tablet().size.width);
  EXPECT_EQ(sheet(*app), open);
}

// The window becomes narrow while something is still opening, and wide again while the pages still move.
TEST_F(NavigationTest, nothingIsLostWhenTheWidthChangesInTheMiddle) {
  // A popover needs a view to point at, so the page's view is passed both as the source and as the
  // place the action comes from.
  const auto popover = [](const TestApp& app) {
    const auto action = make<PopoverAction>();
    action->setFlowAction(open(FlowPage::channels, Context::presentPopover));
    runAction(action, app.page()->view(), *app.page()->view());
  };
  // The names appear in failures, and the check for a sheet below goes by them.
  const std::vector<std::pair<std::string, std::function<void(const TestApp&)>>> steps = {
      {"page", [](const TestApp& app) { runAction(open(FlowPage::channels, Context::push), {}, *app.page()->view()); }},
      {"sheet", [](const TestApp& app) { runAction(open(FlowPage::finance), {}, *app.page()->view()); }},
      {"card",
       [](const TestApp& app) {
         runAction(open(FlowPage::channels, Context::presentCard), app.page(), *app.page()->view());
       }},
      {"popover", popover},
      {"search", [](const TestApp& app) { runAction(open(FlowPage::search), {}, *app.page()->view()); }},
      {"tab", [](const TestApp& app) { runAction(change(Tab::bookmarks), {}, *app.page()->view()); }}};
  for (const auto& [name, step] : steps) {
    // With 0 the width changes before the run loop has had a turn, with 0.1 while things are
    // likely still moving, and with 1 after they have had time to settle.
    for (const auto wait : {0.0, 0.1, 1.0}) {
      SCOPED_TRACE(name + " after " + std::to_string(wait));
      const auto app = make<TestApp>(Device::tablet());
      app->run(change(Tab::shows));
      step(*app);
      RunLoop::main().run(wait);
      // The short time keeps the pages from coming to rest before the window is wide again. The
      // longer one after it lets everything end.
      app->resize(400, 0.05);
      app->resize(Device::tablet().size.width, 2);
      const auto wide = app->stack()->viewControllers();
      const auto presented = sheet(*app);
      ASSERT_FALSE(wide.empty());
      // The page on top must have finished appearing. One stuck halfway would show that the
      // interrupted transitions were not brought to an end.
      EXPECT_EQ(wide.back()->appearState(), UIAppearState::appeared);
      EXPECT_EQ(presented != nullptr, name == "sheet" || name == "card");  // a page closes its popover

      // Once more, now without haste. If the first round left things in order, this one gives back
      // the same pages and the same sheet.
      app->resize(400);
      app->resize(Device::tablet().size.width);
      EXPECT_EQ(app->stack()->viewControllers(), wide);
      EXPECT_EQ(sheet(*app), presented);
    }
  }
}

TEST_F(NavigationTest, aFailedPageMakesWayForTheError) {
  const auto app = make<TestApp>(Device::phone());
  const auto before = app->page();
  app->run(open(FlowPage::unknown, Context::push, "https://catalogue.example/nowhere"));
  // The error takes the place of the page that failed. Were it pushed on top, there would be three
  // pages, and the way back would lead to the failed one.
  ASSERT_EQ(app->stack()->viewControllers().size(), 2u);
  EXPECT_EQ(app->stack()->viewControllers()[0], before);
  EXPECT_TRUE(as<ErrorViewController>(app->page()));
}

TEST_F(NavigationTest, linksToShowsAndChannelsOpenAndAFailedOneCanBeTriedAgain) {
  const auto app = make<TestApp>(Device::phone());
  const auto store = app->graph()->inject<FileStoreDataProvider>();
  for (const auto& path : {"show/bird-o-clock", "channel/lantern"}) {
    SCOPED_TRACE(path);
    const auto url = "https://catalogue.example/" + std::string(path);
    // Set before the page is asked for, so that the first load fails; null takes the failure away
    // again before the second try.
    store->setFailure(URL::parse(url).value(), make<Error>("offline"));
    app->run(open(FlowPage::unknown, Context::push, url));
    ASSERT_TRUE(as<ErrorViewController>(app->page()));
    store->setFailure(URL::parse(url).value(), nullptr);
    tap(labelOf(*app->page()->view(), "Try Again"));
    // The loaded page replaces the error, so trying again doesn't make the stack grow.
    ASSERT_EQ(app->stack()->viewControllers().size(), 2u);
    const auto list = as<UICollectionView>(app->page()->contentScrollView());
    ASSERT_TRUE(list);
    // More than one section means that real content has arrived, not just an empty list.
    EXPECT_GT(list->numberOfSections(), 1);
    app->stack()->popToRootViewController(false);
  }
}

TEST_F(NavigationTest, pagesThatAskForAnAccountLoadOnceSomebodyHasSignedIn) {
  const auto app = make<TestApp>(Device::phone());
  const auto store = app->graph()->inject<FileStoreDataProvider>();
  const std::string tab = "https://catalogue.example/browse", link = "https://catalogue.example/show/bird-o-clock";
  // Sets or clears the failure for both pages at once: the first page of the tab and the one
  // pushed above it.
  const auto refuse = [&](const Ref<Error>& error) {
    for (const auto& url : {tab, link}) store->setFailure(URL::parse(url).value(), error);
  };
  refuse(make<SignedOutError>());
  app->run(change(Tab::browse));
  EXPECT_TRUE(labelOf(*app->page()->view(), "Sign In"));
  app->run(open(FlowPage::unknown, Context::push, link));
  // Tapped on the upper page alone, although the one beneath is waiting for an account too.
  tap(labelOf(*app->page()->view(), "Sign In"));
  ASSERT_TRUE(sheet(*app));
  refuse(nullptr);
  // Nothing is tapped before typing, so the sheet must put the cursor in its first field by
  // itself, and Enter must lead on to the next field and then finish.
  for (const auto& text : {"ida", "secret"}) {
    InputDispatcher::shared().type(text);
    InputDispatcher::shared().keyPressed({Key::enter});
  }
  RunLoop::main().run(2);
  EXPECT_TRUE(sheet(*app)) << "which says who has signed in";
  const auto pages = app->stack()->viewControllers();
  EXPECT_EQ(pages.size(), 2u);
  // The page beneath has to load as well, or the way back would lead to a request to sign in.
  for (const auto& page : pages) {
    const auto list = as<UICollectionView>(page->contentScrollView());
    ASSERT_TRUE(list);
    EXPECT_GT(list->numberOfSections(), 1);
  }
}

TEST_F(NavigationTest, whoseSessionHasEndedStaysOnThePageAndSomebodyElseSeesNothingOfIt) {
  const std::string link = "https://catalogue.example/show/bird-o-clock";
  // The same person comes back in the first round, somebody else in the second.
  for (const auto& next : {"ida", "ada"}) {
    SCOPED_TRACE(next);
    const auto app = make<TestApp>(Device::phone());
    const auto store = app->graph()->inject<FileStoreDataProvider>();
    ACAccountStore::setActiveAccount("ida");
    app->run(change(Tab::browse));
    const auto browse = app->page();
    app->run(open(FlowPage::notificationSettings, Context::push));  // the host's: nobody knows what it shows
    app->run(open(FlowPage::page, Context::push, link));
    const auto show = app->page();
    ASSERT_EQ(app->stack()->viewControllers().size(), 3u);

    // Set before the session ends, so that loading the show again is refused.
    store->setFailure(URL::parse(link).value(), make<SignedOutError>());
    ACAccountStore::sessionDidEnd();
    RunLoop::main().run(1);
    // The settings page in the middle has gone, so three pages become two. The show stays where it
    // was and asks to sign in.
    EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(browse, show));
    EXPECT_TRUE(labelOf(*show->view(), "Sign In"));

    store->setFailure(URL::parse(link).value(), nullptr);
    ACAccountStore::setActiveAccount(next);
    RunLoop::main().run(1);
    // The names are plain character pointers, and comparing two of those would compare addresses,
    // so one side is made a string.
    if (next == std::string("ada")) {
      // Somebody else keeps the tab's own page but not the show that the other person had opened.
      EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(browse));
    } else {
      EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(browse, show));
      EXPECT_GT(as<UICollectionView>(show->contentScrollView())->numberOfSections(), 1);
    }
    // Signs out, so that the next round doesn't begin with this round's account.
    ACAccountStore::setActiveAccount(std::nullopt);
  }
}

// A page that is still loading when the listener goes on: what it turns out to be, or an error, takes its place.
TEST_F(NavigationTest, aLoadedPageOpensWhereItWasAskedFor) {
  // Returns without running the main loop, so the page is still loading when the next line of the
  // test acts.
  const auto load = [](const TestApp& app, const std::string& path, Context context = Context::push) {
    runAction(open(FlowPage::unknown, context, "https://catalogue.example/" + path), app.page(), *app.page()->view());
  };
  // Either outcome will do, since one of the two paths exists and the other doesn't. A page that
  // is still loading is neither.
  const auto isResult = [](const Ref<UIViewController>& page) {
    return as<ErrorViewController>(page) || as<AnyModernPageViewController>(page);
  };
  for (const auto& path : {"room/slow-evenings", "nowhere"}) {
    SCOPED_TRACE(path);
    const auto app = make<TestApp>(Device::phone());
    const auto listen = app->page();

    load(*app, path);
    const auto above = make<UIViewController>();
    // The loading page is no longer on top. Its result must go in at index 1, in the place of the
    // page that asked, and leave the upper one alone.
    app->stack()->pushViewController(above, false);
    RunLoop::main().run(2);
    auto pages = app->stack()->viewControllers();
    ASSERT_EQ(pages.size(), 3u);
    EXPECT_TRUE(isResult(pages[1]));
    EXPECT_EQ(pages[2], above);
    app->stack()->popToRootViewController(false);

    load(*app, path);
    app->stack()->popViewController(true);  // the listener goes back before it is there
    RunLoop::main().run(2);
    // The page that asked has left the stack, so its result has no place to go. It must neither be
    // pushed nor replace the page the listener went back to.
    EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(listen));

    load(*app, path);
    // The result arrives in a tab that is out of sight. It must not turn up in Browse, but be
    // there when the listener comes back.
    app->run(change(Tab::browse));
    EXPECT_EQ(app->stack()->viewControllers().size(), 1u);
    EXPECT_EQ(tabOf(app->page()), Tab::browse);
    tapTab(*app, 0);
    ASSERT_EQ(app->stack()->viewControllers().size(), 2u);
    EXPECT_TRUE(isResult(app->page()));
    app->stack()->popToRootViewController(false);

    load(*app, path, Context::presentModal);
    RunLoop::main().run(2);
    ASSERT_TRUE(sheet(*app));
    // The result replaces the loading page inside the sheet. As the sheet's new first page it
    // needs a Done button of its own, which is tapped below.
    pages = as<FlowNavigationController>(sheet(*app))->viewControllers();
    ASSERT_EQ(pages.size(), 1u);
    EXPECT_TRUE(isResult(pages[0]));
    EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(listen));
    tap(pages[0]->navigationItem()->rightBarButtonItem()->view());  // Done
    EXPECT_FALSE(sheet(*app));

    load(*app, path, Context::presentCard);  // which closes for what is opened in it
    RunLoop::main().run(2);
    EXPECT_FALSE(sheet(*app));
    // What is opened from a card goes to the stack beneath, and that holds for the result as well,
    // so the stack grows to two.
    ASSERT_EQ(app->stack()->viewControllers().size(), 2u);
    EXPECT_TRUE(isResult(app->page()));
  }
}

TEST_F(NavigationTest, selectsOnlyWhatIsATab) {
  for (const auto& device : {Device::phone(), Device::tablet()}) {
    const auto app = make<TestApp>(device);
    app->run(open(FlowPage::shows, Context::select));
    // Shows is a tab in the sidebar but not in the tab bar. The tablet selects it, while the phone
    // opens it in a sheet.
    EXPECT_EQ(sheet(*app) != nullptr, app->splitView()->interfaceMode() == InterfaceMode::tabBar);
    // A room is no tab in either form, so asking to select it opens a sheet on both devices.
    app->run(open(FlowPage::page, Context::select, "https://catalogue.example/room/slow-evenings"));
    EXPECT_TRUE(sheet(*app));
  }
}

TEST_F(NavigationTest, anOfferSendsItsActionsToWhereItWasOpened) {
  // The added interface is what asks for the redirection; the controller is otherwise empty.
  struct Offer : UIViewController, PrefersActionRedirection {};
  const auto app = make<TestApp>(Device::phone());
  const auto offer = make<Offer>();
  // The sender names the page that the offer was opened from. An action from the offer's own view
  // then opens in that page's stack, and the offer closes.
  RootFlowController::shared()->show({FlowDestination::ViewController{offer}},
                                     {.context = Context::presentModal, .sender = app->page()}, {});
  RunLoop::main().run(2);
  ASSERT_TRUE(sheet(*app));
  runAction(open(FlowPage::shows), {}, *offer->view());
  RunLoop::main().run(2);
  EXPECT_FALSE(sheet(*app));
  EXPECT_EQ(app->stack()->viewControllers().size(), 2u);
}

TEST_F(NavigationTest, whatTheListenerTapsOpensAndTheWayBackIsThere) {
  for (const auto& device : {Device::phone(), Device::tablet(), Device::mac()}) {
    SCOPED_TRACE(caseName(device.idiom));
    const auto app = make<TestApp>(device);
    // Does nothing on the phone and the Mac, so one course of steps serves the three devices.
    const auto turn = [&] {  // a tablet, narrow and wide again
      if (device != Device::tablet()) return;
      app->resize(400);
      app->resize(device.size.width);
    };
    tapText(*app, "Browse");
    const auto browse = app->page();
    ASSERT_EQ(tabOf(browse), Tab::browse);
    const auto scrollView = browse->contentScrollView();
    scrollView->setContentOffset({0, 150});
    RunLoop::main().run(1);
    // Read back, since the list may not have gone to exactly 150.
    const auto offset = scrollView->contentOffset().y;

    tapText(*app, "Small Hours Atlas");
    const auto show = app->page();
    ASSERT_NE(show, browse);
    turn();
    // Turning must neither drop the pushed page nor make new ones in place of the two.
    EXPECT_THAT(app->stack()->viewControllers(), ElementsAre(browse, show));
    goBack(*app);
    EXPECT_FALSE(sheet(*app)) << "a tip doesn't stand in the way";
    EXPECT_EQ(app->page(), browse);
    EXPECT_NEAR(scrollView->contentOffset().y, offset, 60);

    // The Mac has its search field in the sidebar, so search is reached through a suggestion there
    // and not by a tap on a tab.
    if (device == Device::mac()) {
      app->splitView()->makeSearchFieldFirstResponder();
      app->searchSuggestions()->delegate()->handleSuggestionAction(open(FlowPage::search));
      RunLoop::main().run(2);
    } else {
      tapText(*app, "Search");
    }
    const auto search = app->page();
    ASSERT_EQ(tabOf(search), Tab::search);
    const auto controller = search->navigationItem()->searchController();
    EXPECT_EQ(controller == nullptr, device == Device::mac()) << "its field is in the sidebar";
    if (controller) {
      tap(controller->searchBar()->searchTextField());
      InputDispatcher::shared().type("night");
      InputDispatcher::shared().keyPressed({Key::enter});
      RunLoop::main().run(2);
      turn();
      EXPECT_EQ(app->page(), search);
      // The typed text has to survive the turn along with the page that holds the field.
      EXPECT_EQ(controller->searchBar()->text(), "night");
    }
    tapText(*app, "Browse");
    // Going to another tab and back finds the same page object, not one loaded anew.
    EXPECT_EQ(app->page(), browse);

    app->run(open(FlowPage::unknown, Context::push, "https://catalogue.example/nowhere"));
    EXPECT_TRUE(as<ErrorViewController>(app->page()));
    // An error page has to move along like any other, with the way back still beneath it.
    turn();
    EXPECT_TRUE(as<ErrorViewController>(app->page()));
    goBack(*app);
    EXPECT_EQ(app->page(), browse);
  }
}

TEST_F(NavigationTest, resultsOfAnotherScopeBeginAtTheTop) {
  const auto app = make<TestApp>(Device::phone());
  tapText(*app, "Search");
  tap(app->page()->navigationItem()->searchController()->searchBar()->searchTextField());
  InputDispatcher::shared().type("a");
  InputDispatcher::shared().keyPressed({Key::enter});
  RunLoop::main().run(2);
  const auto results = app->page()->contentScrollView();
  results->setContentOffset({0, 200});
  RunLoop::main().run(1);
  // Stops the test if the results are too few to scroll; the last check would then pass without
  // showing anything.
  ASSERT_GT(results->distanceFromTop(), 100);
  // This chooses the other scope of the search. The results stay in the same scroll view, so its
  // old position would remain unless it is put back.
  tapText(*app, "Your Library");
  EXPECT_EQ(results->distanceFromTop(), 0);
}

// Whatever a catalogue asks for, in whatever way: it opens or is declined, and the app goes on.
TEST_F(NavigationTest, everyPageCanBeAskedForInEveryWay) {
  const auto show = make<PodcastDetail>();
  const LogCapture log;
  // Besides nothing at all and four kinds of models, there is a plain text, to see that unfitting
  // data does no harm.
  const std::vector<Any> data = {{}, show, make<StationDetail>(), make<ChannelDetail>(), make<Page>(), "text"};
  for (const auto& device : {Device::phone(), Device::tablet()}) {
    const auto app = make<TestApp>(device);
    std::size_t next = 0;
    for (const auto page : allCases<FlowPage>()) {
      for (const auto context : allCases<Context>()) {
        // Every third request has no URL. With next at 0 there is neither URL nor data, at 1 a URL
        // with the show, and at 3 a channel without a URL.
        const auto action = open(page, context, next % 3 ? "https://catalogue.example/browse" : "");
        // The count goes up here, so the URL above goes by the old value and the wait below by the
        // new one.
        action->setPageData(data[next++ % data.size()]);
        // Sent from whichever page is there by now, so later requests start from what earlier ones
        // have opened.
        runAction(action, {}, *app->page()->view());
        if (next % 5 == 0) RunLoop::main().run(0.5);  // others come while a transition runs
      }
      RunLoop::main().run(1);
      // Picks a tab from the running count, so the pages are asked for from changing places. The
      // loading entry is passed over and the tab left as it is.
      const auto tab = Tab(next % allCases<Tab>().size());
      if (tab != Tab::loading) app->run(change(tab));
      ASSERT_TRUE(app->page());
    }
  }
}

TEST_F(NavigationTest, showsItsTabsInEachForm) {
  // Keeps the apps until the test ends, since the windows show their split views and the checks go
  // back to the last one.
  std::vector<Ref<TestApp>> apps;
  const auto show = [&](const Ref<UIWindow>& window) {
    const auto isPhone = UITraitCollection::current().userInterfaceIdiom == UIUserInterfaceIdiom::phone;
    const auto isMac = UITraitCollection::current().userInterfaceIdiom == UIUserInterfaceIdiom::mac;
    apps.push_back(make<TestApp>(isPhone ? Device::phone() : isMac ? Device::mac() : Device::tablet()));
    apps.back()->window()->setHidden(true);
    // The split view has to leave its own window before it becomes the root of the one to be
    // shown, as a controller can't be the root of two.
    apps.back()->window()->setRootViewController(nullptr);
    window->setRootViewController(apps.back()->splitView());
  };
  showInEachForm("tabs", show, [&](const Ref<UIWindow>&, const std::string& form) {
    SCOPED_TRACE(form);
    // Both menus are checked in each form, whichever of them is on the screen, so a long name that
    // doesn't fit is noticed in either.
    EXPECT_THAT(cutTexts(*apps.back()->tabBar()->tabBar()), testing::IsEmpty());
    EXPECT_THAT(cutTexts(*apps.back()->sidebar()->view()), testing::IsEmpty());
  });
}

}
}
