// Shows one piece of artwork: the picture at its place within the view, with corners, a hairline, a placeholder colour
// behind it, a shadow, and a look of its own under the pointer. Others bring the picture.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/MercatorKit/Artwork/ArtworkLoader.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Controls/HoverStyle.h"
#include "CorvinaStoreUI/Primitives/RoundedCornerView.h"
#include "Platform/Foundation/UUID.h"
#include "Platform/Graphics/UIImage.h"

namespace CorvinaKit {

class UIImageView;

namespace CorvinaStoreUI {

class GradientView;
class ShadowView;

enum class ArtworkAlignment { bottom, bottomLeading, bottomTrailing, top, left, right };

class ArtworkView : public RoundedCornerView, public ImageViewProtocol {
 public:
  static Ref<UIColor> artworkBorderColor();  // the hairline around every style
  static Ref<ArtworkView> makeBorderedThumbnail();

  using RoundedCornerView::init;
  void init(CGRect frame) override;
  const Ref<UIImageView>& imageView() const { return imageView_; }
  void apply(const ArtworkModel& model, const ArtworkLoaderConfig& config);  // all but the picture
  void clear();  // as its owner made it: without a picture, and without the look of its artwork

  Ref<UIImage> image() const override;
  void setImage(Ref<UIImage> image) override;  // at once
  void setImage(Ref<UIImage> image, bool animated);
  void deliver(Ref<UIImage> image) override;  // fades in unless it replaces another
  std::optional<UUID> requestIdentifier() const override { return requestIdentifier_; }
  void setRequestIdentifier(std::optional<UUID> identifier) override { requestIdentifier_ = identifier; }
  std::optional<UIImageRenderingMode> renderingMode() const { return renderingMode_; }
  void setRenderingMode(std::optional<UIImageRenderingMode> mode) { renderingMode_ = mode; }  // of the next pictures

  // Where the picture lies. The view's content mode counts, too.
  CGSize imageSize() const { return imageSize_; }  // what is fitted in; follows the frame until somebody else sets it
  void setImageSize(CGSize size);
  ArtworkAspectRule aspectRule() const { return aspectRule_; }
  void setAspectRule(ArtworkAspectRule rule);
  void setAlignment(ArtworkAlignment alignment, ArtworkAspectRule aspectRule);

  // Its look. Without a style the owner says what the corners are like.
  std::optional<ArtworkStyle> style() const { return style_; }
  void setStyle(std::optional<ArtworkStyle> style);
  Ref<UIColor> backgroundColor() const override;  // clear; what is set is the placeholder's colour
  void setBackgroundColor(Ref<UIColor> color) override;
  Ref<UIColor> placeholderColor() const { return placeholderColor_; }
  const std::optional<Shadow>& shadow() const { return shadow_; }
  void setShadow(std::optional<Shadow> shadow);
  void updateShadowView();
  const std::optional<Gradient>& gradient() const { return gradient_; }
  void setGradient(std::optional<Gradient> gradient);  // over the picture; fades within an animation
  void updateGradientView();
  const std::optional<HoverStyle>& artworkHoverStyle() const { return hoverStyle_; }
  void setArtworkHoverStyle(std::optional<HoverStyle> style);  // brings its own shadow and gradient, or none
  std::optional<CGPoint> contentAnchorPoint() const { return contentAnchorPoint_; }  // none: the centre
  void setContentAnchorPoint(std::optional<CGPoint> point);
  std::optional<std::string> accessibilityTitle() const { return accessibilityTitle_; }
  void setAccessibilityTitle(std::optional<std::string> title) { accessibilityTitle_ = std::move(title); }
  bool isAccessibilityElement() const override;  // with a title
  std::optional<std::string> accessibilityLabel() const override;  // the title, unless told otherwise
  std::uint32_t accessibilityTraits() const override;

  void setCornerRadius(CGFloat radius, CornerStyle style = CornerStyle::circular) override;
  void setRoundedCorners(std::uint32_t corners) override;
  Ref<UIView> borderContainerView() override { return contentView_; }
  void setFrame(CGRect frame) override;
  void layoutSubviews() override;
  CGSize intrinsicContentSize() const override;
  bool accessibilityIgnoresInvertColors() const override { return true; }
  void setAccessibilityIgnoresInvertColors(bool) override {}

 protected:
  void updateCornerAppearance() override;

 private:
  struct Corners {
    CGFloat radius = 0;
    CornerStyle style = CornerStyle::circular;
    std::uint32_t rounded = UIRectCorner::allCorners;
  };
  struct Look {  // what artwork brings with it
    std::optional<ArtworkStyle> style{};
    ContentMode contentMode{}, imageContentMode{};
    ArtworkAspectRule aspectRule{};
    Ref<UIColor> placeholderColor{}, borderColor{};
    CGFloat borderWidth = 0;
  };
  CGRect imageRect() const;
  void applyCorners();
  void roundLikeThis(UIView& view) const;
  void removeGradientView();
  void applyHoverStyle();

  Ref<UIView> contentView_{};  // carries the growth under the pointer
  Ref<UIImageView> imageView_{};
  Ref<ShadowView> shadowView_{};
  Ref<GradientView> gradientView_{};
  CGSize imageSize_{};
  ArtworkAspectRule aspectRule_ = ArtworkAspectRule::aspectFill;
  std::optional<ArtworkStyle> style_{};
  Corners ownersCorners_{};  // which show without a style
  std::optional<HoverStyle> hoverStyle_{};
  std::optional<CGPoint> contentAnchorPoint_{};
  std::optional<Shadow> shadow_{};
  std::optional<Gradient> gradient_{};
  Ref<UIColor> placeholderColor_{};
  std::optional<UIImageRenderingMode> renderingMode_{};
  std::optional<UUID> requestIdentifier_{};
  std::string urlTemplate_{};  // of the artwork that was applied last
  std::optional<Look> ownersLook_{};  // which shows without artwork
  std::optional<std::string> accessibilityTitle_{};
};

}

}
