/*
 * Checks which call the play handlers make on the episode controller, using a recording one that
 * keeps its calls as text. The first test takes eight actions through four episode states and
 * compares the call each makes, if any. The second runs one library action with and without a page
 * behind it, to see which episode list goes along. The fixture's builders give the actions fixed
 * ids, which the state machines and the expected texts have to match.
 */
#include "CorvinaStoreUI/Actions/PlayActionHandlers.h"

#include <gmock/gmock.h>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Services/RecordingServices.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Navigation/Testing.h"
#include "CorvinaStoreUI/Testing.h"
#include "Platform/UIKit/Controllers/UIViewController.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Plays the part of the view a tap came from. Its list differs from the one the action brings, so
// the recorded call shows which of the two was used.
struct ListPage : UIView, InteractionContextPageProviding {  // of the episodes that were played
  InteractionContext::Page interactionContextPage() const override {
    return {.episodeListSettings = EpisodeListSettings{{EpisodeListType::Kind::played}}};
  }
  InteractionContext::Origin interactionContextOrigin() const override { return InteractionContext::Origin::library; }
};

struct PlayActionHandlersTest : testing::Test {
  // GoogleTest builds a new fixture for each test, so each one starts with this reset.
  PlayActionHandlersTest() { resetSystem(); }
  template <class LibraryAction> static Ref<LibraryAction> ofLibrary() {
    const auto action = make<LibraryAction>();
    // "e" is also the id whose state machine the first test moves; a different id here would leave
    // the action looking at another machine.
    action->setEpisodeUuid("e");
    return action;
  }
  template <class StationAction> static Ref<StationAction> ofStation() {
    const auto action = make<StationAction>();
    action->setStationUuid("s");
    action->setEpisodeUuid("e");
    return action;
  }
  template <class OfferAction> static Ref<OfferAction> ofOffer() {
    const auto offer = make<EpisodeOffer>();
    offer->setOrrinId({"5"});
    const auto action = make<OfferAction>();
    action->setEpisodeOffer(offer);
    return action;
  }
};

TEST_F(PlayActionHandlersTest, doWhatFitsTheStateOfTheEpisode) {
  const auto app = make<TestApp>(Device::phone());
  const auto player = app->graph()->inject<RecordingEpisodeController>();
  const auto states = app->graph()->inject<EpisodeStateController<EpisodePlayState>>();
  const auto quiet = ofLibrary<LibraryPlayAction>();
  // Covers the case in which an episode that plays gets no call at all, hence the empty texts in
  // its row.
  quiet->setShowPlayerIfPlaying(false);

  // In the text for `play` the second place holds the episode list, which is nil because neither
  // the action nor a view gives one here.
  const std::string resume = "resume()", pause = "pause()", look = "presentNowPlaying(true)", offer = "playOffer(5)",
                    queue = "playOffer(5, nil)", episode = "play(e, nil, false, 0, nil, nil)",
                    station = "playStation(s, e)";
  // The texts stand in the order in which the states are set below.
  struct Row {
    Ref<Action> action;
    std::string paused, playing, preparing, other;
  };
  const Row rows[] = {
      {ofOffer<PlayAction>(), resume, look, offer, offer},
      {ofOffer<PlayPauseAction>(), resume, pause, offer, offer},
      {ofOffer<PlayPauseQueueAction>(), resume, pause, queue, queue},
      {ofLibrary<LibraryPlayAction>(), resume, look, look, episode},
      {quiet, resume, "", "", episode},
      {ofLibrary<LibraryPlayPauseAction>(), resume, pause, pause, episode},
      {ofStation<PlayStationAction>(), resume, look, look, station},
      {ofStation<PlayPauseStationAction>(), resume, pause, pause, station},
  };
  const auto happens = [&](const Ref<Action>& action, const EpisodePlayState& state) {
    // Both machines are moved, the offers' "5" and the library's "e", so one helper serves every
    // row whichever id its action carries.
    states->stateMachine(OrrinId{"5"})->transition(state);
    states->stateMachine("e")->transition(state);
    // The count tells a silent action from one that repeats the previous call: if it hasn't grown,
    // the result is empty rather than the last text.
    const auto before = player->calls().size();
    app->run(action);
    return player->calls().size() == before ? "" : player->calls().back();
  };
  for (const auto& row : rows) {
    SCOPED_TRACE(row.action->description());
    EXPECT_EQ(happens(row.action, {EpisodePlayState::Current{.isPaused = true}}), row.paused);
    EXPECT_EQ(happens(row.action, {EpisodePlayState::Current{}}), row.playing);
    // Here the kinds of action part ways: offers start again, while library episodes and stations
    // are treated as if they were playing.
    EXPECT_EQ(happens(row.action, {EpisodePlayState::Preparing{}}), row.preparing);
    // `Started` stands for a state that is neither paused, playing nor pending to the handler, so
    // each row expects its start call.
    EXPECT_EQ(happens(row.action, {EpisodePlayState::Started{}}), row.other);
  }
}

TEST_F(PlayActionHandlersTest, theListOnScreenGoesOnPlaying) {
  const auto app = make<TestApp>(Device::phone());
  const auto player = app->graph()->inject<RecordingEpisodeController>();
  const auto action = ofLibrary<LibraryPlayAction>();
  action->setSettings(EpisodeListSettings{{EpisodeListType::Kind::saved}});
  // The runner is called directly because this test needs to choose the view that is passed along.
  const auto runner = make<FlowActionRunner>(app->page());
  runner->handle(action, {}, make<ListPage>());
  EXPECT_EQ(player->calls().back(), "play(e, played, false, 0, nil, nil)");
  // The same action without a view falls back on its own list, so "played" turns into "saved".
  runner->handle(action, {}, nullptr);
  EXPECT_EQ(player->calls().back(), "play(e, saved, false, 0, nil, nil)");
}

}
}
