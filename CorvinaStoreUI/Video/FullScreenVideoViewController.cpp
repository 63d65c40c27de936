/*
 * Carries on a page's video over black, with controls on top that fade out after three idle
 * seconds. The very view from the page is taken in by setVideoView, and each layout fits it to the
 * screen. Taps, keys, the controls and the video's own reports all work on one flag,
 * showingVideoControls_, and one timer, controlsTimer_. Leaving is only requested here: the
 * delegate acts on the request, and hears of the closing once the screen has disappeared.
 */
#include "CorvinaStoreUI/Video/FullScreenVideoViewController.h"

#include <algorithm>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Video/VideoControlButton.h"
#include "Platform/Foundation/Timer.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Accessibility/KeyboardFocus.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr double videoControlsFading = 0.2;

// Centres the video in the area. A 16:9 video in 800 by 600 becomes 800 by 450 and starts at y =
// 75; one without a known ratio fills the whole area.
CGRect fullScreenVideoFrame(const VideoView& video, CGSize area) {
  const auto& ratio = video.configuration().aspectRatio;
  const auto size = ratio ? ratio->value().fittingSize(area.width, area.height) : area;
  return {(area.width - size.width) / 2, (area.height - size.height) / 2, size.width, size.height};
}

void FullScreenVideoViewController::init() {
  // The controls have to exist before anything loads the view, as view() does below, because
  // viewDidLoad adds them to it.
  controlContainerView_ = make<UIView>();
  fullScreenVideoControls_ = make<FullScreenVideoControls>();
  exitFullScreenButton_ = make<VideoControlButton>(VideoControlButtonType::exitFullScreen, std::nullopt, false, true);
  volumeControl_ = make<VolumeControl>();
  UIViewController::init();
  // The delegates are weak because this controller owns the controls and the recognizer; strong
  // ones would form a cycle.
  volumeControl_->setDelegate(weak<VolumeControlDelegate>(this));
  fullScreenVideoControls_->setDelegate(weak<FullScreenVideoControlsDelegate>(this));
  tapGestureRecognizer_ = make<UITapGestureRecognizer>(TargetAction(this, &FullScreenVideoViewController::didTap));
  tapGestureRecognizer_->setDelegate(weak<UIGestureRecognizerDelegate>(this));
  view()->addGestureRecognizer(tapGestureRecognizer_);
}

FullScreenVideoViewController::~FullScreenVideoViewController() { stopControlsTimer(); }

void FullScreenVideoViewController::viewDidLoad() {
  UIViewController::viewDidLoad();
  view()->setBackgroundColor(UIColor::black());
  controlContainerView_->setFrame(view()->bounds());
  view()->addSubview(controlContainerView_);
  addSubviews(*controlContainerView_, {exitFullScreenButton_, fullScreenVideoControls_, volumeControl_});
  exitFullScreenButton_->setSelectionHandler(weakly(this, &FullScreenVideoViewController::requestExit));
}

void FullScreenVideoViewController::viewDidLayoutSubviews() {
  constexpr CGFloat top = 10, side = 15, bottom = 15;
  UIViewController::viewDidLayoutSubviews();
  const auto area = view()->bounds(), safeArea = view()->safeAreaLayoutGuide()->layoutFrame();
  // Sides follow the safe area, height the whole screen. In 844 by 390 with a safe area from x =
  // 47, 750 wide, this runs from x = 62 to 782. It starts at y = 10 whatever the safe area, so the
  // top controls add safeArea.minY() themselves.
  const auto inner = CGRect(safeArea.minX(), 0, safeArea.width(), area.height()).inset({top, side, bottom, side});
  controlContainerView_->setFrame(area);
  const auto exit = exitFullScreenButton_->sizeThatFits(inner.size), volume = volumeControl_->sizeThatFits(inner.size);
  exitFullScreenButton_->setFrame({inner.minX(), safeArea.minY() + top, exit.width, exit.height});
  volumeControl_->setFrame({inner.maxX() - volume.width, safeArea.minY() + top, volume.width, volume.height});

  auto bar = fullScreenVideoControls_->sizeThatFits(inner.size);
  if (traitCollection().horizontalSizeClass == UIUserInterfaceSizeClass::regular)
    bar.width = view()->readableContentGuide()->layoutFrame().width();
  fullScreenVideoControls_->setFrame(
      {(area.width() - bar.width) / 2, area.maxY() - bottom - bar.height, bar.width, bar.height});
  // Any layout pass puts the video back to its full frame, so a frame set from elsewhere lasts
  // only until the next one.
  if (videoView_) videoView_->setFrame(fullScreenVideoFrame(*videoView_, area.size));
}

void FullScreenVideoViewController::setVideoView(Ref<VideoView> video) {
  videoView_ = std::move(video);
  if (!videoView_) return;
  const auto from = videoView_->superview();
  // Converted while the video is still in its old superview, since inserting it changes what its
  // frame is relative to. It thus stays where it was on the screen until the next layout enlarges
  // it.
  const auto frame = view()->convertFrom(videoView_->frame(), from.get());
  view()->insertSubviewAt(videoView_, 0);
  videoView_->setFrame(frame);
  view()->setNeedsLayout();
  videoViewDidChangePlaying(*videoView_);
}

void FullScreenVideoViewController::viewDidDisappear(bool animated) {
  UIViewController::viewDidDisappear(animated);
  // A controller presented over this one also makes it disappear; the video is still in use then,
  // so the delegate isn't told.
  if (presentedViewController()) return;  // only covered
  stopControlsTimer();
  if (const auto delegate = delegate_.lock()) delegate->fullScreenVideoViewControllerDidClose(*this);
}

void FullScreenVideoViewController::requestExit() {
  if (const auto delegate = delegate_.lock()) delegate->fullScreenVideoViewControllerDidRequestExit(*this);
}

// Controls that come and go.

void FullScreenVideoViewController::setControlsAlpha(CGFloat alpha) {
  // Leaves showingVideoControls_ as it is, so fading the controls through here doesn't change what
  // the next tap does.
  fullScreenVideoControls_->setAlpha(alpha);
  exitFullScreenButton_->setAlpha(alpha);
  volumeControl_->setAlpha(alpha);
}

void FullScreenVideoViewController::showControls(bool areShown) {
  // The flag changes at once, not when the fade ends, so a tap in mid-fade turns it round from the
  // alpha reached so far.
  showingVideoControls_ = areShown;
  UIView::animate(videoControlsFading, 0, UIViewAnimationOptions::beginFromCurrentState,
                  [=, this] { setControlsAlpha(areShown ? 1 : 0); });
}

void FullScreenVideoViewController::stopControlsTimer() {
  // The member is emptied too, because videoViewDidChangePlaying takes null to mean that no
  // countdown runs.
  if (controlsTimer_) std::exchange(controlsTimer_, nullptr)->invalidate();
}

void FullScreenVideoViewController::restartControlsTimer() {
  constexpr double rest = 3;
  stopControlsTimer();
  controlsTimer_ = Timer::scheduled(rest, false, weakly(this, &FullScreenVideoViewController::controlsWereIdle));
}

void FullScreenVideoViewController::controlsWereIdle() {
  const auto focused = as<UIView>(KeyboardFocus::shared().element());
  // Hiding a control that has the keyboard focus would leave the user without a visible focus, so
  // this waits another three seconds and looks again.
  if (focused && controlContainerView_->contains(*focused)) return restartControlsTimer();
  showControls(false);
}

void FullScreenVideoViewController::didTap() {
  stopControlsTimer();
  showControls(!showingVideoControls_);
  if (showingVideoControls_) restartControlsTimer();
}

std::vector<UIKeyCommand> FullScreenVideoViewController::keyCommands() {
  return {{" ", 0, {this, &FullScreenVideoViewController::togglePlaying}}};
}
void FullScreenVideoViewController::pressesBegan(const KeyPress& press) {
  UIViewController::pressesBegan(press);
  showControls(true);
  restartControlsTimer();
}
void FullScreenVideoViewController::togglePlaying() {
  if (videoView_) videoView_->togglePlayPause();
}

bool FullScreenVideoViewController::isOnControl(const UITouch& touch) const {
  return std::ranges::any_of(controlContainerView_->subviews(), [&](const Ref<UIView>& control) {
    // Judged one by one, since the volume control can be visible alone. A touch where a control
    // has alpha 0 doesn't count, so it can bring the controls back.
    const bool isSeen = control->alpha() > 0;
    return isSeen && control->frame().contains(touch.location(controlContainerView_.get()));
  });
}

bool FullScreenVideoViewController::gestureRecognizerShouldReceive(UIGestureRecognizer& recognizer, UITouch& touch) {
  if (&recognizer != tapGestureRecognizer_.get()) return true;
  // A touch on a control is kept from the tap recognizer, or pressing a button would also hide the
  // controls. It still counts as activity.
  if (!isOnControl(touch)) return true;
  restartControlsTimer();
  return false;
}

void FullScreenVideoViewController::fullScreenVideoControlsDidRequestPause(FullScreenVideoControls&) {
  if (videoView_) videoView_->pause(true);
  stopControlsTimer();  // they stay while it is paused
}

void FullScreenVideoViewController::fullScreenVideoControlsDidRequestPlay(FullScreenVideoControls&) {
  // togglePlayPause would pause a video that already plays, hence the check.
  if (videoView_ && !videoView_->videoPlayerView()->isPlaying()) videoView_->togglePlayPause();
  restartControlsTimer();
}

void FullScreenVideoViewController::volumeControlDidChangeVolume(VolumeControl&) {
  // Shows the volume control even while the others are hidden, without touching the flag. The
  // countdown starts after the fade, so it begins to leave about 0.2 + 3 = 3.2 seconds after the
  // last change.
  UIView::animate(
      videoControlsFading, 0, UIViewAnimationOptions::beginFromCurrentState, [this] { volumeControl_->setAlpha(1); },
      weakly(this, &FullScreenVideoViewController::restartControlsTimer));
}

// What the video reports.

void FullScreenVideoViewController::videoViewDidUpdatePlaybackTime(VideoView&, double time, double duration) {
  fullScreenVideoControls_->setPlaybackProgress({time, duration});
}

void FullScreenVideoViewController::videoViewDidChangePlaying(VideoView& view) {
  const auto& player = *view.videoPlayerView();
  // Selected stands for not playing. showSelected changes the look without calling the button's
  // handler, so a report from the player doesn't return to it as a command.
  fullScreenVideoControls_->playPauseButton()->showSelected(!player.isPlaying());
  if (!player.isPlaying()) {
    stopControlsTimer();
  } else if (showingVideoControls_ && !controlsTimer_) {
    restartControlsTimer();  // one that loops begins anew
  }
}

void FullScreenVideoViewController::videoViewDidPlayToEnd(VideoView& view) {
  if (!view.configuration().looping) requestExit();
}

}
