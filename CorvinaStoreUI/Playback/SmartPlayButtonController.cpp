/*
 * Decides what a header's play button runs when tapped, and which symbol and title it shows.
 * Configuring it drops what was kept of the previous episode, picks either a library action or the
 * header's own, and then follows the play state of whatever that plays. States arrive in
 * playStateDidChange, which redraws only if the button could look different. For an episode not
 * yet started the title depends on page, show type and display, and working it out may send a
 * request for offers whose answer redraws the button. The controller must be initialised first,
 * since configuring reads the state controller unchecked.
 */
#include "CorvinaStoreUI/Playback/SmartPlayButtonController.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "AppFamily/CorvinaFoundation/EyebrowBuilder.h"
#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Glyph.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/NavigationActions.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/Episode.h"
#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Store/StoreDataProvider.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIFeedbackGenerator.h"
#include "Platform/UIKit/Controls/UIMenu.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr int fromTheFirstEpisode = 4;  // as the listener has set the show

// Pending counts as playing here just as in buttonTitle, so that the symbol and the words agree
// while playback is being prepared.
const char* symbolFor(const EpisodePlayState& playState) {
  if (playState.isPending() || playState.isEpisodePlaying()) return "pause.fill";
  return playState.isEpisodePlayed() ? "arrow.clockwise" : "play.fill";
}

bool isKnown(const EpisodeStateMachine<EpisodePlayState>& machine) {
  return !std::holds_alternative<EpisodePlayState::Unknown>(machine.currentState().value);
}

// The header's own, if the button can run it.
Ref<Action> playActionIn(const Ref<Action>& header) {
  // The wrapped action is returned as it is, without a look at its kind, and may be null. A
  // library action without an identifier has no episode to play and counts as none.
  if (const auto play = as<PlayAction>(header)) return play->action();
  if (const auto play = as<LibraryPlayPauseAction>(header)) return play->episodeUuid().empty() ? nullptr : play;
  const bool runs = as<PlayPauseAction>(header) || as<PlayPauseStationAction>(header) || as<FlowAction>(header);
  return runs ? header : nullptr;
}

// The player reports several times a second. Nothing that it says of the position shows here.
bool looksTheSame(const EpisodePlayState& a, const EpisodePlayState& b) {
  // Pending states never count as the same, so each of them redraws. For a current episode, moving
  // from second 1 to second 2 of 10 changes nothing, while pausing it or learning another duration
  // does. For the other kinds it is enough that the kind is equal.
  if (a.value.index() != b.value.index() || a.isPending()) return false;
  const auto *before = a.current(), *now = b.current();
  return !now || (before->isPaused == now->isPaused && before->duration == now->duration);
}

}

void SmartPlayButtonController::init(Weak<UIButton> button, SmartPlayContext context, SmartPlayPlatformContext platform,
                                     const Ref<BaseObjectGraph>& objectGraph) {
  button_ = std::move(button);
  context_ = context;
  platformContext_ = platform;
  playStates_ = objectGraph->inject<EpisodeStateController<EpisodePlayState>>();
  storeDataProvider_ = objectGraph->optional<StoreDataProvider>();
}

void SmartPlayButtonController::apply(const EpisodeHeader& model) {
  configure(SmartPlayEpisode::from(model), model.primaryButtonAction());
}
void SmartPlayButtonController::apply(const ShowHeader& model) {
  const auto episode = model.episodeToPlay();
  configure(episode ? std::optional(SmartPlayEpisode::from(*episode)) : std::nullopt, model.primaryButtonAction());
}

void SmartPlayButtonController::configure(std::optional<SmartPlayEpisode> episode, const Ref<Action>& action) {
  // The old presenter goes first, before the fields that its reports would be read against.
  // Clearing the request makes a late answer fail the comparison in
  // fetchChannelSubscriptionOffers, and clearing the state lets the first report for the new
  // episode through even if it looks like the last one.
  playbackStatusPresenter_ = nullptr;
  episode_ = std::move(episode);
  // An empty identifier would otherwise be looked up in the library like a real one and win over
  // the header's action.
  if (episode_ && episode_->uuid == "") episode_->uuid.reset();
  offersRequest_ = nullptr;
  channelHasFreeTrialOffer_ = false;
  currentPlayState_.reset();
  initialTitle_.reset();
  const auto own = playActionIn(action);
  // If the header has no action that can run, an identifier is enough for the library to play the
  // episode. If it has one, the library takes over only when it has a known state for that
  // identifier.
  isInLibrary_ = episode_ && episode_->uuid && (!own || isKnown(*playStates_->stateMachine(*episode_->uuid)));
  updateButton(isInLibrary_ ? libraryAction() : own);
  if (!isInLibrary_ && action && !own)
    MCRLog("A header's play button can't run " + action->description(), LogType::error);
  observePlayState(action);
}

// What a tap does

Ref<Action> SmartPlayButtonController::libraryAction() const {
  // Needs an episode with an identifier; configure calls this only after it has checked both.
  const auto action = make<LibraryPlayPauseAction>();
  action->setEpisodeUuid(*episode_->uuid);
  action->setEpisodeOrrinId(episode_->orrinId);
  if (episode_->entitlementState == ZTEpisodeEntitlementState::notEntitled)
    action->setChannelOrrinId(episode_->channelOrrinId);
  action->setShowPlayerIfPlaying(false);
  action->setSmartPlayButton(true);
  return action;
}

void SmartPlayButtonController::updateButton(const Ref<Action>& action) {
  const auto button = button_.lock();
  if (!button) return;
  if (action) {
    UIView::animate(0.15, [&] { button->setAlpha(1); });
  } else {
    button->setAlpha(0.5);
  }
  setAction(*button, action, false);
  // The light tap feedback is added only to a button that does something, and not on a car
  // display, even where the feature is on.
  if (!action || isOnCarDisplay() || !isFeatureEnabled(Corvina::smartPlayButtonHaptics)) return;
  const auto playHaptic = [](const auto&) {
    make<UIImpactFeedbackGenerator>(UIImpactFeedbackGenerator::Style::light)->impactOccurred();
  };
  button->addAction(make<UIAction>("", playHaptic), UIControl::Event::primaryActionTriggered);
}

// What it follows

void SmartPlayButtonController::observePlayState(const Ref<Action>& action) {
  // The library's identifier takes precedence over the one that the action names, so that the
  // state shown belongs to the episode that a tap plays.
  std::optional<EpisodeStateIdentifier> episode;
  if (isInLibrary_) {
    episode = *episode_->uuid;
  } else if (const auto play = as<PlayEpisodeActionModel>(action)) {
    episode = play->episodeIdentifier();
  } else if (const auto station = as<PlayPauseStationAction>(action); station && station->episodeUuid()) {
    episode = *station->episodeUuid();
  }
  const bool isTitled = action && action->title(), isOfStore = as<PlayAction>(action) || as<PlayPauseAction>(action);
  // The action's own title is kept where nothing can be followed, or where a store action plays an
  // episode that isn't played from the library. In other cases titleOr falls back to the localized
  // words.
  if (isTitled && (!episode || (isOfStore && !isInLibrary_))) initialTitle_ = action->title();
  if (episode) {
    playbackStatusPresenter_ = make<PlaybackStatusPresenter>(*episode, playStates_);
    playbackStatusPresenter_->setView(weak(this));
  } else if (isTitled) {
    // With nothing to follow, a state is made up so that the button still gets a title. Not
    // started leads to the action's title if there is no episode, or to the rules for the page and
    // show if there is one; unknown leads straight to titleOr.
    playStateDidChange({EpisodePlayState::NotStarted{}});
  } else {
    playStateDidChange({EpisodePlayState::Unknown{}});
  }
}

void SmartPlayButtonController::playStateDidChange(const EpisodePlayState& state) {
  if (currentPlayState_ && looksTheSame(*currentPlayState_, state)) return;
  currentPlayState_ = state;
  showPlayState();
}

void SmartPlayButtonController::showPlayState() {
  const auto button = button_.lock();
  if (!button || !currentPlayState_) return;
  button->setImage(Glyph{symbolFor(*currentPlayState_), 17, UIFontWeight::medium}.image(), UIControl::State::normal);
  button->setTitle(buttonTitle(*currentPlayState_), UIControl::State::normal);
}

// What it says

std::string SmartPlayButtonController::titleOr(const char* key) const {
  return initialTitle_ ? *initialTitle_ : localizedString(key);
}

// The order matters: a car display has one title for every state after the first two, so those
// must be told apart before it. What is left at the end, such as a paused or a partly played
// episode, says that it resumes.
std::string SmartPlayButtonController::buttonTitle(const EpisodePlayState& playState) {
  if (playState.isNotStarted()) return notStartedTitle();
  if (std::holds_alternative<EpisodePlayState::Unknown>(playState.value)) return titleOr("SMART_PLAY_BUTTON_PLAY");
  if (isOnCarDisplay()) return localizedString("SMART_PLAY_BUTTON_RECENTLY_PLAYED");
  if (playState.isEpisodePlayed()) return localizedString("SMART_PLAY_BUTTON_PLAY_AGAIN");
  const bool isPlaying = playState.isPending() || playState.isEpisodePlaying();
  return localizedString(isPlaying ? "SMART_PLAY_BUTTON_PAUSE" : "SMART_PLAY_BUTTON_RESUME");
}

std::string SmartPlayButtonController::notStartedTitle() {
  if (!episode_) return titleOr("SMART_PLAY_BUTTON_PLAY");
  if (context_ == SmartPlayContext::episodePage) return episodePageTitle();
  return episode_->showType == ShowType::serial ? serialShowTitle() : episodicShowTitle();
}

std::string SmartPlayButtonController::episodePageTitle() {
  if (isOnCarDisplay() || episode_->entitlementState != ZTEpisodeEntitlementState::notEntitled)
    return localizedString("SMART_PLAY_BUTTON_PLAY");
  if (channelHasFreeTrialOffer_) return localizedString("SMART_PLAY_BUTTON_PLAY_WITH_FREE_TRIAL");
  // The request goes out while the title is being worked out. The title returned now promises
  // nothing about a trial; the answer comes back through showPlayState, which asks for the title
  // again.
  if (episode_->uuid) fetchChannelSubscriptionOffers();
  return titleOr("SMART_PLAY_BUTTON_PLAY_ELLIPSIS");
}

std::string SmartPlayButtonController::trailerTitle() const {
  return localizedString(isOnCarDisplay() ? "SMART_PLAY_BUTTON_TRAILER" : "SMART_PLAY_BUTTON_PLAY_TRAILER");
}

std::string SmartPlayButtonController::episodicShowTitle() const {
  if (episode_->type == EpisodeType::trailer) return trailerTitle();
  if (episode_->showTypeSetting != fromTheFirstEpisode) return localizedString("SMART_PLAY_BUTTON_LATEST_EPISODE");
  return localizedString(isOnCarDisplay() ? "SMART_PLAY_BUTTON_FIRST_EPISODE" : "SMART_PLAY_BUTTON_PLAY");
}

std::string SmartPlayButtonController::serialShowTitle() const {
  // A missing season or number counts as 0 and gives the plain title. Season 2, episode 3 becomes
  // "S2, E3", or the next episode on a car display. A trailer names its season only from the
  // second one on.
  const auto season = episode_->seasonNumber.value_or(0), number = episode_->number.value_or(0);
  if (episode_->type == EpisodeType::trailer)
    return season > 1 ? formatted(localizedString("SEASON_NUMBER_TRAILER"), digitsText(season)) : trailerTitle();
  if (season < 1 || number < 1) return localizedString("SMART_PLAY_BUTTON_PLAY");
  if (season == 1 && number == 1) return localizedString("SMART_PLAY_BUTTON_FIRST_EPISODE");
  if (isOnCarDisplay()) return localizedString("SMART_PLAY_BUTTON_NEXT_EPISODE");
  return numberText(season, number);
}

// An answer that comes after the next episode would promise the trial of another channel.
void SmartPlayButtonController::fetchChannelSubscriptionOffers() {
  // A request stays stored after its answer, even a failed one, so redrawing the title doesn't ask
  // the store again for the same episode.
  if (offersRequest_ || !episode_->channelOrrinId || !storeDataProvider_) return;
  const auto request = storeDataProvider_->subscriptionOffers(*episode_->channelOrrinId);
  offersRequest_ = request;
  request->then(
      weakly(this, [request = Weak<Object>(request)](SmartPlayButtonController& self,
                                                     const Result<std::vector<ChannelSubscriptionOffer>>& offers) {
        if (!offers || self.offersRequest_ != request.lock()) return;
        self.channelHasFreeTrialOffer_ = std::ranges::any_of(offers.value(), &ChannelSubscriptionOffer::isFreeTrial);
        self.showPlayState();
      }));
}

}
