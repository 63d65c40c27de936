#pragma once

#include "CorvinaStoreUI/Headers/UberBackgroundViewProtocol.h"

namespace CorvinaKit {

class UIImageView;
struct UITraitCollection;

namespace MercatorKit {
enum class UberStyle;
}

namespace CorvinaStoreUI {

// The name of a show may stand in its picture. On a phone on its side, enough is left below for the texts and the play
// button.
CGFloat lowestEndOfNameInPicture(const UITraitCollection& traits);

// Its picture starts at the top, is never narrower than a device of this size wants it, and lags behind the scrolling.
class UberBackgroundImageView : public UIView {
 public:
  void init(Ref<UIImage> image, bool holdsName);
  const Ref<UIImageView>& backgroundImageView() const { return backgroundImageView_; }
  void follow(CGFloat offset, CGFloat zoomFactor);
  void layoutSubviews() override;

 private:
  Ref<UIImageView> backgroundImageView_{};
  bool holdsName_ = false;
  CGFloat offset_ = 0, zoomFactor_ = 1;
};

class UberBackgroundView : public UberBackgroundViewProtocol {  // of shows, channels and rooms
 public:
  void init(UberStyle style, CGRect frame);
  const Ref<UIView>& backgroundImageView() const { return backgroundImageView_; }  // none without a picture
  CGSize preferredArtworkSize() const override;
  void setImage(Ref<UIImage> image, bool animated) override;
  void setHoldsName(bool holdsName) { holdsName_ = holdsName; }  // before the picture comes
  void setOffset(CGFloat offset) override;
  void setZoomFactor(CGFloat factor) override;

 private:
  Ref<UIView> makeImageView(const Ref<UIImage>& image) const;
  void moveImage();

  UberStyle style_{};
  bool holdsName_ = false;
  Ref<UIView> backgroundImageView_{};
};

}

}
