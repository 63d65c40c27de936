// A video within a page: a still picture until it plays, the video, and buttons over it. A tap shows it full screen.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Navigation/TransitionViewContainer.h"
#include "CorvinaStoreUI/Primitives/IdiomAwareValue.h"
#include "CorvinaStoreUI/Primitives/IdiomSpecificAspectRatio.h"
#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"
#include "CorvinaStoreUI/Video/VideoPlayerView.h"
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

namespace CorvinaKit {

class UIImageView;
class UITapGestureRecognizer;
struct Notification;

namespace CorvinaStoreUI {

class VideoControlButton;

enum class VideoFillMode { scaleAspectFit, scaleAspectFill };

struct VideoConfiguration {
  VideoFillMode fillMode = VideoFillMode::scaleAspectFit;
  std::optional<IdiomAwareValue<IdiomSpecificAspectRatio>> aspectRatio{};  // none: that of the view
  bool showPlayPauseControl = true, showAudioControl = true;
  bool canPlayFullScreen = true;
  bool allowsAutoPlay = false;  // such a video has no pause button
  bool looping = false;
  bool roundedCorners = true;
  bool operator==(const VideoConfiguration&) const = default;
};

class VideoView;
class VideoTransitionViewContainer;

class VideoViewDelegate {
 public:
  virtual ~VideoViewDelegate() = default;
  virtual void videoViewWantsFullScreen(VideoTransitionViewContainer& in) = 0;
  virtual void playbackStateDidChange(VideoPlaybackState state, VideoView& of) = 0;
  virtual void videoDidPlayToEnd(bool looping, VideoView& view) = 0;
  virtual void userDidStartPlayback(VideoView& of) = 0;
  virtual void userDidPausePlayback(VideoView& of) = 0;
  virtual void playbackWillEnd(double inSeconds, VideoView& of) = 0;
};

class VideoViewFullScreenDelegate {
 public:
  virtual ~VideoViewFullScreenDelegate() = default;
  virtual void videoViewDidUpdatePlaybackTime(VideoView& view, double time, double duration) = 0;  // in seconds
  virtual void videoViewDidChangePlaying(VideoView& view) = 0;
  virtual void videoViewDidPlayToEnd(VideoView& view) = 0;
};

class VideoView : public RoundedCornerView,
                  public ImageViewProtocol,
                  public VideoPlayerViewDelegate,
                  public UIGestureRecognizerDelegate {
 public:
  static constexpr CGFloat controlsInset = 10;
  void init(const VideoConfiguration& configuration);
  void setDelegate(Weak<VideoViewDelegate> delegate) { delegate_ = std::move(delegate); }
  void setFullScreenDelegate(Weak<VideoViewFullScreenDelegate> delegate) { fullScreenDelegate_ = std::move(delegate); }
  const std::string& playbackId() const { return playbackId_; }  // equal ones are the same video
  void setPlaybackId(std::string identifier) { playbackId_ = std::move(identifier); }
  const VideoConfiguration& configuration() const { return configuration_; }
  void setConfiguration(const VideoConfiguration& configuration);
  const Ref<VideoPlayerView>& videoPlayerView() const { return videoPlayerView_; }
  const Ref<UIImageView>& previewFrameArtwork() const { return previewFrameArtwork_; }
  const Ref<VideoControlButton>& playButton() const { return playButton_; }
  const Ref<VideoControlButton>& pauseButton() const { return pauseButton_; }
  const Ref<VideoControlButton>& audioToggleButton() const { return audioToggleButton_; }
  bool isFullScreen() const { return isFullScreen_; }
  void setFullScreen(bool isFullScreen);  // then it has a sound, but neither buttons nor touches
  void retire();  // pauses it, and lets go of what it has loaded

  void togglePlayPause();
  void playByItself();  // silent while something else is heard
  void pause(bool userInitiated);
  void goFullScreen();  // only while it plays

  void layoutSubviews() override;
  void setCornerRadius(CGFloat radius, CornerStyle style = CornerStyle::circular) override;
  void setRoundedCorners(std::uint32_t corners) override;
  bool gestureRecognizerShouldReceive(UIGestureRecognizer& recognizer, UITouch& touch) override;

  // A video that is named after its title can be opened, or played and paused where it fills the screen.
  bool isAccessibilityElement() const override { return true; }
  std::optional<std::string> accessibilityLabel() const override;
  std::uint32_t accessibilityTraits() const override { return UIAccessibilityTraits::button; }
  std::vector<UIAccessibilityCustomAction> accessibilityCustomActions() const override;
  bool accessibilityActivate() override;

  // The preview picture.
  Ref<UIImage> image() const override;
  void setImage(Ref<UIImage> image) override;
  std::optional<UUID> requestIdentifier() const override { return requestIdentifier_; }
  void setRequestIdentifier(std::optional<UUID> identifier) override { requestIdentifier_ = identifier; }
  void deliver(Ref<UIImage> image) override;  // the first one fades in

  void videoPlayerViewDidChangeState(VideoPlayerView& view, VideoPlaybackState to) override;
  void videoPlayerViewDidReachTime(VideoPlayerView& view, double seconds) override;
  void videoPlayerViewDidPlayToEnd(VideoPlayerView& view) override;
  void videoPlayerViewWillEnd(VideoPlayerView& view, double inSeconds) override;

 private:
  void applyConfiguration();
  void updateControls(bool animated);
  void showControls();
  void releaseAssetsIfPaused();
  CGFloat previewAlpha() const;
  void toggleAudio(bool isOn);
  void makeRoom(const Notification& notification);  // for another player that is heard

  Weak<VideoViewDelegate> delegate_{};
  Weak<VideoViewFullScreenDelegate> fullScreenDelegate_{};
  Ref<UIView> previewFrameArtworkContainer_{};
  Ref<UIImageView> previewFrameArtwork_{};
  Ref<VideoPlayerView> videoPlayerView_{};
  std::string playbackId_ = "VideoView.defaultPlaybackId";
  Ref<UITapGestureRecognizer> fullScreenGestureRecognizer_{};
  std::optional<UUID> requestIdentifier_{};
  Combine::AnyCancellable otherPlayers_{};
  VideoConfiguration configuration_{};
  Ref<VideoControlButton> playButton_{}, audioToggleButton_{}, pauseButton_{};
  bool wasMutedPreFullScreen_ = true, isFullScreen_ = false, releaseAssetsAtNextPauseState_ = false;
};

class VideoTransitionViewContainer : public TransitionViewContainer<VideoView> {
};  // a video must lie in one to leave it

}

}
