/*
 * Keeps one level from 0 to 1 and shows it as a glyph in a closed panel or as a bar with a knob in
 * an open one. Slides, accessibility steps and system notifications all end in setVolume, which
 * stores the level, redraws and tells the delegate; a flag says whether the level also goes to the
 * system. setExpanded is the one place that opens or closes the panel, and it swaps the enabled
 * gesture along with it. A timer closes the panel after two seconds, but is held back while
 * isDragging_ is set.
 */
#include "CorvinaStoreUI/Video/VolumeControl.h"

#include <algorithm>
#include <cmath>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Primitives/FrameworkBundle.h"
#include "CorvinaStoreUI/Video/VideoControlBackdrop.h"
#include "Platform/Foundation/NotificationCenter.h"
#include "Platform/Foundation/Numbers.h"
#include "Platform/Foundation/SystemText.h"
#include "Platform/Foundation/Timer.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/Media/AVAudioSession.h"
#include "Platform/UIKit/Controls/UIPanGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGSize closedVolumeSize{60, 47}, openVolumeSize{190, 47};
constexpr UIEdgeInsets volumeInsets{10, 12, 10, 20};
constexpr CGFloat volumeBarHeight = 5, volumeBarSpacing = 5, volumeKnobSize = 10, volumeKnobReach = 5;

Ref<UIImage> volumeImage(CGFloat level) {
  const int step = int(level * 16);
  return frameworkImage(step < 1 ? "VolumeZero" : step < 6 ? "VolumeLow" : step < 11 ? "VolumeMedium" : "VolumeHigh");
}

}

void VolumeControl::init() {
  UIControl::init();
  setClipsToBounds(true);
  backdrop_ = make<VideoControlBackdrop>();
  addSubview(backdrop_);
  currentVolumeGlyph_ = make<UIImageView>();
  volumeBar_ = make<UIView>();
  volumeBarFill_ = make<UIView>();
  volumeKnob_ = make<UIView>();
  // Read straight into the field and not through setVolume, so that creating the control neither
  // writes to the system nor calls the delegate.
  volumeLevel_ = AVAudioSession::sharedInstance().outputVolume();
  updateVolumeGlyph();
  applyVideoGlow(*currentVolumeGlyph_, 0.75);
  applyVideoGlow(*volumeBar_, 0.1);
  applyVideoGlow(*volumeBarFill_, 0.35);
  volumeKnob_->setBackgroundColor(UIColor::externalSystemWhite());
  volumeKnob_->setCornerRadius(volumeKnobSize / 2);
  addSubviews(*backdrop_->contentView(), {currentVolumeGlyph_, volumeBar_, volumeBarFill_, volumeKnob_});

  panGestureRecognizer_ = make<UIPanGestureRecognizer>(TargetAction(this, &VolumeControl::didSlide));
  tapGestureRecognizer_ = make<UITapGestureRecognizer>(TargetAction(this, &VolumeControl::didTap));
  // The panel starts closed, where only the tap may work; setExpanded keeps the two opposite from
  // then on.
  panGestureRecognizer_->setEnabled(false);
  for (const auto& recognizer :
       std::initializer_list<Ref<UIGestureRecognizer>>{panGestureRecognizer_, tapGestureRecognizer_}) {
    recognizer->setDelegate(weak<UIGestureRecognizerDelegate>(this));
    addGestureRecognizer(recognizer);
  }
  setAccessibilityElement(true);
  setAccessibilityLabel(systemText("Volume"));
  NotificationCenter::defaultCenter().addObserver(this, &VolumeControl::volumeChanged,
                                                  AVSystemController_SystemVolumeDidChangeNotification);
}

VolumeControl::~VolumeControl() {
  if (volumeTimer_) volumeTimer_->invalidate();
  NotificationCenter::defaultCenter().removeObserver(this);
}

// Asks for the open width in both states, so opening needs no new layout from the parent.
CGSize VolumeControl::sizeThatFits(CGSize) const { return openVolumeSize; }

void VolumeControl::layoutSubviews() {
  UIControl::layoutSubviews();
  const auto size = isExpanded_ ? openVolumeSize : closedVolumeSize;
  // The panel keeps to the right edge and grows leftwards: in bounds 190 wide it starts at 130
  // when closed and at 0 when open.
  backdrop_->setFrame({bounds().maxX() - size.width, 0, size.width, size.height});
  roundVideoPanel(*backdrop_, bounds().height());
  const auto panel = backdrop_->bounds(), content = panel.inset(volumeInsets);

  const auto glyph = currentVolumeGlyph_->sizeThatFits(size);
  currentVolumeGlyph_->setFrame({isExpanded_ ? content.minX() : (panel.width() - glyph.width) / 2,
                                 (panel.height() - glyph.height) / 2, glyph.width, glyph.height});
  // Measured on one fixed image, not on the glyph shown, so that the bar does not shift when the
  // level picks another glyph.
  const auto glyphColumn = frameworkImage("VolumeMuted")->size().width;
  const auto x = content.minX() + glyphColumn + volumeBarSpacing, y = (panel.height() - volumeBarHeight) / 2;
  volumeBar_->setFrame({x, y, isExpanded_ ? content.width() - x : 0, volumeBarHeight});
  volumeBarFill_->setFrame({x, y, 0, volumeBarHeight});
  volumeKnob_->setFrame({x, (panel.height() - volumeKnobSize) / 2, volumeKnobSize, volumeKnobSize});
  // Has to follow the frames above, as it derives the fill from the bar's width and the knob's
  // place from the fill.
  updateIndicator();
  for (const auto& bar : {volumeBar_, volumeBarFill_})
    bar->setCornerRadius(roundToViewScale(volumeBarHeight / 2, *this));
  for (const auto& part : {volumeBar_, volumeBarFill_, volumeKnob_}) part->setAlpha(isExpanded_ ? 1 : 0);
}

void VolumeControl::updateIndicator() {
  auto fill = volumeBarFill_->frame();
  fill.size.width = volumeBar_->frame().width() * volumeLevel_;
  volumeBarFill_->setFrame(fill);
  volumeKnob_->setCenter({fill.maxX(), volumeKnob_->center().y});
}

void VolumeControl::updateVolumeGlyph() { currentVolumeGlyph_->setImage(volumeImage(volumeLevel_)); }

// Asking for the open state again only restarts the countdown, so each new use prolongs it. On a
// real change the countdown starts after the animation, and only if the panel is still open by
// then.
void VolumeControl::setExpanded(bool isExpanded) {
  const bool changes = isExpanded != isExpanded_;
  isExpanded_ = isExpanded;
  tapGestureRecognizer_->setEnabled(!isExpanded);
  panGestureRecognizer_->setEnabled(isExpanded);
  if (!changes) return isExpanded ? restartCollapseTimer() : void();
  setNeedsLayout();
  UIView::animate(
      0.2, 0, UIViewAnimationOptions::beginFromCurrentState, [this] { layoutIfNeeded(); },
      weakly(this, [](VolumeControl& self) {
        if (self.isExpanded_) self.restartCollapseTimer();
      }));
}

// The old timer goes first, so at most one is pending. During a drag no new one starts, which
// keeps the panel from closing under the finger; didSlide calls again when the drag is over.
void VolumeControl::restartCollapseTimer() {
  constexpr double rest = 2;
  if (volumeTimer_) std::exchange(volumeTimer_, nullptr)->invalidate();
  if (isDragging_) return;
  volumeTimer_ = Timer::scheduled(rest, false, weakly(this, [](VolumeControl& self) { self.setExpanded(false); }));
}

void VolumeControl::setVolume(CGFloat level, bool updatesSystem) {
  // The test for finiteness is needed because clamp would pass NaN on; NaN and both infinities
  // become 0.
  volumeLevel_ = std::isfinite(level) ? std::clamp<CGFloat>(level, 0, 1) : 0;
  updateVolumeGlyph();
  if (updatesSystem) {
    AVAudioSession::sharedInstance().setOutputVolume(float(volumeLevel_));
    updateIndicator();
  } else if (!isDragging_) {
    // A level that came from the system glides into place. During a drag it is not drawn here,
    // since the finger decides where the knob is.
    UIView::animate(0.1, 0, UIViewAnimationOptions::beginFromCurrentState, [this] { updateIndicator(); });
  }
  if (const auto delegate = delegate_.lock()) delegate->volumeControlDidChangeVolume(*this);
}

// Opens first, so that the bar has its width when updateIndicator multiplies it by the level.
void VolumeControl::setShare(double share) {
  setExpanded(true);
  setVolume(share, true);
}
std::optional<std::string> VolumeControl::accessibilityValue() const { return percentText(volumeLevel_); }

std::optional<CGPath> VolumeControl::accessibilityPath() const {
  return CGPath::rect(backdrop_->convertToScreen(backdrop_->bounds()));
}
bool VolumeControl::accessibilityActivate() {
  setExpanded(!isExpanded_);
  return true;
}

// A notification without a number is dropped before the panel opens. The level is passed on with
// false, so what the system reports is not written back to it.
void VolumeControl::volumeChanged(const Notification& notification) {
  const auto volume = numberAt(notification.userInfo, AVSystemController_AudioVolumeNotificationParameter);
  if (!volume) return;
  setExpanded(true);
  setVolume(*volume, false);
}

// Touches. Where the finger went down counts, as it has moved away by the time at which a pan begins.

bool VolumeControl::gestureRecognizerShouldReceive(UIGestureRecognizer& recognizer, UITouch& touch) {
  // The control is wider than its closed panel; touches on the empty part beside it are refused.
  if (&recognizer == tapGestureRecognizer_.get()) return backdrop_->frame().contains(touch.location(this));
  // Negative insets enlarge the area: the knob of 10 by 10 takes touches in 20 by 20.
  constexpr UIEdgeInsets reach{-volumeKnobReach, -volumeKnobReach, -volumeKnobReach, -volumeKnobReach};
  return volumeKnob_->bounds().inset(reach).contains(touch.location(volumeKnob_.get()));
}

void VolumeControl::didTap() { setExpanded(!isExpanded_); }

void VolumeControl::didSlide() {
  using State = UIGestureRecognizer::State;
  const auto state = panGestureRecognizer_->state();
  if (state == State::began || state == State::changed) {
    isDragging_ = true;
    if (volumeTimer_) std::exchange(volumeTimer_, nullptr)->invalidate();
    const auto bar = volumeBar_->frame();
    const auto x = panGestureRecognizer_->location(volumeBar_->superview().get()).x;
    // Both x and the bar's frame are in the superview's coordinates. With a bar from 40 to 140, x
    // = 90 gives 0.5 and x = 200 is clamped to 1. A bar without width is skipped, as it would be a
    // division by zero.
    if (bar.width() > 0) setVolume((std::clamp(x, bar.minX(), bar.maxX()) - bar.minX()) / bar.width(), true);
  } else {
    // Reached when the pan ends and also when it is cancelled, so the flag cannot stay set and
    // keep the panel open.
    isDragging_ = false;
    restartCollapseTimer();
  }
}

}
