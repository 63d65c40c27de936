// The thin bar that shows how much of an episode has been played.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class CAShapeLayer;

namespace CorvinaStoreUI {

class EpisodePlayProgressView : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  std::optional<float> progress() const { return progress_; }  // none before the first is set
  void setProgress(float progress);  // kept within 0…1
  CGFloat barHeight() const { return barHeight_; }
  void setBarHeight(CGFloat height);
  void setBarCornerRadius(CGFloat radius);
  Ref<UIColor> progressColor() const { return progressColor_; }
  void setProgressColor(Ref<UIColor> color);
  Ref<UIColor> trackColor() const { return trackColor_; }
  void setTrackColor(Ref<UIColor> color);
  Ref<UIColor> borderColor() const { return borderColor_; }  // none: no border
  void setBorderColor(Ref<UIColor> color);

  CGSize sizeThatFits(CGSize size) const override { return {size.width, barHeight_}; }
  void layoutSubviews() override;

 private:
  void applyColors();
  CGRect barRect() const;
  CGPath progressPath(const CGRect& bar) const;

  Ref<CAShapeLayer> trackLayer_{}, progressLayer_{}, borderLayer_{};
  std::optional<float> progress_{};
  CGFloat barHeight_ = 8, barCornerRadius_ = 4;
  Ref<UIColor> progressColor_{}, trackColor_{}, borderColor_{};
};

struct ProgressBarSettings {  // of a bar that lies on artwork
  CGFloat height = 0, cornerRadius = 0;
  Ref<UIColor> backgroundColor{}, progressColor{}, borderColor{};
  UIEdgeInsets edgeInsets{};
  static const ProgressBarSettings& standard();
  Ref<EpisodePlayProgressView> makeProgressView(bool asMask) const;  // a mask shows all of the track
};

}

}
