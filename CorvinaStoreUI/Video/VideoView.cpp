/*
 * Puts a preview picture and buttons for play, pause and sound over a player view, and turns taps,
 * accessibility actions and the sound of other players into calls on it. A request goes to the
 * player view, its change of state comes back as a delegate call, and updateControls() redraws
 * from what the player then says. The configuration decides what is hidden, playback decides what
 * is faded, and isFullScreen_ has a say in both. To free a running video, retire() pauses it and
 * lets the preview fade in before the assets go.
 */
#include "CorvinaStoreUI/Video/VideoView.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"
#include "CorvinaStoreUI/Video/VideoControlButton.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Media/AVPlayer.h"
#include "Platform/Media/AVPlayerItem.h"
#include "Platform/Media/AVPlayerLayer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIViewAnimation.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"

namespace CorvinaKit::CorvinaStoreUI {

void VideoView::init(const VideoConfiguration& configuration) {
  configuration_ = configuration;
  RoundedCornerView::init(CGRect());
  setBackgroundColor(UIColor::black());
  videoPlayerView_ = make<VideoPlayerView>();
  videoPlayerView_->player()->setMuted(true);
  videoPlayerView_->setDelegate(weak<VideoPlayerViewDelegate>(this));
  previewFrameArtwork_ = make<UIImageView>();
  previewFrameArtwork_->setContentMode(ContentMode::scaleAspectFill);
  previewFrameArtworkContainer_ = make<UIView>();
  previewFrameArtworkContainer_->setClipsToBounds(true);
  previewFrameArtworkContainer_->setUserInteractionEnabled(false);  // it covers all, and taps are for the view
  previewFrameArtworkContainer_->addSubview(previewFrameArtwork_);

  // Hears other players and this one alike, which is why makeRoom() compares the sender.
  otherPlayers_ = NotificationCenter::defaultCenter()
                      .publisher(AVPlayerDidBecomeAudibleNotification)
                      .sink(weakly(this, &VideoView::makeRoom));

  using Type = VideoControlButtonType;
  playButton_ = make<VideoControlButton>(Type::largePlay);
  pauseButton_ = make<VideoControlButton>(Type::smallPause);
  audioToggleButton_ = make<VideoControlButton>(Type::audioOff, Type::audioOn);
  playButton_->addTarget({this, &VideoView::togglePlayPause}, UIControl::Event::touchUpInside);
  pauseButton_->addTarget({this, &VideoView::togglePlayPause}, UIControl::Event::touchUpInside);
  audioToggleButton_->setSelectionHandler(weakly(this, &VideoView::toggleAudio));
  // Later subviews lie in front: the preview covers the video, and the buttons stay above both.
  addSubviews(*this, {videoPlayerView_, previewFrameArtworkContainer_, playButton_, pauseButton_, audioToggleButton_});

  fullScreenGestureRecognizer_ = make<UITapGestureRecognizer>(TargetAction(this, &VideoView::goFullScreen));
  fullScreenGestureRecognizer_->setDelegate(weak<UIGestureRecognizerDelegate>(this));
  addGestureRecognizer(fullScreenGestureRecognizer_);
  applyConfiguration();
}

void VideoView::setConfiguration(const VideoConfiguration& configuration) {
  configuration_ = configuration;
  applyConfiguration();
  // Fill mode and aspect ratio take effect only in layoutSubviews().
  setNeedsLayout();
}

void VideoView::applyConfiguration() {
  // Hiding follows the configuration, alpha follows playback in showControls(); a button is seen
  // only if both allow it.
  playButton_->setHidden(!configuration_.showPlayPauseControl);
  pauseButton_->setHidden(!configuration_.showPlayPauseControl || configuration_.allowsAutoPlay);
  audioToggleButton_->setHidden(!configuration_.showAudioControl);
  fullScreenGestureRecognizer_->setEnabled(configuration_.canPlayFullScreen);
  const bool isRounded = configuration_.roundedCorners && !isFullScreen_;
  setCornerRadius(isRounded ? 5 : 0);
  if (isRounded) setBorderColor(ArtworkView::artworkBorderColor());
  setBorderWidth(isRounded ? 0.5 : 0);
  updateControls(false);
  videoPlayerView_->setShouldLoopPlayback(configuration_.looping);
}

void VideoView::setFullScreen(bool isFullScreen) {
  isFullScreen_ = isFullScreen;
  setUserInteractionEnabled(!isFullScreen);
  // Full screen turns the sound on. On the way back the player returns to what goFullScreen()
  // noted: muted before, muted again.
  videoPlayerView_->player()->setMuted(!isFullScreen && wasMutedPreFullScreen_);
  applyConfiguration();
  setNeedsLayout();
}

// Places and looks.

void VideoView::layoutSubviews() {
  RoundedCornerView::layoutSubviews();
  const auto area = bounds();
  const bool covers = configuration_.fillMode == VideoFillMode::scaleAspectFill;
  using Gravity = AVPlayerLayer::VideoGravity;
  videoPlayerView_->playerLayer()->setVideoGravity(covers ? Gravity::resizeAspectFill : Gravity::resizeAspect);
  // The preview gets the same fit as the video, so the two line up when one gives way to the
  // other. With a ratio of 1 in an area of 200 by 100, filling gives 200 by 200 at y = 50 - 100 =
  // -50, cut off by the container; fitting gives 100 by 100 at x = 50.
  auto preview = area.size;
  if (const auto& ratio = configuration_.aspectRatio)
    preview = covers ? ratio->value().fillingSize(area.width(), area.height())
                     : ratio->value().fittingSize(area.width(), area.height());
  videoPlayerView_->setFrame({{}, area.size});
  previewFrameArtworkContainer_->setFrame({{}, area.size});
  previewFrameArtwork_->setFrame(
      {area.midX() - preview.width / 2, area.midY() - preview.height / 2, preview.width, preview.height});

  const auto play = playButton_->sizeThatFits(area.size), audio = audioToggleButton_->sizeThatFits(area.size),
             pause = pauseButton_->sizeThatFits(area.size);
  playButton_->setFrame({(area.width() - play.width) / 2, (area.height() - play.height) / 2, play.width, play.height});
  audioToggleButton_->setFrame({area.maxX() - audio.width - controlsInset, area.maxY() - audio.height - controlsInset,
                                audio.width, audio.height});
  pauseButton_->setFrame({controlsInset, area.maxY() - pause.height - controlsInset, pause.width, pause.height});
}

void VideoView::setCornerRadius(CGFloat radius, CornerStyle style) {
  RoundedCornerView::setCornerRadius(radius, style);
  // The player's layer and the preview lie over the view's corners, so they have to be rounded
  // too.
  videoPlayerView_->playerLayer()->setCornerRadius(radius);
  previewFrameArtworkContainer_->setCornerRadius(radius);
}

void VideoView::setRoundedCorners(std::uint32_t corners) {
  RoundedCornerView::setRoundedCorners(corners);
  videoPlayerView_->playerLayer()->setMaskedCorners(roundedCorners());
  previewFrameArtworkContainer_->layer()->setMaskedCorners(roundedCorners());
}

// Outside full screen the preview returns as soon as playback stops. In full screen a paused video
// keeps its own picture, provided the layer has one to show.
CGFloat VideoView::previewAlpha() const {
  const bool hasPicture = isFullScreen_ && videoPlayerView_->playerLayer()->isReadyForDisplay()->value();
  return hasPicture || videoPlayerView_->isPlaying() ? 0 : 1;
}

void VideoView::showControls() {
  const bool isPlaying = videoPlayerView_->isPlaying();
  const auto show = [](UIView& control, bool isShown) {
    control.setAlpha(isShown ? 1 : 0);
    control.setUserInteractionEnabled(isShown);
  };
  show(*playButton_, !isFullScreen_ && !isPlaying);
  show(*audioToggleButton_, !isFullScreen_ && isPlaying);
  show(*pauseButton_, !isFullScreen_ && isPlaying);
  previewFrameArtwork_->setAlpha(previewAlpha());
}

void VideoView::updateControls(bool animated) {
  std::function<void(bool finished)> completion;
  // Acts once, on the first paused state after retire(). The release waits for the fade, since the
  // video's last picture is needed until the preview covers it; a fade that is cut short releases
  // nothing.
  if (releaseAssetsAtNextPauseState_ && videoPlayerView_->state() == VideoPlaybackState::paused) {
    releaseAssetsAtNextPauseState_ = false;
    completion = weakly(this, [](VideoView& self, bool finished) {
      if (finished) self.releaseAssetsIfPaused();
    });
  }
  if (animated) {
    UIView::animate(
        0.2, 0, UIViewAnimationOptions::beginFromCurrentState, [this] { showControls(); }, completion);
  } else {
    showControls();
    if (completion) completion(true);
  }
}

// Asks again, as play() may have been called during the fade.
void VideoView::releaseAssetsIfPaused() {
  const auto& player = *videoPlayerView_;
  if (player.state() == VideoPlaybackState::paused && !player.shouldBePlaying()) videoPlayerView_->releaseAssets();
}

// What people do.

void VideoView::togglePlayPause() {
  if (videoPlayerView_->isPlaying()) return pause(true);
  if (const auto delegate = delegate_.lock()) delegate->userDidStartPlayback(*this);
  videoPlayerView_->play();
}

void VideoView::pause(bool userInitiated) {
  const auto delegate = delegate_.lock();
  if (userInitiated && delegate) delegate->userDidPausePlayback(*this);
  videoPlayerView_->pause();
}

// The flag has to be set before pause(), because the paused state is reported from inside that
// call and updateControls() reads the flag on the way. A video that isn't playing is released at
// once. Either way the player view keeps the position for the next play().
void VideoView::retire() {
  const bool isPlaying = videoPlayerView_->state() == VideoPlaybackState::playing;
  releaseAssetsAtNextPauseState_ = isPlaying;  // once the preview covers it
  videoPlayerView_->pause();
  if (!isPlaying) videoPlayerView_->releaseAssets();
}

void VideoView::toggleAudio(bool isOn) { videoPlayerView_->player()->setMuted(!isOn); }

void VideoView::makeRoom(const Notification& notification) {
  const auto& player = videoPlayerView_->player();
  // A muted player runs on, as it takes no sound from the other. The pause is passed to the
  // delegate as the user's own.
  if (notification.object != player && !player->isMuted() && videoPlayerView_->isPlaying()) pause(true);
}

// Starts without a tap, so if another player is heard this one goes silent instead of interrupting
// it. A video that is already wanted keeps its sound.
void VideoView::playByItself() {
  const auto& player = videoPlayerView_->player();
  if (!videoPlayerView_->shouldBePlaying() && !player->isMuted() && player->isAnotherHeard()) {
    if (isFullScreen_) return;  // there it would be silent for good
    player->setMuted(true);
    audioToggleButton_->showSelected(false);
  }
  videoPlayerView_->play();
}

void VideoView::goFullScreen() {
  const auto container = as<VideoTransitionViewContainer>(superview());
  if (videoPlayerView_->state() != VideoPlaybackState::playing || !container) return;
  // Noted before setFullScreen() turns the sound on, after which the earlier setting couldn't be
  // told.
  wasMutedPreFullScreen_ = videoPlayerView_->player()->isMuted();
  if (const auto delegate = delegate_.lock()) delegate->videoViewWantsFullScreen(*container);
}

bool VideoView::gestureRecognizerShouldReceive(UIGestureRecognizer&, UITouch& touch) {
  // The player view and the preview take no touches, so a tap on the picture lands on this view,
  // while one on a button has the button as its view and is refused.
  return touch.view().get() == this;
}

std::optional<std::string> VideoView::accessibilityLabel() const {
  const auto title = RoundedCornerView::accessibilityLabel();
  return title ? title : systemText("Video");
}
std::vector<UIAccessibilityCustomAction> VideoView::accessibilityCustomActions() const {
  // The action changes the view though the query is const. Its name fits the moment of the query;
  // the handler goes by what the player does when the action is chosen.
  auto* self = const_cast<VideoView*>(this);
  return {{systemText(videoPlayerView_->isPlaying() ? "Pause" : "Play"), weakly(self, [](VideoView& view) {
             view.togglePlayPause();
             return true;
           })}};
}
bool VideoView::accessibilityActivate() {
  // One activation serves two purposes: a running video opens in full screen if that is allowed,
  // and otherwise this plays or pauses.
  const bool opens = configuration_.canPlayFullScreen && !isFullScreen_ && videoPlayerView_->isPlaying();
  opens ? goFullScreen() : togglePlayPause();
  return true;
}

// What the player reports.

void VideoView::videoPlayerViewDidChangeState(VideoPlayerView&, VideoPlaybackState to) {
  // The delegate comes before the controls, so whatever it does to the player here shows in them.
  if (const auto delegate = delegate_.lock()) delegate->playbackStateDidChange(to, *this);
  updateControls(true);
  if (const auto delegate = fullScreenDelegate_.lock()) delegate->videoViewDidChangePlaying(*this);
}

void VideoView::videoPlayerViewDidReachTime(VideoPlayerView& view, double seconds) {
  const auto delegate = fullScreenDelegate_.lock();
  const auto item = view.player()->currentItem();
  if (delegate && item) delegate->videoViewDidUpdatePlaybackTime(*this, seconds, item->duration().seconds());
}

void VideoView::videoPlayerViewDidPlayToEnd(VideoPlayerView&) {
  if (const auto delegate = delegate_.lock()) delegate->videoDidPlayToEnd(configuration_.looping, *this);
  if (const auto delegate = fullScreenDelegate_.lock()) delegate->videoViewDidPlayToEnd(*this);
}

void VideoView::videoPlayerViewWillEnd(VideoPlayerView&, double inSeconds) {
  if (const auto delegate = delegate_.lock()) delegate->playbackWillEnd(inSeconds, *this);
}

// The preview picture.

Ref<UIImage> VideoView::image() const { return previewFrameArtwork_->image(); }

void VideoView::setImage(Ref<UIImage> image) { previewFrameArtwork_->setImage(std::move(image)); }

void VideoView::deliver(Ref<UIImage> image) {
  constexpr double fading = 0.15;
  previewFrameArtwork_->layer()->removeAllAnimations();
  // Read before the new picture is set. The first one fades in over 0.15 s; a later one takes its
  // place at once, without passing through alpha 0.
  const bool isFirst = !this->image();
  if (isFirst) previewFrameArtwork_->setAlpha(0);
  setImage(std::move(image));
  if (!isFirst) return;
  const auto animator = make<UIViewPropertyAnimator>(fading, UICubicTimingParameters());
  animator->addAnimations(weakly(this, [](VideoView& self) {
    self.previewFrameArtwork_->setAlpha(self.previewAlpha());  // it may play by now
  }));
  animator->startAnimation();
}

}
