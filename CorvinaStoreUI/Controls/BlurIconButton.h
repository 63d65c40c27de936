// A small white icon on a blurred disc, for use on top of artwork.
#pragma once

#include <optional>

#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Cells/HoverableView.h"
#include "CorvinaStoreUI/Controls/ButtonWithHandler.h"
#include "CorvinaStoreUI/Playback/ButtonWithImage.h"
#include "Platform/UIKit/UIView.h"

class UIImageView;
class UIVisualEffectView;

namespace CorvinaStoreUI {

class BlurIconButton : public UIView, public ButtonWithImage, public ButtonWithHandler, public virtual HoverableView {
 public:
  void init(Ref<UIImage> image, std::optional<CGSize> imageSize = {});  // of disc and icon; else as large as the image
  void setHandler(TapHandler handler) override;
  void setImage(Ref<UIImage> image) override;  // the disc keeps its size
  CGSize imageSize() const { return imageSize_; }
  void setImageSize(CGSize size);
  void setHovering(bool isHovering) override;
  bool animateHoverChanges() const override { return false; }

  void layoutMarginsDidChange() override;
  void layoutSubviews() override;
  CGSize sizeThatFits(CGSize size) const override;
  bool pointInside(CGPoint point, UIEvent* event) const override;  // margins make the place for the finger larger
  bool accessibilityActivate() override;

 private:
  void runHandler();

  TapHandler handler_{};
  CGSize imageSize_{};
  Ref<UIView> background_{};
  Ref<UIVisualEffectView> blurView_{};
  Ref<UIImageView> imageView_{};
};

}
