/*
 * Holds the place of an icon and draws a small progress bar for a play button. The holder swaps
 * its view and centres it again on each layout, while the bar's setters store a value and ask for
 * a redraw, so that all painting happens in one place.
 */
#include "CorvinaStoreUI/Playback/PlayButtonParts.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"

namespace CorvinaKit::CorvinaStoreUI {

void SwapView::setView(Ref<UIView> view) {
  if (view_) view_->removeFromSuperview();
  view_ = std::move(view);
  if (!view_) return;
  // Within a caller's animation the new view would otherwise glide in from its old frame.
  performWithoutAnimation([&] {
    addSubview(view_);
    placeView();
  });
}

void SwapView::layoutSubviews() {
  UIView::layoutSubviews();
  if (view_) placeView();
}

// Keeps the view's own size and moves it alone: 14 points in a 20 point holder start at 3.
void SwapView::placeView() {
  const auto size = view_->bounds().size;
  view_->setFrame({{roundToViewScale((bounds().width() - size.width) / 2, *this),
                    roundToViewScale((bounds().height() - size.height) / 2, *this)},
                   size});
}

void SimpleProgressView::init(CGRect frame) {
  UIView::init(frame);
  setOpaque(false);
  setContentMode(ContentMode::redraw);
}

void SimpleProgressView::setProgress(float progress) {
  progress_ = progress;
  setNeedsDisplay();
}
void SimpleProgressView::setProgressTintColor(Ref<UIColor> color) {
  progressTintColor_ = std::move(color);
  setNeedsDisplay();
}
void SimpleProgressView::setTrackTintColor(Ref<UIColor> color) {
  trackTintColor_ = std::move(color);
  setNeedsDisplay();
}
void SimpleProgressView::tintColorDidChange() {
  UIView::tintColorDidChange();
  setNeedsDisplay();
}

void SimpleProgressView::draw(CGRect rect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  const auto capsule = CGPath::roundedRect(rect, rect.height() / 2, CGCornerCurve::circular);
  context->setFillColor((trackTintColor_ ? trackTintColor_ : UIColor::systemGray3())->cgColor());
  context->fill(capsule);

  constexpr CGFloat leastWidth = 2;
  // A NaN fails the comparison and counts as 0, and 1.2 is cut to 1. At 0 the bar still shows 2
  // points.
  const CGFloat part = progress_ > 0 ? std::min(progress_, 1.0f) : 0;
  const auto width = std::max(rect.width() * part, leastWidth);
  context->saveGState();
  // Keeps the square-edged fill within the round ends.
  context->clip(capsule);
  context->setFillColor((progressTintColor_ ? progressTintColor_ : tintColor())->cgColor());
  context->fill(CGRect(isRightToLeft() ? rect.maxX() - width : rect.minX(), rect.minY(), width, rect.height()));
  context->restoreGState();
}

}
