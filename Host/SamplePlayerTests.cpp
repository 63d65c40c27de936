/*
 * Checks the player against a library in memory and the sample catalogue, in real run loop time.
 * The fixture notes the name of each episode that becomes current, and finish() jumps to the end
 * of one so that the queue takes its step. The tests compare these names, the positions and the
 * states in the library with what the sample data should lead to. Only the last test makes a whole
 * app, to look at the player's views.
 */
#include "Host/SamplePlayer.h"

#include <gmock/gmock.h>

#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "CorvinaStoreUI/Testing.h"
#include "Host/App.h"
#include "Host/LibraryTables.h"
#include "Host/SampleCatalogue.h"
#include "Platform/Foundation/Bundle.h"
#include "Platform/Foundation/LSApplicationWorkspace.h"
#include "Platform/Foundation/RunLoop.h"
#include "Platform/UIKit/Testing.h"
#include "Platform/UIKit/UIWindow.h"

namespace Host {
namespace {

using testing::ElementsAre;

class SamplePlayerTest : public testing::Test {
 protected:
  SamplePlayerTest() {
    CorvinaStoreUI::resetSystem();
    const auto folder = Bundle::main()->folder();
    // The database lives in memory, so what one test hears or buys doesn't reach the next. Library
    // and catalogue must share it to see the same state.
    const auto database = openLibrary(":memory:", tableIn(folder + "/Library.json"));
    library = make<SampleLibrary>(database, make<SampleCatalogue>(folder + "/Catalogue", database));
    player = make<SamplePlayer>(library);
    // The subject sends its value on subscribing, so the list starts with "nothing". The ticks
    // repeat the same episode, and only a change of name is added: A, A, A, B becomes A, B.
    subscription = player->item()->sink([this](const std::optional<PlayingItem>& item) {
      const auto name = item ? item->episode.uuid : "nothing";
      if (played.empty() || played.back() != name) played.push_back(name);
    });
  }

  double position() const { return player->item()->value()->position; }
  void finish() {  // what plays, and the step to the next
    // Skipping by the full duration reaches the end from any position. The two seconds cover the
    // tick that notices it and the start of the next episode on the main queue. Something must be
    // playing.
    player->skip(player->item()->value()->episode.duration);
    RunLoop::main().run(2);
  }

  Ref<SampleLibrary> library;
  Ref<SamplePlayer> player;
  std::vector<std::string> played;
  // Declared last and so destroyed first: the sink is gone before the list and the player it uses.
  Combine::AnyCancellable subscription;
};

TEST_F(SamplePlayerTest, goesOnWhereItStopped) {
  player->playShow(OrrinId{"1017"}, {});  // of the store
  const auto first = player->item()->value()->episode;
  EXPECT_EQ(first.showUuid, "tidewrack");
  // The first call of the clock doesn't count, so the ticks fall at 1 to 5 seconds; the half
  // second keeps the result away from the edge.
  RunLoop::main().run(5.5);
  EXPECT_EQ(position(), 5);
  const auto& states = library->episodePlayStateController();
  states->refreshState(first.orrinId);  // as buttons do that come into sight
  EXPECT_TRUE(states->stateMachine(first.orrinId)->currentState().isEpisodePlaying());
  // Playing the same episode again goes on from the position in the library, which each tick has
  // kept up to date.
  player->play(first.orrinId);
  EXPECT_EQ(position(), 5);
  player->play("moss-mostly-1");
  EXPECT_EQ(position(), 0);  // it had been heard to the end
  EXPECT_EQ(library->episode(first.uuid)->position, 5);
  const auto state = library->episodePlayStateController()->stateMachine(first.orrinId)->currentState();
  EXPECT_EQ(state, (EpisodePlayState{EpisodePlayState::Started{5, first.duration}}));
  player->seekAndPlay(first.orrinId, 90, {});
  EXPECT_EQ(position(), 90);
}

TEST_F(SamplePlayerTest, playsTheNextOfTheListThatWasNotHeard) {
  using Kind = EpisodeListType::Kind;
  const struct {
    std::optional<EpisodeListSettings> list{};
    std::string first{};
    std::vector<std::string> next{};
  } cases[] = {
      {{{{.kind = Kind::showUnplayed, .podcastUuid = "soup-weather"}}}, "soup-weather-9", {"soup-weather-8"}},
      {{}, "soup-weather-1", {}},  // all before it were heard
      {{}, "the-lighthouse-log-1", {"the-lighthouse-log-4", "the-lighthouse-log-5"}},  // a serial
      {{{{.kind = Kind::bookmarks}}}, "the-2340-sleeper-10", {"ten-reluctant-minutes-10"}},
      {{{{.kind = Kind::downloaded}}}, "the-2340-sleeper-10", {"three-chairs-no-table-9"}},  // between them: a document
  };
  for (const auto& [list, first, next] : cases) {
    played.clear();
    player->play(first, list, {}, false, 0, {}, {});
    // One finish() for the first episode and one for each that should follow. With one follower
    // that makes two, and what comes after it may be anything.
    for (std::size_t i = 0; i <= next.size(); ++i) finish();
    auto expected = next;
    expected.insert(expected.begin(), first);
    played.resize(std::min(played.size(), expected.size() + 1));
    // Only a case without followers checks the end: expected is then the first name and "nothing".
    // In the others, the comparison stops at the last name given.
    if (next.empty()) expected.push_back("nothing");
    EXPECT_EQ(std::vector(played.begin(), played.begin() + long(expected.size())), expected);
  }
}

TEST_F(SamplePlayerTest, beginsAShowWhereTheListenerIs) {
  std::vector<std::string> offered;
  player->setSubscriptionOffer([&](const SampleEpisode& episode, auto) { offered.push_back(episode.uuid); });
  // Asks for the show, notes what was started or offered, and hears it to the end. Playing
  // something else afterwards makes the player leave the episode, so that the next call finds it
  // heard.
  const auto next = [&](const std::string& show) {
    player->playShow(library->orrinIdOfShow(show), {});
    const auto episode = offered.empty() ? played.back() : offered.back();
    if (player->item()->value()) player->skip(1e6);
    player->play("soup-weather-1");
    return episode;
  };
  const struct {
    std::string show{};
    std::vector<std::string> episodes{};
  } cases[] = {
      {"tidewrack", {"tidewrack-6", "tidewrack-6"}},  // the newest that is open
      {"q", {"q-5", "q-5"}},
      {"semicolon-probably", {"semicolon-probably-7"}},  // the newest is a document
      {"understudy-to-everyone", {"understudy-to-everyone-1", "understudy-to-everyone-2"}},
      {"dead-letter-county",  // two were heard, the trailer before them, too; behind the bonus one has to pay
       {"dead-letter-county-4", "dead-letter-county-5", "dead-letter-county-6", "dead-letter-county-7",
        "dead-letter-county-8"}},
      {"six-weeks-of-low-water",
       {"six-weeks-of-low-water-1", "six-weeks-of-low-water-2"}},  // a trailer is all there is
  };
  for (const auto& [show, episodes] : cases) {
    // An offer left from the show before would otherwise be taken for the answer of this one.
    offered.clear();
    for (const auto& episode : episodes) EXPECT_EQ(next(show), episode);
  }
}

TEST_F(SamplePlayerTest, playsWhatHasNoLengthUntilTheListenerGoesOn) {
  player->play("the-harbour-kitchen-2");  // the next two have none
  finish();
  EXPECT_EQ(played.back(), "the-harbour-kitchen-3");
  RunLoop::main().run(3);
  EXPECT_EQ(played.back(), "the-harbour-kitchen-3");
  const auto heard = position();
  // More than 3, because the episode had already begun during the two seconds in finish().
  EXPECT_GT(heard, 3);
  player->play("the-harbour-kitchen-4");
  const auto state = library->episodePlayStateController()->stateMachine("the-harbour-kitchen-3")->currentState();
  // It is left with the position it had reached and not as heard to the end; the missing length
  // appears as 0.
  EXPECT_EQ(state, (EpisodePlayState{EpisodePlayState::Started{heard, 0}}));
}

TEST_F(SamplePlayerTest, offersASubscriptionForWhatNeedsOne) {
  std::vector<std::string> offered;
  Block play;
  player->setSubscriptionOffer([&](const SampleEpisode& episode, Block then) {
    offered.push_back(episode.uuid);
    play = std::move(then);
  });
  player->play("tidewrack-4");
  const auto locked = make<EpisodeOffer>();
  locked->setOrrinId({"1017007"});
  // The offer is locked, so its queue must not replace the one that follows tidewrack-4. The next
  // episode proves this by being the one of the show.
  player->playOffer(locked, std::vector<OrrinId>{{"1006002"}}, {});
  EXPECT_THAT(offered, ElementsAre("tidewrack-7"));
  finish();
  EXPECT_EQ(played.back(), "tidewrack-3") << "as if nothing had been offered";
  library->purchaseItem("product=plan.saltmarsh", std::nullopt, [](const Ref<Error>&) {});
  RunLoop::main().run(2);
  // The kept block goes through play() again. After the purchase the episode is open, so it starts
  // and no second offer is made.
  play();
  EXPECT_EQ(played.back(), "tidewrack-7");
  EXPECT_EQ(offered.size(), 1u);
}

TEST_F(SamplePlayerTest, playsStationsAndQueues) {
  player->playStation("night-shift", {}, {});
  const auto newest = played.back();
  finish();
  EXPECT_NE(played.back(), newest);
  EXPECT_NE(played.back(), "nothing");
  const auto offer = make<EpisodeOffer>();
  offer->setOrrinId({"1003001"});
  player->playOffer(offer, std::vector<OrrinId>{{"1006002"}}, {});
  // Put in front of the single episode that came with the offer, so the order is this one, then
  // that one, then nothing.
  player->playNext("soup-weather-8");
  finish();
  EXPECT_EQ(played.back(), "soup-weather-8");
  finish();
  EXPECT_EQ(played.back(), "soup-weather-2");
  finish();
  EXPECT_EQ(played.back(), "nothing");
}

TEST_F(SamplePlayerTest, opensDocumentsInsteadOfPlayingThem) {
  const auto offer = make<EpisodeOffer>();
  offer->setOrrinId({"1018008"});
  player->playOffer(offer, {});
  player->play("the-fine-print-club-8");
  const OpenRequest request{OpenRequest::Kind::url, "https://the-fine-print-club.example/1018008"};
  // The two calls name the same document, once by its store id and once by its uuid, and each
  // opens it. The list of what played still holds just the value from subscribing.
  EXPECT_THAT(LSApplicationWorkspace::defaultWorkspace().requests(), ElementsAre(request, request));
  EXPECT_THAT(played, ElementsAre("nothing"));
}

TEST_F(SamplePlayerTest, showsWhatPlaysInEveryForm) {
  Ref<App> app;
  const auto close = [&] {
    if (app) app->close();
    RunLoop::main().run(1);
  };
  const auto show = [&](const Ref<UIWindow>& window) {
    window->setAlpha(0);  // the app has its own
    // The app of the form before must be closed before the next one is made; the last is closed
    // after all forms were shown.
    close();
    app = make<App>(Bundle::main()->folder());
    app->player()->play(
        "the-committee-for-unlikely-endings-and-other-matters-of-local-importance-2");  // the longest title
    app->player()->skip(600);
    app->player()->presentNowPlaying(false);
  };
  showInEachForm("player", show, [&](const Ref<UIWindow>&, const std::string& form) {
    EXPECT_THAT(cutTexts(*app->rootViewController()->view()), testing::IsEmpty()) << form;
  });
  close();
}

}
}
