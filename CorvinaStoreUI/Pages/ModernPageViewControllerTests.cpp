/*
 * Opens whole pages in a window and checks how they follow their presenters. Most tests call open,
 * which puts a page with a TestPresenter on a recording navigation stack; they then send values
 * through the presenter's subjects and read the result from the collection view, the navigation
 * item, the bar, the presenter's log or the stack's runner. Tests of finished pages, pictures and
 * searches use real presenters with test services instead. Much of a page's reaction comes later,
 * so the run loop has to run between an event and its check.
 */
#include "CorvinaStoreUI/Pages/ModernPageViewController.h"

#include <gmock/gmock.h>

#include <set>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/ExtendedLaunchController.h"
#include "AppFamily/KestrelUI/Automation.h"
#include "AppFamily/KestrelUI/KULoadingViewController.h"
#include "AppFamily/MercatorKit/Actions/DialogActions.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Metrics/ImpressionsCalculator.h"
#include "AppFamily/MercatorKit/Metrics/Recorders.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/ShowOffer.h"
#include "AppFamily/MercatorKit/Presenters/ErrorPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernLibraryPresenter.h"
#include "AppFamily/MercatorKit/Presenters/SearchPresenter.h"
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Controls/Bars/MXShadowlessNavigationBar.h"
#include "CorvinaStoreUI/Controls/FilterButton.h"
#include "CorvinaStoreUI/Controls/GlyphButton.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/StyledHeaderButton.h"
#include "CorvinaStoreUI/Headers/UberCell.h"
#include "CorvinaStoreUI/Headers/UberNavigationTitleView.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "CorvinaStoreUI/Shelves/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/UIKit/Collections/UICollectionViewListCell.h"
#include "Platform/UIKit/Controllers/UIBarButtonItem.h"
#include "Platform/UIKit/Controllers/UINavigationController.h"
#include "Platform/UIKit/Controllers/UINavigationItem.h"
#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIRefreshControl.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Content = PageContent<ModernShelf>;

ModernShelf episodeShelf(const std::string& identifier, int items) {
  return testShelf(identifier, items, {.itemKind = ModernShelf::ItemKind::episode});
}

// Publishes what a test wants, and notes what it hears.
struct TestPresenter : ModernPagePresenter,
                       EditablePresenter,
                       RefreshablePresenter,
                       FilterablePresenter,
                       PaginatedPresenter {
  // The two filter subjects are made here and not beside their declarations because they share one
  // list: the selected filter has to start as an entry of it, here "all", the one marked true.
  void init() {
    ModernPagePresenter::init();
    launchStatus()->send({ExtendedLaunchStatus::Kind::loading});
    const std::vector<FilterablePresenterFilter> both{{"all", "All", true}, {"new", "New"}};
    filters_ = make<Combine::CurrentValueSubject<std::vector<FilterablePresenterFilter>>>(both);
    selectedFilter_ = make<Combine::CurrentValueSubject<FilterablePresenterFilter>>(both[0]);
  }
  // The shelf is called "a" each time, so showing 3 items and then 4 is a change within one shelf
  // and not a new one.
  void show(int items) { pageContent()->send({Content::Loaded{{episodeShelf("a", items)}}}); }

  const Combine::Subject<bool>& editing() const override { return editing_; }
  void refresh() override { log.push_back("refresh"); }
  std::string refreshCommandTitle() const override { return "Refresh"; }
  bool pullsToRefresh() const override { return true; }
  const Combine::Subject<RefreshControls>& refreshControls() const override { return refreshControls_; }
  const Combine::Subject<bool>& isFilterVisible() const override { return isFilterVisible_; }
  const Combine::Subject<std::vector<FilterablePresenterFilter>>& filters() const override { return filters_; }
  const Combine::Subject<FilterablePresenterFilter>& selectedFilter() const override { return selectedFilter_; }

  // Never busy, so the page is not held back from asking again after a load that brought nothing.
  bool isLoadingNextPage() const override { return false; }
  bool hasNextPage() const override { return hasNext; }
  // Counts the request and delivers nothing, which to the page is a load that failed. hasNext
  // stays as the test set it, so there is still a page to ask for.
  void loadNextPage() override { failedLoads++; }

  void viewDidLoad() override { log.push_back("didLoad"); }
  void pageWillOpen() override { log.push_back("willOpen"); }
  void viewWillAppear() override { log.push_back("willAppear"); }
  void viewDidAppear() override { log.push_back("didAppear"); }
  void viewWillDisappear() override { log.push_back("willDisappear"); }
  void viewDidDisappear() override { log.push_back("didDisappear"); }

  // Calls in the order they came. Tests take the list out with std::exchange, so that each check
  // sees just what happened since the one before.
  std::vector<std::string> log;
  bool hasNext = false;
  int failedLoads = 0;

 private:
  Combine::Subject<bool> editing_ = make<Combine::CurrentValueSubject<bool>>(false);
  Combine::Subject<bool> isFilterVisible_ = make<Combine::CurrentValueSubject<bool>>(true);
  Combine::Subject<RefreshControls> refreshControls_ =
      make<Combine::CurrentValueSubject<RefreshControls>>(RefreshControls::none);
  Combine::Subject<std::vector<FilterablePresenterFilter>> filters_;
  Combine::Subject<FilterablePresenterFilter> selectedFilter_;
};

// Pages fade the title of their bar, which needs an MXShadowlessNavigationBar. The Recording base
// notes the actions that reach the stack instead of leaving the test with real navigation.
struct Stack : Recording<UINavigationController> {
  void init() { UINavigationController::init(make<MXShadowlessNavigationBar>(CGRect{})); }
};

// Collects the cut texts that are acceptable. A collection cell that is not a list cell counts as
// a tile and gives all its cut texts; any other view is just searched for tiles further down, so a
// text cut in a list row or a header is missing from the result and fails the comparison with the
// whole window.
std::vector<std::string> textsCutInTiles(const UIView& view) {  // which have so many lines, whatever the text
  const bool isTile =
      dynamic_cast<const UICollectionViewCell*>(&view) && !dynamic_cast<const UICollectionViewListCell*>(&view);
  if (isTile) return cutTexts(view);
  std::vector<std::string> texts;
  for (const auto& subview : view.subviews())
    if (!subview->isHidden())
      for (auto& text : textsCutInTiles(*subview)) texts.push_back(std::move(text));
  return texts;
}

struct ModernPageViewControllerTest : testing::Test {
  ModernPageViewControllerTest() {
    resetSystem();
    graph = startServicesOfTestApp();
  }
  ~ModernPageViewControllerTest() override {
    // Some tests never make a window, such as the one that edits a page before it is loaded.
    if (window) window->setHidden(true);
  }

  void open() {
    presenter = make<TestPresenter>();
    page = make<ModernPageViewController<TestPresenter>>(presenter, graph);
    show(page);
  }
  // Makes a new stack and window each time. The last turn of the run loop lets work that was
  // queued by the first appearance finish before the test goes on.
  void show(const Ref<UIViewController>& shown) {
    stack = make<Stack>();
    stack->setViewControllers({shown}, false);
    window = make<UIWindow>();
    window->setRootViewController(stack);
    window->makeKeyAndVisible();
    window->layoutIfNeeded();
    RunLoop::main().run(0);
  }
  // Joins the view state, the number of sections and whether an overlay lies on top. Three
  // episodes in one shelf give "loaded 1 open", because sections count shelves and not items.
  std::string state() const {  // as interface tests read it
    std::string state;
    for (const auto& [key, value] : automationSemantics(*page->collectionView()).attributes)
      if (key == "viewState" || key == "sections") state += describe(value) + " ";
    return state + (page->overlayViewController() ? "covered" : "open");
  }

  Ref<BaseObjectGraph> graph;
  Ref<TestPresenter> presenter;
  Ref<ModernPageViewController<TestPresenter>> page;
  Ref<Stack> stack;
  Ref<UIWindow> window;
};

TEST_F(ModernPageViewControllerTest, showsPagesOfTheCatalogueInEachForm) {
  const auto storePage = [](const std::string& path) {
    // The path is captured by value, since the temporary string it came from is gone when the page
    // is made. The graph comes in as an argument, so each form can have services of its own.
    return [path](const Ref<BaseObjectGraph>& graph) -> Ref<UIViewController> {
      const auto url = URL::parse("https://catalogue.example/" + path).value();
      return make<ModernPageViewController<StorePagePresenter>>(make<StorePagePresenter>(graph, url), graph);
    };
  };
  const std::pair<const char*, std::function<Ref<UIViewController>(const Ref<BaseObjectGraph>&)>> pages[] = {
      {"browse", storePage("browse")},
      {"room", storePage("room/slow-evenings")},
      {"search results", storePage("search/results?term=soup")},
      {"library",
       [](const auto& graph) {
         return make<ModernPageViewController<ModernLibraryPresenter>>(make<ModernLibraryPresenter>(graph), graph);
       }},
      {"search", [](const auto& graph) {
         return make<ModernPageViewController<SearchPresenter>>(make<SearchPresenter>(graph), graph);
       }}};
  for (const auto& [name, makePage] : pages) {
    const auto show = [&, &makePage = makePage](const Ref<UIWindow>& window) {
      const auto stack = make<Stack>();
      stack->navigationBar()->setPrefersLargeTitles(true);
      // The empty controller below the page gives the bar somewhere to go back to, so the page is
      // checked with its back button.
      stack->setViewControllers({make<UIViewController>(), makePage(startServicesOfTestApp())}, false);
      window->setRootViewController(stack);
    };
    showInEachForm("page " + std::string(name), show, [](const Ref<UIWindow>& window, const std::string& form) {
      SCOPED_TRACE(form);
      // Both lists must hold the same texts in any order: whatever is cut in the window has to be
      // cut inside a tile.
      EXPECT_THAT(cutTexts(*window), testing::UnorderedElementsAreArray(textsCutInTiles(*window)));
    });
  }
}

TEST_F(ModernPageViewControllerTest, looksAfterATurnAsIfItHadBeenOpenedSo) {
  using Direction = UIUserInterfaceLayoutDirection;
  // Opens the library in one direction, turns the device to the other while the page is on screen,
  // and returns the pixels. The device is a copy, so changing its direction doesn't reach the
  // caller's.
  const auto pictureOf = [&](Device device, Direction opened, Direction seen) {
    device.direction = opened;
    device.becomeCurrent();
    show(make<ModernPageViewController<ModernLibraryPresenter>>(make<ModernLibraryPresenter>(graph), graph));
    RunLoop::main().run(1);
    device.direction = seen;
    device.becomeCurrent();
    RunLoop::main().run(1);
    const auto context = make<CGContext>(device.size, device.scale, true);
    window->paint(*context);
    window->setHidden(true);
    const auto image = context->image();
    // The pixels are copied out, as the image doesn't outlive this call, and vectors compare by
    // their contents.
    return std::vector(image->pixels().begin(), image->pixels().end());
  };
  for (const auto& device : {Device::phone(), Device::tablet()}) {
    const auto leftToRight = pictureOf(device, Direction::leftToRight, Direction::leftToRight);
    const auto rightToLeft = pictureOf(device, Direction::rightToLeft, Direction::rightToLeft);
    // Without this the two checks below would also pass for a page that ignores the direction
    // altogether.
    EXPECT_NE(leftToRight, rightToLeft);
    // Opened right to left and then turned, the page must match one that was left to right from
    // the start, down to the last pixel. A view that keeps an old position or a flipped picture
    // shows up here.
    EXPECT_EQ(leftToRight, pictureOf(device, Direction::rightToLeft, Direction::leftToRight));
    EXPECT_EQ(rightToLeft, pictureOf(device, Direction::leftToRight, Direction::rightToLeft));
  }
}

TEST_F(ModernPageViewControllerTest, showsWhatItsPresenterPublishes) {
  open();
  EXPECT_EQ(state(), "loading 0 covered");
  presenter->show(3);
  EXPECT_EQ(state(), "loaded 1 open");

  int retries = 0;
  presenter->pageContent()->send({Content::Failed{make<Error>("lost"), [&] { retries++; }}});
  EXPECT_EQ(state(), "failed 0 covered");
  const auto coordinator = make<InformationViewCoordinator>("Nothing here", "Follow a show");
  presenter->pageContent()->send({Content::Information{coordinator}});
  EXPECT_EQ(state(), "information 0 covered");
  // There is nothing behind the overlay to scroll. Loaded content has to turn scrolling on again,
  // which is checked further down.
  EXPECT_FALSE(page->collectionView()->isScrollEnabled());
  // The overlay for the failure must have been removed when the one for the information came, or
  // there would be two children.
  EXPECT_EQ(page->children().size(), 1);
  presenter->show(2);
  EXPECT_EQ(state(), "loaded 1 open");
  EXPECT_TRUE(page->collectionView()->isScrollEnabled());
  EXPECT_THAT(page->children(), IsEmpty());
}

TEST_F(ModernPageViewControllerTest, whatAnEmptyPageOffersRunsWhereThePageIsNow) {
  open();
  const auto coordinator = make<InformationViewCoordinator>(InformationViewCoordinator::EmptyState::library);
  presenter->pageContent()->send({Content::Information{coordinator}});
  // The page moves to a second stack after its empty state has been published, so a runner looked
  // up at that earlier time would be the wrong one.
  const auto before = stack, now = make<Stack>();
  now->setViewControllers({page}, false);
  window->setRootViewController(now);
  // The sender is empty and names no view to start from, so the runner has to be found from the
  // page.
  coordinator->actions()->at(0)->closure()({});
  EXPECT_THAT(before->runner->actions, IsEmpty());
  EXPECT_EQ(now->runner->actions.size(), 1);
}

TEST_F(ModernPageViewControllerTest, aShortLoadLeavesNoTrace) {
  open();
  presenter->show(3);
  // Each delayed load starts the wait again. After two rounds of 0.3 seconds, 0.6 have passed and
  // the old shelf is still uncovered, while further down a single load shows its overlay within
  // 0.6.
  for (int i = 0; i < 2; i++) {
    presenter->pageContent()->send({Content::DelayedLoading{}});
    RunLoop::main().run(0.3);
    EXPECT_FALSE(page->overlayViewController());
    EXPECT_TRUE(page->collectionController()->converter().section(0));
  }
  // Content that arrives during the wait has to cancel it. A second later the overlay would
  // otherwise come up over the new shelf.
  presenter->show(4);
  RunLoop::main().run(1);
  EXPECT_FALSE(page->overlayViewController());

  presenter->pageContent()->send({Content::DelayedLoading{}});
  RunLoop::main().run(0.6);
  EXPECT_TRUE(as<KULoadingViewController>(page->overlayViewController()));
  // Once the overlay is up, the old shelf must be gone as well, not just covered.
  EXPECT_FALSE(page->collectionController()->converter().section(0));
  // 1.2 seconds after the load began, the overlay's first subview must have become fully opaque.
  RunLoop::main().run(0.6);
  EXPECT_EQ(page->overlayViewController()->view()->subviews().front()->alpha(), 1) << "the wheel";
}

TEST_F(ModernPageViewControllerTest, tellsThePresenterAndTheMetricsThatItComesAndGoes) {
  open();
  const auto impressions = page->metricsController()->impressionsCalculator();
  EXPECT_THAT(std::exchange(presenter->log, {}), ElementsAre("didLoad", "willOpen", "willAppear", "didAppear"));
  EXPECT_TRUE(impressions->isVisible());
  // Taken from the page's own graph, because it is this page's loader that is told when the page
  // is covered.
  const auto loader = page->graph()->inject<ArtworkLoader>();
  EXPECT_FALSE(loader->isOccluded());

  const auto other = make<UIViewController>();
  stack->pushViewController(other, false);
  EXPECT_THAT(std::exchange(presenter->log, {}), ElementsAre("willDisappear", "didDisappear"));
  EXPECT_FALSE(impressions->isVisible());
  EXPECT_TRUE(loader->isOccluded());
  EXPECT_TRUE(page->dismissalActionRunner());  // it may have to close while it is covered
  // Sent while another controller is on top. The stack's runner must still receive it, though the
  // page can't be seen.
  presenter->dismissalRequest()->send(true);
  ASSERT_EQ(stack->runner->actions.size(), 1);
  EXPECT_TRUE(as<DismissAction>(stack->runner->actions[0]));

  stack->popViewController(false);
  EXPECT_THAT(std::exchange(presenter->log, {}), ElementsAre("willAppear", "didAppear")) << "it was open all the time";
  EXPECT_FALSE(loader->isOccluded());
  // Kept just for the time the page is covered; once it is back, it is let go.
  EXPECT_FALSE(page->dismissalActionRunner());
  EXPECT_THAT(ExtendedLaunchController::finished(), IsEmpty());
  presenter->launchStatus()->send({ExtendedLaunchStatus::Kind::loaded});
  EXPECT_THAT(ExtendedLaunchController::finished(), ElementsAre("TestPresenter", "TestPresenter"));

  // The fixture still holds the presenter, so neither its subjects nor the handlers attached to
  // them may keep the page alive. The run loop turns once before the last reference goes, to
  // finish work that may hold the page for a moment.
  const Weak<UIViewController> gone = page;
  stack->setViewControllers({other}, false);
  RunLoop::main().run(1);
  page = nullptr;
  EXPECT_TRUE(gone.expired());
}

TEST_F(ModernPageViewControllerTest, theBarFollowsTheHeader) {
  open();
  const auto item = page->navigationItem();
  const auto bar = stack->navigationBar();
  const auto show = [&](auto header) { presenter->pageHeader()->send({header}); };
  show(PageHeader::LargeTitle{"Library"});
  EXPECT_EQ(item->title(), "Library");
  EXPECT_EQ(item->largeTitleDisplayMode(), UILargeTitleDisplayMode::always);

  show(PageHeader::Uber{"Night Trains", UberStyle::adaptive});
  const auto titleView = as<UberNavigationTitleView>(item->titleView());
  ASSERT_TRUE(titleView);
  EXPECT_TRUE(titleView->isCustomBackButtonVisible());  // in compact width
  EXPECT_TRUE(item->manualScrollEdgeAppearanceEnabled());
  // Set by hand to stand for a bar that the large header has faded out. The plain title must bring
  // it back to 1, as no scrolling will do so any more.
  bar->setTitleOpacity(0);

  show(PageHeader::PlainTitle{"Reviews"});
  EXPECT_FALSE(item->manualScrollEdgeAppearanceEnabled());
  EXPECT_EQ(bar->titleOpacity(), 1);
  EXPECT_FALSE(titleView->hidesStandardTitle());
  EXPECT_EQ(item->largeTitleDisplayMode(), UILargeTitleDisplayMode::never);
}

// A header cell with fixed answers: 300 high and dark, which goes with the light status bar that
// is expected while it is in view. It ignores offsets and fading, so what the tests see in the bar
// comes from the page.
struct Header : Object, UberCell {
  void offsetChanged(UIScrollView&) override {}
  CGFloat fadeOut() const override { return 0; }
  void setFadeOut(CGFloat) override {}
  CGFloat uberHeight() const override { return 300; }
  UberStyle uberStyle() const override { return UberStyle::room; }
  UIUserInterfaceStyle interfaceStyle() const override { return UIUserInterfaceStyle::dark; }
};

TEST_F(ModernPageViewControllerTest, theBarFadesInAsTheHeaderScrollsAway) {
  open();
  presenter->pageHeader()->send({PageHeader::Uber{"Night Trains", UberStyle::room}});
  // 100 episodes make the page long enough for the offset of 600 used below.
  presenter->show(100);
  window->layoutIfNeeded();
  const auto view = page->collectionView();
  const auto delegate = as<ShelvesDelegate>(view->delegate());
  const auto followers = [&] { return delegate->scrollCoordinators().size(); };
  const auto before = followers();
  const auto header = make<Header>(), other = make<Header>();
  // The same header twice, then another, then none. The count must end one above where it began: a
  // repeated header is not added again, a new one takes the place of the old, and a null one adds
  // nothing.
  for (const auto& cell : {header, header, other, Ref<Header>()}) delegate->uberCellPublisher()->send(cell);
  EXPECT_EQ(followers(), before + 1);

  const auto bar = stack->navigationBar();
  const auto titleView = as<UberNavigationTitleView>(page->navigationItem()->titleView());
  EXPECT_EQ(bar->titleOpacity(), 0);
  EXPECT_TRUE(titleView->isCustomBackButtonVisible());
  EXPECT_EQ(page->preferredStatusBarStyle(), UIStatusBarStyle::lightContent);
  // 600 is past the end of a header 300 high, so the bar shows its title, the extra back button
  // goes, and the status bar loses its light style.
  view->setContentOffset({0, 600});
  window->layoutIfNeeded();
  EXPECT_EQ(bar->titleOpacity(), 1);
  EXPECT_FALSE(titleView->isCustomBackButtonVisible());
  EXPECT_EQ(page->preferredStatusBarStyle(), UIStatusBarStyle::default_);

  presenter->pageHeader()->send({PageHeader::Uber{"Night Trains", UberStyle::room}});  // the page has loaded again
  const auto newTitleView = as<UberNavigationTitleView>(page->navigationItem()->titleView());
  window->layoutIfNeeded();
  // The presentation layer holds what is on screen at this moment. The plain opacity could already
  // be 0 while an animation from a visible button was still running.
  EXPECT_EQ(newTitleView->customBackButton()->layer()->presentation()->opacity(), 0);  // it doesn't come and go

  presenter->pageHeader()->send({PageHeader::PlainTitle{"Night Trains"}});
  // With the large header this offset made the bar transparent. After a plain title the header's
  // follower must have no say, so the opacity stays at 1.
  view->setContentOffset({0, 0});
  window->layoutIfNeeded();
  EXPECT_EQ(bar->titleOpacity(), 1);
}

TEST_F(ModernPageViewControllerTest, buttonsStandInTheOrderOfTheHeader) {
  open();
  const auto menu = [](const std::string& title) { return HeaderButtonItem{HeaderButtonItem::TitledMenu{title}}; };
  presenter->headerButtonItems()->send({menu("A"), menu("B"), menu("C")});
  std::vector<std::string> titles;
  // UIKit lists right bar items from the edge inwards, so "C - B - A" in this list reads A, B, C
  // on screen. Items with a custom view are noted as "-"; here those are the spacers.
  for (const auto& item : page->navigationItem()->rightBarButtonItems())
    titles.push_back(item->customView() ? "-" : item->title().value_or("?"));
  EXPECT_THAT(titles, ElementsAre("C", "-", "B", "-", "A"));
  presenter->headerButtonItems()->send({});
  EXPECT_THAT(page->navigationItem()->rightBarButtonItems(), IsEmpty());
}

TEST_F(ModernPageViewControllerTest, aButtonStaysUnderTheFingerWhenItsPageIsLoadedAgain) {
  open();
  // Sends one follow button and returns the bar item made for it. Sent twice with equal contents,
  // it must give the same object, since a new one would end a touch that has begun on the old;
  // another show must give a new one.
  const auto buttonFor = [&](const std::string& show) {
    HeaderButtonItem item{HeaderButtonItem::Follow{show}};
    item.source = {{"kind", "follow"}, {"show", show}};
    presenter->headerButtonItems()->send({item});
    return page->navigationItem()->rightBarButtonItems().at(0);
  };
  const auto button = buttonFor("a");
  EXPECT_EQ(buttonFor("a"), button);
  EXPECT_NE(buttonFor("b"), button);
}

TEST_F(ModernPageViewControllerTest, buttonsThatAWideHeaderHasItselfAreNotInTheBar) {
  Device::mac().becomeCurrent();
  open();
  using Item = HeaderButtonItem;
  const auto show = make<ShowOffer>();
  presenter->pageHeader()->send({PageHeader::Uber{"Night Trains", UberStyle::horizontal}});
  // Two buttons are offered to the bar: one to follow the show and a menu. Which of them the bar
  // gets depends on the header that the content brings.
  presenter->headerButtonItems()->send({{Item::Follow{show}}, {Item::TitledMenu{"Tickets"}}});
  const auto buttonsUnder = [&](const Ref<ShowHeader>& header) {
    // The identifier is made from whether there is a follow action, so the two headers count as
    // different items and the second one isn't taken for the first.
    header->setIdentifier(describe(bool(header->followAction())));
    auto shelf = testShelf(header->identifier(), 1, {.itemKind = ModernShelf::ItemKind::showHeaderHorizontal});
    shelf.items = {header};
    presenter->pageContent()->send({Content::Loaded{{shelf}}});
    RunLoop::main().run(1);
    // Two buttons have one spacer between them, so 3 items give (3 + 1) / 2 = 2. One item gives 1,
    // and none gives 1 / 2, which is 0.
    return (page->navigationItem()->rightBarButtonItems().size() + 1) / 2;  // with spacers between them
  };
  const auto header = make<ShowHeader>();
  EXPECT_EQ(buttonsUnder(header), 2);
  const auto follow = make<PodcastOfferAction>();
  follow->setPodcastOffer(show);
  const auto offer = make<ShowHeader>();
  offer->setFollowAction(follow);
  offer->setLegacyFollowAction(follow);
  offer->setOfferDisplayProperties(
      OfferDisplayProperties{.kind = OfferDisplayProperties::Kind::podcast, .showOffer = show});
  // This header can follow the show by itself, so the bar is left with the menu alone.
  EXPECT_EQ(buttonsUnder(offer), 1);
}

TEST_F(ModernPageViewControllerTest, buttonsJoinTheBlurOfTheBarThatTheyComeInto) {
  open();
  const auto other = make<TestPresenter>();
  // Sent before the page exists. The page has to take up the presenter's current buttons when it
  // subscribes.
  other->headerButtonItems()->send({HeaderButtonItem{HeaderButtonItem::Follow{"a show"}}});
  const auto next = make<ModernPageViewController<TestPresenter>>(other, graph);
  // The name is given to the bar before the push, and the button can learn it no earlier than when
  // its page comes into that bar.
  stack->navigationBar()->setBackdropGroupName("bar");
  stack->pushViewController(next, false);
  const auto button = as<StyledHeaderButton>(next->navigationItem()->rightBarButtonItems().at(0)->customView());
  EXPECT_EQ(button->vevGroupName(), "bar");
}

TEST_F(ModernPageViewControllerTest, aCoveredPageLeavesTheBarToTheOther) {
  open();
  presenter->show(1);
  const auto header = make<Header>();
  as<ShelvesDelegate>(page->collectionView()->delegate())->uberCellPublisher()->send(header);
  presenter->pageHeader()->send({PageHeader::Uber{"Night Trains", UberStyle::room}});
  const auto bar = stack->navigationBar();
  // The header in view gives the bar a tint of its own. Without this check, the return to the
  // app's tint below would prove nothing.
  EXPECT_NE(bar->tintColor(), Theme::appTintColor());
  stack->pushViewController(make<UIViewController>(), false);
  EXPECT_EQ(bar->tintColor(), Theme::appTintColor());  // its back button is seen
  EXPECT_EQ(bar->titleOpacity(), 1);
  // Neither 0 nor 1, the values that a page leaves in the bar in these tests, so a write by the
  // covered page is noticed whichever of them it sets.
  constexpr CGFloat opacityOfOther = 0.5;
  const auto isLeft = [&] { return bar->titleOpacity() == opacityOfOther; };
  bar->setTitleOpacity(opacityOfOther);
  // From here to the pop, each event would change the bar if the page were on top: a header, new
  // buttons, a late header cell, scrolling and a plain title. The opacity is checked after each
  // kind of event so that a failure points at its cause.
  presenter->pageHeader()->send({PageHeader::Uber{"Night Trains", UberStyle::room}});
  EXPECT_TRUE(isLeft());
  presenter->headerButtonItems()->send({});
  EXPECT_TRUE(isLeft());
  const auto newHeader = make<Header>();  // its content came late
  as<ShelvesDelegate>(page->collectionView()->delegate())->uberCellPublisher()->send(newHeader);
  page->collectionView()->setContentOffset({0, 10});
  EXPECT_TRUE(isLeft());
  presenter->pageHeader()->send({PageHeader::PlainTitle{"Night Trains"}});
  EXPECT_TRUE(isLeft());
  stack->popViewController(false);
  // The plain title came while the page was covered, and has to take effect now that the page owns
  // the bar again.
  EXPECT_EQ(bar->titleOpacity(), 1);
}

TEST_F(ModernPageViewControllerTest, aTipStandsBesideTheFollowButtonOnce) {
  open();
  presenter->headerButtonItems()->send({HeaderButtonItem{HeaderButtonItem::Follow{"a show"}}});
  // Covers the page and uncovers it, with time for a tip to be presented. Returns null if nothing
  // is presented or if it is something other than a tip.
  const auto comeAgain = [&] {
    stack->pushViewController(make<UIViewController>(), false);
    RunLoop::main().run(1);
    stack->popViewController(false);
    RunLoop::main().run(1);
    return as<PopoverTipViewController>(page->presentedViewController());
  };
  EXPECT_TRUE(comeAgain());
  // The tap has to reach the button although the tip is showing. It closes the tip and follows the
  // show at once, and the tip must not come back on the next visit.
  InputDispatcher::shared().tap(page->navigationItem()->rightBarButtonItems().at(0)->customView().get());
  RunLoop::main().run(2);
  EXPECT_FALSE(page->presentedViewController());
  EXPECT_THAT(graph->inject<RecordingLibrary>()->calls(), ElementsAre("follow(a show, false)"));
  EXPECT_FALSE(comeAgain());
}

TEST_F(ModernPageViewControllerTest, clicksSayWhereTheyHappened) {
  open();
  presenter->pageContent()->send({Content::Loaded{{episodeShelf("a", 1), episodeShelf("b", 3)}}});
  window->layoutIfNeeded();
  // Item 2 of section 1, counted from 0: the third episode of shelf "b".
  const auto cell = page->collectionView()->cellForItem(IndexPath(2, 1));
  ASSERT_TRUE(cell);
  const auto action = make<FlowAction>(FlowPage::library);
  action->setImpressionMetrics(ImpressionMetrics{.id = {"action"}});
  // The content view lies inside the cell, so the page has to climb from the view it is given to
  // find the cell and its shelf. The item's position, 2, goes into the child and the shelf's, 1,
  // into the parent.
  const auto location = page->createLocationFields(action, cell->contentView(), {});
  ASSERT_TRUE(location && location->parent);
  EXPECT_EQ(std::as_const(location->child.fields)["locationPosition"].integer(), 2);
  EXPECT_EQ(std::as_const(location->parent->fields)["locationPosition"].integer(), 1);
  // Without a view there is no shelf to name, but a location must still be returned.
  EXPECT_FALSE(page->createLocationFields(action, nullptr, {})->parent);

  // An action run from a cell has to travel up through the page to the stack's runner.
  runAction(action, {}, *cell);
  EXPECT_THAT(stack->runner->actions, ElementsAre(action));
}

TEST_F(ModernPageViewControllerTest, refreshesOnceAndEditsWithItsPresenter) {
  open();
  presenter->log.clear();
  const Selector& refresh = MenuSelectors::refreshCommand;
  // The presenter starts with no refresh controls, so the command isn't offered until it sends
  // idle.
  EXPECT_FALSE(page->canPerformAction(refresh, nullptr));
  presenter->refreshControls()->send(RefreshControls::idle);
  EXPECT_TRUE(page->canPerformAction(refresh, nullptr));
  const auto control = page->collectionView()->refreshControl();
  ASSERT_TRUE(control);
  page->performAction(refresh, nullptr);
  // The key press is accepted while the first refresh is under way, but must not start a second
  // one: the log holds a single entry.
  EXPECT_TRUE(InputDispatcher::shared().keyPressed({Key::text, "r", KeyModifiers::command}));
  EXPECT_THAT(presenter->log, ElementsAre("refresh"));
  EXPECT_TRUE(control->isRefreshing());
  // Idle was also the last value sent, so the page must not skip equal values; this second one is
  // what ends the refresh.
  presenter->refreshControls()->send(RefreshControls::idle);
  RunLoop::main().run(0);
  EXPECT_FALSE(control->isRefreshing());
  presenter->refreshControls()->send(RefreshControls::none);
  EXPECT_FALSE(page->collectionView()->refreshControl());

  // Editing goes both ways: the presenter's value reaches the collection view, and ending it on
  // the page is written back to the presenter.
  presenter->editing()->send(true);
  EXPECT_TRUE(page->collectionView()->isEditing());
  page->setEditing(false, false);
  EXPECT_FALSE(presenter->editing()->value());
}

TEST_F(ModernPageViewControllerTest, aShortPageIsPulledAndTriesAgainToLoadTheNext) {
  open();
  presenter->refreshControls()->send(RefreshControls::idle);
  presenter->hasNext = true;
  presenter->show(1);
  // Runs an event and tells whether the page asked for the next one at least once. The counter is
  // cleared on reading, so each call answers for its own event.
  const auto triesAfter = [&](const Block& event) {
    event();
    RunLoop::main().run(1);
    return std::exchange(presenter->failedLoads, 0) > 0;
  };
  // No event is needed the first time: a single episode doesn't fill the window, so showing it is
  // enough to make the page ask.
  EXPECT_TRUE(triesAfter([] {}));
  EXPECT_EQ(page->collectionView()->subviews().back(), page->collectionView()->refreshControl());
  // After a failed load the page must wait. If it asked again by itself, a short page without a
  // connection would go on asking for ever.
  EXPECT_FALSE(triesAfter([] {}));
  // Coming back to the page, the app becoming active, a drag and a turn of the wheel are each a
  // reason to try again.
  EXPECT_TRUE(triesAfter([&] {
    stack->pushViewController(make<UIViewController>(), false);
    stack->popViewController(false);
  }));
  EXPECT_TRUE(triesAfter([] { NotificationCenter::defaultCenter().post(UIApplicationDidBecomeActiveNotification); }));
  EXPECT_TRUE(triesAfter([&] { InputDispatcher::shared().drag(window.get(), {200, 600}, {200, 400}); }));
  EXPECT_TRUE(triesAfter([] { InputDispatcher::shared().wheelTurned({200, 600}, {0, 100}); }));
  presenter->log.clear();
  // Pulled down by 400 points. The page is too short to scroll, yet the pull must reach the
  // refresh control, and just once.
  InputDispatcher::shared().drag(window.get(), {200, 300}, {200, 700});
  EXPECT_THAT(presenter->log, ElementsAre("refresh"));
}

TEST_F(ModernPageViewControllerTest, mayBeEditedBeforeItIsLoaded) {
  presenter = make<TestPresenter>();
  page = make<ModernPageViewController<TestPresenter>>(presenter, graph);
  // There is no collection view yet, so the page has to remember the state and apply it when its
  // view is loaded.
  page->setEditing(true, false);
  page->loadViewIfNeeded();
  EXPECT_TRUE(page->collectionView()->isEditing());
}

TEST_F(ModernPageViewControllerTest, theMacsFilterButtonComesAndGoesWithThePage) {
  Device::mac().becomeCurrent();
  open();
  const auto bar = stack->navigationBar();
  // Gives the button if it is the bar's sole accessory view, and null otherwise. Two buttons left
  // by two pages would therefore fail as well.
  const auto filterButton = [&] {
    const auto views = bar->accessoryViews();
    return views.size() == 1 ? as<FilterButton>(views[0]) : nullptr;
  };
  const auto button = filterButton();
  ASSERT_TRUE(button);
  EXPECT_FALSE(button->isSelected());
  // Entry 1 is "new". The button looks selected because this is not the default filter, entry 0.
  presenter->selectedFilter()->send(presenter->filters()->value()[1]);
  EXPECT_TRUE(button->isSelected());
  EXPECT_EQ(filterButton(), button);  // the keyboard may be on it

  stack->pushViewController(make<UIViewController>(), false);
  EXPECT_FALSE(filterButton());
  // A filter that changes under another page must not bring the button back into that page's bar.
  presenter->selectedFilter()->send(presenter->filters()->value()[0]);
  EXPECT_FALSE(filterButton());
  stack->popViewController(false);
  EXPECT_TRUE(filterButton());
  stack->pushViewController(make<ModernPageViewController<TestPresenter>>(make<TestPresenter>(), graph), false);
  EXPECT_TRUE(filterButton());  // the other page's
  stack->popViewController(false);
  // The page that leaves takes its own button away, and must not take the one that the returning
  // page has just put in.
  EXPECT_TRUE(filterButton());
  presenter->isFilterVisible()->send(false);
  EXPECT_FALSE(filterButton());
}

TEST_F(ModernPageViewControllerTest, aCoveredPageReportsNothing) {
  const auto url = URL::parse("https://catalogue.example/browse").value();
  const auto browse = make<ModernPageViewController<StorePagePresenter>>(make<StorePagePresenter>(graph, url), graph);
  open();
  stack->setViewControllers({browse}, false);
  RunLoop::main().run(1);
  const auto impressions = browse->metricsController()->impressionsCalculator();
  EXPECT_TRUE(impressions->isVisible());
  stack->pushViewController(make<UIViewController>(), false);
  // Content that loads while the page is covered must not mark it as visible again.
  browse->presenter()->refresh();
  RunLoop::main().run(1);
  EXPECT_FALSE(impressions->isVisible());
}

TEST_F(ModernPageViewControllerTest, aCoveredPageThatLoadsAgainKeepsItsPlaceAndShowsNothingOfBefore) {
  open();
  presenter->show(40);
  RunLoop::main().run(1);
  const auto view = page->collectionView();
  // The offset of a page at rest is read and not taken as 0, because the bar may shift it.
  const auto top = view->contentOffset().y;
  view->setContentOffset({0, 900});
  // Loads again under a cover twice. In the first round the content arrives before the user comes
  // back, so the offset of 900 is kept. In the second it arrives after, when the loading page has
  // been seen, so the new content starts at the top. The order matters, as the first round leaves
  // the 900 that the second begins with.
  for (const bool isLate : {false, true}) {
    SCOPED_TRACE(isLate);
    stack->pushViewController(make<UIViewController>(), false);
    presenter->pageContent()->send({Content::Loading{}});
    view->layoutIfNeeded();
    EXPECT_TRUE(page->overlayViewController()) << "a finger that begins to go back sees the page as it is";
    if (!isLate) presenter->show(41);
    stack->popViewController(false);
    RunLoop::main().run(1);
    EXPECT_EQ(bool(page->overlayViewController()), isLate);
    // While loading goes on, the shelves of before must not be found behind the overlay.
    EXPECT_EQ(bool(page->collectionController()->converter().section(0)), !isLate);
    presenter->show(42);
    RunLoop::main().run(1);
    EXPECT_FALSE(page->overlayViewController());
    EXPECT_EQ(view->contentOffset().y, isLate ? top : 900);
  }
}

TEST_F(ModernPageViewControllerTest, aSearchGoesOnReportingWhatIsSeen) {
  const auto search = make<SearchPresenter>(graph);
  const auto searchPage = make<ModernPageViewController<SearchPresenter>>(search, graph);
  window = make<UIWindow>();
  window->setRootViewController(searchPage);
  window->makeKeyAndVisible();
  RunLoop::main().run(1);
  const auto term = make<SearchAction>();
  term->setTerm("night");
  // The second search brings the same results, which must be reported again although the list
  // hardly changes.
  for (const auto* what : {"results", "the same results again"}) {
    searchPage->perform(term, {});
    RunLoop::main().run(1);
    EXPECT_TRUE(searchPage->metricsController()->impressionsCalculator()->isVisible());
    EXPECT_FALSE(searchPage->metricsController()->impressionsTracker()->impressions().empty()) << what;
  }

  // The elements reported so far, without repeats, so that two moments can be compared by name.
  const auto seen = [&] {
    std::set<std::string> seen;
    for (const auto& impression : searchPage->metricsController()->impressionsTracker()->impressions())
      seen.insert(impression.id.element);
    return seen;
  };
  const auto results = seen();
  // Cancelling leaves the results for what the search page shows without a term. That has to be
  // reported, and nothing of the results may remain among it.
  as<SearchExtension>(search->pageExtensions().at(0))
      ->term()
      ->send(SearchExtensionTerm{.kind = SearchExtensionTerm::Kind::cancelled});
  RunLoop::main().run(1);
  EXPECT_FALSE(seen().empty());
  for (const auto& result : results) EXPECT_FALSE(seen().contains(result)) << result;
}

}
}
