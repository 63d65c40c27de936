// What lies over the artwork of an episode that has been played: a bar for a part of it, a checkmark for all.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Playback/ArtworkPlaybackStatusStyle.h"
#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"

namespace CorvinaKit::CorvinaStoreUI {

class EpisodePlayProgressView;

class ArtworkPlaybackStatusOverlay : public RoundedCornerView {
 public:
  virtual ArtworkPlaybackStatusStyle progressStyle() const = 0;
  float progress() const { return progress_; }
  virtual void setProgress(float progress) { progress_ = progress; }
  bool isPlaying() const { return isPlaying_; }
  void setPlaying(bool isPlaying) { isPlaying_ = isPlaying; }  // only kept

  // Legacy overlays see the artwork blurred behind them.
  const Ref<LegacyCachingArtworkView>& blurredImageBackgroundView() const { return blurredImageBackgroundView_; }
  void setImageSource(CachingImageSource source);  // of the blurred background; does nothing without one

 protected:
  void init(Ref<UIView> sign);
  void init(Ref<UIView> sign, Ref<UIView> backgroundMask, Ref<LibraryDataProviderProtocol> dataProvider,
            Ref<ImageStoreProviderProtocol> imageStoreProvider);
  void place(CGRect sign);  // and the hole through which the background shows

 private:
  Ref<UIView> sign_{}, backgroundMask_{};
  Ref<LegacyCachingArtworkView> blurredImageBackgroundView_{};
  float progress_ = 0;
  bool isPlaying_ = false;
};

class ArtworkProgressBarOverlay : public ArtworkPlaybackStatusOverlay {
 public:
  void init();
  ArtworkPlaybackStatusStyle progressStyle() const override { return ArtworkPlaybackStatusStyle::progressBar; }
  const Ref<EpisodePlayProgressView>& progressView() const { return progressView_; }
  void setProgress(float progress) override;
  void layoutSubviews() override;

 protected:
  void followReduceTransparency();

  Ref<EpisodePlayProgressView> progressView_{};

 private:
  void updateProgressViewOpacity();
};
class LegacyArtworkProgressBarOverlay : public ArtworkProgressBarOverlay {
 public:
  void init(Ref<LibraryDataProviderProtocol> dataProvider, Ref<ImageStoreProviderProtocol> imageStoreProvider);
};

class ArtworkCheckmarkProgressOverlay : public ArtworkPlaybackStatusOverlay {
 public:
  void init();
  ArtworkPlaybackStatusStyle progressStyle() const override { return ArtworkPlaybackStatusStyle::checkmark; }
  void layoutSubviews() override;
};
class LegacyArtworkCheckmarkProgressOverlay : public ArtworkCheckmarkProgressOverlay {
 public:
  void init(Ref<LibraryDataProviderProtocol> dataProvider, Ref<ImageStoreProviderProtocol> imageStoreProvider);
};

}
