#pragma once

#include <functional>

#include "AppFamily/CorvinaFoundation/EpisodeStates.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/ArtworkPlaybackStatusStyle.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"

namespace CorvinaKit {

class UIView;

namespace CorvinaStoreUI {

class ArtworkPlaybackStatusOverlay;

// Follows how far an episode has been played and lays the right overlay over its artwork. The artwork view owns it,
// passes its play states on, and calls layOut at the end of its own layout.
class ArtworkPlaybackStatus {
 public:
  using Style = ArtworkPlaybackStatusStyle;
  using MakeOverlay = std::function<Ref<ArtworkPlaybackStatusOverlay>(Style)>;
  void follow(const std::optional<EpisodeStateIdentifier>& episode, Weak<PlaybackStatusViewProtocol> artworkView);
  void setPlayState(const EpisodePlayState& state);
  void layOut(UIView& artworkView, const MakeOverlay& makeOverlay);  // asked for a bar or a checkmark

  Style style() const { return style_; }
  float progress() const { return progress_; }
  bool isHidden() const { return isHidden_; }
  void setHidden(bool isHidden);  // as while buttons take its place
  const Ref<ArtworkPlaybackStatusOverlay>& overlay() const { return overlay_; }

 private:
  void set(Style style, float progress);

  Ref<PlaybackStatusPresenter> presenter_{};
  EpisodePlayState playState_{};
  Style style_ = Style::none;
  float progress_ = 0;
  bool isHidden_ = false;
  Ref<ArtworkPlaybackStatusOverlay> overlay_{};
};

}

}
