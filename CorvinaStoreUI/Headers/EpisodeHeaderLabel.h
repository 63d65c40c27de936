#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Playback/PlaybackStatusPresenter.h"
#include "Platform/UIKit/Controls/UILabel.h"

namespace CorvinaKit {

namespace MercatorKit {
class EpisodeHeader;
}

namespace CorvinaStoreUI {

// A line in the header of an episode whose text follows how far the episode has been played.
class EpisodeHeaderLabel : public UILabel, public PlaybackStatusViewProtocol {
 public:
  using UILabel::init;
  void init(CGRect frame) override;
  void apply(Ref<EpisodeHeader> episodeHeader);
  void playStateDidChange(const EpisodePlayState& state) override;

 protected:
  // `state` is null for an episode whose play state isn't known.
  virtual void show(const Ref<EpisodeHeader>& episodeHeader, const EpisodePlayState* state) = 0;

 private:
  Ref<EpisodeHeader> episodeHeader_{};
  Ref<PlaybackStatusPresenter> playbackStatusPresenter_{};
};

}

}
