/*
 * Checks captions, day names and durations against an episode whose facts the tests set directly.
 * Most captions are expected to contain the key of a string, which shows the choice made without
 * depending on its wording. The clock and the locale are set where day names depend on them.
 */
#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"

#include <gmock/gmock.h>

#include "AppFamily/Testing.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/Combine/Subjects.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit::CorvinaFoundation {
namespace {

using testing::ElementsAre;
using Builder = EyebrowBuilder;
using State = EpisodePlayState;

class Episode : public Object, public EyebrowBuilderSource {
 public:
  EyebrowFacts eyebrowFacts() const override { return facts; }
  // Public, so a test can replace the facts between captions. 3900 s is worded as 1h 5m.
  EyebrowFacts facts{.date = "3 May", .duration = 3900};
};

constexpr std::string_view wordsAroundValues = R"({"DATE_TODAY": "Today", "DATE_YESTERDAY": "Yesterday",
    "EPISODE_PLAYED_ON_FORMAT": "Played %@", "EPISODE_TIME_LEFT_FORMAT": "%@ left"})";

struct EyebrowBuilderTest : testing::Test {
  EyebrowBuilderTest() {
    resetFamily();
    Bundle::setFallback(make<Bundle>(Bundle::Files{{"Strings.json", wordsAroundValues}}));  // others show as their keys
  }
  // The fallback is set through a static function, so it would otherwise outlive the fixture.
  ~EyebrowBuilderTest() override { Bundle::setFallback(nullptr); }
  std::string caption(Builder::Options options) { return describe(make<Builder>(episode, options)->caption()); }
  Ref<Episode> episode = make<Episode>();
};

TEST_F(EyebrowBuilderTest, wordsThePlayStateWhereTheContextAsksForIt) {
  // Started has 3900 - 1800 = 2100 s left, hence 35m. NotStarted and Unknown show the full length
  // from the facts.
  const std::vector<std::pair<State, std::string>> cases = {
      {{State::Preparing{}}, "3 May · EPISODE_CAPTION_NOW_PLAYING"},
      {{State::Started{.position = 1800, .duration = 3900}}, "3 May · 35m left"},
      {{State::Played{}}, "3 May · EPISODE_PLAYED_TITLE"},
      {{State::Current{.isPaused = true}}, "3 May · EPISODE_CAPTION_NOW_PLAYING_PAUSED"},
      {{State::NotStarted{}}, "3 May · 1h 5m"},
      {{State::Unknown{}}, "3 May · 1h 5m"},
  };
  // Sends its present value on subscription, so the first case arrives without a send and the loop
  // below skips it.
  const auto states = make<Combine::CurrentValueSubject<State>>(cases[0].first);
  std::vector<std::string> inList, alone;
  const auto note = [](auto& captions) { return [&](const auto& caption) { captions.push_back(describe(caption)); }; };
  const auto listed = make<Builder>(episode, Builder::Options{.context = Builder::Hearken{}})
                          ->captionPublisher(*states)
                          .sink(note(inList));
  // Without options the caption has no play state, so it must stay at the date whatever is sent.
  const auto single = make<Builder>(episode)->captionPublisher(*states).sink(note(alone));
  for (std::size_t i = 0; i < cases.size(); ++i) {
    if (i > 0) states->send(cases[i].first);
    // An assertion that ends the test, since back() below needs an element.
    ASSERT_EQ(inList.size(), i + 1) << "one caption for each state, inside the same call";
    EXPECT_EQ(inList.back(), cases[i].second);
    EXPECT_EQ(alone.back(), "3 May");
    // A state given in the context must be worded like one that comes through the publisher.
    EXPECT_EQ(caption({.context = Builder::EpisodeSearchResult{cases[i].first}}), cases[i].second);
  }
}

TEST_F(EyebrowBuilderTest, numbersEpisodesInHeaders) {
  const Builder::Options header{.context = Builder::EpisodeHeaderSubtitle{.remainingTime = 40}, .uppercase = true};
  // A season without an episode number picks the season's format. That string isn't in the
  // fallback, so its key appears and the 2 doesn't.
  episode->facts = {.date = "3 May", .isExplicit = true, .isSubscriberEdition = true, .seasonNumber = 2};
  auto options = header;
  options.explicitSymbol = "E";
  options.showsSubscriptionBadge = true;
  EXPECT_EQ(caption(options), "E · 3 MAY · SEASON_NUMBER_FORMAT · 40S LEFT · SUBSCRIBER_EDITION_BADGE");
  // The badge goes although it is still asked for.
  options.hostingViewHasLimitedSpace = true;
  EXPECT_EQ(caption(options), "E · 3 MAY · SEASON_NUMBER_FORMAT · 40S LEFT");

  // The type wins over the season number. With no date, the caption begins with the trailer's
  // name.
  episode->facts = {.type = EpisodeType::trailer, .seasonNumber = 2};
  EXPECT_EQ(caption(header), "TRAILER_EPISODE · 40S LEFT");
  // No part has any text, so there is no caption at all, not an empty one.
  episode->facts = {};
  EXPECT_EQ(caption({}), "nil");
}

TEST_F(EyebrowBuilderTest, namesDaysByTheirDistance) {
  constexpr double day = 86400, noon = 1700049600;  // 15 November 2023, a Wednesday
  RunLoop::main().setDate({noon});
  // Offsets are in days from noon: -0.4 is 02:24 of the same day and -0.6 is 21:36 of the day
  // before. -7 would be a Wednesday again, so it gets a date, and -400 falls in another year.
  const std::vector<std::pair<double, std::string>> cases = {
      {0.4, "Today"},   {-0.4, "Today"}, {-0.6, "Yesterday"}, {-2, "Monday"},
      {-6, "Thursday"}, {-7, "Nov 8"},   {1, "Nov 16"},       {-400, "Oct 11, 2022"},
  };
  for (const auto& [days, text] : cases) EXPECT_EQ(friendlyDisplayString({noon + days * day}), text);
  EXPECT_EQ(playedOnText("Monday"), "Played Monday");
  // Set after the English cases, to show that the language is looked up at each call.
  Locale::setCurrent({"de"});
  EXPECT_EQ(friendlyDisplayString({noon - 2 * day}) + ", " + friendlyDisplayString({noon - 7 * day}),
            "Montag, 8. Nov.");
}

TEST_F(EyebrowBuilderTest, writesDurations) {
  EXPECT_EQ(durationString(3900, "Today", "E"), "E · Today · 1h 5m");
  // None of these has a length to word, so only the symbol and the prefix remain.
  for (const double none : {0.0, -5.0, std::numeric_limits<double>::quiet_NaN()})
    EXPECT_EQ(durationString(none, "Today", "E"), "E · Today");
  EXPECT_EQ(durationString(0), std::nullopt);
  // The first letter takes two bytes, and the rest keeps its case.
  EXPECT_EQ(capitalizedFirstLetter("école MODERNE"), "École MODERNE");
}

}
}
