
/*
 * Runs the page presenters against a provider that serves the documents a test has set or written
 * to a file, and checks the states their content goes through. A test prepares a document, a
 * failure or a delay for an address, calls the presenter as a screen would, and turns the run
 * loop. follow records every state with the identifiers of its items, and turn hands back those
 * recorded since the last turn. The order of the steps matters: a delay or failure has to be set
 * before the load it is meant for.
 */
#include <gmock/gmock.h>

#include <fstream>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/EmptyModel.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Presenters/HearkenPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernEpisodesPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernLibraryPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ModernStationDetailPresenter.h"
#include "AppFamily/MercatorKit/Presenters/SearchPresenter.h"
#include "AppFamily/MercatorKit/Presenters/ShowListPresenter.h"
#include "AppFamily/MercatorKit/Presenters/StorePagePresenter.h"
#include "AppFamily/MercatorKit/Services/PageServices.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/StoreDataCache.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderWrapper.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/IndexPath.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;

// Throws if the text is no address, so a misspelt one ends the test there.
URL url(const std::string& text) { return URL::parse(text).value(); }

// Builds a document with a single shelf, which is there even when titles is empty. An item has its
// title as identifier too, so the states read like the titles: page({"1", "2"}) is recorded as
// "loaded 1 2". Keys in others are added, or replace those set here.
JSON page(const std::vector<std::string>& titles, JSON others = JSON::object()) {
  JSON items = JSON::array();
  for (const auto& title : titles) items.push_back({{"identifier", title}, {"title", title}});
  JSON shelves = JSON::array();
  shelves.push_back({{"identifier", "shows"}, {"itemKind", "largeLockup"}, {"items", items}});
  JSON document{{"id", "page"}, {"title", "Page"}, {"shelves", shelves}};
  document.update(others);
  return document;
}

struct PagePresentersTest : testing::Test {
  // library is made by its member initializer, so it already exists when the graph is put together
  // here.
  PagePresentersTest() {
    resetFamily();
    provider = make<FileStoreDataProvider>("PagePresentersTests");
    graph =
        make<BaseObjectGraph>("Test", std::vector{Dependency::satisfying<StoreDataProviderProtocol>(provider),
                                                  Dependency::satisfying<LibraryActionControllerProtocol>(library)});
  }
  // Many tests never write a file; removing a directory that isn't there is no error.
  ~PagePresentersTest() override { std::filesystem::remove_all("PagePresentersTests"); }

  // The subject hands over its current value on subscribing, so the state at that moment is
  // recorded as well. Following another presenter replaces the subscription, and the one before is
  // no longer recorded.
  void follow(const ModernPagePresenter& presenter) {
    subscription = presenter.pageContent()->sink([this](const PageContent<ModernShelf>& content) {
      auto state = content.automationState();
      if (const auto* loaded = std::get_if<PageContent<ModernShelf>::Loaded>(&content.value))
        for (const auto& shelf : loaded->sections)
          for (const auto& item : shelf.items) state += " " + item->identifier();
      states.push_back(state);
    });
  }
  std::vector<std::string> turn(double seconds = 0) {
    // What is due on the run loop within these seconds has happened when this returns. The
    // exchange empties the record, so a call whose result is dropped clears the way for the next
    // expectation.
    RunLoop::main().run(seconds);
    return std::exchange(states, {});
  }

  // As in the app. Nobody announces that the file has changed.
  Ref<BaseObjectGraph> graphThatKeepsDocuments() const {
    // The maker is static and captures this, so it may be called only while the fixture lives. It
    // returns the fixture's provider, which lets a test change delays and failures after the graph
    // has been built.
    StoreDataProviderFactory::setMaker([this](const auto&) { return provider; });
    const auto configuration = make<ClientConfiguration>(nullptr, nullptr, make<NetworkObserver>());
    const auto kept =
        make<StoreDataProviderWrapper>(make<StoreDataProviderFactory>(configuration), nullptr, make<StoreDataCache>());
    // Unlike the fixture's own graph this one has no library.
    return make<BaseObjectGraph>("Test", std::vector{Dependency::satisfying<StoreDataProviderProtocol>(kept)});
  }
  static void writeBrowse(const std::string& show) {
    std::filesystem::create_directory("PagePresentersTests");
    // The stream is a temporary that is closed at the end of the statement, so the whole file is
    // written before the next step can read it. The edit button is there to show later whether the
    // header is cleared along with the content.
    std::ofstream("PagePresentersTests/browse.json")
        << page({show}, {{"headerButtonItems", JSON::array({{{"kind", "edit"}}})}});
  }

  const URL browse = url("https://catalogue.example/browse");
  Ref<FileStoreDataProvider> provider;
  Ref<RecordingLibrary> library = make<RecordingLibrary>();
  Ref<BaseObjectGraph> graph;
  std::vector<std::string> states;
  Combine::AnyCancellable subscription;
};

TEST_F(PagePresentersTest, loadsAPageFromAFileAtTheSecondTry) {
  const auto presenter = make<StorePagePresenter>(graph, url("https://catalogue.example/browse"));
  follow(*presenter);
  presenter->viewDidLoad();
  EXPECT_THAT(turn(), ElementsAre("loading", "failed"));
  // The directory appears only now, so the first load found no file and failed.
  std::filesystem::create_directory("PagePresentersTests");
  std::ofstream("PagePresentersTests/browse.json") << page({"Night Trains"});
  // The get throws unless the content is in its failed state, and the retry used is the one that
  // the content itself offers to the screen.
  std::get<PageContent<ModernShelf>::Failed>(presenter->pageContent()->value().value).retry();
  EXPECT_THAT(turn(), ElementsAre("loading", "loaded Night Trains"));
  EXPECT_TRUE(provider->requests().back().isRefresh) << "what failed may have been kept";
  EXPECT_TRUE(presenter->pageModel()->value());
  EXPECT_EQ(std::get<PageHeader::PlainTitle>(presenter->pageHeader()->value().value).title, "Page");
}

TEST_F(PagePresentersTest, listenNowIsAskedForOnceThoughItIsPreparedAndShown) {
  const auto listen = url("library://listen");
  provider->setFailure(listen, make<Error>("Not yet"));
  const auto prepared = make<HearkenProvider>(graph, HearkenPlatformContext::app);
  // adding returns a new graph, which the presenter is then made with. The prepared provider keeps
  // the graph from before.
  graph = graph->adding(Dependency::satisfying<HearkenProvider>(prepared));
  prepared->loadPageContent();
  const auto presenter = make<HearkenPresenter>(graph);
  follow(*presenter);
  presenter->viewDidLoad();
  EXPECT_THAT(turn(), ElementsAre("loading", "failed"));
  // Both the provider and the presenter have wanted the page by now, yet they share one request
  // and its failure.
  EXPECT_EQ(provider->requests().size(), 1u);
  // The failure goes first, because setting the document makes the page load again, and that load
  // would still fail.
  provider->setFailure(listen, nullptr);
  provider->setDocument(listen, page({"A"}));
  EXPECT_THAT(turn(), ElementsAre("loading", "loaded A"));
  EXPECT_EQ(provider->requests().size(), 2u);
}

TEST_F(PagePresentersTest, whatPlaysKeepsItsPlaceUntilListenNowIsOpenedAnew) {
  graph = graph->adding(Dependency::satisfying<LibraryDataProviderProtocol>(library));
  const auto show = [&](const std::vector<std::string>& upNext, const std::vector<std::string>& news) {
    const auto shelf = [](const std::string& name, const std::vector<std::string>& episodes) {
      auto items = JSON::array();
      // The identifier doubles as orrinId, so become can reach the play state of an episode by the
      // name that the recorded states show.
      for (const auto& each : episodes) items.push_back({{"identifier", each}, {"orrinId", each}});
      return JSON{{"identifier", name}, {"itemKind", "episodeMultiShow"}, {"items", items}};
    };
    provider->setDocument(url("library://listen"),
                          {{"id", "listen"}, {"shelves", JSON::array({shelf("next", upNext), shelf("new", news)})}});
  };
  using State = EpisodePlayState;
  const auto become = [&](const std::string& episode, const State& state) {
    library->episodePlayStateController()->stateMachine(OrrinId{episode})->transition(state);
  };
  show({"1", "2"}, {"3", "4"});
  const auto presenter = make<HearkenPresenter>(graph);
  follow(*presenter);
  presenter->viewDidLoad();
  presenter->pageWillOpen();
  EXPECT_EQ(turn().back(), "loaded 1 2 3 4");
  become("3", {State::Current{}});
  show({"3", "1", "2"}, {"4"});
  // The document has moved 3 from the second row to the front of the first. The first row follows,
  // but 3 also stays in the second because it was played from there, so it is listed twice.
  EXPECT_THAT(turn(), ElementsAre("loaded 3 1 2 3 4"));
  become("3", {State::Started{}});
  become("2", {State::Current{}});
  show({"2", "3", "1"}, {"4"});
  // Now 2 plays and the document puts it in front, yet the order on screen stays 3 1 2. Had it
  // followed, the row would have shifted under the user.
  EXPECT_THAT(turn(), ElementsAre("loaded 3 1 2 3 4")) << "both rows are where the finger was";
  become("2", {State::Started{}});
  presenter->pageWillOpen();
  // Opening the page anew lets go of the kept places: the order is that of the latest document,
  // and the second 3 is gone.
  EXPECT_THAT(turn(), ElementsAre("loaded 2 3 1 4"));
  become("1", {State::Current{}});
  show({"1", "2", "3"}, {"4"});
  EXPECT_THAT(turn(), ElementsAre("loaded 2 3 1 4"));
  become("1", {State::Started{}});
  become("3", {State::Current{}});
  show({"3", "1", "2"}, {"4"});
  // The same holds when playback goes from one episode to the next: 1 and then 3 would have moved
  // to the front, but 2 3 1 stays until the page is opened.
  EXPECT_THAT(turn(), ElementsAre("loaded 2 3 1 4")) << "as the one left of it";
  presenter->pageWillOpen();
  EXPECT_THAT(turn(), ElementsAre("loaded 3 1 2 4"));
  presenter->pageWillOpen();
  EXPECT_THAT(turn(), ElementsAre()) << "nothing has changed since";
}

TEST_F(PagePresentersTest, followsItsDocumentWithoutALoadingState) {
  const auto shows = url("library://shows");
  provider->setDocument(shows, page({"A"}));
  const auto presenter = make<ShowListPresenter>(graph, ShowListPresenter::Kind::shows, true);
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  // Setting a document announces the change, and the page loads again by itself. As something is
  // already on screen, no loading state comes between.
  provider->setDocument(shows, page({"A", "B"}));
  EXPECT_THAT(turn(), ElementsAre("loaded A B"));
  provider->setFailure(shows, make<Error>());
  provider->setDocument(shows, page({"C"}));
  // The announced change leads to a load that fails, and the list that is there stays: neither
  // "failed" nor C is shown.
  EXPECT_THAT(turn(), ElementsAre());
  provider->setFailure(shows, nullptr);
  provider->setDocument(shows, page({}));
  // An empty shelf isn't shown as a loaded list without items but as information.
  EXPECT_THAT(turn(), ElementsAre("information"));
}

TEST_F(PagePresentersTest, looksForNewsWhenItIsOpenedOrReturnedToAfterAWhile) {
  // The documents are kept by a cache here, and a rewritten file isn't announced, so a change is
  // found only if the presenter looks for it.
  const auto keeping = graphThatKeepsDocuments();
  const auto open = make<StorePagePresenter>(keeping, browse);
  writeBrowse("Monday");
  follow(*open);
  open->viewDidLoad();
  EXPECT_THAT(turn(), ElementsAre("loading", "loaded Monday"));

  writeBrowse("Tuesday");
  open->viewDidAppear();
  // The page was loaded a moment ago, so appearing again doesn't make it look, and Tuesday stays
  // unseen for this minute.
  EXPECT_THAT(turn(60), ElementsAre());
  turn(24 * 60 * 60);
  // Coming back to the app and coming back to the page both count as a return; the next step takes
  // the other way.
  open->appDidBecomeActive();
  EXPECT_THAT(turn(), ElementsAre("loaded Tuesday"));
  turn(24 * 60 * 60);
  open->viewDidAppear();
  // The file is still Tuesday's, so a look that finds the same document publishes nothing.
  EXPECT_THAT(turn(), ElementsAre()) << "nothing is new";

  turn(24 * 60 * 60);
  writeBrowse("Thursday");
  // With a delay of one second the two sources can be told apart: the kept document shows at once,
  // the one from the file only in the turn of two seconds.
  provider->setDelay(1);
  const auto other = make<StorePagePresenter>(keeping, browse);
  follow(*other);
  other->viewDidLoad();
  EXPECT_THAT(turn(), ElementsAre("loading", "loaded Tuesday"));
  EXPECT_THAT(turn(2), ElementsAre("loaded Thursday"));

  writeBrowse("Friday");
  // The kept document now bears a date that lies ahead of the clock. Its age would come out
  // negative, and a plain comparison would call it fresh for a long time, but the page still looks
  // for news.
  RunLoop::main().setDate({0});  // the clock was ahead
  other->viewDidAppear();
  EXPECT_THAT(turn(2), ElementsAre("loaded Friday"));
}

TEST_F(PagePresentersTest, noListenerSeesThePagesOfTheOneBefore) {
  // The graph keeps documents, so what was read under one account is still at hand when another
  // takes over, which is the case this test is about.
  const auto keeping = graphThatKeepsDocuments();
  const auto presenter = make<StorePagePresenter>(keeping, browse);
  writeBrowse("Nobody's");
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  writeBrowse("Ada's");
  ACAccountStore::setActiveAccount("ada");
  // The change of account alone makes the page load again, with no loading state between the two.
  EXPECT_THAT(turn(), ElementsAre("loaded Ada's")) << "the page stays where it was read";

  provider->setDelay(1);
  // This load takes a second. The one made below it has no delay and is refused as signed out, so
  // the session ends while the slow one is still on its way, and its page must not show any more.
  presenter->viewDidLoad();
  provider->setDelay(0);
  provider->setFailure(browse, make<SignedOutError>());
  keeping->inject<StoreDataProviderProtocol>()->load({.url = browse, .isRefresh = true});
  EXPECT_THAT(turn(2), ElementsAre("loading", "failed"));
  EXPECT_EQ(ACAccountStore::activeAccount(), std::nullopt) << "the store has ended the session";
  // The header goes with the content: neither the title nor the edit button of the earlier page is
  // left beside the failure.
  EXPECT_EQ(std::get<PageHeader::PlainTitle>(presenter->pageHeader()->value().value).title, std::nullopt);
  EXPECT_TRUE(presenter->headerButtonItems()->value().empty());

  presenter->viewDidAppear();
  // The store still refuses, so appearing again tries in silence and leaves the failure on screen
  // without a new state.
  EXPECT_THAT(turn(), ElementsAre());
  provider->setFailure(browse, nullptr);
  presenter->viewDidAppear();
  EXPECT_THAT(turn(), ElementsAre("loading", "loaded Ada's")) << "who comes back needn't sign in for it any more";
}

TEST_F(PagePresentersTest, unfollowsAShowThatIsDeleted) {
  provider->setDocument(url("library://shows"), page({"A"}));
  const auto presenter = make<ShowListPresenter>(graph, ShowListPresenter::Kind::shows, true);
  presenter->viewDidLoad();
  turn();
  const auto shelf = std::get<PageContent<ModernShelf>::Loaded>(presenter->pageContent()->value().value).sections.at(0);
  const auto deletion = presenter->deletableExtension().value();
  // The shelf holds large lockups of shows, the kind that the extension lets go; the item's
  // identifier is what the library is asked to unfollow.
  ASSERT_TRUE(deletion.isDeletable(shelf.items[0], shelf));
  deletion.deleteItem(shelf.items[0], shelf, nullptr);
  EXPECT_THAT(library->calls(), ElementsAre("unfollow(A)"));
}

TEST_F(PagePresentersTest, theStationsPageClosesWithTheStation) {
  const auto morning = library->createStation("Morning Walk"), evening = library->createStation("Evening Walk");
  // Starts from an empty list, as if the library hadn't been read when the page opens. No address
  // is given, so the presenter derives it from the uuid of the station.
  library->stations()->send({});
  const auto presenter = make<ModernStationDetailPresenter>(graph, std::nullopt, morning, false);
  int requests = 0;
  // The current value, false, arrives at once and adds 0; a request adds 1. The subscription is
  // kept in a variable because it would be cancelled as soon as it was destroyed.
  const auto counting = presenter->dismissalRequest()->sink([&](bool isAsked) { requests += isAsked; });
  const auto expect = [&](std::vector<Ref<StationDetail>> stations, int asked) {
    library->stations()->send(std::move(stations));
    EXPECT_EQ(requests, asked);
  };
  expect({evening}, 0);  // the library is still being read
  // Here the station is seen for the first time, which arms the page: the list of the next step is
  // the same as the first one, but now it asks for dismissal.
  expect({evening, morning}, 0);
  expect({evening}, 1);
}

TEST_F(PagePresentersTest, letsTheUserChooseTheLinksOfTheLibrary) {
  auto document = page({"shows", "channels", "latestEpisodes"});
  // The presenter finds its links by this kind of shelf; with the usual largeLockup there would be
  // nothing to choose.
  document["shelves"][0]["itemKind"] = "linkListLibrary";
  document["headerButtonItems"] = JSON::array({{{"kind", "edit"}}});
  provider->setDocument(url("library://library"), document);
  const auto presenter = make<ModernLibraryPresenter>(graph);
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  const auto selection = presenter->multiSelectableExtension();
  std::vector<NSInteger> selected;
  // Takes the place of the list on screen. As long as it isn't set, the presenter doesn't select
  // anything.
  selection->selectItem = [&](const IndexPath& at) { selected.push_back(at.item()); };
  const auto shelf = std::get<PageContent<ModernShelf>::Loaded>(presenter->pageContent()->value().value).sections.at(0);
  EXPECT_TRUE(selection->isSelectable(shelf.items[1], shelf)) << "its cell is ready for it";
  EXPECT_FALSE(selection->claims(shelf.items[1], shelf)) << "but taps open the link";
  // Fetched anew for each use, because the edit button is replaced by a done button and back.
  const auto button = [&] { return presenter->headerButtonItems()->value().at(0); };
  button().handler();
  EXPECT_TRUE(presenter->editing()->value());
  EXPECT_TRUE(std::holds_alternative<HeaderButtonItem::Done>(button().type));
  turn();
  // Nothing has been hidden yet, so entering the editing mode selects the three links at positions
  // 0, 1 and 2.
  EXPECT_THAT(selected, ElementsAre(0, 1, 2));
  ASSERT_TRUE(selection->claims(shelf.items[1], shelf));
  // Deselecting "channels" saves it as hidden at once, but the list keeps showing it until editing
  // ends; only then do two links remain.
  selection->didDeselect(shelf.items[1], shelf);
  turn();
  button().handler();
  EXPECT_TRUE(std::holds_alternative<HeaderButtonItem::Edit>(button().type));
  EXPECT_THAT(turn(), ElementsAre("loaded shows latestEpisodes"));

  const auto tip = Combine::AnyPublisher<bool>::just(false);  // the app's own menu
  // A second menu over the same user defaults shows the link again, and the page follows though it
  // made neither the change nor this provider.
  make<TabMenuProvider>(graph, NSUserDefaults::standard(), tip, InterfaceMode::tabBar)
      ->show(NavigationTab::Kind::channels);
  EXPECT_THAT(turn(), ElementsAre("loaded shows channels latestEpisodes"));
}

TEST_F(PagePresentersTest, letsTheUserMoveTheLinksOfTheLibrary) {
  auto document = page({"shows", "channels", "latestEpisodes"});
  document["shelves"][0]["itemKind"] = "linkListLibrary";
  provider->setDocument(url("library://library"), document);
  const auto presenter = make<ModernLibraryPresenter>(graph);
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  const auto shelf = std::get<PageContent<ModernShelf>::Loaded>(presenter->pageContent()->value().value).sections.at(0);
  const auto reordering = presenter->reorderingExtension().value();
  // Asked twice of the same extension: it looks at the editing state at the time of the question,
  // and the answer changes without a new extension.
  EXPECT_FALSE(reordering.canReorder(shelf.items[2], shelf));
  presenter->editing()->send(true);
  EXPECT_TRUE(reordering.canReorder(shelf.items[2], shelf));
  // The new order is handed over whole, with the third link moved to the front. The turn after it
  // clears the record, so the last expectation shows the order as it is after editing.
  reordering.didReorder(shelf, {shelf.items[2], shelf.items[0], shelf.items[1]});
  turn();
  presenter->editing()->send(false);
  EXPECT_THAT(turn(), ElementsAre("loaded latestEpisodes shows channels"));
}

TEST_F(PagePresentersTest, publishesOnlyTheLatestLoad) {
  const auto shows = url("library://shows");
  provider->setDocument(shows, page({"old"}));
  const auto presenter = make<ShowListPresenter>(graph, ShowListPresenter::Kind::shows, true);
  follow(*presenter);
  // The first load answers after two seconds. The document set below starts a second one that
  // needs only one, so the older answer comes last and has to be dropped. Three seconds are enough
  // for both to arrive.
  provider->setDelay(2);
  presenter->viewDidLoad();
  provider->setDelay(1);
  provider->setDocument(shows, page({"new"}));
  EXPECT_THAT(turn(3), ElementsAre("loading", "loaded new"));
}

TEST_F(PagePresentersTest, appendsPagesUntilOneComesAgain) {
  provider->setDocument(url("library://a"), page({"1", "2"}, {{"nextPageUrl", "library://b"}}));
  // This page names itself as the next and repeats the item 2. An endless list would result if the
  // address weren't recognized.
  provider->setDocument(url("library://b"), page({"2", "3"}, {{"nextPageUrl", "library://b"}}));
  const auto presenter = make<StorePagePresenter>(graph, url("library://a"));
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  ASSERT_TRUE(presenter->hasNextPage());
  presenter->loadNextPage();
  // Asked again while the page is under way, as happens when scrolling goes on. The items are
  // still added once: 1 2 and 2 3 become 1 2 3.
  presenter->loadNextPage();
  EXPECT_TRUE(presenter->isLoadingNextPage());
  EXPECT_THAT(turn(), ElementsAre("loaded 1 2 3"));
  EXPECT_FALSE(presenter->hasNextPage());
}

TEST_F(PagePresentersTest, endsWhereTheNextPagesBringNothingNew) {
  const auto address = [](int number) { return "library://page" + std::to_string(number); };
  // Twenty pages with addresses of their own, so that no repeated address ends the list. They hold
  // "1", apart from the third, which holds "2".
  for (int i = 0; i < 20; ++i)
    provider->setDocument(url(address(i)), page({i == 2 ? "2" : "1"}, {{"nextPageUrl", address(i + 1)}}));
  const auto presenter = make<StorePagePresenter>(graph, url(address(0)));
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  int count = 1;
  // Page 0 is counted beforehand. Pages 1 and 2 are loaded, the second of them with news, and then
  // 3, 4 and 5 add nothing, after which no further page is offered: six in all. The bound of 20
  // ends the loop if that never happens.
  for (; presenter->hasNextPage() && count < 20; ++count) {
    presenter->loadNextPage();
    turn();
  }
  EXPECT_EQ(count, 6);  // with news on the first and third
}

TEST_F(PagePresentersTest, showsWhetherTheNextPageIsLoading) {
  // An empty model at the end of the list stands for the page that is still to come. Its
  // identifier is taken from a fresh one, so the test doesn't depend on how it is spelt.
  const auto loading = "loaded 1 " + make<EmptyModel>()->identifier();
  provider->setDocument(url("library://a"), page({"1"}, {{"nextPageUrl", "library://b"}}));
  provider->setDocument(url("library://b"), page({"2"}));
  provider->setFailure(url("library://b"), make<Error>());
  const auto presenter = make<StorePagePresenter>(graph, url("library://a"));
  follow(*presenter);
  presenter->viewDidLoad();
  // Asked before the run loop has turned once. The failure of the second page shows only after the
  // call below, when the row for the next page disappears.
  presenter->loadNextPage();
  EXPECT_THAT(turn(), ElementsAre("loading", loading));
  presenter->loadNextPage();
  EXPECT_THAT(turn(1), ElementsAre("loaded 1"));
  provider->setFailure(url("library://b"), nullptr);
  presenter->loadNextPage();
  // The next page can be had again, but the first one can't. The refresh fails without taking the
  // list away, and the page asked for before it is still added.
  provider->setFailure(url("library://a"), make<Error>());
  presenter->refresh();
  EXPECT_THAT(turn(), ElementsAre(loading, "loaded 1 2")) << "loading anew has failed, the next page is still wanted";
}

TEST_F(PagePresentersTest, aChangeLeavesTheListAsLongAsItWas) {
  const auto write = [&](const std::string& first) {
    // The first page is written last, so a load set off by its change finds the other two already
    // in place.
    provider->setDocument(url("library://b"), page({"3"}, {{"nextPageUrl", "library://c"}}));
    provider->setDocument(url("library://c"), page({"4"}));
    provider->setDocument(url("library://a"), page({first}, {{"nextPageUrl", "library://b"}}));
  };
  write("1");
  const auto presenter = make<StorePagePresenter>(graph, url("library://a"));
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  presenter->loadNextPage();
  const auto more = " " + make<EmptyModel>()->identifier();
  EXPECT_THAT(turn(), ElementsAre("loaded 1 3" + more));
  write("2");
  // Two pages were on screen, so two are loaded again before anything is published: the change
  // shows as 2 3 in one step and the list doesn't shrink to 2 in between.
  EXPECT_THAT(turn(), ElementsAre("loaded 2 3" + more));
  provider->setFailure(url("library://b"), make<Error>());
  presenter->refresh();
  EXPECT_THAT(turn(), ElementsAre()) << "it stays as it is";

  // Signs in, drops the states this causes, and ends the session again, so what it returns comes
  // from the end of the session alone.
  const auto endSession = [&] {
    ACAccountStore::setActiveAccount("ada");
    turn();
    ACAccountStore::sessionDidEnd();
    return turn();
  };
  // After a session has ended the old items may not stay, so here the page starts anew. The second
  // page fails, and the first is shown without it.
  EXPECT_THAT(endSession(), ElementsAre("loading", "loaded 2" + more)) << "the rest can still be asked for";
  provider->setFailure(url("library://b"), nullptr);
  presenter->loadNextPage();
  turn();
  EXPECT_THAT(endSession(), ElementsAre("loading", "loaded 2 3" + more));
  presenter->viewWillAppear();
  // With the page in sight only the first page is waited for, so the list comes back as 2; out of
  // sight, above, it came back at its former length.
  EXPECT_THAT(endSession(), ElementsAre("loading", "loaded 2" + more)) << "nobody waits for what is out of sight";
  presenter->viewWillDisappear();
  presenter->loadNextPage();
  turn();
  provider->setDelay(1);
  EXPECT_THAT(endSession(), ElementsAre("loading"));
  // A page takes one second to come. After 1.5 seconds the first is there and the second, due at
  // two, is awaited, so nothing is published yet; once the page appears, it shows what it has.
  EXPECT_THAT(turn(1.5), ElementsAre());
  presenter->viewWillAppear();
  EXPECT_THAT(turn(3), ElementsAre("loaded 2" + more)) << "nor for what was to come";
}

TEST_F(PagePresentersTest, loadsAnotherListForAnotherFilter) {
  auto document = page({"heard", "unheard"});
  // The second item is marked as unplayed. The filtered address is served from this same document,
  // so the filter leaves "unheard" alone.
  document["shelves"][0]["items"][1]["filters"] = {"unplayed"};
  provider->setDocument(url("library://episodes/latest"), document);
  const auto presenter = make<ModernEpisodesPresenter>(EpisodeListType{EpisodeListType::Kind::latest}, true, graph);
  follow(*presenter);
  presenter->viewDidLoad();
  turn();
  ASSERT_TRUE(presenter->isFilterVisible()->value());
  presenter->selectedFilter()->send(presenter->filters()->value()[1]);
  EXPECT_THAT(turn(), ElementsAre("delayedLoading", "loaded unheard"));
  // The new document has no unplayed episode. The list is empty because of the filter, so the bar
  // stays and "all" can be chosen again.
  provider->setDocument(url("library://episodes/latest"), page({"heard"}));
  EXPECT_THAT(turn(), ElementsAre("information"));
  EXPECT_TRUE(presenter->isFilterVisible()->value());
}

TEST_F(PagePresentersTest, searchesWhileTypingAndWhenAsked) {
  const std::string search = "https://catalogue.example/search";
  provider->setDocument(url(search), page({"landing"}));
  auto hints = page({"night", "nightingale"});
  // Without a title of its own the page of hints falls back to the general title of the search
  // tab, which is checked below.
  hints.erase("title");
  provider->setDocument(url(search + "/hints"), hints);
  provider->setDocument(url(search + "/results"), page({"Night Trains"}));
  const auto presenter = make<SearchPresenter>(graph);
  const auto field = as<SearchExtension>(presenter->pageExtensions().at(0));
  const auto type = [&](const std::string& text, SearchExtensionTerm::Kind kind) {
    field->term()->send(SearchExtensionTerm{text, text, kind});
  };
  using enum SearchExtensionTerm::Kind;
  follow(*presenter);
  presenter->viewDidLoad();
  EXPECT_THAT(turn(), ElementsAre("loading", "loaded landing"));
  type("", beginEditing);
  EXPECT_FALSE(field->hidesScopeControl()->value());
  type("n", changed);
  type("night", changed);
  // Typing has to pause before hints are fetched: nothing happens within 0.2 seconds, and by 0.4
  // there are hints, for "night" and not for the "n" before it.
  EXPECT_THAT(turn(0.2), ElementsAre());
  EXPECT_THAT(turn(0.2), ElementsAre("delayedLoading", "loaded night nightingale"));
  EXPECT_EQ(std::get<PageHeader::LargeTitle>(presenter->pageHeader()->value().value).title,
            localizedString("TAB_SEARCH"));
  EXPECT_FALSE(presenter->showsHeaders());
  EXPECT_FALSE(presenter->isTransitioningToNewPage());
  provider->setDocument(url(search + "/hints"), page({}));
  turn();
  type("trains", changed);
  // No hints are found, so the text itself is offered as the single item and can still be searched
  // for.
  EXPECT_THAT(turn(1), ElementsAre("loaded trains/trains")) << "nobody knows yet that nothing is found";
  type("night", submitted);
  EXPECT_THAT(turn(1), ElementsAre("delayedLoading", "loaded Night Trains"));
  EXPECT_TRUE(presenter->userHitSearch());
  EXPECT_TRUE(presenter->isTransitioningToNewPage());
  presenter->setTransitioningToNewPage(false);  // as the page does
  type("nothing", submitted);
  // Set after "nothing" has been submitted, so that search still gets its empty answer and the
  // failure meets the next one. It stays in place to the end of the test.
  provider->setFailure(url(search + "/results"), make<Error>());
  EXPECT_THAT(turn(1), ElementsAre("delayedLoading", "information"));
  EXPECT_FALSE(presenter->isTransitioningToNewPage());
  type("night", submitted);
  EXPECT_THAT(turn(1), ElementsAre("delayedLoading", "failed"));
  // Text made of blanks counts as no term, and the landing page comes back.
  type(" \t", submitted);
  EXPECT_THAT(turn(1), ElementsAre("delayedLoading", "loaded landing"));
  type(std::string(200'000, 'n'), submitted);
  turn(1);
  // The text is cut before it goes into the address: 200,000 letters leave an address of less than
  // 2000 characters.
  EXPECT_LT(provider->requests().back().url.absoluteString().size(), 2000);
  type("", cancelled);
  EXPECT_THAT(turn(1), ElementsAre("delayedLoading", "loaded landing"));
  EXPECT_TRUE(field->hidesScopeControl()->value());

  // Chooses the library as scope, searches by an action, and tells whether the scope has stayed. A
  // place in the list marks a hint, which keeps the scope; without one the search comes from
  // elsewhere and goes back to the first scope.
  const auto isInLibraryAfterSearch = [&](std::optional<int> placeInList) {
    field->scope()->send(field->scopes().at(1));
    const auto action = make<SearchAction>();
    action->setTerm("night");
    action->setPosition(placeInList);
    presenter->perform(action, {});
    turn(1);
    return field->scope()->value()->isLibrary;
  };
  EXPECT_TRUE(isInLibraryAfterSearch(0));  // a hint
  EXPECT_FALSE(isInLibraryAfterSearch(std::nullopt));  // from the sidebar
  EXPECT_FALSE(field->hidesScopeControl()->value());

  ACAccountStore::setActiveAccount("ada");
  turn(1);
  ACAccountStore::sessionDidEnd();
  EXPECT_EQ(turn(1).back(), "failed") << "the page says so itself";
  // The end of the session leaves the typed text alone, whereas another account signing in clears
  // it and returns to the landing page.
  EXPECT_EQ(field->term()->value()->text, "night");
  ACAccountStore::setActiveAccount("ida");
  EXPECT_EQ(turn(1).back(), "loaded landing");
  EXPECT_FALSE(field->term()->value()) << "nobody reads what ada has searched for";
}

}
}
