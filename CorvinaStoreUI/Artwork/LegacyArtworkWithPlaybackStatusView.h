#pragma once

#include "CorvinaStoreUI/Artwork/ArtworkPlaybackStatus.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"

namespace CorvinaKit {

namespace MercatorKit {
class EpisodeHeader;
}

namespace CorvinaStoreUI {

// The artwork of an episode in a row, with how far it has been played.
class LegacyArtworkWithPlaybackStatusView : public LegacyCachingArtworkView, public PlaybackStatusViewProtocol {
 public:
  using LegacyCachingArtworkView::init;
  void init(CGRect frame) override;
  void apply(const Ref<EpisodeHeader>& episodeHeader);
  void configure(const Ref<LegacyLockup>& lockup) override;  // only episodes of the library show their progress
  void setImageSource(CachingImageSource source) override;
  const ArtworkPlaybackStatus& playbackStatus() const { return playbackStatus_; }
  void setProgressHidden(bool isHidden) { playbackStatus_.setHidden(isHidden); }
  float accessibilityProgress() const { return playbackStatus_.progress(); }
  void playStateDidChange(const EpisodePlayState& state) override;
  void layoutSubviews() override;

 private:
  ArtworkPlaybackStatus playbackStatus_{};
};

}

}
