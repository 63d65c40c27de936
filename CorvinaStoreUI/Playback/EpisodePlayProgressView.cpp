/*
 * Draws a bar from shape layers for the track, the progress and an optional border. Setters store
 * their value, then recolor the layers or ask for a layout; the paths are computed in
 * layoutSubviews alone, from the bounds and the stored values. The settings at the end build views
 * that are ready for use, either as a visible bar or as a mask of the same shape.
 */
#include "CorvinaStoreUI/Playback/EpisodePlayProgressView.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "AppFamily/KestrelUI/DisplayScale.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"

namespace CorvinaKit::CorvinaStoreUI {

void EpisodePlayProgressView::init(CGRect frame) {
  progressColor_ = Theme::subtitleColor();
  trackColor_ = Theme::faintTextColor();
  UIView::init(frame);
  setOpaque(false);
  trackLayer_ = make<CAShapeLayer>();
  progressLayer_ = make<CAShapeLayer>();
  borderLayer_ = make<CAShapeLayer>();
  // A shape layer is filled with black by default, which would hide the bar beneath the border.
  borderLayer_->setFillColor(nullptr);
  // The progress must come after the track to lie above it. The border joins them only once it has
  // a color.
  layer()->addSublayer(trackLayer_);
  layer()->addSublayer(progressLayer_);
  applyColors();
}

void EpisodePlayProgressView::setProgress(float progress) {
  // Negative values become 0, and so does NaN, which fails the comparison; 1.7 becomes 1. The
  // first value causes a layout even if it is 0, since it replaces none.
  const auto shown = progress > 0 ? std::min(progress, 1.0f) : 0;
  if (std::exchange(progress_, shown) != shown) setNeedsLayout();
}
// This height only answers sizeThatFits. The bar that is drawn fills the bounds, whatever they
// are.
void EpisodePlayProgressView::setBarHeight(CGFloat height) {
  barHeight_ = height;
  setNeedsLayout();
}
void EpisodePlayProgressView::setBarCornerRadius(CGFloat radius) {
  barCornerRadius_ = radius;
  setNeedsLayout();
}

void EpisodePlayProgressView::setProgressColor(Ref<UIColor> color) {
  progressColor_ = std::move(color);
  applyColors();
}
void EpisodePlayProgressView::setTrackColor(Ref<UIColor> color) {
  trackColor_ = std::move(color);
  applyColors();
}
void EpisodePlayProgressView::setBorderColor(Ref<UIColor> color) {
  borderColor_ = std::move(color);
  applyColors();
  if (borderColor_) {
    layer()->addSublayer(borderLayer_);
  } else {
    borderLayer_->removeFromSuperlayer();
  }
  setNeedsLayout();  // the bar keeps clear of its border
}

void EpisodePlayProgressView::applyColors() {
  progressLayer_->setFillColor(progressColor_);
  trackLayer_->setFillColor(trackColor_);
  borderLayer_->setStrokeColor(borderColor_);
}

// Leaves one pixel for the border on every side: at a scale of 2, bounds of 100 by 5 give a bar of
// 99 by 4.
CGRect EpisodePlayProgressView::barRect() const {
  const auto border = borderColor_ ? 1 / safeDisplayScale(traitCollection()) : 0;
  return bounds().insetBy(border, border);
}

void EpisodePlayProgressView::layoutSubviews() {
  UIView::layoutSubviews();
  for (const auto& each : {trackLayer_, progressLayer_, borderLayer_}) each->setFrame(bounds());
  const auto bar = barRect();
  trackLayer_->setPath(CGPath::roundedRect(bar, barCornerRadius_, CGCornerCurve::circular));
  progressLayer_->setPath(progressPath(bar));
  const auto hairline = 1 / safeDisplayScale(traitCollection());
  borderLayer_->setLineWidth(hairline);
  // A stroke is centered on its path, so half its width is taken off to keep it from being cut at
  // the bounds.
  borderLayer_->setPath(
      CGPath::roundedRect(bounds().insetBy(hairline / 2, hairline / 2), barCornerRadius_, CGCornerCurve::circular));
}

// Never shorter than its round beginning, and as much short of the end of the track.
CGPath EpisodePlayProgressView::progressPath(const CGRect& bar) const {
  // With a radius of 2.5 and a bar 100 wide, the limits are 5 and 95: progress of 0.42 gives 42, 0
  // gives 5 and 1 gives 95. Before any progress is set, half is shown. The upper limit is applied
  // last and wins in a very narrow bar: a width of 8 gives 3.
  const auto least = std::ceil(2 * barCornerRadius_), most = std::max(bar.width() - least, 0.0);
  const auto width = std::min(std::max(std::ceil(progress_.value_or(0.5f) * bar.width()), least), most);
  const auto radius = barCornerRadius_;
  const bool isMirrored = isRightToLeft();
  // Only the end where playback begins is rounded. From right to left that is the right one: a
  // width of 42 in a bar from 0 to 100 starts at 58.
  const CGCornerRadii corners = isMirrored ? CGCornerRadii{.topRight = radius, .bottomRight = radius}
                                           : CGCornerRadii{.topLeft = radius, .bottomLeft = radius};
  return CGPath::roundedRect({isMirrored ? bar.maxX() - width : bar.minX(), bar.minY(), width, bar.height()}, corners,
                             CGCornerCurve::circular);
}

// Made at first use and never freed, so the reference stays valid for good.
const ProgressBarSettings& ProgressBarSettings::standard() {
  static const auto& settings = *new ProgressBarSettings{.height = 5,
                                                         .cornerRadius = 2.5,
                                                         .backgroundColor = UIColor::white(0, 0.1),
                                                         .progressColor = UIColor::white(),
                                                         .borderColor = UIColor::white(0, 0.2),
                                                         .edgeInsets = {8, 8, 8, 8}};
  return settings;
}

Ref<EpisodePlayProgressView> ProgressBarSettings::makeProgressView(bool asMask) const {
  const auto view = make<EpisodePlayProgressView>();
  view->setBarHeight(height);
  view->setBarCornerRadius(cornerRadius);
  view->setTrackColor(asMask ? UIColor::white() : backgroundColor);
  // The clear progress lets the white track beneath count in full, so the mask doesn't depend on
  // how far the episode was played.
  view->setProgressColor(asMask ? UIColor::clear() : progressColor);
  // Clear and not null: with a border color set, barRect keeps the same inset as in a bar with a
  // visible border, and the two line up.
  view->setBorderColor(asMask ? UIColor::clear() : borderColor);
  return view;
}

}
