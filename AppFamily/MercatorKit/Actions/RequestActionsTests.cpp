/*
 * Checks the way from a filled-in form to a request, what is refused in requests from JSON, and
 * how answers and errors come back. Requests go to a FileStoreDataProvider that holds prepared
 * documents and remembers what it was asked. Promises and completion handlers deliver on the main
 * run loop, so the tests run it once before they look at the results.
 */
#include "AppFamily/MercatorKit/Actions/RequestActions.h"

#include <gmock/gmock.h>

#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/LibraryActions.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "AppFamily/MercatorKit/Store/FileStoreDataProvider.h"
#include "AppFamily/Testing.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::MercatorKit {
namespace {

using testing::ElementsAre;
using Target = HttpTemplateParameter::Target;

struct RequestActionsTest : testing::Test {
  // The fixture is built anew for each test, so the reset comes before each body.
  RequestActionsTest() { resetFamily(); }
};

TEST_F(RequestActionsTest, templatesBecomeRequests) {
  const auto form = make<HttpTemplateAction>();
  // The address has a query and a fragment already, so the added item has to go between them with
  // an '&'.
  form->setUrl("https://catalogue.example/rate?show=1#top");
  form->setMethod("POST");
  const HttpTemplateParameter rating{.target = Target::jsonBody, .key = "rating", .isRequired = true},
      note{.target = Target::urlQuery, .key = "note"}, language{.target = Target::header, .key = "Accept-Language"};
  form->setParameters({rating, note, language});
  // Sums up the result in one text: either the error, or method, address, headers and body with
  // spaces between them.
  const auto made = [&](const HttpTemplateSubstitutions& substitutions) -> std::string {
    const auto action = form->makeAction(substitutions, {});
    if (!action) return action.error()->localizedDescription();
    const auto& request = action.value()->request();
    std::string text = request.method + " " + request.url.absoluteString();
    for (const auto& [name, value] : request.headers) text += " " + name + "=" + value;
    return text + " " + request.body;
  };

  HttpTemplateSubstitutions values;
  // The key is there but its value is empty, which has to count as missing.
  values.setParameter("", rating);
  EXPECT_EQ(made(values), "The parameter rating is missing");
  values.setParameter("5", rating);
  values.setParameter("a&b=c #1", note);
  // The '&', '=', space and '#' of the note arrive as %26, %3D, %20 and %23. Content-Type comes
  // from makeAction, because the rating goes into the body.
  EXPECT_EQ(made(values),
            "POST https://catalogue.example/rate?show=1&note=a%26b%3Dc%20%231#top "
            "Content-Type=application/json {\"rating\":\"5\"}");
  // The language isn't required, but once given it must be one line. The request fails as a whole
  // and isn't sent without it.
  values.setParameter("en\r\nCookie: x", language);
  EXPECT_EQ(made(values), "The header Accept-Language has several lines");
}

TEST_F(RequestActionsTest, takeNoLineBreaksFromOutside) {
  // A method of letters is taken over, while the other leaves the default GET. In both rounds
  // header A is dropped for its line break and C stays.
  for (const auto& [method, read] : {std::pair("DELETE", "DELETE"), std::pair("PUT / X\r\nCookie: x", "GET")}) {
    JSONContext context;
    const auto action = fromJSON<HttpAction>(
        {{"request",
          {{"url", "https://a.example"}, {"method", method}, {"headers", {{"A", "1\r\nB: 2"}, {"C", "3"}}}}}},
        context);
    ASSERT_TRUE(action);
    EXPECT_EQ(action.value()->request().method, read);
    EXPECT_THAT(action.value()->request().headers, ElementsAre(testing::Pair("C", "3")));
  }
}

TEST_F(RequestActionsTest, loadThroughTheStore) {
  const auto graph = testObjectGraph();
  // The same provider that HttpAction finds through the current ClientConfiguration, as its list
  // of requests shows at the end.
  const auto store = graph->inject<FileStoreDataProvider>();
  const auto url = *URL::parse("https://catalogue.example/rate");
  store->setDocument(url, {{"thanks", true}});
  const auto answer = make<Promise<Any>>();
  std::string received;
  answer->then([&](const Result<Any>& result) { received = result ? describe(result.value()) : "failed"; });
  make<HttpAction>(StoreRequest{.url = url, .method = "POST"})->loadOperation(answer);
  // The answer is delivered here; until then the text is empty.
  RunLoop::main().run(0);
  EXPECT_EQ(received, R"({"thanks":true})");
  EXPECT_EQ(store->requests().back().method, "POST");
}

TEST(Refusal, isAnErrorThatSaysSomething) {
  const auto reason = [](const JSON& error) {
    const auto refusal = refusalIn(JSON{{"error", error}});
    return refusal ? refusal->errorDescription().value_or("unknown") : "none";
  };
  EXPECT_EQ(refusalIn(JSON{{"thanks", true}}), nullptr);
  // Some services send an "error" field with each answer, so values that say nothing mustn't turn
  // a success into a failure.
  for (const JSON& nothing : {JSON(), JSON(false), JSON(0), JSON(""), JSON::object(), JSON::array()})
    EXPECT_EQ(reason(nothing), "none") << nothing;
  EXPECT_EQ(reason("Too short"), "Too short");
  // These are errors, but not texts for a user. The refusal has no description then, and its
  // message mustn't reveal what the value contains.
  for (const JSON& other : {JSON(true), JSON(17), JSON{{"value", "secret"}}}) {
    EXPECT_EQ(reason(other), "unknown") << other;
    EXPECT_EQ(refusalIn(JSON{{"error", other}})->localizedDescription().find("secret"), std::string::npos);
  }
}

TEST_F(RequestActionsTest, offersTellEveryEndToWhoeverWaits) {
  const auto offer = make<ChannelOfferAction>();
  std::vector<std::string> calls;
  const auto note = [&](const std::string& name) {
    return [&calls, name](bool success) { calls.push_back(name + (success ? " bought" : " failed")); };
  };
  const auto first = offer->addCompletionHandler(note("first"));
  auto second = offer->addCompletionHandler(note("second"));
  offer->performCompletionHandlers(false);
  // The handlers are called from the run loop and not within performCompletionHandlers.
  EXPECT_TRUE(calls.empty());
  RunLoop::main().run(0);
  // Handlers stay registered after a failure, so a second try reaches both again, in the order in
  // which they were added.
  offer->performCompletionHandlers(true);
  RunLoop::main().run(0);
  EXPECT_THAT(calls, ElementsAre("first failed", "second failed", "first bought", "second bought"));
  calls.clear();
  offer->performCompletionHandlers(true);
  // Cancelled after the call but before the run loop delivers it: the second handler mustn't hear
  // of it any more.
  second.cancel();
  RunLoop::main().run(0);
  EXPECT_THAT(calls, ElementsAre("first bought"));
}

}
}
