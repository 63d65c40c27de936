#pragma once

#include "CorvinaStoreUI/Artwork/ArtworkPlaybackStatus.h"
#include "CorvinaStoreUI/Artwork/CachingArtworkView.h"
#include "CorvinaStoreUI/Primitives/AutomationIdentifiers.h"

namespace CorvinaKit {

namespace MercatorKit {
class EpisodeHeader;
}

namespace CorvinaStoreUI {

// The artwork of an episode's header, with how far it has been played. The header loads the picture.
class ArtworkWithPlaybackStatusView : public CachingArtworkView,
                                      public PlaybackStatusViewProtocol,
                                      public AutomationSupportSubcomponentProvider {
 public:
  void init(const Ref<BaseObjectGraph>& asPartOf);
  void apply(const Ref<EpisodeHeader>& episodeHeader);
  const ArtworkPlaybackStatus& playbackStatus() const { return playbackStatus_; }
  float accessibilityProgress() const { return playbackStatus_.progress(); }
  void playStateDidChange(const EpisodePlayState& state) override;  // while it prepares, all stays as it is
  void layoutSubviews() override;

 private:
  ArtworkPlaybackStatus playbackStatus_{};
};

}

}
