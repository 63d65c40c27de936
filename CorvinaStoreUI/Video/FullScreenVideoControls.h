// The bar at the bottom of a full-screen video: pause, and how far it is. It only shows that; there is nothing to drag.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit::CorvinaStoreUI {

class DynamicTypeLabel;
class FullScreenVideoControls;
class VideoControlBackdrop;
class VideoControlButton;

class FullScreenVideoControlsDelegate {
 public:
  virtual ~FullScreenVideoControlsDelegate() = default;
  virtual void fullScreenVideoControlsDidRequestPause(FullScreenVideoControls& controls) = 0;
  virtual void fullScreenVideoControlsDidRequestPlay(FullScreenVideoControls& controls) = 0;
};

struct VideoPlaybackProgress {
  double currentTime = 0, totalDuration = 0;  // seconds; one that isn't known is no number
};

class FullScreenVideoControls : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  void setDelegate(Weak<FullScreenVideoControlsDelegate> delegate) { delegate_ = std::move(delegate); }
  void setPlaybackProgress(const VideoPlaybackProgress& progress);
  const Ref<VideoControlButton>& playPauseButton() const { return playPauseButton_; }  // selected while paused
  const Ref<DynamicTypeLabel>& currentTimeLabel() const { return currentTimeLabel_; }
  const Ref<DynamicTypeLabel>& totalDurationLabel() const { return totalDurationLabel_; }
  const Ref<UIView>& progressBar() const { return progressBar_; }
  const Ref<UIView>& progressBarFill() const { return progressBarFill_; }
  CGSize sizeThatFits(CGSize size) const override;
  void layoutSubviews() override;

 private:
  void updateTexts();

  Weak<FullScreenVideoControlsDelegate> delegate_{};
  Ref<VideoControlBackdrop> backdrop_{};
  Ref<UIView> progressBar_{}, progressBarFill_{};
  Ref<VideoControlButton> playPauseButton_{};
  Ref<DynamicTypeLabel> currentTimeLabel_{}, totalDurationLabel_{};
  VideoPlaybackProgress playbackProgress_{};
};

}
