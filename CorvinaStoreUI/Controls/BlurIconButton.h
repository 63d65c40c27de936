/*
 * Declares a view that acts as a button without being a UIButton: it recognizes taps, follows the
 * pointer and tests touches itself.
 */
#pragma once

#include <optional>

#include "CorvinaStoreUI/Controls/ButtonWithHandler.h"
#include "CorvinaStoreUI/Primitives/HoverableView.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class UIImageView;
class UIVisualEffectView;

namespace CorvinaStoreUI {

// A white icon on a blurred disc, for buttons over artwork. Layout margins enlarge what can be touched, not the disc.
class BlurIconButton : public UIView, public ButtonWithHandler, public ButtonWithImage, public HoverableView {
 public:
  void init(Ref<UIImage> image, std::optional<CGSize> imageSize = {});  // else the image's own size
  ButtonHandler handler() const override { return handler_; }
  void setHandler(ButtonHandler handler) override { handler_ = std::move(handler); }
  Ref<UIImage> image() const override { return image_; }
  // Leaves imageSize as it is, so a new image takes the area of the former one.
  void setImage(Ref<UIImage> image) override;
  CGSize imageSize() const { return imageSize_; }
  void setImageSize(CGSize size) { imageSize_ = size; }
  void setHovering(bool isHovering) override;
  bool animateHoverChanges() const override { return false; }

  void layoutMarginsDidChange() override;
  void layoutSubviews() override;
  // The image size plus the margins, but never more than the size offered.
  CGSize sizeThatFits(CGSize size) const override;
  // Compares with the frame from the last layout, so new margins count once layout has run.
  bool pointInside(CGPoint point, UIEvent* event) const override;
  bool accessibilityActivate() override;

 private:
  // May be empty; activation then does nothing and still returns true.
  ButtonHandler handler_{};
  Ref<UIImage> image_{};
  CGSize imageSize_{};
  // The disc itself, parent of the blur and the icon.
  Ref<UIView> background_{};
  Ref<UIVisualEffectView> blurView_{};
  Ref<UIImageView> imageView_{};
};

}

}
