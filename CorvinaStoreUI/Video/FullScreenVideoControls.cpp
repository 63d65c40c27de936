/*
 * Draws the bar of a full-screen video and keeps its texts and progress in step with the playback.
 * Progress comes in through setPlaybackProgress, which stores it, rewrites both times and lays out
 * at once; layoutSubviews turns the stored seconds into the width of the fill. In the other
 * direction, the button's selection goes to the delegate as a request to pause or play, and the
 * bar itself controls no player.
 */
#include "CorvinaStoreUI/Video/FullScreenVideoControls.h"

#include <algorithm>
#include <cmath>

#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/MercatorKit/Base/Text.h"
#include "CorvinaStoreUI/Text/DynamicTypeLabel.h"
#include "CorvinaStoreUI/Text/FontUseCases.h"
#include "CorvinaStoreUI/Video/VideoControlBackdrop.h"
#include "CorvinaStoreUI/Video/VideoControlButton.h"
#include "Platform/Foundation/Durations.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGFloat videoBarHeight = 47, videoBarMargin = 20, playPauseSpacing = 20, progressHeight = 5,
                  progressSpacing = 5;

Ref<DynamicTypeLabel> videoTimeLabel() {
  auto label = make<DynamicTypeLabel>(IdiomSpecificFontUseCase::videoPlaybackTime(), 1);
  label->setTextColor(UIColor::white()->withAlphaComponent(0.45));
  label->layer()->setCompositingFilter(CAFilter::plusLighter);
  return label;
}

// A time that can't be written as minutes and seconds gets the localized placeholder instead.
std::string videoTimeText(double seconds) {
  return paddedMinuteSecondText(seconds).value_or(localizedString("VIDEO_PLAYBACK_DEFAULT_DURATION"));
}

}

void FullScreenVideoControls::init(CGRect frame) {
  UIView::init(frame);
  setMaximumContentSizeCategory(UIContentSizeCategory::extraExtraExtraLarge);  // more doesn't fit beside the progress
  backdrop_ = make<VideoControlBackdrop>(frame);
  progressBar_ = make<UIView>(frame);
  progressBarFill_ = make<UIView>(frame);
  applyVideoGlow(*progressBar_, 0.1);
  applyVideoGlow(*progressBarFill_, 0.35);
  playPauseButton_ =
      make<VideoControlButton>(VideoControlButtonType::smallPause, VideoControlButtonType::smallPlay, true);
  // Holds the bar weakly, since the bar owns the button and a strong reference would keep both
  // alive forever. Without a delegate the tap is dropped.
  playPauseButton_->setSelectionHandler(weakly(this, [](FullScreenVideoControls& self, bool isPaused) {
    const auto delegate = self.delegate_.lock();
    if (!delegate) return;
    isPaused ? delegate->fullScreenVideoControlsDidRequestPause(self)
             : delegate->fullScreenVideoControlsDidRequestPlay(self);
  }));
  currentTimeLabel_ = videoTimeLabel();
  totalDurationLabel_ = videoTimeLabel();
  addSubview(backdrop_);
  // The fill comes after the bar, so it is drawn on top of it.
  addSubviews(*backdrop_->contentView(),
              {progressBar_, progressBarFill_, playPauseButton_, currentTimeLabel_, totalDurationLabel_});
  updateTexts();
}

void FullScreenVideoControls::updateTexts() {
  currentTimeLabel_->setText(videoTimeText(playbackProgress_.currentTime));
  totalDurationLabel_->setText(videoTimeText(playbackProgress_.totalDuration));
}

// Lays out straight away: the new times may differ in width, which moves the ends of the progress
// bar as well as its fill.
void FullScreenVideoControls::setPlaybackProgress(const VideoPlaybackProgress& progress) {
  playbackProgress_ = progress;
  updateTexts();
  setNeedsLayout();
  layoutIfNeeded();
}

CGSize FullScreenVideoControls::sizeThatFits(CGSize size) const { return {size.width, videoBarHeight}; }

void FullScreenVideoControls::layoutSubviews() {
  UIView::layoutSubviews();
  const auto area = bounds();
  roundVideoPanel(*backdrop_, area.height());
  backdrop_->setFrame(area);
  // Centres a view vertically and returns its right edge, from which the next one is placed.
  const auto place = [&](UIView& view, CGFloat x, CGSize size) {
    view.setFrame({x, (area.height() - size.height) / 2, size.width, size.height});
    return view.frame().maxX();
  };
  const auto button = playPauseButton_->sizeThatFits(area.size), time = currentTimeLabel_->sizeThatFits(area.size),
             total = totalDurationLabel_->sizeThatFits(area.size);
  const auto afterButton = place(*playPauseButton_, videoBarMargin, button);
  const auto afterTime = place(*currentTimeLabel_, afterButton + playPauseSpacing, time);
  place(*totalDurationLabel_, area.maxX() - total.width - videoBarMargin, total);

  // What is left between the two times. With a width of 390, the current time ending at 120 and a
  // total 40 wide, 390 - 120 - 40 - 20 - 10 leaves 200. Never negative in a narrow bar.
  const auto width =
      std::max<CGFloat>(area.width() - afterTime - total.width - videoBarMargin - 2 * progressSpacing, 0);
  // 30 of 120 seconds gives 0.25, so 50 of those 200 points are filled. An unknown time or a
  // duration of zero gives no finite number and leaves the fill empty; a time past the end fills
  // the bar.
  const double part = playbackProgress_.currentTime / playbackProgress_.totalDuration;
  const auto filled = std::isfinite(part) ? width * std::clamp(part, 0.0, 1.0) : 0;
  place(*progressBar_, afterTime + progressSpacing, {width, progressHeight});
  place(*progressBarFill_, afterTime + progressSpacing,
        {roundToViewScale(filled, *this), progressHeight});  // nothing is painted anew before it shows
  for (const auto& bar : {progressBar_, progressBarFill_})
    bar->setCornerRadius(roundToViewScale(progressHeight / 2, *this));
}

}
