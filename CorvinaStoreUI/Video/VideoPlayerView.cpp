/*
 * Takes one video from its URL to playback in small steps. play() notes the wish and starts a
 * load; the loaded asset becomes an item, the item's reports set flags in playbackChecks_, and a
 * changed flag queues play() again until all four hold and the player starts. The observed rate
 * and buffer then move state_, which is how the delegate hears of it. dropAsset() undoes a load,
 * whether for a new URL, a release or a failure. shouldBePlaying_ outlives a release, so a reload
 * after a failure goes on without a new call.
 */
#include "CorvinaStoreUI/Video/VideoPlayerView.h"

#include <cmath>
#include <utility>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/DispatchQueue.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/Secrets.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVPlayerLayer.h"
#include "Platform/Media/AVURLAsset.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Counts reloads, not attempts: with the first load this makes three. failureCount_ isn't set
// back, so failures 1 and 2 load again, the third doesn't, and from then on a play() gets a single
// attempt.
constexpr int mostReloads = 2;

std::string loggable(const std::optional<URL>& url) { return url ? withoutSecrets(*url) : "nil"; }

}

using VideoState = VideoPlaybackState;

std::string VideoAssetManagerFailureReason::description() const {
  return caseName(kind) + (kind == Kind::failedKey ? "(keyName: " + keyName + ")" : "");
}

void VideoPlayerView::init() {
  player_ = make<AVPlayer>();
  UIView::init();
  const auto layer = playerLayer();
  layerObservation_ = layer->isReadyForDisplay()->sink(weakly(
      this, [](VideoPlayerView& self, bool isReady) { self.check(&PlaybackChecks::layerIsReadyForDisplay, isReady); }));
  rateObservation_ = player_->rate()->dropFirst().sink(weakly(this, &VideoPlayerView::rateDidChange));
  layer->setPlayer(player_);
  layer->setMasksToBounds(true);
  setUserInteractionEnabled(false);
}

Ref<CALayer> VideoPlayerView::makeLayer() { return make<AVPlayerLayer>(); }

Ref<AVPlayerLayer> VideoPlayerView::playerLayer() const { return as<AVPlayerLayer>(layer()); }

bool VideoPlayerView::isPlaying() const {
  return state_ != VideoState::ended && player_->rate()->value() > 0 && !player_->error();
}

void VideoPlayerView::setState(VideoState state) {
  // state_ already holds the new value when the delegate is called. A repeated state is silent.
  if (state == std::exchange(state_, state)) return;
  if (const auto delegate = delegate_.lock()) delegate->videoPlayerViewDidChangeState(*this, state);
}

// Loading.

void VideoPlayerView::setVideoUrl(std::optional<URL> url) {
  if (url == videoUrl_) return;
  videoUrl_ = std::move(url);
  pause();
  dropAsset();
  // dropAsset() keeps the position for a later reload; here it has to go, or the new video would
  // start where the old one stopped.
  lastPlaybackTime_.reset();
  setState(VideoState::unknown);
}

void VideoPlayerView::loadAsset(const URL& url) {
  if (state_ != VideoState::unknown) return;
  setState(VideoState::preloading);
  if (const auto delegate = delegate_.lock()) delegate->videoPlayerViewWillLoadAsset(*this);
  // loadingAsset_ marks the load that counts. The callback holds its asset weakly and compares it
  // with that mark, so a load dropped or replaced in the meantime ends without effect.
  const auto asset = loadingAsset_ = make<AVURLAsset>(url);
  asset->loadValuesAsynchronously(
      {"duration", "playable"},
      weakly(this, [asset = weak(asset.get())](VideoPlayerView& self) { self.assetKeysDidLoad(asset.lock()); }));
}

void VideoPlayerView::assetKeysDidLoad(const Ref<AVURLAsset>& asset) {
  if (!asset || asset != loadingAsset_) return;
  loadingAsset_ = nullptr;
  std::optional<VideoAssetManagerFailureReason> failure;
  // Both keys are looked at and logged, but the first failure is the one reported: if both fail,
  // that is duration. assetNotPlayable is left for an asset without a failed key.
  for (const std::string key : {"duration", "playable"}) {
    std::string error;
    if (asset->statusOfValue(key, &error) != AVURLAsset::KeyStatus::failed) continue;
    MCRLog("Error loading key [" + key + "], " + error, LogType::debug);
    if (!failure) failure = {VideoAssetManagerFailureReason::Kind::failedKey, key};
  }
  if (!asset->isPlayable()) {
    MCRLog("Asset is not playable url: " + loggable(asset->url()), LogType::debug);
    if (!failure) failure = {VideoAssetManagerFailureReason::Kind::assetNotPlayable};
  }
  if (failure) return fail(*failure);
  prepare(make<AVPlayerItem>(asset));
}

void VideoPlayerView::prepare(const Ref<AVPlayerItem>& item) {
  constexpr std::uint32_t monoStereoAndMultichannel = 7;
  playerItem_ = item;
  startObserving(*item);
  item->setAllowedAudioSpatializationFormats(monoStereoAndMultichannel);
  item->setPreferredForwardBufferDuration(5);
  item->setAllowProgressiveSwitchUp(true);
  item->setAllowProgressiveStartup(true);
  item->setWillNeverSeekBackwardsHint(true);
  item->setPlaybackLikelyToKeepUpTrigger(1);
  // Used once, as reading empties it. A video released at 3 s starts its next item there and
  // reports 4 s one second later.
  if (const auto time = std::exchange(lastPlaybackTime_, std::nullopt)) item->seek(*time);
  addEndingObserver(*item->asset());
  check(&PlaybackChecks::assetKeysLoaded, true);
  if (const auto delegate = delegate_.lock()) delegate->videoPlayerViewDidLoadAsset(*this);
  timeObserver_ = player_->addPeriodicTimeObserver({1, 1000}, weakly(this, [](VideoPlayerView& self, CMTime time) {
                                                     if (const auto delegate = self.delegate_.lock())
                                                       delegate->videoPlayerViewDidReachTime(self, time.seconds());
                                                   }));
}

// Places a single warning before the end. A video of 8 s is announced at 3 s with 5 s to go; one
// of 4 s is shorter than the warning, so its boundary is its end and the delegate hears 0. A
// duration that is NaN gets no warning.
void VideoPlayerView::addEndingObserver(const AVURLAsset& asset) {
  constexpr double warning = 5;
  const double duration = asset.duration().seconds();
  if (std::isnan(duration)) return;
  const double boundary = duration >= warning ? duration - warning : duration;
  playbackEndingObserver_ = player_->addBoundaryTimeObserver(
      {CMTime::fromSeconds(boundary, 1'000'000'000)}, weakly(this, [=](VideoPlayerView& self) {
        if (const auto delegate = self.delegate_.lock()) delegate->videoPlayerViewWillEnd(self, duration - boundary);
      }));
}

// Leaves state_ and lastPlaybackTime_ to the callers. The item's observations go before the item
// is detached, so its last reports can't set a check again.
void VideoPlayerView::dropAsset() {
  if (const auto asset = std::exchange(loadingAsset_, nullptr)) asset->cancelLoading();
  itemObservations_.clear();
  timeObserver_ = {};
  playbackEndingObserver_ = {};
  player_->replaceCurrentItem(nullptr);
  playerItem_ = nullptr;
  playbackChecks_ = {};
}

void VideoPlayerView::releaseAssets() {
  if (const auto time = playerItem_ ? playerItem_->timebase() : std::nullopt) lastPlaybackTime_ = time;
  dropAsset();
  setState(VideoState::unknown);
}

// Has to release before it reloads, since loadAsset() does nothing unless the state is unknown.
// The position and the wish to play both survive, so the next item carries on by itself.
void VideoPlayerView::fail(VideoAssetManagerFailureReason reason) {
  printLine("VideoPlayerView failure: " + reason.description());
  releaseAssets();  // after the last attempt a tap tries again
  if (++failureCount_ <= mostReloads && videoUrl_) loadAsset(*videoUrl_);
}

// Playing.

void VideoPlayerView::play() {
  // Runs several times for one start: the first call loads, a later one attaches the item, and
  // more follow until the checks pass. After the end they still hold, so it starts again at once.
  shouldBePlaying_ = true;
  if (state_ == VideoState::unknown) {
    if (videoUrl_) loadAsset(*videoUrl_);
    return;
  }
  if (!player_->currentItem()) player_->replaceCurrentItem(playerItem_);
  if (playbackChecks_.pass()) player_->play();
}

// The player stops before the wish is withdrawn, so a delegate that hears paused from inside this
// call still finds shouldBePlaying() true. The item stays attached, so play() resumes without
// loading.
void VideoPlayerView::pause() {
  player_->pause();
  shouldBePlaying_ = false;
}

void VideoPlayerView::check(bool PlaybackChecks::*what, bool isTrue) {
  playbackChecks_.*what = isTrue;
  playbackChecksDidChange();
}

// Each change is followed up, as only play() attaches the item, and one that isn't attached never gets ready.
void VideoPlayerView::playbackChecksDidChange() {
  if (playbackChecks_.pass()) setState(VideoState::readyToPlay);
  // Queued, not called, so the item isn't started from inside the report that changed the check.
  // This leaves a turn after readyToPlay in which pause() can step in.
  if (shouldBePlaying_ && playerItem_) DispatchQueue::main().async(weakly(this, &VideoPlayerView::playIfWanted));
}

// A release may have come first as well: without the test for an item, play() would find the state
// unknown and load the video again.
void VideoPlayerView::playIfWanted() {
  if (shouldBePlaying_ && playerItem_) play();  // it may have been paused since
}

void VideoPlayerView::rateDidChange(float rate) {
  if (rate > 0) {
    setState(VideoState::playing);
  } else if (state_ == VideoState::playing || state_ == VideoState::loading) {
    setState(VideoState::paused);
  }
}

// What the item reports.

void VideoPlayerView::startObserving(AVPlayerItem& item) {
  const auto on = [&](const std::string& notification, auto action) {
    itemObservations_.push_back(
        NotificationCenter::defaultCenter().publisher(notification, &item).sink(weakly(this, action)));
  };
  // No dropFirst() here, unlike the three below: an item that is ready already has to be heard at
  // once.
  itemObservations_.push_back(item.status()->sink(weakly(this, &VideoPlayerView::statusDidChange)));
  itemObservations_.push_back(
      item.playbackLikelyToKeepUp()->dropFirst().sink(weakly(this, &VideoPlayerView::bufferDidChange)));
  itemObservations_.push_back(
      item.playbackBufferFull()->dropFirst().sink(weakly(this, [](VideoPlayerView& self, bool isFull) {
        if (isFull) self.bufferDidChange(true);  // a buffer that is used up again is none that lacks something
      })));
  itemObservations_.push_back(
      item.playbackBufferEmpty()->dropFirst().sink(weakly(this, [](VideoPlayerView& self, bool isEmpty) {
        if (isEmpty && self.shouldBePlaying_) self.setState(VideoState::loading);
      })));
  on(AVPlayerItemDidPlayToEndTimeNotification, &VideoPlayerView::didPlayToEnd);
  on(AVPlayerItemPlaybackStalledNotification, &VideoPlayerView::didStall);
  on(AVPlayerItemFailedToPlayToEndTimeNotification, &VideoPlayerView::didFailToPlayToEnd);
  on(AVPlayerItemNewErrorLogEntryNotification, &VideoPlayerView::didAddErrorLogEntry);
}

void VideoPlayerView::statusDidChange(int status) {
  constexpr int readyToPlay = 1;
  if (status == readyToPlay && state_ != VideoState::playing) check(&PlaybackChecks::itemIsReadyToPlay, true);
}

void VideoPlayerView::bufferDidChange(bool isEnough) {
  // While it plays, a falling estimate changes nothing; it takes an empty buffer to move the state
  // to loading, and from there these reports count again.
  if (state_ == VideoState::playing) return;
  if (!isEnough) {
    setState(VideoState::loading);
  } else if (state_ != VideoState::ended) {
    setState(VideoState::playbackLikelyToKeepUpButNotPlaying);
  }
  check(&PlaybackChecks::playbackLikelyToKeepUp, isEnough);
}

void VideoPlayerView::didPlayToEnd() {
  player_->seek({});  // first, as whoever hears of the end may release it
  if (shouldLoopPlayback_) {
    play();
  } else {
    setState(VideoState::ended);
    pause();
  }
  if (const auto delegate = delegate_.lock()) delegate->videoPlayerViewDidPlayToEnd(*this);
}

void VideoPlayerView::didStall() {
  const auto delegate = delegate_.lock();
  if (delegate && playerItem_) delegate->videoPlayerViewDidStall(*this, playerItem_->currentTime().seconds());
}

void VideoPlayerView::didFailToPlayToEnd() {
  MCRLog("Failed to play video with url: " + loggable(videoUrl_), LogType::debug);
  pause();
  releaseAssets();  // what has failed never plays again: a tap starts anew
  // Comes after the release, which may just have stored the place of the break.
  lastPlaybackTime_.reset();
}

void VideoPlayerView::didAddErrorLogEntry() {
  const auto events = playerItem_ ? playerItem_->errorLog() : std::vector<AVPlayerItemErrorLogEvent>();
  if (events.empty()) return;
  const auto& event = events.back();
  MCRLog("Playback error occurred for url: " + loggable(videoUrl_) + ", code: " + describe(event.errorStatusCode) +
             ", domain: " + event.errorDomain + ", comment: " + describe(event.errorComment),
         LogType::error);
  fail({VideoAssetManagerFailureReason::Kind::failedToLoadUrl});
}

}
