// The screen on which a video of a page goes on. It is handed the very view that played there, and gives it back.
#pragma once

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Video/FullScreenVideoControls.h"
#include "CorvinaStoreUI/Video/VideoView.h"
#include "CorvinaStoreUI/Video/VolumeControl.h"
#include "Platform/UIKit/Controllers/UIViewController.h"
#include "Platform/UIKit/Controls/UIMenuSystem.h"

namespace CorvinaKit {

class Timer;

namespace CorvinaStoreUI {

class FullScreenVideoViewController;

class FullScreenVideoViewControllerDelegate {
 public:
  virtual ~FullScreenVideoViewControllerDelegate() = default;
  virtual void fullScreenVideoViewControllerDidRequestExit(FullScreenVideoViewController& controller) = 0;
  virtual void fullScreenVideoViewControllerDidClose(FullScreenVideoViewController& controller) = 0;  // in any way
};

class FullScreenVideoViewController : public UIViewController,
                                      public FullScreenVideoControlsDelegate,
                                      public VolumeControlDelegate,
                                      public VideoViewFullScreenDelegate,
                                      public UIGestureRecognizerDelegate {
 public:
  void init();
  ~FullScreenVideoViewController() override;
  void setDelegate(Weak<FullScreenVideoViewControllerDelegate> delegate) { delegate_ = std::move(delegate); }
  const Ref<VideoView>& videoView() const { return videoView_; }
  void setVideoView(Ref<VideoView> view);  // takes the view in; null releases it without moving it
  const Ref<UIView>& controlContainerView() const { return controlContainerView_; }
  const Ref<FullScreenVideoControls>& fullScreenVideoControls() const { return fullScreenVideoControls_; }
  const Ref<VideoControlButton>& exitFullScreenButton() const { return exitFullScreenButton_; }
  const Ref<VolumeControl>& volumeControl() const { return volumeControl_; }
  bool showingVideoControls() const { return showingVideoControls_; }
  bool isOnControl(const UITouch& touch) const;  // where one is or, while they are hidden, would be
  void setControlsAlpha(CGFloat alpha);
  void restartControlsTimer();  // after which they hide

  void viewDidLoad() override;
  void viewDidLayoutSubviews() override;
  void viewDidDisappear(bool animated) override;
  std::vector<UIKeyCommand> keyCommands() override;  // Space plays and pauses
  void pressesBegan(const KeyPress& press) override;  // any key shows the controls
  bool prefersStatusBarHidden() const override { return true; }
  UIStatusBarAnimation preferredStatusBarUpdateAnimation() const override { return UIStatusBarAnimation::slide; }
  bool gestureRecognizerShouldReceive(UIGestureRecognizer& recognizer, UITouch& touch) override;

  void fullScreenVideoControlsDidRequestPause(FullScreenVideoControls& controls) override;
  void fullScreenVideoControlsDidRequestPlay(FullScreenVideoControls& controls) override;
  void volumeControlDidChangeVolume(VolumeControl& control) override;
  void videoViewDidUpdatePlaybackTime(VideoView& view, double time, double duration) override;
  void videoViewDidChangePlaying(VideoView& view) override;
  void videoViewDidPlayToEnd(VideoView& view) override;

 private:
  void didTap();
  void togglePlaying();
  void controlsWereIdle();
  void showControls(bool areShown);
  void stopControlsTimer();
  void requestExit();

  Weak<FullScreenVideoViewControllerDelegate> delegate_{};
  Ref<VideoView> videoView_{};
  Ref<UIView> controlContainerView_{};
  Ref<FullScreenVideoControls> fullScreenVideoControls_{};
  Ref<VideoControlButton> exitFullScreenButton_{};
  Ref<VolumeControl> volumeControl_{};
  bool showingVideoControls_ = true;
  Ref<UITapGestureRecognizer> tapGestureRecognizer_{};
  Ref<Timer> controlsTimer_{};
};

// Where a video lies within an area of black: as large as its shape allows.
CGRect fullScreenVideoFrame(const VideoView& video, CGSize area);

}

}
