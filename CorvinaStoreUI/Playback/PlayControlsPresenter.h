// Follows the episode of a row for its play controls: what they show, and what play and pause do.
#pragma once

#include "AppFamily/CorvinaFoundation/EpisodeValues.h"
#include "AppFamily/MercatorKit/Buttons/PlayButtonState.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PlayControlsStyle.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class Action;
class LegacyEpisodeLockup;
}

namespace CorvinaStoreUI {

class EpisodeStateControlsPresenter;
class PlayControlsPresenter;
class PlayControlsStackView;

class PlayControlsPresenterDelegate {
 public:
  virtual ~PlayControlsPresenterDelegate() = default;
  // Called when the media type or playing changes, and on each hover report for the play button,
  // so the same state can come several times in a row.
  virtual void playControlsPresenterDidUpdate(PlayControlsPresenter& presenter, PlayButtonState state) = 0;
};

class PlayControlsPresenter : public Object, public PlaybackStatusViewProtocol {
 public:
  void init(PlayControlsStyle style, const PlayControlsIconsSet& iconsSet, Ref<BaseObjectGraph> graph);
  void configure(Ref<LegacyEpisodeLockup> episode);  // each time the row gets one
  const Ref<LegacyEpisodeLockup>& episode() const { return episode_; }
  const Ref<Action>& playPauseAction() const { return playPauseAction_; }
  // Worked out on demand from the media type and whether the episode is playing.
  PlayButtonState playButtonState() const;
  PlayControlsStyle style() const { return style_; }
  const PlayControlsIconsSet& iconsSet() const { return iconsSet_; }
  const Ref<EpisodeStateControlsPresenter>& episodeStateControlsPresenter() const { return badges_; }
  // Does not report the current state; the delegate hears of the next update.
  void setDelegate(Weak<PlayControlsPresenterDelegate> delegate) { delegate_ = std::move(delegate); }
  void setPlayControlsView(Weak<PlayControlsStackView> view);  // called by the view, which the presenter then arranges

  bool isHoveringOverSuperview() const;
  void setHoveringOverSuperview(bool isHovering);
  bool isSuperviewSelected() const;
  void setSuperviewSelected(bool isSelected);
  void setHoveringOverPlayButton(bool isHovering);

  // The first state is treated like a later one: the button is updated only if playing differs
  // from what the row had.
  void setInitialPlayState(const EpisodePlayState& state) override { playStateDidChange(state); }
  void playStateDidChange(const EpisodePlayState& state) override;

 private:
  void updatePlayPauseAction();
  void updateMediaType();
  void observePlaybackStatus();
  void updatePlayButtonState();
  void updateTheme();

  // Weak, because the view holds the presenter strongly and the two would otherwise keep each
  // other alive.
  Weak<PlayControlsStackView> view_{};
  Weak<PlayControlsPresenterDelegate> delegate_{};
  Ref<EpisodeStateControlsPresenter> badges_{};
  bool isHoveringOverPlayButton_ = false;
  // Replaced in each configure, and null for an episode without an identifier.
  Ref<PlaybackStatusPresenter> playbackStatusPresenter_{};
  // Starts as audio, so a first episode of that type causes no update.
  EpisodeMediaType mediaType_ = EpisodeMediaType::audio;
  bool isPlaying_ = false;
  Ref<LegacyEpisodeLockup> episode_{};
  PlayControlsStyle style_ = PlayControlsStyle::full;
  PlayControlsIconsSet iconsSet_{};
  // Null if the episode has no play action of a known kind; the row then leaves taps to what
  // surrounds it.
  Ref<Action> playPauseAction_{};
  Ref<BaseObjectGraph> graph_{};
};

}

}
