/*
 * Draws progress with three shape layers: a faint full ring, a coloured ring above it whose stroke
 * end follows the progress, and an optional filled square in the middle. Both no progress and a
 * progress of 0 count as spinning: the coloured ring is then a fixed arc that rotates, and the
 * other two are invisible. updateAppearance sets opacity, arc, rotation and colours, while paths
 * and line widths are set in layoutSubviews; a new style therefore needs both.
 */
#include "CorvinaStoreUI/Controls/CircularProgressView.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAAnimation.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"

namespace CorvinaKit::CorvinaStoreUI {

static const std::string rotationKey = "CircularRotationAnimationKey", rotationKeyPath = "transform.rotation";
constexpr CGFloat spinningArc = 0.85;
constexpr double endless = 1e9;

void CircularProgressView::init(Style style) {
  style_ = style;
  backgroundRing_ = make<CAShapeLayer>();
  ring_ = make<CAShapeLayer>();
  stopSign_ = make<CAShapeLayer>();
  UIView::init();
  for (const auto& part : {backgroundRing_, ring_, stopSign_}) layer()->addSublayer(part);
  backgroundRing_->setFillColor(nullptr);
  ring_->setFillColor(nullptr);
  ring_->setLineCap(CGStroke::End::round);
  updateAppearance();
}

void CircularProgressView::setStyle(Style style) {
  style_ = style;
  updateAppearance();
  setNeedsLayout();
}
void CircularProgressView::setEpisodeCellState(std::optional<EpisodeCellState> state) {
  episodeCellState_ = state;
  updateColors();
}
void CircularProgressView::setProgressState(ProgressState state) {
  progressState_ = state;
  updateAppearance();
}

void CircularProgressView::updateAppearance() {
  const bool isSpinning = this->isSpinning();
  stopSign_->setOpacity(style_.stopGlyphSize && !isSpinning);
  backgroundRing_->setOpacity(!isSpinning);
  // An empty state counts as spinning, so there is a value wherever it is dereferenced. Values out
  // of range are cut: 1.2 fills the ring and -0.5 leaves it empty.
  ring_->setStrokeEnd(isSpinning ? spinningArc : std::clamp<CGFloat>(*progressState_, 0, 1));
  updateRotation();
  updateColors();
}

void CircularProgressView::updateColors() {
  auto color = UIColor::tintColor(), behind = UIColor::dynamic(UIColor::white(0, 0.1), UIColor::white(1, 0.2));
  // In a cell that is not selected, progress 0 spins in the app's tint, but no progress at all
  // spins in the grey of the ring behind.
  if (episodeCellState_) {
    behind = UIColor::systemGray2();
    color = *episodeCellState_ == EpisodeCellState::selected ? UIColor::white()
            : progressState_                                 ? Theme::appTintColor()
                                                             : behind;
  }
  ring_->setStrokeColor(color);
  stopSign_->setFillColor(color);
  backgroundRing_->setStrokeColor(behind);
}

void CircularProgressView::updateRotation() {
  if (isSpinning()) {
    // The flag alone does not prove that the ring turns: the layer may have lost its animation,
    // for example off screen. It is then added again, which is why didMoveToWindow calls this too.
    if (std::exchange(isTurning_, true) && ring_->animation(rotationKey)) return;
    const auto spin = make<CABasicAnimation>(rotationKeyPath);
    spin->setDuration(0.25);
    // A quarter turn in 0.25 seconds makes one full turn a second. Being cumulative, each repeat
    // starts where the last ended; otherwise the ring would jump back after each quarter.
    spin->setByValue(std::numbers::pi / 2);
    spin->setCumulative(true);
    spin->setRepeatCount(endless);
    spin->setTimingFunction(CAMediaTimingFunction::linear());
    return ring_->add(spin, rotationKey);
  }
  // The spin is ended once; later progress updates return here and let the unwinding finish.
  if (!std::exchange(isTurning_, false)) return;
  // The presentation layer knows the angle now on screen. Starting from it, the ring turns back to
  // upright without a jump.
  const auto seen = ring_->presentation();
  const auto value = seen ? seen->value(rotationKeyPath) : CAValue();
  const auto* angle = std::get_if<double>(&value);
  if (!angle) return ring_->removeAnimation(rotationKey);
  const auto unwind = make<CABasicAnimation>(rotationKeyPath);
  unwind->setDuration(0.2);
  unwind->setFromValue(*angle);
  unwind->setToValue(0.0);
  unwind->setTimingFunction(CAMediaTimingFunction::linear());
  // The same key makes this replace the endless spin.
  ring_->add(unwind, rotationKey);
}

void CircularProgressView::didMoveToWindow() {
  UIView::didMoveToWindow();
  updateRotation();
}

void CircularProgressView::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  setNeedsLayout();
}

void CircularProgressView::layoutSubviews() {
  UIView::layoutSubviews();
  const auto scaled = [&](CGFloat length) {
    return style_.fontMetrics ? style_.fontMetrics->scaledValue(length, traitCollection()) : length;
  };
  const auto bounds = this->bounds();
  const CGPoint center{bounds.midX(), bounds.midY()};
  const auto size = style_.size ? CGSize{scaled(style_.size->width), scaled(style_.size->height)} : bounds.size;
  const auto lineWidth = scaled(style_.lineWidth);
  // A stroke lies half on each side of its path: with size 20 and line width 2 the radius is 9 and
  // the outer edge reaches 10. A view smaller than the line gets radius 0.
  const auto radius = std::max<CGFloat>(0, (std::min(size.width, size.height) - lineWidth) / 2);
  // The path starts at the top and runs clockwise, so a stroke end of 0.25 stops at the right.
  const auto circle = CGPath::arc(center, radius, -std::numbers::pi / 2, 3 * std::numbers::pi / 2, true);
  for (const auto& part : {backgroundRing_, ring_, stopSign_}) {
    // With the view's bounds and centre, each layer shares the view's coordinates and the ring
    // rotates about its own middle.
    part->setBounds(bounds);
    part->setPosition(center);
  }
  for (const auto& part : {backgroundRing_, ring_}) {
    part->setPath(circle);
    part->setLineWidth(lineWidth);
  }
  if (!style_.stopGlyphSize) return stopSign_->setPath({});
  const auto width = scaled(style_.stopGlyphSize->width), height = scaled(style_.stopGlyphSize->height);
  stopSign_->setPath(CGPath::roundedRect({center.x - width / 2, center.y - height / 2, width, height},
                                         style_.stopGlyphCornerRadius, CGCornerCurve::circular));
}

}
