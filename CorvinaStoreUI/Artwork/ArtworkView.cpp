/*
 * Lays out one picture with its placeholder, shadow, border and gradient, all on the same
 * rectangle within a content view. Setters record what is wanted and ask for layout where places
 * change; layoutSubviews() then settles the corners and puts the parts where imageRect() says.
 * Artwork brings a look of its own through apply(), which first saves the owner's look for clear()
 * to give back. The picture comes separately, through setImage() or deliver(). A hover style sets
 * shadow and gradient and scales the content view.
 */
#include "CorvinaStoreUI/Artwork/ArtworkView.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Controls/GradientView.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "CorvinaStoreUI/Primitives/ShadowView.h"
#include "CorvinaStoreUI/Primitives/Theme.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIViewAnimation.h"
#include "Platform/UIKit/UIViewPropertyAnimator.h"

namespace CorvinaKit::CorvinaStoreUI {

Ref<UIColor> ArtworkView::artworkBorderColor() {
  // Made once and never deleted, so no destructor runs for it when the process ends.
  static const auto& color = *new auto(UIColor::dynamic(UIColor::white(0, 0.08), UIColor::white(1, 0.1)));
  return color;
}

Ref<ArtworkView> ArtworkView::makeBorderedThumbnail() {
  const auto thumbnail = make<ArtworkView>();
  thumbnail->setCornerRadius(Platform::preferred(5.0, 4.0));
  thumbnail->setBorderColor(artworkBorderColor());
  thumbnail->setBorderWidth(0.5);
  return thumbnail;
}

void ArtworkView::init(CGRect frame) {
  // Both views are made before the base is initialised, since its calls may come back to overrides
  // that use them, such as updateCornerAppearance() and borderContainerView().
  contentView_ = make<UIView>();
  imageView_ = make<UIImageView>();
  imageView_->setContentMode(ContentMode::scaleAspectFit);
  imageView_->setClipsToBounds(true);
  // An image size equal to the frame's is what lets setFrame() keep the two together.
  imageSize_ = frame.size;
  RoundedCornerView::init(frame);
  setClipsToBounds(false);  // the shadow lies outside
  addSubview(contentView_);
  contentView_->addSubview(imageView_);
  setBackgroundColor(Theme::secondaryBackgroundColor());
}

void ArtworkView::apply(const ArtworkModel& model, const ArtworkLoaderConfig& config) {
  // The new template is stored and compared with the old one in a single step. Applying the same
  // artwork again keeps its picture, so it doesn't flash.
  if (std::exchange(urlTemplate_, model.urlTemplate) != model.urlTemplate) setImage(nullptr);  // another's picture
  // Saved once, before the setters below overwrite it. A second apply() without clear() would
  // otherwise save the look of the previous artwork as the owner's.
  if (!ownersLook_)
    ownersLook_ = {style_,        contentMode(), imageView_->contentMode(), aspectRule_, placeholderColor_,
                   borderColor(), borderWidth()};
  setStyle(model.style);
  setContentMode(model.crop.preferredContentMode());
  const bool isWhole = model.crop == ArtworkCrop::boundingBox;
  setAspectRule(isWhole ? ArtworkAspectRule::aspectFit : ArtworkAspectRule::aspectFill);
  imageView_->setContentMode(isWhole ? ContentMode::scaleAspectFit : ContentMode::scaleAspectFill);
  setImageSize(config.size);
  setAccessibilityTitle(model.accessibilityTitle);
  // Artwork without a colour falls back to the owner's, not to that of the artwork before it.
  setBackgroundColor(model.backgroundColor ? model.backgroundColor : ownersLook_->placeholderColor);
}

void ArtworkView::clear() {
  setRequestIdentifier(std::nullopt);
  setImage(nullptr);
  setAccessibilityTitle(std::nullopt);
  urlTemplate_.clear();
  const auto look = std::exchange(ownersLook_, std::nullopt);
  // Without an apply() since the last clear() there is no look to give back, and what the owner
  // has set stays.
  if (!look) return;
  // The style goes first, because a change of style sets border colour and width itself and would
  // overwrite the owner's if they were restored earlier.
  setStyle(look->style);
  setBorderColor(look->borderColor);
  setBorderWidth(look->borderWidth);
  setContentMode(look->contentMode);
  imageView_->setContentMode(look->imageContentMode);
  setAspectRule(look->aspectRule);
  // With the frame's own size the picture follows the frame again, whatever size the artwork had
  // asked for.
  setImageSize(frame().size);
  setBackgroundColor(look->placeholderColor);
}

Ref<UIImage> ArtworkView::image() const { return imageView_->image(); }
void ArtworkView::setImage(Ref<UIImage> image) { setImage(std::move(image), false); }

void ArtworkView::setImage(Ref<UIImage> image, bool animated) {
  // Ends a fade that is still running, which would otherwise go on with the new picture.
  imageView_->layer()->removeAllAnimations();
  imageView_->setImage(image && renderingMode_ ? image->withRenderingMode(*renderingMode_) : std::move(image));
  invalidateIntrinsicContentSize();
  if (!animated) return;
  // Called within somebody's animation, the drop to 0 would be animated too, and the fade wouldn't
  // start from nothing.
  UIView::performWithoutAnimation([this] { imageView_->setAlpha(0); });
  const auto fade = make<UIViewPropertyAnimator>(0.15, UICubicTimingParameters());
  // The block holds the image view and not this, so the fade can finish even if the artwork view
  // goes away meanwhile.
  fade->addAnimations([view = imageView_] { view->setAlpha(1); });
  fade->startAnimation();
}

// The parameter hides the method of the same name, hence this->. Whether there is a picture
// already is found out before setImage() replaces it.
void ArtworkView::deliver(Ref<UIImage> image) { setImage(std::move(image), !this->image()); }

void ArtworkView::setImageSize(CGSize size) {
  imageSize_ = size;
  setNeedsLayout();
}
void ArtworkView::setAspectRule(ArtworkAspectRule rule) {
  aspectRule_ = rule;
  setNeedsLayout();
}

// The alignment is kept as the content mode, where imageRect() reads it. Leading and trailing
// become left or right by the direction at the time of the call: bottomLeading gives bottomRight
// from right to left. The plain left and right don't turn.
void ArtworkView::setAlignment(ArtworkAlignment alignment, ArtworkAspectRule aspectRule) {
  const auto mode = [&] {
    switch (alignment) {
      case ArtworkAlignment::bottomLeading:
        return isRightToLeft() ? ContentMode::bottomRight : ContentMode::bottomLeft;
      case ArtworkAlignment::bottomTrailing:
        return isRightToLeft() ? ContentMode::bottomLeft : ContentMode::bottomRight;
      case ArtworkAlignment::top:
        return ContentMode::top;
      case ArtworkAlignment::left:
        return ContentMode::left;
      case ArtworkAlignment::right:
        return ContentMode::right;
      default:
        return ContentMode::bottom;
    }
  };
  setContentMode(mode());
  setAspectRule(aspectRule);
}

CGRect ArtworkView::imageRect() const {
  const auto in = bounds();
  const auto size = fitting(imageSize_, in.size, contentMode(), aspectRule_);
  // Shares out the room that is left, which is negative for a picture larger than the view. An
  // image of 200 by 100 in 100 by 100, fitted at the bottom, measures 100 by 50 and lies at y = 1
  // * (100 - 50) = 50. Filling at the right, it keeps its size and lies at x = 1 * (100 - 200) =
  // -100.
  const auto place = [&](CGFloat x, CGFloat y) {  // 0: at the left or top, 1: at the right or bottom
    return CGRect({in.minX() + x * (in.width() - size.width), in.minY() + y * (in.height() - size.height)}, size);
  };
  switch (contentMode()) {
    case ContentMode::top:
      return place(0.5, 0);
    case ContentMode::bottom:
      return place(0.5, 1);
    case ContentMode::left:
      return place(0, 0.5);
    case ContentMode::right:
      return place(1, 0.5);
    case ContentMode::topLeft:
      return place(0, 0);
    case ContentMode::topRight:
      return place(1, 0);
    case ContentMode::bottomLeft:
      return place(0, 1);
    case ContentMode::bottomRight:
      return place(1, 1);
    // The scaling modes that apply() sets end up here, so such artwork is centred.
    default:
      return place(0.5, 0.5);
  }
}

void ArtworkView::setFrame(CGRect frame) {
  // Read before the base changes it. An image size that equals the old frame counts as following,
  // even if somebody set it on purpose; another one, such as 200 by 100 in a frame of 100 by 100,
  // survives the change.
  const auto old = this->frame().size;
  RoundedCornerView::setFrame(frame);
  if (imageSize_ == CGSize() || imageSize_ == old) setImageSize(frame.size);
}

void ArtworkView::layoutSubviews() {
  // The radius of a style is worked out from the size of the picture, so it has to be settled anew
  // when the bounds change.
  applyCorners();
  RoundedCornerView::layoutSubviews();
  const auto anchor = contentAnchorPoint_.value_or(CGPoint{0.5, 0.5});
  contentView_->setBounds({{}, bounds().size});  // it may be transformed, so it has no frame
  // The centre of a view is where its anchor point lies. With an anchor of {0.5, 1} in 100 by 100
  // it must be {50, 100} for the content to cover the bounds.
  contentView_->setCenter({anchor.x * bounds().width(), anchor.y * bounds().height()});
  const auto place = imageRect();
  for (const auto& view : std::initializer_list<Ref<UIView>>{imageView_, borderView(), shadowView_, gradientView_})
    if (view) view->setFrame(place);
}

CGSize ArtworkView::intrinsicContentSize() const { return imageView_->intrinsicContentSize(); }

void ArtworkView::setStyle(std::optional<ArtworkStyle> style) {
  // Setting the same style again leaves a border alone that was changed since.
  if (std::exchange(style_, style) == style) return;
  setBorderColor(style ? artworkBorderColor() : UIColor::clear());
  setBorderWidth(style ? roundedToScaleOf(0.5, traitCollection(), FloatingPointRoundingRule::up) : 0);
  applyCorners();
  setNeedsLayout();
}

// The wish is recorded even while a style decides. A radius of 30 gives way to 50 for a round
// picture of 100 by 100, and is back once the style is gone.
void ArtworkView::setCornerRadius(CGFloat radius, CornerStyle style) {
  ownersCorners_.radius = radius;
  ownersCorners_.style = style;
  applyCorners();
}
void ArtworkView::setRoundedCorners(std::uint32_t corners) {
  ownersCorners_.rounded = corners;
  applyCorners();
}

// Works out the corners that count from the owner's and the style. Styles replace radius and
// curve, but only iap also replaces the choice of which corners are rounded.
void ArtworkView::applyCorners() {
  auto corners = ownersCorners_;
  if (style_ == ArtworkStyle::iap) {  // a single large corner
    const auto size = imageRect().size;
    // The radius is that of an icon twice as large: a picture of 100 by 100 gets the corner of one
    // of 200 by 200.
    corners = {iconCornerRadius(ArtworkStyle::roundedRect, {2 * size.width, 2 * size.height}), CornerStyle::continuous,
               UIRectCorner::topRight};
  } else if (style_) {
    corners.radius = iconCornerRadius(*style_, imageRect().size);
    corners.style = style_ == ArtworkStyle::round ? CornerStyle::circular : CornerStyle::continuous;
  }
  // The base is called by name, since the overrides here would record the style's corners as the
  // owner's and call this method again without end. It is told only of differences, because this
  // runs on each layout.
  if (corners.rounded != roundedCorners()) RoundedCornerView::setRoundedCorners(corners.rounded);
  if (corners.radius != cornerRadius() || corners.style != cornerCurve())
    RoundedCornerView::setCornerRadius(corners.radius, corners.style);
}

// The view doesn't clip, for the sake of its shadow, so each part that fills the picture's place
// has to be rounded by itself.
void ArtworkView::updateCornerAppearance() {
  RoundedCornerView::updateCornerAppearance();
  roundLikeThis(*imageView_);
  if (shadowView_) roundLikeThis(*shadowView_);
  if (gradientView_) roundLikeThis(*gradientView_);
}

void ArtworkView::roundLikeThis(UIView& view) const {
  view.setCornerRadius(cornerRadius(), cornerCurve());
  view.layer()->setMaskedCorners(roundedCorners());
}

Ref<UIColor> ArtworkView::backgroundColor() const { return UIColor::clear(); }
// The colour goes to the view beneath the picture, which shares its place and corners. A fitted
// picture thus has no coloured bars beside it.
void ArtworkView::setBackgroundColor(Ref<UIColor> color) {
  placeholderColor_ = std::move(color);
  updateShadowView();
}

void ArtworkView::setShadow(std::optional<Shadow> shadow) {
  shadow_ = std::move(shadow);
  updateShadowView();
}

void ArtworkView::updateShadowView() {
  // One view carries both shadow and placeholder, so it goes only when neither is wanted.
  if (!shadow_ && !placeholderColor_) {
    if (shadowView_) std::exchange(shadowView_, nullptr)->removeFromSuperview();
    return;
  }
  if (!shadowView_) {
    shadowView_ = make<ShadowView>();
    // A view that is made late takes place and corners at once instead of waiting for the next
    // layout.
    shadowView_->setFrame(imageView_->frame());
    contentView_->insertSubviewBelow(shadowView_, *imageView_);
    roundLikeThis(*shadowView_);
  }
  shadowView_->setBackgroundColor(placeholderColor_);
  shadowView_->setShadow(shadow_);
}

void ArtworkView::setGradient(std::optional<Gradient> gradient) {
  gradient_ = std::move(gradient);
  updateGradientView();
}

void ArtworkView::updateGradientView() {
  if (!gradient_) return removeGradientView();
  if (gradientView_) return gradientView_->setGradient(gradient_);
  // Made at alpha 0 without animation and raised to 1 outside the block: within an animation the
  // gradient fades in, otherwise it is there at once.
  UIView::performWithoutAnimation([this] {
    gradientView_ = make<GradientView>();
    gradientView_->setFrame(imageView_->frame());
    gradientView_->setGradient(gradient_);
    gradientView_->setAlpha(0);
    roundLikeThis(*gradientView_);
    contentView_->addSubview(gradientView_);
  });
  gradientView_->setAlpha(1);
}

void ArtworkView::removeGradientView() {
  // The member is emptied first, so a gradient that is set during the fade gets a view of its own,
  // and the end of the fade removes just the old one.
  const auto old = std::exchange(gradientView_, nullptr);
  if (!old) return;
  const auto duration = UIView::inheritedAnimationDuration();
  if (!(duration > 0)) return old->removeFromSuperview();
  UIView::animate(
      duration, 0, UIViewAnimationOptions::beginFromCurrentState, [old] { old->setAlpha(0); },
      [old](bool) { old->removeFromSuperview(); });
}

void ArtworkView::setArtworkHoverStyle(std::optional<HoverStyle> style) {
  if (style == hoverStyle_) return;
  hoverStyle_ = std::move(style);
  applyHoverStyle();
}

void ArtworkView::applyHoverStyle() {
  const auto style = hoverStyle_.value_or(HoverStyle());
  const auto growth = style.growthAmount.value_or(0);
  // A style without growth leaves the anchor as it is, so content that grew upwards also shrinks
  // back towards its lower edge.
  if (style.growthAmount || style.growthDirection) {
    const bool growsUp = growth > 0 && style.growthDirection == HoverStyle::GrowthDirection::up;
    const CGPoint anchor{0.5, growsUp ? 1 : 0.5};
    if (anchor != contentAnchorPoint_) UIView::performWithoutAnimation([&] { setContentAnchorPoint(anchor); });
  }
  setShadow(style.shadow);
  setGradient(style.gradient);
  const auto height = bounds().height();
  // At a height of 100 a growth of 20 gives 1.2, for the width as well. Without a height there is
  // nothing to divide by, and the scale stays 1.
  const auto scale = height > 0 ? (height + growth) / height : 1;
  contentView_->setTransform(CGAffineTransform::scale(scale, scale));
}

void ArtworkView::setContentAnchorPoint(std::optional<CGPoint> point) {
  contentAnchorPoint_ = point;
  contentView_->layer()->setAnchorPoint(point.value_or(CGPoint{0.5, 0.5}));
  // Moving the anchor alone would shift the content, so the layout that sets the matching centre
  // is done at once.
  setNeedsLayout();
  layoutIfNeeded();
}

// For people who don't see it.

bool ArtworkView::isAccessibilityElement() const {
  return accessibilityTitle_ || RoundedCornerView::isAccessibilityElement();
}
std::optional<std::string> ArtworkView::accessibilityLabel() const {
  const auto label = RoundedCornerView::accessibilityLabel();
  return label ? label : accessibilityTitle_;
}
std::uint32_t ArtworkView::accessibilityTraits() const {
  return RoundedCornerView::accessibilityTraits() | UIAccessibilityTraits::image;
}

}
