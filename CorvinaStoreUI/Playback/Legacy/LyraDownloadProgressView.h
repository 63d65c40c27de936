// The older ring of a download: a grey track, an arc in the tint, and a glyph in the middle.
#pragma once

#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIImage;
class UIImageView;

namespace CorvinaStoreUI {

class LyraDownloadProgressView : public UIView {
 public:
  using UIView::init;
  void init(CGRect frame) override;
  double downloadProgress() const { return downloadProgress_; }
  void setDownloadProgress(double progress);  // grows to it within an animation
  const Ref<UIImage>& centerImage() const { return centerImage_; }
  void setCenterImage(Ref<UIImage> image);  // may be none
  void setOuterRingColor(const Ref<UIColor>& color);
  void layoutSubviews() override;

 private:
  class Arc;
  double downloadProgress_ = 0;
  Ref<UIImage> centerImage_{};
  Ref<UIImageView> centerImageView_{};
  Ref<UIView> outerRingView_{};
  Ref<Arc> progressView_{};  // while there is progress
};

}

}
