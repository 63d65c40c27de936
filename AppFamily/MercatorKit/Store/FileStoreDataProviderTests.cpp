/*
 * Checks how documents are parsed, how HTTP answers are judged and how the file provider answers,
 * alone and behind a wrapper with a cache. The fixture writes a small catalogue to disk for each
 * of its tests. Answers come through promises in a later turn of the main run loop, so a test
 * starts a load, runs the loop and then looks at what its callback has stored. Reachability and
 * the active account are set through static functions, so the order of steps within a test
 * matters.
 */
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"

#include <gmock/gmock.h>

#include <fstream>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Store/ClientConfiguration.h"
#include "AppFamily/MercatorKit/Store/NetworkObserver.h"
#include "AppFamily/MercatorKit/Store/Page.h"
#include "AppFamily/MercatorKit/Store/StoreDataCache.h"
#include "AppFamily/MercatorKit/Store/StoreDataDiagnostics.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderFactory.h"
#include "AppFamily/MercatorKit/Store/StoreDataProviderWrapper.h"
#include "AppFamily/Services/ACAccountStore.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;
using testing::SizeIs;

URL url(const std::string& text) { return URL::parse(text).value(); }

// secret.json lies beside the catalogue, outside the provider's folder, so an answer of "secret"
// would mean that an address has led out of it.
struct FileStoreDataProviderTest : testing::Test {
  FileStoreDataProviderTest() {
    resetFamily();
    write("secret.json", R"({"id": "secret"})");
    write("catalogue/library/shows.json", R"({"id": "shows"})");
    write("catalogue/browse.json", R"({"id": "browse"})");
    write("catalogue/damaged.json", "{\"id\": \"damaged\", \"title\": \"caf\xC3\"}");
    write("catalogue/list.json", "[1]");
    write("catalogue/huge.json", "{\"id\": \"" + std::string(largestDocument, 'x') + "\"}");
    write("catalogue/art/1.png", "picture");
    write("catalogue/bag.json", R"({"explicitContentBadgeTreatment": {"stringCharacter": "18"}})");
    // Made after the files, because the provider reads bag.json once, when it starts.
    provider = make<FileStoreDataProvider>(folder / "catalogue");
  }
  ~FileStoreDataProviderTest() override { std::filesystem::remove_all(folder); }
  void write(const std::string& name, const std::string& text) const {
    std::filesystem::create_directories((folder / name).parent_path());
    std::ofstream(folder / name) << text;
  }
  // Gives "{}" for a document without an id. The callback writes to a local, so this must be used
  // without a delay: an answer after run(0) would come too late.
  std::string load(StoreDataProvider& from, StoreRequest request) const {  // the id, or "-"
    std::string id;
    from.load(std::move(request))->then([&](const Result<JSONObject>& document) {
      id = document ? stringAt(document.value(), "id").value_or("{}") : "-";
    });
    EXPECT_EQ(id, "");
    RunLoop::main().run(0);
    return id;
  }
  std::string load(const std::string& address) const { return load(*provider, {.url = url(address)}); }

  std::filesystem::path folder = "FileStoreDataProviderTests";
  Ref<FileStoreDataProvider> provider;
};

TEST(ParseDocument, readsTextsWithSlips) {
  const auto document = parseDocument("{\"a\": \"\\ude00 \\ud83d\\ude00 \\\\ud83d \\ud83dx \\ud83d\xFF\n\\\"\"}");
  EXPECT_EQ(stringAt(document.value(), "a"), "\uFFFD 😀 \\ud83d \uFFFDx \uFFFD\uFFFD \"");
  EXPECT_FALSE(parseDocument("{\"a\": \"\\ud83d"));

  const LogCapture log;
  const auto page = URL::parse("https://catalogue.example/browse?term=night");
  EXPECT_EQ(stringAt(parseDocument("{\"a\": \"caf\xE9\"}", page).value(), "a"), "caf\uFFFD");
  EXPECT_TRUE(parseDocument("{\"a\": \"\\ud83d\"}", page));
  // One line for two parses: the stray byte is worth a message, the lone half in an escape isn't.
  // The message names the page without its query.
  ASSERT_EQ(log.lines().size(), 1U);
  EXPECT_EQ(log.lines()[0].message, "https://catalogue.example/browse: Characters are lost, since this isn't UTF-8");
  // These bytes open a UTF-16 text, so the whole document is refused instead of being mended byte
  // by byte.
  EXPECT_EQ(parseDocument("\xFF\xFE{", page).error()->localizedDescription(), "The document isn't UTF-8");
}

TEST(HTTPAnswer, saysWhatTheStoreHasTaken) {
  const std::string page = R"({"id": "a"})", refusal = R"({"error": "Too long"})",
                    signedOut = make<SignedOutError>()->localizedDescription();
  // The method counts as much as the status. A 400 to a POST passes its JSON on as an answer, but
  // HTML with the same status is an error. An empty 204 to a POST becomes {}, while an empty page
  // stays empty.
  struct {
    int status;
    std::string method, content, answer;
  } const cases[] = {
      {200, "GET", page, page},
      {200, "GET", "", ""},
      {200, "POST", refusal, refusal},
      {204, "POST", "", "{}"},
      {302, "POST", "", "The server answers 302"},
      {0, "POST", "", "The server answers 0"},  // there was no answer
      {400, "POST", refusal, refusal},
      {400, "POST", "<p>Bad request</p>", "The server answers 400"},
      {500, "POST", "{}", "The server answers 500"},
      {503, "POST", refusal, "Too long"},  // a failure: else it would count as a wrong password
      {404, "GET", refusal, "The server answers 404"},  // else it would count as a page
      {401, "GET", refusal, signedOut},
      {401, "POST", refusal, signedOut},
  };
  for (const auto& [status, method, content, expected] : cases) {
    const auto answer = httpAnswer(status, content, {.method = method});
    EXPECT_EQ(answer ? answer.value() : answer.error()->localizedDescription(), expected) << status << method;
  }
}

TEST_F(FileStoreDataProviderTest, answersFromItsFolderOnly) {
  // The host of a library address is part of the file's path. Dots and slashes are tried plain and
  // escaped, since they mean the same once decoded. In "shows%00" the NUL must not cut the name
  // down to shows, which exists. The station has no file and gets its id from the last part of the
  // address.
  const std::pair<const char*, const char*> cases[] = {
      {"library://shows", "shows"},
      {"https://catalogue.example/browse?page=2", "browse"},
      {"https://catalogue.example/damaged", "damaged"},
      {"https://catalogue.example/missing", "-"},
      {"https://catalogue.example/list", "-"},
      {"https://catalogue.example/huge", "-"},
      {"https://catalogue.example/", "-"},
      {"https://catalogue.example/../secret", "-"},
      {"https://catalogue.example/%2e%2e/secret", "-"},
      {"https://catalogue.example/library%2f..%2f..%2fsecret", "-"},
      {"library://../../secret", "-"},
      {"library://%2e%2e/../secret", "-"},
      {"library://shows%00", "-"},
      {"library://station/of-today", "of-today"},
  };
  for (const auto& [address, id] : cases) EXPECT_EQ(load(address), id) << address;
  EXPECT_EQ(provider->explicitSymbol(), "18");
  std::string picture;
  provider->loadData(url("https://catalogue.example/art/1/300x300bb.jpg"))->then([&](const Result<std::string>& data) {
    picture = data.value();
  });
  RunLoop::main().run(0);
  EXPECT_EQ(picture, "picture");
}

TEST_F(FileStoreDataProviderTest, needsTheNetworkForAllButTheLibrary) {
  NetworkObserver::setReachable(false);
  EXPECT_EQ(load("https://catalogue.example/browse"), "-");
  EXPECT_EQ(load("library://shows"), "shows");
  NetworkObserver::setReachable(true);
  // A failure that is set hides a document even though its file is there; null takes it away
  // again.
  provider->setFailure(url("library://shows"), make<Error>());
  EXPECT_EQ(load("library://shows"), "-");
  provider->setFailure(url("library://shows"), nullptr);
  EXPECT_EQ(load("library://shows"), "shows");
  // There is no reviews document. A POST gets an empty object all the same, and load shows it as
  // "{}".
  EXPECT_EQ(load(*provider, {.url = url("https://catalogue.example/reviews"), .method = "POST"}), "{}");
}

TEST_F(FileStoreDataProviderTest, findsItemsByTermAndFilter) {
  // The 1 among the subtitles and the 7 among the items are there to be passed over.
  provider->setDocument(url("library://search"),
                        {{"id", "search"},
                         {"shelves",
                          {{{"itemKind", "topSearchResult"},
                            {"items",
                             {{{"title", "Café Noir"}, {"subtitles", {1, "Fiction"}}, {"filters", {"new"}}},
                              {{"title", "Night Trains"}, {"showTitle", "Trains"}, {"subtitles", {"Science Fiction"}}},
                              7}}}}}});
  // "cafe" finds Café without its accent. The second term, "noir, fict", needs the title for one
  // word and the subtitle for the other; Night Trains has Fiction too, but no Noir.
  for (const char* query : {"?term=cafe", "?term=noir%2C%20fict", "?filter=new"}) {
    JSON items;
    provider->load({.url = url(std::string("library://search") + query)})->then([&](const Result<JSONObject>& page) {
      items = page.value()["shelves"][0]["items"];
    });
    RunLoop::main().run(0);
    ASSERT_THAT(items, SizeIs(1)) << query;
    EXPECT_EQ(items[0]["title"], "Café Noir");
  }
}

TEST_F(FileStoreDataProviderTest, findsTitlesFirstAndNothingInsideWords) {
  // "rain" matches the start of a word, as in rains, but not the inside of Trains, so two of three
  // stay. Rain, Indoors is last in the shelf and comes first in the answer, as its title matches.
  provider->setDocument(url("library://search"), {{"id", "search"},
                                                  {"shelves",
                                                   {{{"items",
                                                      {{{"title", "Night Trains"}},
                                                       {{"title", "Harbour"}, {"summary", "It rains."}},
                                                       {{"title", "Rain, Indoors"}}}}}}}});
  JSON items;
  provider->load({.url = url("library://search?term=rain")})->then([&](const Result<JSONObject>& page) {
    items = page.value()["shelves"][0]["items"];
  });
  RunLoop::main().run(0);
  ASSERT_THAT(items, SizeIs(2));
  EXPECT_EQ(items[0]["title"], "Rain, Indoors");
}

TEST_F(FileStoreDataProviderTest, marksTheTermInTranscriptsAndShowsNoOther) {
  const std::string talk = "Nobody knew when the first train would leave for the old CAF\u00c9 at the harbour.";
  provider->setDocument(url("library://search"), {{"id", "search"},
                                                  {"shelves",
                                                   {{{"items",
                                                      {{{"title", "Harbour"}, {"transcript", talk}},
                                                       {{"title", "Cafe Noir"}, {"transcript", "Tea, mostly."}},
                                                       {{"title", "Tea"}, {"transcript", "Decafé."}}}}}}}});
  JSON items;
  provider->load({.url = url("library://search?term=cafe")})->then([&](const Result<JSONObject>& page) {
    items = page.value()["shelves"][0]["items"];
  });
  RunLoop::main().run(0);
  ASSERT_THAT(items, SizeIs(2));
  // Cafe Noir comes first for its title. Its transcript has no hit, so it is gone and no row can
  // show it.
  EXPECT_FALSE(items[0].contains("transcript"));
  // The mark keeps the spelling of the transcript, not that of the term. The third item is missing
  // because cafe stands inside Decafé.
  EXPECT_EQ(items[1]["transcript"], "… leave for the old <mark>CAF\u00c9</mark> at the harbour.");
}

struct NotingDiagnostics : Object, StoreDataDiagnostics {
  std::vector<std::string> messages{};
  void report(const std::vector<ValidationIncident>& incidents) override {
    for (const auto& incident : incidents) messages.push_back(incident.message);
  }
  void report(Ref<Error> error, LogType) override { messages.push_back(error->localizedDescription()); }
};

TEST_F(FileStoreDataProviderTest, saysWhereACatalogueIsAtFault) {
  const auto diagnostics = make<NotingDiagnostics>();
  const auto configuration = make<ClientConfiguration>(diagnostics, nullptr, nullptr);
  configuration->setStoreDataProvider(provider);
  write("catalogue/faulty.json", R"({"id": "faulty", "shelves": [{"identifier": "a", "itemKind": "linkList",
    "items": [{"type": "FlowAction", "animationBehavior": "often"}]}]})");
  for (const char* page : {"missing?token=secret", "list", "faulty?token=secret"})
    provider->loadPage(url(std::string("https://catalogue.example/") + page));
  const auto loader = make<ArtworkLoader>(configuration, nullptr);
  // The first has no file, the second a file whose content, the word picture, is no image.
  for (const char* picture : {"missing", "1"})
    loader->fetchArtwork({.urlTemplate = std::string("https://catalogue.example/art/") + picture + "/{w}.png"},
                         MCRResourceLoadReason::onScreen, false, false, [](auto&&...) {});
  RunLoop::main().run(0);
  // The order is left open, but the list is exact, so a further message or a token from a query
  // fails the test.
  EXPECT_THAT(diagnostics->messages,
              testing::UnorderedElementsAre(
                  "https://catalogue.example/missing: There is no missing.json",
                  "https://catalogue.example/list: The document is no object",
                  "https://catalogue.example/faulty shelves[0].items[0].animationBehavior: \"often\" isn't known here, "
                  "only infer, never, always",
                  "https://catalogue.example/art/missing/1.png: There is no art/missing.png",
                  "https://catalogue.example/art/1/1.png: This is no picture that can be shown"));
}

struct StoreDataProviderWrapperTest : FileStoreDataProviderTest {
  StoreDataProviderWrapperTest() {
    // The maker ignores its configuration and hands out the fixture's own provider, so that a test
    // can change its documents and count its requests.
    StoreDataProviderFactory::setMaker([&](const Ref<ClientConfiguration>&) { return provider; });
    wrapper = make<StoreDataProviderWrapper>(make<StoreDataProviderFactory>(configuration), nullptr, cache);
  }
  Ref<ClientConfiguration> configuration = make<ClientConfiguration>(nullptr, nullptr, make<NetworkObserver>());
  Ref<StoreDataCache> cache = make<StoreDataCache>();
  Ref<StoreDataProviderWrapper> wrapper;
};

// Pages load again for each change that they hear of, and a host may follow hundreds of shows at once.
TEST_F(StoreDataProviderWrapperTest, forgetsWhatHasChangedAtOnceAndTellsOfItOnceATurn) {
  std::vector<std::string> heard;
  // Has to stay alive to the end of the test, since letting go of it ends the subscription.
  const auto listening = wrapper->changes().sink([&](const URL& url) { heard.push_back(url.absoluteString()); });
  load(*wrapper, {.url = url("library://shows")});
  for (const char* title : {"One", "Two", "Three"})
    for (const char* page : {"library://shows", "library://listen"}) provider->setDocument(url(page), {{"id", title}});
  // Looked at before the loop runs: the old page is gone at once, though nobody has heard of the
  // change yet.
  EXPECT_FALSE(cache->document(url("library://shows")));
  EXPECT_THAT(heard, ElementsAre());
  RunLoop::main().run(0);
  // Six changes, but one message for each of the two addresses.
  EXPECT_THAT(heard, testing::UnorderedElementsAre("library://shows", "library://listen"));
  EXPECT_EQ(load(*wrapper, {.url = url("library://shows")}), "Three");

  provider->announce(url("library://shows"));
  RunLoop::main().run(0);
  EXPECT_THAT(heard, SizeIs(3));
}

TEST_F(StoreDataProviderWrapperTest, isAskedAgainAfterAChangeAndToRefresh) {
  EXPECT_EQ(configuration->storeDataProvider(), provider);
  const auto ask = [&](const char* address) { return load(*wrapper, {.url = url(address)}); };

  EXPECT_EQ(ask("library://shows?a=1"), "shows");
  EXPECT_EQ(ask("library://shows?a=1"), "shows");
  // The second answer came from the cache, so the provider was asked once. A refresh passes the
  // cache by and makes it two.
  EXPECT_THAT(provider->requests(), SizeIs(1));
  EXPECT_EQ(load(*wrapper, {.url = url("library://shows?a=1"), .isRefresh = true}), "shows");
  EXPECT_THAT(provider->requests(), SizeIs(2));
  provider->setDelay(1);
  // Its answer, "shows", is fixed now but comes a second later, after the change, and must not end
  // up in the cache. Setting the delay back to 0 doesn't hurry it.
  wrapper->load({.url = url("library://shows")});  // still under way when the document changes
  provider->setDelay(0);
  provider->setDocument(url("library://shows"), {{"id", "changed"}});
  RunLoop::main().run(2);
  EXPECT_EQ(ask("library://shows?a=1"), "changed");
  EXPECT_EQ(ask("library://shows"), "changed");

  // Far longer than the loop runs, so the failures can't come from the provider: the wrapper gives
  // up within 61 seconds. a=3 is new, so the cache has no answer for it.
  provider->setDelay(1000);
  int failures = 0;
  for (const char* method : {"GET", "POST"})
    wrapper->load({.url = url("library://shows?a=3"), .method = method})->then([&](const auto& answer) {
      failures += !answer;
    });
  RunLoop::main().run(61);
  EXPECT_EQ(failures, 2);
  provider->setDelay(0);

  // A POST to an address forgets its pages for other queries too, such as ?a=1, which was loaded
  // above.
  load(*wrapper, {.url = url("library://shows"), .method = "POST"});
  EXPECT_FALSE(cache->document(url("library://shows?a=1"))) << "it may have changed what is there";

  ask("library://shows");
  wrapper->load({.url = url("library://shows?a=2")});  // its answer belongs to the account that asked
  // Changes the account before the loop has run. The page in the cache must go, and the answer on
  // its way must not get in.
  ACAccountStore::setActiveAccount("ida");
  RunLoop::main().run(2);
  for (const char* address : {"library://shows", "library://shows?a=2"}) {
    EXPECT_FALSE(cache->document(url(address))) << address;
    EXPECT_EQ(ask(address), "changed");
    EXPECT_TRUE(cache->document(url(address))) << address;
  }

  provider->setFailure(url("library://shows"), make<SignedOutError>());
  // true comes first, because in the second round the refusal signs the account out. In the first,
  // the account leaves and signs in again while the answer is on its way, so the refusal no longer
  // concerns the present session.
  for (const bool signsInAgain : {true, false}) {
    wrapper->load({.url = url("library://shows"), .isRefresh = true});
    if (signsInAgain)
      for (const auto& account : {std::optional<std::string>(), std::optional<std::string>("ida")})
        ACAccountStore::setActiveAccount(account);
    RunLoop::main().run(2);
    EXPECT_EQ(ACAccountStore::activeAccount().has_value(), signsInAgain) << "the refusal was for the last session";
  }

  // Of many pages the newest must still be there, which also gives the change of storefront below
  // something to clear.
  for (int i = 0; i < 1000; ++i) cache->setDocument(url(("library://shows?page=" + std::to_string(i)).c_str()), {});
  EXPECT_FALSE(cache->document(url("library://shows")));
  EXPECT_TRUE(cache->document(url("library://shows?page=999")));
  MCRRebootstrapCoordinator::sharedCoordinator().simulateStorefrontChange();
  EXPECT_FALSE(cache->document(url("library://shows?page=999")));
}

}
}
