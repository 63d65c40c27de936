// Lies behind an uber header and reaches up under the bars: a picture, darkened where texts and buttons stand.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIImage;

namespace CorvinaStoreUI {

class GradientView;
struct Gradient;

class UberBackgroundViewProtocol : public UIView {
 public:
  virtual CGSize preferredArtworkSize() const = 0;
  virtual void setImage(Ref<UIImage> image, bool animated) = 0;  // none: without picture
  CGFloat fadeOut() const { return 1 - alpha(); }
  CGFloat offset() const { return offset_; }
  virtual void setOffset(CGFloat offset);  // by which the page is scrolled; negative while it is pulled down
  CGFloat zoomFactor() const { return zoomFactor_; }
  virtual void setZoomFactor(CGFloat factor) { zoomFactor_ = factor; }  // above 1 while the page is pulled down

 protected:
  void init(CGRect frame, const Gradient& overlay);
  void showBelowGradients(const Ref<UIView>& view);  // as large as this one
  const Ref<GradientView>& gradientOverlayView() const { return gradientOverlayView_; }

 private:
  Ref<GradientView> gradientOverlayView_{}, navGradientView_{};
  CGFloat offset_ = 0, zoomFactor_ = 1;
};

}

}
