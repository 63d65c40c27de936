/*
 * Checks the library and the catalogue together, on a real database file and with the sample's
 * documents. The tests change something through the library or by a request to the catalogue, and
 * then look at what the pages list and which addresses are announced. Opening the same file again
 * stands for ending and starting the app, so it shows what has really been kept. Time passes as
 * the main run loop is told to run, so whatever answers late needs a run longer than its delay.
 */
#include "Host/SampleLibrary.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <set>
#include <sstream>

#include "AppFamily/CorvinaFoundation/ZTDB.h"
#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/LibraryTables.h"
#include "Host/SampleCatalogue.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/NSUserDefaults.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/Foundation/UUID.h"
#include "Platform/UIKit/UIApplication.h"
#include "Platform/UIKit/UIScene.h"

namespace Host {
namespace {

using testing::AllOf;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;
using testing::Not;
using testing::SizeIs;
using Texts = std::vector<std::string>;

// Gives each test a folder of its own and a library filled from the sample's table. Tests that
// need other contents call open with a table and a file name of their own.
class SampleLibraryTest : public testing::Test {
 protected:
  // The system is reset first, so windows, settings and the network state of an earlier test don't
  // reach this one. The clock is set before the library is opened.
  SampleLibraryTest() {
    CorvinaStoreUI::resetSystem();
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    RunLoop::main().setDate({1.8e9});  // long after the catalogue was written
    open(tableIn(Bundle::main()->folder() + "/Library.json"));
  }
  ~SampleLibraryTest() override { std::filesystem::remove_all(folder); }

  // Called again with the same file, it puts a new catalogue and a new library on what the earlier
  // ones have written. Members are replaced, so functions that capture them by reference work with
  // the new ones.
  void open(const JSON& known, const std::string& file = "library.db") {
    const auto database = openLibrary(folder / file, known);
    catalogue = make<SampleCatalogue>(Bundle::main()->folder() + "/Catalogue", database);
    library = make<SampleLibrary>(database, catalogue);
  }

  // Loads a page of the library and returns its document, or null if that failed. Running the loop
  // for no time lets through what is already due.
  JSON page(const std::string& address) {
    JSON page;
    catalogue->load({.url = *URL::parse("library://" + address)})->then([&](const Result<JSONObject>& loaded) {
      if (loaded) page = loaded.value();
    });
    RunLoop::main().run(0);
    return page;
  }
  // Collects the identifiers of all shelves in their order, or of one shelf if it is named.
  Texts list(const std::string& address, const std::string& shelfName = "") {  // what each item is called
    Texts names;
    const auto shown = page(address);
    for (const auto& shelf : shown["shelves"])
      for (const auto& item : shelf["items"])
        if (shelfName.empty() || shelf["identifier"] == shelfName) names.push_back(*item["identifier"].string());
    return names;
  }

  // The random part keeps tests that run at the same time out of each other's files.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("corvina-library-" + UUID::random().uuidString());
  Ref<SampleCatalogue> catalogue;
  Ref<SampleLibrary> library;
};

// Goes through what a listener can do and the lists in which it must show. For each list the item
// is absent, is announced and listed after the change, is still listed after a restart, and goes
// when the change is undone.
TEST_F(SampleLibraryTest, showsInItsListsWhatTheListenerDoesAndKeepsIt) {
  const std::string show = "tidewrack", episode = "tidewrack-1";  // of the store
  const auto known = library->episode(episode);
  ASSERT_TRUE(known);
  // Lists are separated by spaces, and change(true) must bring the item into each of them, while
  // change(false) takes it out again.
  const struct {
    std::string item{}, lists{};
    std::function<void(bool)> change{};
  } cases[] = {
      {show, "shows recentlyAdded recentlyUpdated library search/results?term=tide",
       [&](bool isOn) { isOn ? library->follow(show, true) : library->unfollow(show); }},
      {episode, "episodes/bookmarks episodes/saved", [&](bool isOn) { library->setBookmarked(episode, isOn); }},
      {episode, "episodes/downloaded episodes/showDownloaded/tidewrack",
       [&](bool isOn) {
         // Downloads by uuid but removes by the store's number, so both names are tried. Ten
         // seconds are more than the download takes.
         isOn ? library->download(episode, true) : library->removeDownload(known->orrinId);
         RunLoop::main().run(10);
       }},
      {episode, "listen episodes/unplayed",
       [&](bool isOn) {
         if (isOn) library->follow(show, true);
         // A minute heard makes the episode begun, and its whole duration makes it played, which
         // takes it out of both lists. didStopPlaying is needed because setPosition doesn't
         // announce anything.
         library->setPosition(*known, isOn ? 60 : known->duration);
         library->didStopPlaying(*known);
       }},
  };
  for (const auto& [item, lists, change] : cases) {
    std::istringstream names(lists);
    for (std::string name; names >> name;) {
      // Changes are announced for the page without its query, so a search is compared without its
      // term.
      const auto address = withoutQuery(*URL::parse("library://" + name));
      // Also counts as showing the page. Pages that haven't been shown aren't announced, so
      // without this the check of isAnnounced below would fail.
      EXPECT_THAT(list(name), Not(Contains(item))) << name;
      bool isAnnounced = false;
      const auto changes = catalogue->changes().sink([&](const URL& url) { isAnnounced |= url == address; });
      change(true);
      RunLoop::main().run(0);
      EXPECT_TRUE(isAnnounced) << name;
      EXPECT_THAT(list(name), Contains(item)) << name;
      // The new library reads the same file. The function for the change then undoes it there, as
      // it uses the member and not the library it began with.
      open(tableIn(Bundle::main()->folder() + "/Library.json"));  // as after the app was ended
      EXPECT_THAT(list(name), Contains(item)) << name;
      change(false);
      EXPECT_THAT(list(name), Not(Contains(item))) << name;
    }
  }
  // The sample's table is handed over at each opening. What it says about following must not come
  // back once the listener has decided otherwise.
  ASSERT_THAT(list("shows"), Contains("moss-mostly")) << "of the sample's listener";
  library->unfollow("moss-mostly");
  open(tableIn(Bundle::main()->folder() + "/Library.json"));
  EXPECT_THAT(list("shows"), Not(Contains("moss-mostly")));
}

// The failure comes first and the success second, on the same episode: a failed download must
// leave nothing behind that blocks the next one. It also leaves the setting off at the end.
TEST_F(SampleLibraryTest, failsToDownloadWhenTheDebugSettingsWantIt) {
  for (const bool fails : {true, false}) {
    NSUserDefaults::standard()->set("debugNetworkErrorOnDownload", fails);
    library->download("tidewrack-1", true);
    RunLoop::main().run(10);
    EXPECT_EQ(library->episode("tidewrack-1")->isDownloaded, !fails);
  }
}

// Follows a subscription from its offer to what it opens: offers and locks go, downloads work, and
// the pages that showed them are announced. It holds after a restart, too.
TEST_F(SampleLibraryTest, offersNobodyWhatTheyHaveBought) {
  // Searches the whole document as text, so it doesn't matter on which shelf an offer stands. A
  // page that fails to load contains nothing.
  const auto isIn = [&](const std::string& address, const std::string& text) {
    std::string document;
    catalogue->load({.url = *URL::parse("https://catalogue.example/" + address)})->then([&](const auto& loaded) {
      if (loaded) document = loaded.value().dump();
    });
    RunLoop::main().run(0);
    return document.find(text) != document.npos;
  };
  const std::string offer = "\"productId\":\"plan.lantern\"", isSubscribed = "\"offerType\":\"subscribed\"";
  const auto addresses = {"show/dead-letter-county", "episode/dead-letter-county-8", "upsell/1004"};
  const std::string downloadButton = "\"kind\":\"download\"";
  for (const auto* address : addresses) EXPECT_TRUE(isIn(address, offer)) << address;
  EXPECT_FALSE(isIn("episode/dead-letter-county-8", downloadButton));
  // Tells what has come of trying. For a locked episode download returns at once, and it stays
  // undownloaded however long the loop runs.
  const auto isDownloaded = [&](const char* episode) {
    library->download(episode, true);
    RunLoop::main().run(10);
    return library->episode(episode)->isDownloaded;
  };
  EXPECT_FALSE(isDownloaded("dead-letter-county-8"));
  EXPECT_FALSE(isIn("channel/lantern", isSubscribed));
  const std::string list = "show/dead-letter-county/episodes", genre = "genre/crime";  // with locked episodes
  for (const auto& address : {list, genre}) EXPECT_TRUE(isIn(address, "notEntitled")) << address;
  // A set, since one purchase may announce a page several times: once for the offer and again for
  // its lists.
  std::set<std::string> announced;
  const auto changes = catalogue->changes().sink([&](const URL& url) { announced.insert(url.path()); });
  // Begins as true so that the first attempt, without a network, must really call back to make it
  // false.
  bool isBought = true;
  const auto buy = [&] {
    library->purchaseItem("product=plan.lantern&term=YEARLY", std::nullopt,
                          [&](const Ref<Error>& error) { isBought = !error; });
    // Longer than the 1.5 seconds that the store takes to answer.
    RunLoop::main().run(2);
  };
  NetworkObserver::setReachable(false);
  buy();
  EXPECT_FALSE(isBought);
  NetworkObserver::setReachable(true);
  buy();
  EXPECT_TRUE(isBought);
  // A superset, because other pages may be announced as well. These four were all loaded above,
  // with the offer or with locked episodes on them.
  EXPECT_THAT(announced, IsSupersetOf(Texts{"/show/dead-letter-county", "/channel/lantern", "/" + list, "/" + genre}));
  open(tableIn(Bundle::main()->folder() + "/Library.json"));  // as after the app was ended
  for (const auto* address : addresses) {
    EXPECT_FALSE(isIn(address, offer)) << address;
    EXPECT_FALSE(isIn(address, "notEntitled")) << address;
  }
  EXPECT_TRUE(isIn("episode/dead-letter-county-8", downloadButton));
  EXPECT_TRUE(isDownloaded("dead-letter-county-8"));
  EXPECT_TRUE(isIn("channel/lantern", isSubscribed));
  // A subscription to one channel must not remove the offers of another. The banner is also what
  // the loop below needs at its start.
  EXPECT_TRUE(isIn("show/tidewrack", "upsellBanner")) << "another channel's";
  // The first name belongs to no channel and must change nothing; the second is the number of the
  // channel whose banner is on that page. In the other order the banner would be gone before the
  // failure was tried.
  for (const auto* channel : {"nobody", "9002"}) {  // bought elsewhere
    bool isKnown = false;
    library->authenticateThirdPartySubscription(*URL::parse("https://help.example/"), channel,
                                                [&](bool success, const Ref<Error>&) { isKnown = success; });
    RunLoop::main().run(2);
    EXPECT_EQ(isKnown, channel == std::string("9002"));
    EXPECT_EQ(isIn("show/tidewrack", "upsellBanner"), !isKnown);
  }
}

// Sends ratings and reviews as the pages do and reads them back from the show's page and from the
// review itself.
TEST_F(SampleLibraryTest, keepsWhatTheListenerThinksOfAShow) {
  // Sends if there is something to send and otherwise reads. A failed request answers null, which
  // the check without a network relies on.
  const auto load = [&](const std::string& path, const JSON& sent = {}) {
    JSON answer;
    StoreRequest request{.url = *URL::parse("https://catalogue.example/" + path)};
    if (!sent.isNull()) request.method = "POST";
    request.body = sent.dump();
    catalogue->load(request)->then([&](const auto& loaded) { answer = loaded ? loaded.value() : JSON(); });
    RunLoop::main().run(0);
    return answer;
  };
  // Reads the rating where the listener taps it. Without such a shelf there is no value at all,
  // which differs from the 0 of a show that isn't rated yet.
  const auto stars = [&]() -> std::optional<double> {
    const auto page = load("show/moss-mostly");
    for (const auto& shelf : page["shelves"])
      if (shelf["itemKind"] == "tapToRate") return shelf["items"][0]["rating"].number();
    return std::nullopt;
  };
  // Reviews are addressed by the store's number of the show, not by its uuid.
  const auto review = "reviews/mine/" + library->orrinIdOfShow("moss-mostly").stringValue;
  EXPECT_EQ(stars(), 0);
  load(review, {{"rating", "4"}});
  EXPECT_EQ(stars(), 4);
  // Sends a text without a rating. The stars given before must stay, so what is sent is merged
  // with what is kept.
  load(review, {{"body", "More moss"}});
  open(tableIn(Bundle::main()->folder() + "/Library.json"));  // as after the app was ended
  EXPECT_EQ(stars(), 4);
  // Four of five stars are kept as the fraction 4 / 5 = 0.8.
  EXPECT_EQ(load(review), (JSON{{"rating", 0.8}, {"body", "More moss"}}));
  Texts announced;
  const auto changes = catalogue->changes().sink([&](const URL& url) { announced.push_back(url.absoluteString()); });
  // A number is taken as a fraction, unlike the text "4" above: 0.2 * 5 is one star.
  load(review, {{"rating", 0.2}, {"body", "Less moss"}});
  EXPECT_EQ(stars(), 1);
  NetworkObserver::setReachable(false);
  EXPECT_TRUE(load(review, {{"rating", "5"}}).isNull()) << "the listener isn't thanked for what was never sent";
  NetworkObserver::setReachable(true);
  EXPECT_EQ(stars(), 1);
  // Two ratings were sent since the subscription, but each page is announced once. The one that
  // failed without a network announces nothing.
  EXPECT_THAT(announced, testing::UnorderedElementsAre("https://catalogue.example/show/moss-mostly",
                                                       "library://show/moss-mostly"));
}

// Two libraries on one file stand for two windows. What one changes must appear in the other once
// its app becomes active again.
TEST_F(SampleLibraryTest, showsWhatAnotherWindowHasChanged) {
  // These references keep the first pair alive when open replaces the members. Each pair has a
  // database connection of its own, without which the version would never change.
  const auto other = library;
  const auto otherCatalogue = catalogue;
  open(tableIn(Bundle::main()->folder() + "/Library.json"));
  // Obtained before the change, so the check below shows that an existing state is refreshed and
  // not just that a new one is right.
  const auto episode = library->episodeBookmarkStateController()->stateMachine(std::string("tidewrack-1"));
  list("episodes/bookmarks");
  Texts announced;
  const auto changes = catalogue->changes().sink([&](const URL& url) { announced.push_back(url.absoluteString()); });
  // Passes through the inactive state first, so that becoming active is a change each time and is
  // notified.
  const auto comeBack = [&] {
    for (const auto state : {UIScene::ActivationState::foregroundInactive, UIScene::ActivationState::foregroundActive})
      UIWindowScene::main()->setActivationState(state);
    RunLoop::main().run(0);
  };
  comeBack();
  // Coming back without a change elsewhere must not load anything again.
  EXPECT_THAT(announced, IsEmpty());
  other->setBookmarked(std::string("tidewrack-1"), true);
  comeBack();
  EXPECT_EQ(episode->currentState(), EpisodeBookmarkState::bookmarked);
  // The library announces all lists, as it can't know what the other has changed. The catalogue
  // narrows this down to the one page that was shown.
  EXPECT_THAT(announced, ElementsAre("library://episodes/bookmarks"));
}

// A change must load again just the lists that depend on it, or each second of playback would
// disturb the screen.
TEST_F(SampleLibraryTest, leavesOtherListsAlone) {
  for (const auto* name : {"shows", "episodes/latest", "episodes/bookmarks"}) list(name);
  Texts announced;
  const auto changes = catalogue->changes().sink([&](const URL& url) { announced.push_back(url.absoluteString()); });
  for (const auto* episode : {"moss-mostly-1", "moss-mostly-2"}) library->setBookmarked(episode, true);
  // Would announce more than the bookmarks if a position were treated like other changes.
  library->setPosition(*library->episode("moss-mostly-1"), 10);  // as each second
  RunLoop::main().run(0);
  EXPECT_THAT(announced, AllOf(Not(IsEmpty()), Each("library://episodes/bookmarks")));

  list("listen");
  // Now the position counts, and the page that shows what was begun is announced.
  library->didStopPlaying(*library->episode("moss-mostly-1"));
  RunLoop::main().run(0);
  EXPECT_THAT(announced, Contains("library://listen"));
}

// Follows long lists from page to page while the library changes, and checks that no episode is
// lost or comes twice.
TEST_F(SampleLibraryTest, goesOnWithLongListsWhereTheyWere) {
  auto episodes = JSON::array();
  for (int number = 0; number < 250; ++number) {
    const auto name = "e" + std::to_string(number);
    const JSON item{{"identifier", name}, {"title", number % 2 ? "Odd" : "Even"}};
    // Dividing by 3 gives three neighbours the same date, as numbers 0, 1 and 2 all get 0. An
    // order by date alone would leave it open which of them comes first, and a page could end
    // between them.
    episodes.push_back({{"uuid", name}, {"orrinId", name}, {"date", number / 3}, {"duration", 9}, {"item", item}});
  }
  const JSON show{{"uuid", "long"}, {"item", {{"title", "Long"}}}, {"episodes", episodes}};
  // Makes a second show from a copy, as a serial, whose episodes are listed the other way round.
  // Its episodes need uuids of their own, while the identifiers in their items stay the same.
  const auto reversed = [](JSON show) {
    show.update({{"uuid", "serial"}, {"isSerial", true}});
    for (auto& episode : show["episodes"]) episode["uuid"] = "s" + *episode["uuid"].string();
    return show;
  };
  open({{"shows", JSON::array({show, reversed(show)})}}, "long.db");
  // Just this show is followed, so the latest episodes are 250 and not those of both shows.
  library->follow("long", true);
  for (const std::string first :
       {"episodes/latest", "search/results?term=EVEN", "episodes/showEpisodes/long", "episodes/showEpisodes/serial"}) {
    std::set<std::string> seen;
    std::size_t count = 0;
    int pages = 0;
    for (std::optional<std::string> next = "library://" + first; next; ++pages) {
      const auto shown = page(next->substr(std::string("library://").size()));
      // The episodes are on the last shelf; a page may have others before it.
      for (const auto& item : shown["shelves"][shown["shelves"].size() - 1]["items"]) {
        seen.insert(*item["identifier"].string());
        ++count;
      }
      // Switches one bookmark on and off between the pages, so the database is never the same for
      // two of them in a row.
      library->setBookmarked("e249", pages % 2 == 0);  // what changes above doesn't move what follows
      next = stringAt(shown, "nextPageUrl");
    }
    // Half of the titles are "Even", which makes 125. The set shows that none is missing and the
    // count that none comes twice. Pages of 100, for instance, would give 100 + 100 + 50 and 100 +
    // 25, thus three and two.
    const auto all = first.starts_with("search") ? 125u : 250u;
    EXPECT_EQ(seen.size(), all) << first;
    EXPECT_EQ(count, all) << first;
    EXPECT_EQ(pages, all == 250 ? 3 : 2) << first;
  }
}

// The words of a search may come in any order, in any case and with other punctuation, and
// beginnings of words are enough. But all of them must be found: "nothing sleeper" has no result
// although a sleeper exists.
TEST_F(SampleLibraryTest, findsWhatIsHalfRemembered) {
  for (const auto* term : {"sleeper%202340", "the%2023%3A40", "SLEEP"})
    EXPECT_THAT(list(std::string("search/results?term=") + term, "shows"), ElementsAre("the-2340-sleeper")) << term;
  EXPECT_THAT(list("search/results?term=ferry%20rails", "episodes"), Contains("the-2340-sleeper-10"))
      << "words of its summary";
  EXPECT_THAT(list("search/results?term=van%20villages", "shows"), ElementsAre("dead-letter-county"));
  EXPECT_THAT(list("search/results?term=nothing%20sleeper"), IsEmpty());
  // A percent sign, a quotation mark and a semicolon, which mean something in SQL. They must be
  // neither an error nor a pattern that fits everything.
  EXPECT_THAT(list("search/results?term=%25%27%3B"), IsEmpty());
  EXPECT_THAT(list("search/hints?term=moss"), ElementsAre("moss-mostly"));
  EXPECT_THAT(list("search/results?term=lantern", "channels"), ElementsAre("lantern"));
}

// Sorts and searches by the rules of the language instead of by the bytes of the text.
TEST_F(SampleLibraryTest, sortsAndFindsTitlesAsTheLanguageDoes) {
  // The title serves as uuid and identifier as well, so the lists can be compared with the titles
  // directly.
  const auto titled = [](const std::string& title) {
    const JSON item{{"identifier", title}, {"title", title}, {"subtitles", JSON::array({"Somebody"})}};
    return JSON{{"uuid", title}, {"title", title}, {"item", item}};
  };
  const std::string zebra = "Zebra", offices = "Ämter", works = "Œuvres", street = "auf der Straße",
                    studio = "Hörstudio";
  auto shows = JSON::array();
  for (const auto& title : {zebra, offices, works, street}) {
    shows.push_back(titled(title));
    shows[shows.size() - 1]["channel"] = studio;
  }
  open({{"shows", shows}, {"channels", JSON::array({titled(studio)})}}, "titles.db");
  for (const auto& title : {zebra, offices, works, street}) library->follow(title, true);
  // By their bytes they would come as Zebra, auf der Straße, Ämter, Œuvres: capitals first and
  // letters beyond ASCII last.
  EXPECT_THAT(list("shows"), ElementsAre(offices, street, works, zebra));
  // An umlaut can be typed without its dots, ß as SS and the ligature as two letters. Each term
  // must find its one item and nothing else.
  for (const auto& [term, found] : {std::pair{"horstudio", studio}, {"STRASSE", street}, {"oeuvre", works}})
    EXPECT_THAT(list(std::string("search/results?term=") + term), ElementsAre(found)) << term;
}

// The older episode has the word in its title, the newer one in its transcript. So an order by
// date and an order by relevance would differ.
TEST_F(SampleLibraryTest, findsTitlesFirstAndMarksWhatIsSaid) {
  const JSON item{{"identifier", "quay"}, {"title", "The Quay"}, {"transcript", "A ferry takes the train."}};
  const JSON episode{{"uuid", "quay"}, {"orrinId", "1"}, {"date", 1}, {"duration", 9}, {"item", item}};
  const JSON older{
      {"uuid", "last"}, {"orrinId", "2"}, {"date", 0}, {"duration", 9}, {"item", {{"title", "Last Ferry"}}}};
  open({{"shows",
         JSON::array(
             {{{"uuid", "rails"}, {"item", {{"title", "Rails"}}}, {"episodes", JSON::array({episode, older})}}})}},
       "said.db");
  library->follow("rails", true);
  const auto shown = [&](const std::string& address) { return page(address)["shelves"]; };
  const auto found = shown("search/results?term=FERRY");
  const auto& episodes = found[found.size() - 1]["items"];
  EXPECT_EQ(episodes[0]["title"], "Last Ferry");
  // The mark surrounds the word as it stands in the transcript, not as it was typed.
  EXPECT_EQ(episodes[1]["transcript"], "A <mark>ferry</mark> takes the train.");
  // "rain" is inside "train", but a word has to begin with the term.
  EXPECT_THAT(list("search/results?term=rain"), IsEmpty());
  // Transcripts belong to search results; ordinary lists leave them out.
  EXPECT_FALSE(shown("episodes/latest")[0]["items"][0].contains("transcript"));
}

// Settings must have the same effect on a list as the filter that can be chosen on its page,
// including the number that is shown above it.
TEST_F(SampleLibraryTest, changesListsByItsSettings) {
  const auto unplayed = list("episodes/showUnplayed/soup-weather");
  const auto count = [&](const std::string& filter = {}) {
    return page("show/soup-weather/episodes" + filter)["shelves"][0]["items"][0]["libraryEpisodesCountText"];
  };
  EXPECT_GT(list("show/soup-weather/episodes").size(), unplayed.size());
  // The list begins with an item that holds the count and isn't an episode, so it is taken off.
  const auto numberOfUnplayed = std::to_string(unplayed.size() - 1) + " Episodes";
  EXPECT_EQ(count(), "9 Episodes");
  EXPECT_EQ(count("?filter=unplayed"), numberOfUnplayed);
  library->setOn(true, "hidesPlayed.soup-weather");
  EXPECT_EQ(list("show/soup-weather/episodes"), unplayed);
  EXPECT_EQ(count(), numberOfUnplayed);
  EXPECT_EQ(list("episodes/showEpisodes/soup-weather?filter=unplayed"), unplayed);

  // A saved episode doesn't join what is up next until the setting wants it, so the list is
  // compared before and after.
  const auto begun = list("listen", "up-next");
  library->setBookmarked("tidewrack-1", true);
  EXPECT_EQ(list("listen", "up-next"), begun);
  library->setOn(true, "upNext.saved");
  EXPECT_THAT(list("listen", "up-next"), Contains("tidewrack-1"));
}

// The message is a window of its own, so counting windows shows whether it appeared. After five
// seconds it must be gone. The second round follows a show that is followed already, and the
// message still comes.
TEST_F(SampleLibraryTest, saysThatAShowIsFollowedWhereNoButtonDoes) {
  for (const auto isSaid : {false, true}) {
    library->follow("tidewrack", isSaid);
    EXPECT_EQ(UIApplication::shared()->windows().size(), isSaid ? 1u : 0u);
    RunLoop::main().run(5);
    EXPECT_TRUE(UIApplication::shared()->windows().empty());
  }
}

// Nothing may be reported as done if the database couldn't write it.
TEST_F(SampleLibraryTest, changesNothingOnAFullDisk) {
  const auto database = openLibrary(folder / "full.db", tableIn(Bundle::main()->folder() + "/Library.json"));
  catalogue = make<SampleCatalogue>(Bundle::main()->folder() + "/Catalogue", database);
  library = make<SampleLibrary>(database, catalogue);
  // With the sample's stations gone, the list must still be empty at the end.
  for (const auto& station : library->stations()->value()) library->deleteStation(station->uuid());
  // SQLite doesn't go below the present size, so the file can't grow from here on. Small changes
  // might still fit into its pages, hence the long title.
  database->run("PRAGMA max_page_count = 1");  // as many as there are
  const std::string longTitle(100'000, 'x');
  EXPECT_FALSE(library->createStation(longTitle));
  // Counts a station, a review and a purchase that are refused. The purchase answers late, so the
  // loop has to run before the count is complete.
  int refusals = 0;
  for (const auto* address : {"library://stations", "https://catalogue.example/reviews/mine/1006"})
    catalogue->load({.url = *URL::parse(address), .method = "POST", .body = R"({"title": ")" + longTitle + "\"}"})
        ->then([&](const Result<JSONObject>& answer) { refusals += !answer; });
  library->purchaseItem("product=" + longTitle, std::nullopt, [&](const Ref<Error>& error) { refusals += !!error; });
  RunLoop::main().run(2);
  EXPECT_EQ(refusals, 3) << "so no settings of another station open, and nothing counts as sent or bought";
  EXPECT_THAT(library->stations()->value(), IsEmpty());
}

// Adds an unknown column to each table. Statements that rely on the number or order of columns
// would fail, so inserts must name theirs and rows must be read by name.
TEST_F(SampleLibraryTest, usesAFileThatALaterVersionHasExtended) {
  const auto database = make<Database>(folder / "library.db");
  for (const auto& table : database->run("SELECT name FROM sqlite_master WHERE type = 'table'"))
    database->run("ALTER TABLE " + *table["name"].string() + " ADD COLUMN later");
  open(tableIn(Bundle::main()->folder() + "/Library.json"));
  // From here on the test writes to the tables one after the other: stations, their shows,
  // settings and reviews.
  const auto station = library->createStation("Bath");
  ASSERT_TRUE(station);
  library->setInStation(true, "soup-weather", station->uuid());
  EXPECT_THAT(list("station/" + station->uuid()), Not(IsEmpty()));
  library->setDownloadsNewEpisodes(false, "soup-weather");
  EXPECT_FALSE(library->downloadsNewEpisodes("soup-weather"));
  bool isReviewed = false;
  catalogue->load({.url = *URL::parse("https://catalogue.example/reviews/mine/1006"), .method = "POST", .body = "{}"})
      ->then([&](const Result<JSONObject>& answer) { isReviewed = bool(answer); });
  RunLoop::main().run(0);
  EXPECT_TRUE(isReviewed);
}

// The state is asked for by the store's number, the setting changed by uuid. It is seen here
// because the library refreshes the show under both names.
TEST_F(SampleLibraryTest, tellsWhoFollowsAShowThatItsEpisodesAreNotDownloaded) {
  const auto show = library->showStateController()->stateMachine(OrrinId{"1001"});
  const auto downloads = [&] {
    return std::get<ShowState::InLibrary>(show->currentState().value).episodeLimit.allowsAutomaticDownloads();
  };
  EXPECT_TRUE(downloads());
  library->setDownloadsNewEpisodes(false, "the-2340-sleeper");
  EXPECT_FALSE(downloads());
}

// Creates and deletes a station through the catalogue's pages and changes it through the library,
// so both must work on the same list.
TEST_F(SampleLibraryTest, makesStationsOfShows) {
  EXPECT_FALSE(library->createStation(""));
  catalogue->load({.url = *URL::parse("library://stations"), .method = "POST", .body = R"({"title": "Bath"})"});
  // The sample has three, and the empty title above has added none.
  ASSERT_THAT(library->stations()->value(), SizeIs(4));
  const auto uuid = library->stations()->value().back()->uuid();
  EXPECT_EQ(page("station/" + uuid)["title"], "Bath");
  EXPECT_THAT(list("station/" + uuid), IsEmpty());
  library->setInStation(true, "soup-weather", uuid);
  EXPECT_THAT(list("station/" + uuid, "soup-weather"), SizeIs(4));
  EXPECT_GT(library->stations()->value().back()->episodeCount(), 0);
  // Names two of the four stations. Those left out come behind them and aren't lost.
  library->reorderStations({uuid, "kitchen"});
  EXPECT_EQ(library->stations()->value().front()->uuid(), uuid);
  catalogue->load({.url = *URL::parse("library://station/" + uuid), .method = "DELETE"});
  EXPECT_THAT(library->stations()->value(), SizeIs(3));
  // The page of a deleted station can still be loaded, but has no shelves.
  EXPECT_TRUE(page("station/" + uuid)["shelves"].empty());
}

// The sample's listener has reached the fourth episode of this serial. The show's page begins with
// the first, while a station goes on where the listener is, and the last must not be offered as
// new or queued.
TEST_F(SampleLibraryTest, givesNoEndOfASerialAway) {
  const std::string first = "captain-teaspoon-1", reached = "captain-teaspoon-4", last = "captain-teaspoon-9";
  library->setInStation(true, "captain-teaspoon", "kitchen");
  EXPECT_EQ(list("show/captain-teaspoon", "episodes").front(), first);
  EXPECT_EQ(list("station/kitchen", "captain-teaspoon").front(), reached);
  EXPECT_THAT(list("listen", "new"), Not(Contains(last)));
  // An empty uuid stands for no current episode, so the queue covers the station's list from its
  // start.
  const auto queue =
      catalogue->episodesAfter("", {.kind = EpisodeListType::Kind::stationShow, .stationUuid = "kitchen"});
  EXPECT_THAT(queue, Contains(reached));
  EXPECT_THAT(queue, Not(Contains(last)));
}

TEST_F(SampleLibraryTest, knowsHowMuchOfAShowWasHeard) {
  // Returns a copy, so the score from before stays as it was when the library writes a new one.
  const auto score = [] { return ZTDB::shows()["moss-mostly"].upNextScore.value(); };
  const auto before = score();
  const auto newest = *library->episodeToPlay("moss-mostly");
  // A position equal to the duration counts as played. The scores follow in didStopPlaying, so
  // without that call both counts would stay the same.
  library->setPosition(newest, newest.duration);
  library->didStopPlaying(newest);
  EXPECT_EQ(score().episodesFromShowPlayedCount, before.episodesFromShowPlayedCount + 1);
  EXPECT_EQ(score().allPlayedEpisodesCount, before.allPlayedEpisodesCount + 1);
}

}
}
