// What lies over the artwork of an episode that has been played: a bar for a part of it, a checkmark for all.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Playback/ArtworkPlaybackStatusStyle.h"
#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"

class UIImageView;

namespace CorvinaStoreUI {

class EpisodePlayProgressView;
struct ProgressBarSettings;

class ArtworkPlaybackStatusOverlay : public RoundedCornerView {
 public:
  virtual ArtworkPlaybackStatusStyle progressStyle() const = 0;
  float progress() const { return progress_; }
  virtual void setProgress(float progress) { progress_ = progress; }
  bool isPlaying() const { return isPlaying_; }
  void setPlaying(bool isPlaying) { isPlaying_ = isPlaying; }  // only kept

  // The legacy overlays have the artwork behind them, blurred, within their own outline.
  void setImageSource(CachingImageSource source);
  const Ref<LegacyCachingArtworkView>& blurredImageBackgroundView() const { return blurredImageBackgroundView_; }

 protected:
  void addBlurredBackground(Ref<LibraryDataProviderProtocol> dataProvider,
                            const Ref<ImageStoreProviderProtocol>& imageStoreProvider, Ref<UIView> mask);
  void place(const Ref<UIView>& view, CGRect rect);  // in front, and what is behind it in the same outline

 private:
  Ref<LegacyCachingArtworkView> blurredImageBackgroundView_{};
  float progress_ = 0;
  bool isPlaying_ = false;
};

class ArtworkProgressBarOverlay : public ArtworkPlaybackStatusOverlay {
 public:
  void init();
  ArtworkPlaybackStatusStyle progressStyle() const override { return ArtworkPlaybackStatusStyle::progressBar; }
  const Ref<EpisodePlayProgressView>& progressView() const { return progressView_; }
  void setProgress(float progress) override;  // the bar shows it within 0…1
  void layoutSubviews() override;

 private:
  void updateProgressViewOpacity();

  Ref<EpisodePlayProgressView> progressView_{};
  Ref<Object> reduceTransparencyObserver_{};
};
class LegacyArtworkProgressBarOverlay : public ArtworkProgressBarOverlay {
 public:
  void init(Ref<LibraryDataProviderProtocol> dataProvider, const Ref<ImageStoreProviderProtocol>& imageStoreProvider);
};

class ArtworkCheckmarkProgressOverlay : public ArtworkPlaybackStatusOverlay {
 public:
  void init();
  ArtworkPlaybackStatusStyle progressStyle() const override { return ArtworkPlaybackStatusStyle::checkmark; }
  const Ref<UIImageView>& checkmarkImageView() const { return checkmarkImageView_; }
  void layoutSubviews() override;

 private:
  Ref<UIImageView> checkmarkImageView_{};
};
class LegacyArtworkCheckmarkProgressOverlay : public ArtworkCheckmarkProgressOverlay {
 public:
  void init(Ref<LibraryDataProviderProtocol> dataProvider, const Ref<ImageStoreProviderProtocol>& imageStoreProvider);
};

}
