/*
 * Draws a full-length track and over it a part whose length follows the progress, each as an image
 * if one is set, else as a rounded bar.
 */
#include "Platform/UIKit/Controls/UIProgressView.h"

#include <algorithm>
#include <utility>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat lineHeight = 4;
}

double UIProgressView::progress() const { return progress_; }
void UIProgressView::setProgress(double progress) {
  // Keeps the value between 0 and 1, so 1.5 becomes 1 and -0.2 becomes 0.
  progress_ = progress > 0 ? std::min(progress, 1.0) : 0;  // what isn't a number counts as 0
  setNeedsDisplay();
}
void UIProgressView::setTrackImage(Ref<UIImage> image) {
  trackImage_ = std::move(image);
  setNeedsDisplay();
  invalidateIntrinsicContentSize();
}
void UIProgressView::setProgressImage(Ref<UIImage> image) {
  progressImage_ = std::move(image);
  setNeedsDisplay();
}

CGSize UIProgressView::intrinsicContentSize() const {
  // The height comes from the track image alone, which is why setProgressImage needn't invalidate
  // this size.
  return {noIntrinsicMetric, trackImage_ ? trackImage_->size().height : lineHeight};
}
CGSize UIProgressView::sizeThatFits(CGSize size) const { return {size.width, intrinsicContentSize().height}; }

void UIProgressView::draw(CGRect) {
  auto* context = UIGraphicsGetCurrentContext();
  if (!context) return;
  auto drawPart = [&](const Ref<UIImage>& image, const Ref<UIColor>& color, CGRect rect) {
    if (rect.isEmpty()) return;
    context->setFillColor(color->cgColor());
    if (image) return image->draw(rect);
    // Half the height as radius gives round ends: 2 for a bar 4 high.
    context->fill(CGPath::roundedRect(rect, rect.height() / 2, CGCornerCurve::circular));
  };
  auto size = bounds().size;
  drawPart(trackImage_, UIColor::systemFill(), bounds());
  // At progress 0.25 a view 200 wide gets a part 50 long, measured from the leading edge.
  drawPart(progressImage_, tintColor(), leadingRect({0, 0, size.width * progress_, size.height}, *this));
}

}
