/*
 * Keeps the page's videos in a queue ordered by position and makes one of them active. Scrolling,
 * layout, the end of a video and taps can each lead to setActiveVideo, which retires the former
 * video and starts the new one after a short wait. Nothing is chosen automatically unless
 * isAutoPlayEnabled_ and isAutoPlayActive_ are both true. Frames must be laid out before
 * updatePlaybackQueue, and that must run before a choice, since currentPlaybackIndex_ points into
 * the queue. The controller and the transition manager of the full screen are made together and
 * dropped together.
 */
#include "CorvinaStoreUI/Video/VideoPlaybackCoordinator.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "CorvinaStoreUI/Video/FullScreenVideoTransitionManager.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/Logger.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/UIKit/UIApplication.h"

namespace CorvinaKit::CorvinaStoreUI {

using VideoState = VideoPlaybackState;

void VideoPlaybackCoordinator::init(Weak<UIViewController> parentViewController) {
  parentViewController_ = std::move(parentViewController);
  auto& center = NotificationCenter::defaultCenter();
  center.addObserver(this, &VideoPlaybackCoordinator::pauseAutoPlay, UIApplicationDidEnterBackgroundNotification);
  center.addObserver(this, &VideoPlaybackCoordinator::resumeAutoPlay, UIApplicationWillEnterForegroundNotification);
}

VideoPlaybackCoordinator::~VideoPlaybackCoordinator() { NotificationCenter::defaultCenter().removeObserver(this); }

// The videos of the page.

void VideoPlaybackCoordinator::add(const Ref<VideoView>& video) {
  video->setDelegate(weak<VideoViewDelegate>(this));
  // A second video with the same playbackId replaces the first, which then drops out of the queue
  // and is retired if it was active.
  videoViews_.insert_or_assign(video->playbackId(), video);
  updatePlaybackQueue();
}

void VideoPlaybackCoordinator::remove(const VideoView& video) {
  // Compared by address, not by id, so removing a video that was replaced under its id leaves its
  // successor alone.
  std::erase_if(videoViews_, [&](const auto& each) { return each.second.get() == &video; });
  updatePlaybackQueue();
}

CGRect VideoPlaybackCoordinator::frameInPage(const UIView& view) const {
  const auto page = parentViewController_.lock();
  return page ? page->view()->convertFrom(view.bounds(), &view) : CGRect();
}

Ref<UIView> VideoPlaybackCoordinator::placeOf(const Ref<VideoView>& video) const {
  const auto place = fullScreenTransitionManager_ ? fullScreenTransitionManager_->place() : nullptr;
  // A full screen video's own frame says nothing about its order in the page, so the container it
  // came from stands in for it.
  return place && place->view() == video ? Ref<UIView>(place) : video;
}

void VideoPlaybackCoordinator::updatePlaybackQueue() {
  playbackQueue_.clear();
  for (const auto& [identifier, video] : videoViews_) playbackQueue_.push_back(video);
  // Top to bottom, then left to right: a minY of 50 comes before 350, and two at 50 go by minX.
  // Being stable, the sort leaves videos with equal places in the order of their ids.
  std::ranges::stable_sort(playbackQueue_, {}, [this](const Ref<VideoView>& video) {
    const auto frame = frameInPage(*placeOf(video));
    return std::tuple(frame.minY(), frame.minX());
  });
  currentPlaybackIndex_ = activeVideo_ ? indexOf(*activeVideo_) : std::nullopt;
  if (!currentPlaybackIndex_) setActiveVideo(nullptr);
}

VideoPlaybackCoordinator::Index VideoPlaybackCoordinator::indexOf(const VideoView& video) const {
  const auto found = std::ranges::find(playbackQueue_, &video, &Ref<VideoView>::get);
  return found == playbackQueue_.end() ? Index() : Index(found - playbackQueue_.begin());
}

bool VideoPlaybackCoordinator::isPlayable(const Ref<VideoView>& video) const {
  const auto page = parentViewController_.lock();
  if (!video || !page) return false;
  if (video->isFullScreen()) return true;  // wherever its place in the page has gone, as when the phone is turned
  const auto frame = frameInPage(*video);
  const auto seen = playbackFrame_.value_or(page->view()->safeAreaLayoutGuide()->layoutFrame()).intersection(frame);
  if (seen.isNull()) return false;
  // The share of the area in sight. A video 200 points high with 120 of them showing has 0.6:
  // enough to go on playing, too little to start. The gap between the limits keeps small scrolls
  // from switching to and fro.
  const auto part = seen.width() * seen.height() / (frame.width() * frame.height());
  const bool isPlaying = video == activeVideo_ && video->videoPlayerView()->state() == VideoState::playing;
  return part > (isPlaying ? 0.5 : 0.75);  // one without an area is never in sight
}

// Searches behind the current video first and, with Wrap::yes, then the whole queue from the
// front. The result can therefore be the current index itself.
VideoPlaybackCoordinator::Index VideoPlaybackCoordinator::nextPlayable(Wrap wrap) const {
  const auto find = [&](std::size_t from) -> Index {
    for (auto index = from; index < playbackQueue_.size(); ++index) {
      const auto& video = playbackQueue_[index];
      if (video->configuration().allowsAutoPlay && isPlayable(video)) return index;
    }
    return std::nullopt;
  };
  const auto next = find(currentPlaybackIndex_ ? *currentPlaybackIndex_ + 1 : 0);
  return next || wrap == Wrap::no ? next : find(0);
}

// The one that plays.

void VideoPlaybackCoordinator::setActiveVideo(Ref<VideoView> video) {
  const auto former = std::exchange(activeVideo_, std::move(video));
  // Two videos are compared by id; if either is null the pointers decide, so null after null
  // changes nothing. An unchanged choice neither retires the video nor restarts the wait.
  const bool isSame =
      former && activeVideo_ ? former->playbackId() == activeVideo_->playbackId() : former == activeVideo_;
  if (isSame) return;
  if (former) former->retire();
  schedulePlayback();
}

void VideoPlaybackCoordinator::schedulePlayback() {
  // The wait counts from the last call: choices at 0 and 0.2 seconds give a single start at 0.45.
  cancelPlayback();
  playbackWorkItem_ = make<DispatchWorkItem>(weakly(this, &VideoPlaybackCoordinator::startActiveVideo));
  DispatchQueue::main().asyncAfter(playbackCoalescingWaitTime, playbackWorkItem_);
}

void VideoPlaybackCoordinator::cancelPlayback() {
  if (const auto pending = std::exchange(playbackWorkItem_, nullptr)) pending->cancel();
}

void VideoPlaybackCoordinator::startActiveVideo() {
  if (activeVideo_) activeVideo_->playByItself();
}

void VideoPlaybackCoordinator::updateActiveVideo() {
  if (!isAutoPlayEnabled_ || !isAutoPlayActive_) return;
  // isPlayable is false for null, so it has to stand first: the player is read only if there is a
  // video. One that has ended is passed over even if it is still in sight.
  if (isPlayable(activeVideo_) && activeVideo_->videoPlayerView()->state() != VideoState::ended) {
    if (!activeVideo_->videoPlayerView()->isPlaying()) schedulePlayback();
    return;
  }
  currentPlaybackIndex_ = nextPlayable(Wrap::yes);
  setActiveVideo(currentPlaybackIndex_ ? playbackQueue_[*currentPlaybackIndex_] : nullptr);
}

void VideoPlaybackCoordinator::advanceToNextVideo(bool force) {
  if (!isAutoPlayEnabled_ || !isAutoPlayActive_) {
    if (activeVideo_) activeVideo_->videoPlayerView()->pause();
    return;
  }
  if (!force && isPlayable(activeVideo_) && activeVideo_->videoPlayerView()->state() != VideoState::ended) {
    if (!activeVideo_->videoPlayerView()->isPlaying()) schedulePlayback();
    return;
  }
  const auto next = nextPlayable(shouldLoopAutoPlayback_ ? Wrap::yes : Wrap::no);
  // If no other video is found, the active one stays active but the index is cleared, so the next
  // search begins at the front of the queue.
  currentPlaybackIndex_ = next == currentPlaybackIndex_ ? std::nullopt : next;
  if (currentPlaybackIndex_) setActiveVideo(playbackQueue_[*currentPlaybackIndex_]);
}

void VideoPlaybackCoordinator::preloadNextVideo() {
  const auto next = nextPlayable(Wrap::no);
  if (!next || !activeVideo_ || playbackQueue_[*next]->playbackId() == activeVideo_->playbackId()) return;
  const auto& player = playbackQueue_[*next]->videoPlayerView();
  if (const auto url = player->videoUrl()) player->loadAsset(*url);
}

void VideoPlaybackCoordinator::pauseAutoPlay() {
  isAutoPlayActive_ = false;
  // startActiveVideo looks at neither flag, so a start left pending would set the video playing
  // after the pause.
  cancelPlayback();
  if (activeVideo_) activeVideo_->videoPlayerView()->pause();
  for (const auto& [identifier, video] : videoViews_) video->videoPlayerView()->releaseAssets();
}

void VideoPlaybackCoordinator::resumeAutoPlay() {
  const auto page = parentViewController_.lock();
  if (!page || page->appearState() != UIAppearState::appeared) return;  // the app is back, but not at this page
  isAutoPlayActive_ = true;
  // pauseAutoPlay has released the asset, so it is loaded again before updateActiveVideo can
  // schedule a start.
  if (activeVideo_)
    if (const auto url = activeVideo_->videoPlayerView()->videoUrl()) activeVideo_->videoPlayerView()->loadAsset(*url);
  updateActiveVideo();
}

void VideoPlaybackCoordinator::scrollViewDidScroll(UIScrollView&) {
  // While the active video is in sight it is left alone. Calling updateActiveVideo on each scroll
  // step would renew a waiting start again and again and put it off until the scrolling stops.
  if (!isPlayable(activeVideo_)) updateActiveVideo();
}

// What the videos report.

void VideoPlaybackCoordinator::playbackStateDidChange(VideoState state, VideoView& of) {
  if (state == VideoState::unknown) return;
  const auto index = indexOf(of);
  printLine("Video at index " + (index ? std::to_string(*index) : "--") + " is " + caseName(state), LogType::info);
  if (state == VideoState::ended) advanceToNextVideo(false);
}

void VideoPlaybackCoordinator::videoDidPlayToEnd(bool, VideoView& view) {
  if (!view.configuration().looping || view.isFullScreen()) return;
  // A looping video may already be playing anew, so its state need not be ended, and only force
  // moves on from it. If no other video is playable, it simply goes on looping.
  const auto next = nextPlayable(Wrap::yes);
  if (next && playbackQueue_[*next].get() != &view) advanceToNextVideo(true);
}

void VideoPlaybackCoordinator::playbackWillEnd(double inSeconds, VideoView&) {
  printLine("Playback ending in " + describe(inSeconds) + " seconds", LogType::info);
  preloadNextVideo();
}

void VideoPlaybackCoordinator::userDidStartPlayback(VideoView& of) {
  printLine("Play was user initiated: true", LogType::info);
  isAutoPlayEnabled_ = true;
  updatePlaybackQueue();
  // updatePlaybackQueue has just set the index to the formerly active video, so this has to come
  // after it.
  currentPlaybackIndex_ = indexOf(of);
  setActiveVideo(strong(&of));
}

void VideoPlaybackCoordinator::userDidPausePlayback(VideoView&) {
  printLine("Pause was user initiated: true", LogType::info);
  isAutoPlayEnabled_ = false;
  cancelPlayback();
}

// Full screen.

void VideoPlaybackCoordinator::videoViewWantsFullScreen(VideoTransitionViewContainer& in) {
  const auto page = parentViewController_.lock();
  // Only a controller that is really presented turns the request away. One without a presenting
  // controller is not on the screen and is replaced.
  if (!page || (fullScreenVideoController_ && fullScreenVideoController_->presentingViewController())) return;
  fullScreenTransitionManager_ = make<FullScreenVideoTransitionManager>(strong(&in));
  fullScreenVideoController_ = make<FullScreenVideoViewController>();
  // With the custom style UIKit leaves the page's view in place below, so the page still counts as
  // appeared, which resumeAutoPlay asks for.
  fullScreenVideoController_->setModalPresentationStyle(UIModalPresentationStyle::custom);
  fullScreenVideoController_->setTransitioningDelegate(fullScreenTransitionManager_);
  fullScreenVideoController_->setDelegate(weak<FullScreenVideoViewControllerDelegate>(this));
  in.view()->setFullScreenDelegate(fullScreenVideoController_);
  page->present(fullScreenVideoController_, true);
}

void VideoPlaybackCoordinator::fullScreenVideoViewControllerDidRequestExit(FullScreenVideoViewController& controller) {
  controller.dismiss(true);
}

void VideoPlaybackCoordinator::fullScreenVideoViewControllerDidClose(FullScreenVideoViewController& controller) {
  // A replaced controller that reports its closing late must not clear the state of the present
  // one.
  if (&controller != fullScreenVideoController_.get()) return;
  fullScreenVideoController_ = nullptr;
  // Both members are empty before putVideoBack runs, so whatever it sets off finds the full screen
  // over.
  if (const auto transition = std::exchange(fullScreenTransitionManager_, nullptr)) transition->putVideoBack();
}

}
