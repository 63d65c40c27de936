/*
 * Shows a rounded track whose white fill grows with time, optionally beside a button. A display
 * link tick goes to updateProgress, which raises a stored fraction and asks for layout;
 * layoutSubviews then turns the fraction into the width of the fill. The link ends when another
 * replaces it or the control loses its superview.
 */
#include "CorvinaStoreUI/Playback/ProgressBarControl.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/CADisplayLink.h"

namespace CorvinaKit::CorvinaStoreUI {

constexpr CGFloat barHeight = 8, spacing = 10;

void ProgressBarControl::init(CGRect frame) {
  backgroundBar_ = make<UIView>();
  backgroundBar_->setCornerRadius(barHeight / 2);
  // The fill has square corners of its own; as a subview of the clipping track it gets the rounded
  // ends.
  backgroundBar_->setClipsToBounds(true);
  backgroundBar_->setBackgroundColor(UIColor::systemMidGray()->withAlphaComponent(0.8));
  backgroundBar_->setUserInteractionEnabled(false);
  progressBar_ = make<UIView>();
  progressBar_->setBackgroundColor(UIColor::externalSystemWhite());
  backgroundBar_->addSubview(progressBar_);
  UIControl::init(frame);
  addSubview(backgroundBar_);
}

void ProgressBarControl::setVideoControlButton(Ref<UIControl> button) {
  if (videoControlButton_) videoControlButton_->removeFromSuperview();
  videoControlButton_ = std::move(button);
  if (videoControlButton_) addSubview(videoControlButton_);
  setNeedsLayout();
}

void ProgressBarControl::setSelected(bool isSelected) {
  UIControl::setSelected(isSelected);
  if (videoControlButton_) videoControlButton_->setSelected(isSelected);
}

void ProgressBarControl::setDisplayLink(Ref<CADisplayLink> link) {
  if (displayLink_) displayLink_->invalidate();
  displayLink_ = std::move(link);
  // The first tick of the next link then only sets a starting time, so the gap between two links
  // doesn't count as progress.
  lastTimestamp_.reset();
}

void ProgressBarControl::didMoveToSuperview() {
  UIControl::didMoveToSuperview();
  if (!superview()) setDisplayLink(nullptr);
}

void ProgressBarControl::updateProgress(CADisplayLink* displayLink) {
  const auto* progress = std::get_if<ContinuousProgress>(&progressType_);
  if (!progress || !displayLink) return;
  if (lastTimestamp_) {
    const auto passed = displayLink->targetTimestamp() - *lastTimestamp_;
    // Half a second of a ten-second total adds 0.05. A total of zero or less fills the bar instead
    // of dividing by it, and a sum above 1 is left for layoutSubviews to clamp.
    continuousProgress_ = progress->totalDuration > 0 ? continuousProgress_ + passed / progress->totalDuration : 1;
    setNeedsLayout();
  }
  lastTimestamp_ = displayLink->timestamp();
}

CGSize ProgressBarControl::sizeThatFits(CGSize size) const {
  return {size.width,
          videoControlButton_ ? std::max(videoControlButton_->sizeThatFits(size).height, barHeight) : barHeight};
}

void ProgressBarControl::layoutSubviews() {
  UIControl::layoutSubviews();
  CGRect bar(0, 0, bounds().width(), barHeight);
  if (videoControlButton_) {
    const auto size = videoControlButton_->sizeThatFits(bounds().size);
    videoControlButton_->setFrame(leadingRect({{}, size}, *this));
    // With a button 30 wide in a control of 200, the bar starts at 40 and gets 160; at 0.25 its
    // fill is 40 wide.
    const auto start = size.width + spacing;
    bar = {start, (bounds().height() - barHeight) / 2, std::max<CGFloat>(bounds().width() - start, 0), barHeight};
  }
  backgroundBar_->setFrame(leadingRect(bar, *this));
  const auto width = bar.width() * std::clamp<CGFloat>(continuousProgress_, 0, 1);
  progressBar_->setFrame(leadingRect({0, 0, width, barHeight}, *backgroundBar_));
}

}
