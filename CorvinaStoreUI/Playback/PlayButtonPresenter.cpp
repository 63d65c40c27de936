/*
 * Turns the play state of an episode into what its button shows, and passes sound on to the
 * button's bars. A transition in the state machine leads to updateState, which builds a new
 * appearance from the data and the state and hands it to the button if it differs from the last
 * one. Sound takes a second path: the button reports whether its bars show, updateWaveformTask
 * starts or drops the subscription accordingly, and show passes each spectrum on. The button is
 * held weakly, so each path looks it up again before using it.
 */
#include "CorvinaStoreUI/Playback/PlayButtonPresenter.h"

#include <cmath>
#include <cstdint>
#include <utility>

#include "AppFamily/CorvinaFoundation/PlayButtonTimeFormatHelper.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "AppFamily/MercatorKit/Actions/PlayActions.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "AppFamily/MercatorKit/Models/EpisodeOffer.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "AppFamily/Services/AXDurationString.h"
#include "CorvinaStoreUI/Playback/PlayButton.h"
#include "CorvinaStoreUI/Playback/WaveformPlayIndicator.h"
#include "CorvinaStoreUI/Playback/ZTVRUWaveformData.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/UIScene.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using Icon = decltype(PlayButtonAppearance::icon);
using TimeFormat = std::optional<PlayButtonTimeFormatHelper>;

// A format without units stands for minutes and seconds, as in 0:05; with units the text reads
// like 1h 1m.
bool showsSeconds(const PlayButtonTimeFormatHelper& format) { return format.units.empty(); }

std::optional<std::string> timeText(const TimeFormat& format) {
  if (!format) return std::nullopt;
  return showsSeconds(*format) ? minuteSecondText(format->timeLeft) : unitsText(format->timeLeft, format->units);
}

std::string remainingTimeLabel(const PlayButtonTimeFormatHelper& format, bool isPlaying) {
  const std::int64_t unit = showsSeconds(format) ? 1 : 60;
  // Rounding comes before the split, so that a part never reads 60. With 59.6 seconds left this
  // gives 60, told as 1 minute 0 seconds; with 3640 seconds left in whole minutes it gives 3660,
  // told as 1 hour 1 minute.
  const auto time = std::llround(format.timeLeft / double(unit)) * unit;  // rounded as in timeText
  const std::int64_t hours = time / 3600, minutes = time / 60 % 60, seconds = time % 60;
  if (!showsSeconds(format) && hours > 0)
    return localizedFormattedString(isPlaying ? "AX_PLAY_BUTTON_PLAYING_REMAINING_TIME_HOURS_MINUTES"
                                              : "AX_PLAY_BUTTON_PLAY_REMAINING_TIME_HOURS_MINUTES",
                                    hours, minutes);
  if (!showsSeconds(format))
    return localizedFormattedString(
        isPlaying ? "AX_PLAY_BUTTON_PLAYING_REMAINING_TIME_MINUTES" : "AX_PLAY_BUTTON_PLAY_REMAINING_TIME_MINUTES",
        minutes);
  if (minutes > 0)
    return localizedFormattedString(isPlaying ? "AX_PLAY_BUTTON_PLAYING_REMAINING_TIME_MINUTES_SECONDS"
                                              : "AX_PLAY_BUTTON_PLAY_REMAINING_TIME_MINUTES_SECONDS",
                                    minutes, seconds);
  return localizedFormattedString(
      isPlaying ? "AX_PLAY_BUTTON_PLAYING_REMAINING_TIME_SECONDS" : "AX_PLAY_BUTTON_PLAY_REMAINING_TIME_SECONDS",
      seconds);
}

std::string accessibilityLabel(const Icon& icon, const TimeFormat& format) {
  const auto duration =
      format ? AXDurationStringForDurationWithSeconds(format->timeLeft, showsSeconds(*format)) : std::nullopt;
  if (!duration) return localizedString("AX_PLAY_BUTTON_PLAY");
  if (icon == Icon(PlayButtonSymbol::doc)) return localizedString("AX_PLAY_BUTTON_OPEN") + ", " + *duration;
  if (icon == Icon(PlayButtonSymbol::replay)) return localizedString("AX_PLAY_BUTTON_REPLAY") + ", " + *duration;
  return remainingTimeLabel(*format, std::holds_alternative<PlayButtonBars>(icon));
}

// Builds the appearance for a known position: the time left if it can be worked out, or else the
// fallback word without a bar.
PlayButtonAppearance partlyPlayed(Icon icon, const char* fallbackTextKey, double position, double duration) {
  const auto remaining = duration - position;
  // NaN fails these comparisons too, so it ends in the fallback like a negative position or one
  // past the end. 900 of 1800 leaves 900 seconds; 2000 of 1800 would leave -200 and gets no
  // format.
  const auto format = duration > 0 && position >= 0 && remaining >= 0
                          ? PlayButtonTimeFormatHelper::make(remaining, duration)
                          : std::nullopt;
  PlayButtonAppearance result{.icon = icon, .accessibilityLabel = accessibilityLabel(icon, format)};
  result.text = timeText(format).value_or(localizedString(fallbackTextKey));
  if (format) {
    result.showingProgress = format->showsProgressBar;
    // A format exists only for a duration above 0, so the division holds. The value is stored even
    // when the bar stays hidden, and it counts when two appearances are compared.
    result.progress = float(position / duration);
  }
  return result;
}

// Before the first play, and after the last: the whole time.
PlayButtonAppearance unplayed(PlayButtonSymbol symbol, const char* fallbackTextKey, std::optional<std::string> label,
                              std::optional<double> duration) {
  const auto format = PlayButtonTimeFormatHelper::make(duration, duration);
  // A given label comes first, then the time, then the fallback word. The accessibility label is
  // made from the format alone, so a button titled "Trailer" still speaks its length.
  if (!label) label = timeText(format);
  return {.icon = symbol,
          .text = label ? *std::move(label) : localizedString(fallbackTextKey),
          .accessibilityLabel = accessibilityLabel(symbol, format)};
}

}

// Data

std::optional<PlayButtonData> PlayButtonData::from(const LegacyEpisodeLockup& episode) {
  if (!episode.playAction()) return std::nullopt;
  return PlayButtonData{
      .playAction = episode.playAction(), .mediaType = episode.mediaType(), .duration = episode.duration()};
}

// An action without an episode offer leaves the defaults: audio, and no duration.
PlayButtonData PlayButtonData::from(const Ref<Action>& playAction, std::optional<std::string> label) {
  PlayButtonData data{.playAction = playAction, .label = std::move(label)};
  if (const auto offer = episodeOfferIn(playAction)) {
    data.mediaType = offer->mediaType().value_or(EpisodeMediaType::audio);
    data.duration = offer->duration();
  }
  return data;
}

std::optional<EpisodeStateIdentifier> PlayButtonData::episodeIdentifier() const {
  const auto model = as<PlayEpisodeActionModel>(playAction);
  return model ? model->episodeIdentifier() : std::nullopt;
}

// An action that is no episode model is run as it was given.
Ref<Action> PlayButtonData::triggerAction() const {
  const auto model = as<PlayEpisodeActionModel>(playAction);
  return model ? model->action() : playAction;
}

// Compares the episode that the action names, not the action object, so a newly built action for
// the same episode does not count as a change.
bool PlayButtonData::operator==(const PlayButtonData& other) const {
  return episodeIdentifier() == other.episodeIdentifier() && mediaType == other.mediaType &&
         duration == other.duration && label == other.label;
}

// Appearance

Ref<UIImage> image(PlayButtonSymbol symbol, const UITraitCollection& compatibleWith) {
  // The symbol grows with the reader's text size, starting from 14 points.
  const auto pointSize = UIFontMetrics{}.scaledValue(14, compatibleWith);
  switch (symbol) {
    case PlayButtonSymbol::play:
      return UIImage::systemNamed("play.fill", {.pointSize = pointSize});
    case PlayButtonSymbol::doc:
      return UIImage::systemNamed("doc.fill", {.pointSize = pointSize});
    case PlayButtonSymbol::replay:
      break;
  }
  return UIImage::systemNamed("arrow.clockwise", {.pointSize = pointSize, .weight = UIFontWeight::bold});
}

PlayButtonAppearance PlayButtonAppearance::unknown() {
  const auto text = localizedString("PLAY_BUTTON_PLAY");
  return {.text = text, .accessibilityLabel = text};
}

PlayButtonAppearance PlayButtonAppearance::make(const PlayButtonData& data, const EpisodePlayState& playState) {
  // A document looks the same in every play state, and its own label is not used either.
  if (data.isDoc()) {
    const auto text = localizedString("PLAY_BUTTON_OPEN");
    return {.icon = PlayButtonSymbol::doc, .text = text, .accessibilityLabel = text};
  }
  // A state may not know its duration yet and carry 0 or NaN; the one from the data then stands
  // in. With neither, the result is 0, which partlyPlayed answers with its fallback word.
  // Preparing at 0 of 0 with 1800 in the data shows 30 minutes.
  const auto knownDuration = [&](double duration) { return duration > 0 ? duration : data.duration.value_or(0); };
  return match<PlayButtonAppearance>(
      playState.value,
      [&](const EpisodePlayState::Preparing& state) {
        return partlyPlayed(PlayButtonBars{.isBuffering = true}, "PLAY_BUTTON_PAUSE", state.position,
                            knownDuration(state.duration));
      },
      [&](const EpisodePlayState::Started& state) {
        // This state counts on its own duration alone: 20 of 0 shows the plain word, even if the
        // data has a duration.
        return partlyPlayed(PlayButtonSymbol::play, "PLAY_BUTTON_PLAY", state.position, state.duration);
      },
      [&](const EpisodePlayState::Played&) {
        return unplayed(PlayButtonSymbol::replay, "PLAY_BUTTON_REPLAY", std::nullopt, data.duration);
      },
      [&](const EpisodePlayState::Current& state) {
        const Icon bars = PlayButtonBars{state.isBuffering, state.isPlayingRemotely};
        // Buffering shows bars even when paused, while the fallback word below goes by the pause
        // alone.
        const bool showsBars = !state.isPaused || state.isBuffering;
        return partlyPlayed(showsBars ? bars : PlayButtonSymbol::play,
                            state.isPaused ? "PLAY_BUTTON_PLAY" : "PLAY_BUTTON_PAUSE", state.position,
                            knownDuration(state.duration));
      },
      [&](const auto&) { return unplayed(PlayButtonSymbol::play, "PLAY_BUTTON_PLAY", data.label, data.duration); });
}

// Presenter

void PlayButtonPresenter::init(Data data, const Ref<BaseObjectGraph>& asPartOf) {
  waveformSettings_ = ZTVRUWaveformSettings::currentSettings();
  waveformSettings_->stops = {20, 170, 527, 1500, 4500, 10000};
  waveformSettings_->adjustmentCoefficients = {0, 3.840823, -8.182433, 7.772333, -2.430722};
  // A receiver in the object graph wins over the shared one, so a part of the app or a test can
  // bring its own.
  const auto receiver = asPartOf->optional<SampleReceiver>();
  sampleReceiver_ = receiver ? receiver : SampleReceiver::shared();
  // The data has to be in place before the observer is added, since updateState builds the
  // appearance from it.
  data_ = std::move(data);
  triggerAction_ = data_.triggerAction();
  if (const auto episode = data_.episodeIdentifier()) {
    stateMachine_ = asPartOf->inject<EpisodeStateController<EpisodePlayState>>()->stateMachine(*episode);
    // The observer holds the presenter weakly, so the state machine does not keep it alive after
    // its button has let go of it.
    stateMachine_->addStateTransitionObserver(weak<Object>(this), weakly(this, &PlayButtonPresenter::updateState));
  } else {
    // Without an episode there are no transitions to wait for, so the appearance is built here
    // from a default play state.
    updateState();
  }
}

// The state machine belongs to the episode, so it can stay while the identifier is the same. For
// another episode the caller needs a new presenter. Two data that name no episode match as well.
bool PlayButtonPresenter::upgradeDataIfPossible(Data data) {
  if (data.episodeIdentifier() != data_.episodeIdentifier()) return false;
  data_ = std::move(data);
  triggerAction_ = data_.triggerAction();
  updateState();
  return true;
}

void PlayButtonPresenter::setView(Weak<PlayButton> view) {
  view_ = std::move(view);
  if (const auto button = this->view()) {
    button->setButtonState(currentState_);
  } else {
    // Without a button canSample fails, so this ends a running subscription.
    updateWaveformTask();
  }
}

void PlayButtonPresenter::updateState() {
  auto state = State::make(data_, stateMachine_ ? stateMachine_->currentState() : EpisodePlayState());
  // Stops here when nothing visible has changed, which spares the button an update.
  if (state == currentState_) return;
  currentState_ = std::move(state);
  // The local reference keeps the button alive during the call, even if the change takes it out of
  // its page.
  if (const auto button = view()) button->setButtonState(currentState_);
}

// Sound

void PlayButtonPresenter::setWaveformStatus(WaveformViewStatus status) {
  // The exchange stores the new status and returns the old one, so a repeated report changes
  // nothing.
  if (std::exchange(waveformStatus_, status) == status) return;
  // The scene is watched only while bars show; the old subscription is dropped before a new one is
  // made.
  sceneChanges_ = {};
  if (status == WaveformViewStatus::onScreen) {
    auto& center = NotificationCenter::defaultCenter();
    sceneChanges_ = center.publisher(UISceneDidEnterBackgroundNotification)
                        .merge(center.publisher(UISceneWillEnterForegroundNotification))
                        .receiveOnMain()
                        .sink(weakly(this, [](PlayButtonPresenter& self) { self.updateWaveformTask(); }));
  }
  updateWaveformTask();
}

// Sampling needs all of this at once: bars reported as showing, a living button with a bars view,
// a window around that view, and a scene outside the background. An inactive scene in the
// foreground still passes.
bool PlayButtonPresenter::canSample() const {
  const auto button = view();
  if (waveformStatus_ == WaveformViewStatus::offScreen || !button || !button->waveformView()) return false;
  const auto window = button->waveformView()->window();
  const auto scene = window ? window->windowScene() : nullptr;
  return scene && scene->activationState() != UIScene::ActivationState::background;
}

// May be called after any change that canSample depends on: a running subscription is kept, not
// started twice, and assigning an empty one cancels it.
void PlayButtonPresenter::updateWaveformTask() {
  if (!canSample()) {
    waveforms_ = {};
  } else if (!waveforms_) {
    waveforms_ = sampleReceiver_->waveforms().sink(weakly(this, &PlayButtonPresenter::show));
  }
}

void PlayButtonPresenter::show(const SampleReceiver::Spectrum& spectrum) {
  const auto button = view();
  const auto indicator = button ? button->waveformView() : nullptr;
  // The button or its bars may have gone since the subscription began.
  if (!indicator) return;
  indicator->setWaveform(make<ZTVRUWaveformData>(spectrum, float(SampleReceiver::sampleRate), *waveformSettings_));
  if (indicator->mode() != WaveformPlayIndicator::PlayMode::playing) return;
  const auto& settings = *indicator->settings();
  // The layout is called directly so that the frames change inside the animation block; a layout
  // merely asked for could run after the block and jump.
  UIView::animate(settings.animationDuration, 0, settings.springDamping, 0, 0,
                  [indicator] { indicator->layoutSubviews(); });
}

}
