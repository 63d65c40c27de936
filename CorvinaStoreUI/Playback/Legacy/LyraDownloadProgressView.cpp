/*
 * Draws a download as a ring: a bordered circle as the track, an arc over it for the progress, and
 * an optional image in the middle. The arc exists while the progress is above zero, and the image
 * view from the first image on. The setters change content, and layoutSubviews() fits all parts to
 * the bounds.
 */
#include "CorvinaStoreUI/Playback/Legacy/LyraDownloadProgressView.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "AppFamily/KestrelUI/DisplayScale.h"
#include "CorvinaStoreUI/Playback/Legacy/LyraAppTheme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CAShapeLayer.h"
#include "Platform/UIKit/UIImageView.h"

namespace CorvinaKit::CorvinaStoreUI {

// Two points and one pixel: 2.5 at a scale of 2. The track and the arc share it, so that they
// cover each other.
static CGFloat ringWidth(const UIView& view) { return 1 / safeDisplayScale(view.traitCollection()) + 2; }

class LyraDownloadProgressView::Arc : public UIView {
 public:
  void init(CGRect frame) override {
    UIView::init(frame);
    setUserInteractionEnabled(false);
    shape().setFillColor(nullptr);
    shape().setStrokeColor(UIColor::tintColor());
    shape().setLineCap(CGStroke::End::round);
    // Starts empty, so that the first progress can grow from nothing.
    shape().setStrokeEnd(0);
  }
  // shape() casts the layer without a check and relies on this type.
  Ref<CALayer> makeLayer() override { return make<CAShapeLayer>(); }
  void setProgress(double progress) { shape().setStrokeEnd(std::min(progress, 1.0)); }
  // Lets a change of progress take part in a surrounding view animation.
  bool shouldAnimateProperty(const std::string& key) const override {
    return key == "strokeEnd" || UIView::shouldAnimateProperty(key);
  }
  void layoutSubviews() override {
    UIView::layoutSubviews();
    const auto width = ringWidth(*this);
    // The stroke lies half on each side of its path. For 28 points at a scale of 2 the radius is
    // (28 - 2.5) / 2 = 12.75, and the outer edge is at 14. Bounds smaller than the stroke give
    // zero.
    const auto radius = std::max<CGFloat>((std::min(bounds().width(), bounds().height()) - width) / 2, 0);
    shape().setLineWidth(width);
    // One full turn from the top, so that strokeEnd is the part of the circle covered.
    shape().setPath(
        CGPath::arc({bounds().midX(), bounds().midY()}, radius, -std::numbers::pi / 2, 3 * std::numbers::pi / 2, true));
  }

 private:
  CAShapeLayer& shape() const { return static_cast<CAShapeLayer&>(*layer()); }
};

void LyraDownloadProgressView::init(CGRect frame) {
  UIView::init(frame);
  outerRingView_ = make<UIView>(bounds());
  outerRingView_->setClipsToBounds(true);
  addSubview(outerRingView_);
  setOuterRingColor(LyraAppTheme::systemLightGrayColor());
}

void LyraDownloadProgressView::setOuterRingColor(const Ref<UIColor>& color) {
  outerRingView_->layer()->setBorderColor(color);
}

void LyraDownloadProgressView::setCenterImage(Ref<UIImage> image) {
  // The same image again changes nothing and asks for no layout.
  if (std::exchange(centerImage_, image) == image) return;
  if (!centerImageView_) {
    centerImageView_ = make<UIImageView>();
    addSubview(centerImageView_);
  }
  centerImageView_->setImage(std::move(image));
  setNeedsLayout();
}

void LyraDownloadProgressView::setDownloadProgress(double progress) {
  if (std::exchange(downloadProgress_, progress) == progress) return;
  // Written this way so that NAN also removes the arc.
  if (!(progress > 0)) {
    if (const auto arc = std::exchange(progressView_, nullptr)) arc->removeFromSuperview();
    return;
  }
  if (!progressView_) {
    // The arc is put in place and laid out without animation; otherwise it would grow out of an
    // empty frame when the caller animates. The stroke is set afterwards, outside this block, and
    // can still animate.
    performWithoutAnimation([this] {
      progressView_ = make<Arc>(bounds());
      addSubview(progressView_);
      progressView_->layoutIfNeeded();
    });
  }
  progressView_->setProgress(progress);
}

void LyraDownloadProgressView::layoutSubviews() {
  UIView::layoutSubviews();
  outerRingView_->setFrame(bounds());
  // Half of the shorter side makes the border a circle in square bounds.
  outerRingView_->setCornerRadius(std::min(bounds().width(), bounds().height()) / 2);
  outerRingView_->layer()->setBorderWidth(ringWidth(*this));
  if (progressView_) progressView_->setFrame(bounds());
  // The image keeps its own size and is centered on whole pixels, so it stays sharp.
  if (centerImageView_)
    centerImageView_->setFrame(UIRectCenteredIntegralRectScale({{}, centerImageView_->sizeThatFits(bounds().size)},
                                                               bounds(), safeDisplayScale(traitCollection())));
}

}
