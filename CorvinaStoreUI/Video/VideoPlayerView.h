// Plays one video: loads its file, knows when that is ready, and says what state it is in. Without controls.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Combine/AnyCancellable.h"
#include "Platform/Foundation/URL.h"
#include "Platform/Media/CMTime.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class AVPlayer;
class AVPlayerItem;
class AVPlayerLayer;
class AVURLAsset;

namespace CorvinaStoreUI {

enum class VideoPlaybackState {
  unknown,  // nothing is loaded
  preloading,
  readyToPlay,
  playbackLikelyToKeepUpButNotPlaying,
  paused,
  playing,
  loading,  // data is late
  ended
};

struct VideoAssetManagerFailureReason {
  enum class Kind { failedKey, assetNotPlayable, failedToLoadUrl };
  Kind kind{};
  std::string keyName{};  // of a failed key
  std::string description() const;
};

class VideoPlayerView;
class VideoPlayerViewDelegate {
 public:
  virtual ~VideoPlayerViewDelegate() = default;
  virtual void videoPlayerViewDidChangeState(VideoPlayerView& view, VideoPlaybackState to) = 0;
  virtual void videoPlayerViewWillLoadAsset(VideoPlayerView&) {}
  virtual void videoPlayerViewDidLoadAsset(VideoPlayerView&) {}
  virtual void videoPlayerViewDidReachTime(VideoPlayerView& view, double seconds) = 0;
  virtual void videoPlayerViewDidPlayToEnd(VideoPlayerView& view) = 0;  // also one that starts again
  virtual void videoPlayerViewDidStall(VideoPlayerView&, double /*atTime*/) {}
  virtual void videoPlayerViewWillEnd(VideoPlayerView& view, double inSeconds) = 0;
};

class VideoPlayerView : public UIView {
 public:
  void init();
  Ref<CALayer> makeLayer() override;
  Ref<AVPlayerLayer> playerLayer() const;
  void setDelegate(Weak<VideoPlayerViewDelegate> delegate) { delegate_ = std::move(delegate); }
  VideoPlaybackState state() const { return state_; }
  bool shouldBePlaying() const { return shouldBePlaying_; }  // its owner wants it to
  bool isPlaying() const;  // its player runs, without an error, and hasn't come to the end
  void setShouldLoopPlayback(bool loops) { shouldLoopPlayback_ = loops; }
  const Ref<AVPlayer>& player() const { return player_; }
  const std::optional<URL>& videoUrl() const { return videoUrl_; }
  void setVideoUrl(std::optional<URL> url);  // another one ends what was loaded or played
  int failureCount() const { return failureCount_; }

  void play();  // as soon as it can
  void pause();
  void loadAsset(const URL& url);  // only while the state is unknown
  void releaseAssets();  // keeps the position, from which playing goes on once the video is loaded again

 private:
  struct PlaybackChecks {
    bool layerIsReadyForDisplay = false, assetKeysLoaded = false, playbackLikelyToKeepUp = false,
         itemIsReadyToPlay = false;
    bool pass() const {
      return layerIsReadyForDisplay && assetKeysLoaded && playbackLikelyToKeepUp && itemIsReadyToPlay;
    }
  };
  void setState(VideoPlaybackState state);
  void check(bool PlaybackChecks::*what, bool isTrue);
  void playbackChecksDidChange();
  void playIfWanted();
  void dropAsset();
  void assetKeysDidLoad(const Ref<AVURLAsset>& asset);
  void prepare(const Ref<AVPlayerItem>& item);
  void fail(VideoAssetManagerFailureReason reason);

  void startObserving(AVPlayerItem& item);
  void statusDidChange(int status);
  void bufferDidChange(bool isEnough);
  void rateDidChange(float rate);
  void didPlayToEnd();
  void didStall();
  void didFailToPlayToEnd();
  void didAddErrorLogEntry();
  void addEndingObserver(const AVURLAsset& asset);

  Weak<VideoPlayerViewDelegate> delegate_{};
  VideoPlaybackState state_ = VideoPlaybackState::unknown;
  bool shouldBePlaying_ = false, shouldLoopPlayback_ = false;
  Ref<AVPlayer> player_{};
  Ref<AVURLAsset> loadingAsset_{};
  Ref<AVPlayerItem> playerItem_{};  // attached to the player only by play()
  std::optional<URL> videoUrl_{};
  std::optional<CMTime> lastPlaybackTime_{};  // where the next item starts
  int failureCount_ = 0;  // of all that it ever loaded
  PlaybackChecks playbackChecks_{};
  std::vector<Combine::AnyCancellable> itemObservations_{};
  Combine::AnyCancellable timeObserver_{}, playbackEndingObserver_{}, rateObservation_{}, layerObservation_{};
};

}

}
