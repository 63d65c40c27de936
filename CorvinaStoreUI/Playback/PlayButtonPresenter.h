// Follows the play state of one episode for its play button: what the button shows, and what a tap does. While bars
// bounce in sight it also hands them the sound.
#pragma once

#include <optional>
#include <string>
#include <variant>

#include "AppFamily/CorvinaFoundation/EpisodeStateMachine.h"
#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/SampleReceiver.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIImage;
struct UITraitCollection;

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class PlayButton;
class ZTVRUWaveformSettings;

struct PlayButtonData {  // PlayButtonPresenter::Data
  Ref<Action> playAction{};
  EpisodeMediaType mediaType = EpisodeMediaType::audio;
  std::optional<double> duration{};  // for play states that carry none
  std::optional<std::string> label{};  // of the button before the first play, as "Trailer"

  static std::optional<PlayButtonData> from(const LegacyEpisodeLockup& episode);  // none without a play action
  static PlayButtonData from(const Ref<Action>& playAction, std::optional<std::string> label = {});
  std::optional<EpisodeStateIdentifier> episodeIdentifier() const;  // by the action
  bool isDoc() const { return mediaType == EpisodeMediaType::document; }
  Ref<Action> triggerAction() const;  // plays or pauses, if the action can be asked for that
  bool operator==(const PlayButtonData& other) const;  // whatever the action
};

enum class PlayButtonSymbol { play, doc, replay };
Ref<UIImage> image(PlayButtonSymbol symbol, const UITraitCollection& compatibleWith);
struct PlayButtonBars {
  bool isBuffering = false, isPlayingRemotely = false;
  bool operator==(const PlayButtonBars&) const = default;
};

struct PlayButtonAppearance {  // PlayButtonPresenter::State
  std::variant<PlayButtonSymbol, PlayButtonBars> icon = PlayButtonSymbol::play;
  bool showingProgress = false;
  float progress = 0;  // may be more than 1
  std::string text{}, accessibilityLabel{};
  static PlayButtonAppearance unknown();
  static PlayButtonAppearance make(const PlayButtonData& data, const EpisodePlayState& playState);
  bool operator==(const PlayButtonAppearance&) const = default;
};

class PlayButtonPresenter : public Object {
 public:
  using Data = PlayButtonData;
  using State = PlayButtonAppearance;
  enum class WaveformViewStatus { onScreen, offScreen };
  void init(Data data, const Ref<BaseObjectGraph>& asPartOf);
  bool upgradeDataIfPossible(Data data);  // false: it is of another episode, and nothing has changed
  const Data& data() const { return data_; }
  const State& currentState() const { return currentState_; }
  const Ref<Action>& triggerAction() const { return triggerAction_; }
  Ref<PlayButton> view() const { return view_.lock(); }
  void setView(Weak<PlayButton> view);  // which gets the present state at once

  const Ref<ZTVRUWaveformSettings>& waveformSettings() const { return waveformSettings_; }
  void setWaveformSettings(Ref<ZTVRUWaveformSettings> settings) { waveformSettings_ = std::move(settings); }
  const Ref<SampleReceiver>& sampleReceiver() const { return sampleReceiver_; }
  void setSampleReceiver(Ref<SampleReceiver> receiver) { sampleReceiver_ = std::move(receiver); }
  void setWaveformStatus(WaveformViewStatus status);  // by the button: whether it shows bars
  void updateWaveformTask();  // after the bars entered or left a window
  bool isSampling() const { return bool(waveforms_); }

 private:
  void updateState();
  bool canSample() const;
  void show(const SampleReceiver::Spectrum& spectrum);

  Data data_{};
  Ref<Action> triggerAction_{};
  State currentState_{};
  Weak<PlayButton> view_{};
  Ref<EpisodeStateMachine<EpisodePlayState>> stateMachine_{};  // none: the action names no episode
  Ref<ZTVRUWaveformSettings> waveformSettings_{};
  Ref<SampleReceiver> sampleReceiver_{};
  WaveformViewStatus waveformStatus_ = WaveformViewStatus::offScreen;
  Combine::AnyCancellable waveforms_{};  // the tap on the sound runs as long as somebody listens
  Combine::AnyCancellable sceneChanges_{};
};

}

}
