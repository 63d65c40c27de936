/*
 * Turns a tap into a call on the episode controller: start, resume, pause or show the player.
 * Offers, library episodes and stations with a known episode each build a request and a start
 * block, and one shared function chooses between them by the state of that episode. Shows, store
 * episodes and timestamps go straight to the controller without a look at the state. Without a
 * flow controller nothing happens.
 */
#include "CorvinaStoreUI/Actions/PlayActionHandlers.h"

#include <utility>

#include "AppFamily/CorvinaUI/InteractionContext.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Services/EpisodeControllerProtocol.h"
#include "AppFamily/MercatorKit/Services/LibraryServices.h"
#include "CorvinaStoreUI/Actions/FlowActionRunner.h"
#include "CorvinaStoreUI/Navigation/FlowController.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr int widgetCode = 15;  // for the host: the widget's button asked

// Says which episode to look up and how a tap on it is to be read. The defaults suit a plain play
// button on a library episode or a station; offers turn `isPreparingPlaying` off.
struct PlayRequest {
  EpisodeStateIdentifier episode{};
  bool isPlayPause = false;  // else an episode that plays shows the player
  bool showsPlayerIfPlaying = true;
  bool isPreparingPlaying = true;  // else an episode that is being prepared is started again
};

// Starts the episode, unless the player has it already.
void play(const FlowController& flow, const PlayRequest& request, const Block& start) {
  const auto player = flow.episodeController();
  // The state is read once, so the branches below all judge the same moment.
  const auto machine = flow.libraryDataProvider()->episodePlayStateController()->stateMachine(request.episode);
  const auto state = machine->currentState();
  const bool isPaused = state.current() && state.current()->isPaused;
  // In a pending state the request decides. A library play/pause leaves `isPreparingPlaying` true,
  // so the episode counts as playing and is paused; an offer's play/pause sets it to false, so
  // `start` runs again.
  const bool isPlaying = state.isEpisodePlaying() || (state.isPending() && request.isPreparingPlaying);
  // Tested first, so a paused episode resumes for a play button and a play/pause button alike.
  if (isPaused) {
    player->resume();
  } else if (!isPlaying) {
    start();
  } else if (request.isPlayPause) {
    player->pause();
  } else if (request.showsPlayerIfPlaying) {
    // With both flags false no branch applies, and an episode that plays is left alone.
    player->presentNowPlaying(true);
  }
}

void playOffer(const Ref<EpisodeOffer>& offer, bool isPlayPause, const ActionContext& context) {
  const auto flow = context.runner->flowController();
  if (!flow || !offer) return;
  // `play` calls the block at once or drops it, so capturing the local flow and offer by reference
  // is enough.
  play(*flow, {.episode = offer->orrinId(), .isPlayPause = isPlayPause, .isPreparingPlaying = false},
       [&] { flow->episodeController()->playOffer(offer, context.sender); });
}

struct LibraryButton {
  bool isPlayPause = false, isSmart = false;
  std::optional<int> widgetCode{};
};

// Serves the plain and the play/pause action of the library; what only the latter knows arrives in
// `button`.
template <class LibraryAction>
void playFromLibrary(const LibraryAction& action, const LibraryButton& button, const ActionContext& context) {
  const auto flow = context.runner->flowController();
  if (!flow) return;
  // An unset `showPlayerIfPlaying` counts as true, so only an explicit false keeps the player from
  // coming up.
  const PlayRequest request{.episode = action.episodeUuid(),
                            .isPlayPause = button.isPlayPause,
                            .showsPlayerIfPlaying = action.showPlayerIfPlaying().value_or(true)};
  play(*flow, request, [&] {
    const auto player = flow->episodeController();
    // An unset `forcePlay` also counts as true; the controller is asked only when the action says
    // false. As this sits in the start block, a refusal never stops a resume or a pause.
    if (!action.forcePlay().value_or(true) && player->declinesUnforcedPlay()) return;
    // The list that the listener sees goes on playing.
    auto settings = context.view ? interactionContext(*context.view).page.episodeListSettings : std::nullopt;
    // The action's own list is the fallback. If the page shows played episodes and the action
    // names saved ones, played is used; without a view, or with a page that gives no list, it is
    // saved.
    if (!settings) settings = action.settings();
    player->play(action.episodeUuid(), settings, context.sender, button.isSmart, false, {}, button.widgetCode);
  });
}

template <class StationAction>
void playStation(const StationAction& action, bool isPlayPause, const ActionContext& context) {
  const auto flow = context.runner->flowController();
  if (!flow) return;
  const auto start = [&] {
    flow->episodeController()->playStation(action.stationUuid(), action.episodeUuid(), context.sender);
  };
  // Without an episode there is no state to look up, so the station simply starts.
  if (!action.episodeUuid()) return start();
  play(*flow, {.episode = *action.episodeUuid(), .isPlayPause = isPlayPause}, start);
}

}

void run(const Ref<PlayAction>& action, const ActionContext& context) {
  playOffer(action->episodeOffer(), false, context);
}

void run(const Ref<PlayPauseAction>& action, const ActionContext& context) {
  playOffer(action->episodeOffer(), true, context);
}

void run(const Ref<PlayPauseQueueAction>& action, const ActionContext& context) {
  const auto flow = context.runner->flowController();
  const auto offer = action->episodeOffer();
  if (!flow || !offer) return;
  // Decides just as for other offers, but a start also hands over the queue that is to follow the
  // episode.
  play(*flow, {.episode = offer->orrinId(), .isPlayPause = true, .isPreparingPlaying = false},
       [&] { flow->episodeController()->playOffer(offer, action->queueEpisodeIds(), context.sender); });
}

void run(const Ref<LibraryPlayAction>& action, const ActionContext& context) { playFromLibrary(*action, {}, context); }

void run(const Ref<LibraryPlayPauseAction>& action, const ActionContext& context) {
  // Any other button leaves the code empty.
  const auto code = action->isWidgetPlayButton() ? std::optional(widgetCode) : std::nullopt;
  playFromLibrary(*action, {.isPlayPause = true, .isSmart = action->isSmartPlayButton(), .widgetCode = code}, context);
}

void run(const Ref<PlayStationAction>& action, const ActionContext& context) { playStation(*action, false, context); }

void run(const Ref<PlayPauseStationAction>& action, const ActionContext& context) {
  playStation(*action, true, context);
}

void run(const Ref<PodcastPlayAction>& action, const ActionContext& context) {
  if (const auto flow = context.runner->flowController())
    flow->episodeController()->playShow(action->showId(), context.sender);
}

void run(const Ref<StoreEpisodePlayAction>& action, const ActionContext& context) {
  if (const auto flow = context.runner->flowController())
    flow->episodeController()->playEpisode(action->episodeId(), context.sender);
}

void run(const Ref<SeekToTimestampAndPlayAction>& action, const ActionContext& context) {
  if (const auto flow = context.runner->flowController())
    flow->episodeController()->seekAndPlay(action->episodeId(), action->timestamp(), context.sender);
}

void run(const Ref<ShowLibraryPodcastAction>& action, const ActionContext& context) {
  const auto flow = context.runner->flowController();
  const auto presenter = context.runner->presenter();
  constexpr int option = 2;  // the host's
  // The presenter is needed as well as the flow; if either is null, nothing is shown.
  if (flow && presenter) flow->episodeController()->showLibraryPodcast(action->podcastUUID(), presenter, option, false);
}

}
