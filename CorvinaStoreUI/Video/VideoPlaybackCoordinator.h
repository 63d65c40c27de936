// Decides which of the videos of a page plays: one at a time, the one that is in sight, then the next. It follows the
// scrolling of the page, and shows a video full screen when that asks for it.
#pragma once

#include <cstddef>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "CorvinaStoreUI/Shelves/ScrollCoordinatorProtocol.h"
#include "CorvinaStoreUI/Video/FullScreenVideoViewController.h"
#include "CorvinaStoreUI/Video/VideoView.h"

namespace CorvinaKit {

class DispatchWorkItem;

namespace CorvinaStoreUI {

class FullScreenVideoTransitionManager;

class VideoPlaybackCoordinator : public Object,
                                 public ScrollCoordinatorProtocol,
                                 public VideoViewDelegate,
                                 public FullScreenVideoViewControllerDelegate {
 public:
  static constexpr double playbackCoalescingWaitTime = 0.25;  // seconds in which the choice may still change
  void init(Weak<UIViewController> parentViewController);  // the page
  ~VideoPlaybackCoordinator() override;
  void add(const Ref<VideoView>& video);  // by its playbackId
  void remove(const VideoView& video);
  void updatePlaybackQueue();  // when videos have their places, or have changed them
  void setPlaybackFrame(std::optional<CGRect> frame) { playbackFrame_ = frame; }  // in the page; none: its safe area
  void setShouldLoopAutoPlayback(bool loops) { shouldLoopAutoPlayback_ = loops; }  // after the last the first; false
  const Ref<VideoView>& activeVideo() const { return activeVideo_; }  // the only one that may play; may be none
  const Ref<FullScreenVideoViewController>& fullScreenVideoController() const { return fullScreenVideoController_; }

  void updateActiveVideo();  // likewise
  void resumeAutoPlay();  // when the page has appeared
  void pauseAutoPlay();  // when it has disappeared

  void scrollViewDidScroll(UIScrollView& scrollView) override;
  void videoViewWantsFullScreen(VideoTransitionViewContainer& in) override;
  void playbackStateDidChange(VideoPlaybackState state, VideoView& of) override;
  void videoDidPlayToEnd(bool looping, VideoView& view) override;
  void userDidStartPlayback(VideoView& of) override;
  void userDidPausePlayback(VideoView& of) override;
  void playbackWillEnd(double inSeconds, VideoView& of) override;
  void fullScreenVideoViewControllerDidRequestExit(FullScreenVideoViewController& controller) override;
  void fullScreenVideoViewControllerDidClose(FullScreenVideoViewController& controller) override;

 private:
  enum class Wrap { no, yes };
  using Index = std::optional<std::size_t>;  // in the queue

  CGRect frameInPage(const UIView& view) const;
  Ref<UIView> placeOf(const Ref<VideoView>& video) const;  // which it has left while it is shown full screen
  bool isPlayable(const Ref<VideoView>& video) const;  // enough of it is in sight
  Index nextPlayable(Wrap wrap) const;
  Index indexOf(const VideoView& video) const;
  void setActiveVideo(Ref<VideoView> video);
  void advanceToNextVideo(bool force);
  void schedulePlayback();
  void cancelPlayback();
  void startActiveVideo();
  void preloadNextVideo();

  Weak<UIViewController> parentViewController_{};
  std::map<std::string, Ref<VideoView>> videoViews_{};
  std::vector<Ref<VideoView>> playbackQueue_{};  // as they follow each other on the page
  Ref<FullScreenVideoViewController> fullScreenVideoController_{};
  Ref<FullScreenVideoTransitionManager> fullScreenTransitionManager_{};
  std::optional<CGRect> playbackFrame_{};
  Ref<DispatchWorkItem> playbackWorkItem_{};
  bool isAutoPlayEnabled_ = true;  // until somebody pauses a video
  bool isAutoPlayActive_ = false;  // the page is in sight
  bool shouldLoopAutoPlayback_ = false;
  Index currentPlaybackIndex_{};
  Ref<VideoView> activeVideo_{};
};

}

}
