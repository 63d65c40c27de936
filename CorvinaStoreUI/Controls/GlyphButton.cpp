/*
 * Stacks a blur, a coloured fill, a badge and a glyph in one button, and picks what shows from the
 * style, the active state, the badge and a custom overlay. Setters such as setActive store a value
 * and then call the update methods, of which updateBackground is the widest: it redoes visibility,
 * fill, glyph and masks. Frames and corners are left to layoutSubviews, except that a stack view
 * places the glyph when there is a title. updateWithFade wraps a change in two animations, with
 * completeFadeOut between them.
 */
#include "CorvinaStoreUI/Controls/GlyphButton.h"

#include <algorithm>
#include <numbers>
#include <utility>

#include "AppFamily/CorvinaUI/Colors.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Controls/Bars/VisualEffectContainer.h"
#include "CorvinaStoreUI/Controls/GlyphButtonMasks.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UILabel.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/Layout/NSLayoutConstraint.h"
#include "Platform/UIKit/Layout/UIStackView.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIViewAnimation.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

constexpr CGSize badgeGap{17, 17};
// The overhang is how far the badge sticks out past the right and the lower edge of the button.
constexpr CGFloat badgeOverhang[]{7, 2}, activeBlurInset = 2, fadedScale = 0.3, fadeDuration = 0.2;

// Resolves the colour anew for the traits at hand, so the shade follows a switch between light and
// dark: brighter by 0.1 in the dark, darker by 0.15 otherwise.
Ref<UIColor> underPointer(const Ref<UIColor>& color) {
  return UIColor::dynamic([color](const UITraitCollection& traits) {
    const bool isDark = traits.userInterfaceStyle == UIUserInterfaceStyle::dark;
    return addingBrightness(color->resolvedColor(traits), isDark ? 0.1 : -0.15);
  });
}

}

void GlyphButton::init(CGRect frame, Glyph glyph, Glyph::Color color, Style style, Layout layout,
                       AutolayoutMode autolayoutMode) {
  // Without constraints nothing would place the stack of glyph and title, as layoutSubviews leaves
  // the glyph alone once there is a stack.
  if (layout == Layout::glyphAndTitle && autolayoutMode == AutolayoutMode::noConstraints)
    fatalError("A glyph button with a title sizes itself");
  glyph_ = std::move(glyph);
  color_ = std::move(color);
  style_ = style;
  platterFillColor_ = UIColor::secondarySystemBackground();
  ButtonWithTouchInsets::init(frame);
  setAdjustsImageWhenHighlighted(false);

  blurView_ = make<UIVisualEffectView>(make<UIBlurEffect>(UIBlurEffectStyle::systemUltraThinMaterialDark));
  fillView_ = make<UIView>(CGRect{});
  badgeView_ = make<UIImageView>(CGRect{});
  glyphView_ = make<UIImageView>(CGRect{});
  // From back to front. They take no touches, so that these land on the button itself.
  for (const auto& view : {Ref<UIView>(blurView_), fillView_, Ref<UIView>(badgeView_), Ref<UIView>(glyphView_)}) {
    view->setUserInteractionEnabled(false);
    addSubview(view);
  }
  blurView_->setClipsToBounds(true);
  fillView_->setClipsToBounds(true);
  badgeView_->setHidden(true);
  // Comes after the loop, since it moves the glyph view into the stack, and before
  // constrainForBar, which looks for that stack.
  if (layout == Layout::glyphAndTitle) buildTitle();
  if (autolayoutMode == AutolayoutMode::navBar) constrainForBar();
  addInteraction(make<UIPointerInteraction>(weak(this)));
  updateBackground();
}

void GlyphButton::buildTitle() {
  titleView_ = make<UILabel>(CGRect{});
  titleView_->setFont(UIFont::systemFont(Glyph::HeaderButtons::headerButtonsPointSize, UIFontWeight::bold));
  titleView_->setTextColor(UIColor::tintColor());
  titleView_->setHidden(true);
  stack_ = make<UIStackView>(UIStackView::Axis::horizontal, UIStackView::Alignment::firstBaseline, 3);
  stack_->setLayoutMarginsRelativeArrangement(true);
  stack_->setDirectionalLayoutMargins({});
  stack_->setUserInteractionEnabled(false);
  // Takes the glyph view out of the button, where init had put it.
  addArrangedSubviews(*stack_, {glyphView_, titleView_});
  addSubview(stack_);
}

void GlyphButton::constrainForBar() {
  setTranslatesAutoresizingMaskIntoConstraints(false);
  std::vector<Ref<NSLayoutConstraint>> constraints{heightAnchor().constraintEqualToConstant(navBarSize.height)};
  if (!stack_) {
    constraints.push_back(widthAnchor().constraintEqualToConstant(navBarSize.width));
  } else {
    setContentCompressionResistancePriority(0, UIAxis::horizontal);  // yields first when the bar is short of room
    glyphView_->setContentHuggingPriority(1000, UIAxis::horizontal);
    stack_->setTranslatesAutoresizingMaskIntoConstraints(false);
    constraints.push_back(stack_->centerYAnchor().constraintEqualTo(centerYAnchor()));
    constraints.push_back(stack_->centerXAnchor().constraintEqualTo(centerXAnchor()));
    constraints.push_back(stack_->heightAnchor().constraintLessThanOrEqualTo(heightAnchor()));
    constraints.push_back(widthAnchor().constraintGreaterThanOrEqualToConstant(navBarSize.width));
    constraints.push_back(widthAnchor().constraintGreaterThanOrEqualTo(stack_->widthAnchor()));
    // Below required, so that it can give way to the least width: a stack of 20 leaves the button
    // at 28, one of 90 makes it 90 wide.
    constraints.push_back(withPriority(widthAnchor().constraintEqualTo(stack_->widthAnchor()), 750));
  }
  NSLayoutConstraint::activate(constraints);
}

// Content

void GlyphButton::setGlyph(Glyph glyph) {
  if (std::exchange(glyph_, glyph) == glyph) return;
  updateGlyphImage();
  // The active disc has the old glyph cut out of it, so a new image alone wouldn't do.
  updateMasks();
}
void GlyphButton::setColor(Glyph::Color color) {
  if (std::exchange(color_, color) != color) updateGlyphImage();
}

void GlyphButton::setCustomTitle(std::optional<std::string> title) {
  customTitle_ = std::move(title);
  // Without a label the title is just kept, for customTitle to return.
  if (!titleView_) return;
  const auto hasTitle = customTitle_ && !customTitle_->empty();
  // An empty title becomes no text at all; completeFadeOut goes by that when it decides whether to
  // show the label again.
  titleView_->setText(hasTitle ? customTitle_ : std::nullopt);
  titleView_->setHidden(!hasTitle);
  stack_->setDirectionalLayoutMargins(hasTitle ? NSDirectionalEdgeInsets{.leading = 5, .trailing = 10}
                                               : NSDirectionalEdgeInsets{});
}

void GlyphButton::setBadgeSymbolName(std::optional<std::string> name) {
  badgeSymbolName_ = std::move(name);
  badgeView_->setImage(
      badgeSymbolName_ ? Glyph{*badgeSymbolName_, isMac() ? 10.0 : 14.0, UIFontWeight::semibold}.image() : nullptr);
  // Goes by the name, not the image, as the gap in updateMasks does.
  badgeView_->setHidden(!badgeSymbolName_);
  updateBackground();
}

void GlyphButton::setActive(bool isActive) {
  isActive_ = isActive;
  updateBackground();
}

void GlyphButton::setCustomOverlay(Ref<UIView> overlay) {
  // The old overlay has to go before its reference is replaced. Passing null brings back the
  // glyph, through updateBackground.
  if (customOverlay_) customOverlay_->removeFromSuperview();
  customOverlay_ = std::move(overlay);
  updateBackground();
  if (customOverlay_) constrainFullSizeSubview(*this, customOverlay_);
}
void GlyphButton::setCustomOverlayHidesBackground(bool hides) {
  customOverlayHidesBackground_ = hides;
  updateBackground();
}

NSLayoutYAxisAnchor GlyphButton::firstGlyphBaselineAnchor() const { return glyphView_->firstBaselineAnchor(); }

// Platter

void GlyphButton::setBlurEffect(Ref<UIVisualEffect> effect) {
  // The qualified name reaches the function of the namespace, which the member of the same name
  // hides.
  CorvinaStoreUI::setBlurEffect(*blurView_, std::move(effect), false);
}
void GlyphButton::setStyle(Style style) {
  if (std::exchange(style_, style) != style) updateBackground();
}
void GlyphButton::setPlatterFillColor(Ref<UIColor> color) {
  platterFillColor_ = std::move(color);
  updateFillColor();
}
std::optional<std::string> GlyphButton::vevGroupName() const { return blurView_->groupName(); }
void GlyphButton::setVevGroupName(std::optional<std::string> name) { blurView_->setGroupName(std::move(name)); }

void GlyphButton::updateBackground() {
  const bool isCovered = customOverlay_ && customOverlayHidesBackground_;
  blurView_->setHidden(isCovered || style_ != Style::blurryBackground);
  // In the blurry style the fill is there for the active disc only, which lies over the blur.
  fillView_->setHidden(isCovered || style_ == Style::default_ || (style_ == Style::blurryBackground && !isActive_));
  updateFillColor();
  updateGlyphImage();
  updateMasks();
  setNeedsLayout();
}

void GlyphButton::updateFillColor() {
  // The shade is worked out from platterFillColor_, which stays untouched, so entering again and
  // again doesn't darken it further. An active button keeps its plain tint under the pointer.
  const bool isDarker = isUnderPointer_ && style_ == Style::filledBackground;
  fillView_->setBackgroundColor(isActive_  ? UIColor::tintColor()
                                : isDarker ? underPointer(platterFillColor_)
                                           : platterFillColor_);
}

void GlyphButton::updateMasks() {
  const auto mask = [](UIView& view, const Ref<CALayer>& mask) {
    if (mask) mask->setFrame(view.bounds());
    view.layer()->setMask(mask);
  };
  // Makes a new layer at each call, because one layer can't be the mask of two views. Null takes a
  // mask away.
  const auto gap = [&]() -> Ref<CALayer> { return badgeSymbolName_ ? make<BadgeMaskLayer>(badgeGap) : nullptr; };
  mask(*blurView_, gap());
  // Just one hole fits in a mask: with a badge the active disc gets the round gap and no glyph.
  mask(*fillView_, isActive_ && !badgeSymbolName_ ? make<GlyphMaskLayer>(glyph_.image()) : gap());
}

void GlyphButton::updateGlyphImage() {
  // While active, the glyph is the hole in the fill, and an image on top would fill it again.
  glyphView_->setImage(isActive_ || customOverlay_ ? nullptr : glyph_.image(color_));
  setNeedsLayout();
}

void GlyphButton::tintColorDidChange() {
  ButtonWithTouchInsets::tintColorDidChange();
  // The fill view is null until init has got past the base class.
  if (fillView_) updateFillColor();
}

void GlyphButton::layoutSubviews() {
  ButtonWithTouchInsets::layoutSubviews();
  const auto bounds = this->bounds();
  fillView_->setFrame(bounds);
  blurView_->setFrame(isActive_ ? bounds.insetBy(activeBlurInset, activeBlurInset) : bounds);
  for (const auto& platter : {Ref<UIView>(blurView_), fillView_}) {
    platter->layer()->setCornerRadius(std::min(bounds.width(), bounds.height()) / 2);
    // A mask doesn't follow the size of its layer by itself.
    if (const auto mask = platter->layer()->mask()) mask->setFrame(platter->bounds());
  }
  if (const auto badge = badgeView_->image()) {
    const auto [width, height] = badge->size();
    // A badge 14 points wide and high on a button of 28 starts at x 21 and y 16, and so ends 7 and
    // 2 points outside.
    badgeView_->setFrame(
        {bounds.width() - width + badgeOverhang[0], bounds.height() - height + badgeOverhang[1], width, height});
  }
  if (stack_) return;
  const auto size = glyphView_->sizeThatFits(bounds.size);
  glyphView_->setBounds({{}, size});  // it may be scaled just now, so no frame
  // The corner is rounded and the half size added after, since a rounded centre could still leave
  // the edges between pixels.
  glyphView_->setCenter({roundedToScaleOf((bounds.width() - size.width) / 2, *this) + size.width / 2,
                         roundedToScaleOf((bounds.height() - size.height) / 2, *this) + size.height / 2});
}

// Finger and pointer

void GlyphButton::setHighlighted(bool isHighlighted) {
  const bool wasHighlighted = this->isHighlighted();
  ButtonWithTouchInsets::setHighlighted(isHighlighted);
  // Alpha is touched on a real change only, so a repeated call doesn't overwrite one set
  // elsewhere.
  if (wasHighlighted != isHighlighted) setAlpha(isHighlighted ? 0.5 : 1);
}

std::optional<UIPointerStyle> GlyphButton::styleFor(UIPointerInteraction& interaction, const UIPointerRegion&) {
  const auto view = interaction.view();
  if (!view) return {};
  UIPointerStyle style{.preview = make<UITargetedPreview>(view)};
  if (style_ != Style::default_) {
    // For a button 28 points high this is 32 high with a radius of 16, a capsule 2 points outside
    // the platter.
    const auto around = view->frame().insetBy(-2, -2);
    style.shape = UIPointerShape{around, around.height() / 2};
  }
  return style;
}
void GlyphButton::willEnter(UIPointerInteraction&, const UIPointerRegion&) {
  isUnderPointer_ = true;
  updateFillColor();
}
void GlyphButton::willExit(UIPointerInteraction&, const UIPointerRegion&) {
  isUnderPointer_ = false;
  updateFillColor();
}

// Fading

void GlyphButton::updateWithFade(FadeUpdateStyle fadeOutStyle, Block change) {
  fadeUpdate_ = std::move(change);
  // A fade out is already running and will pick up the change just stored, in place of the one
  // before.
  if (std::exchange(isFadingOut_, true)) return;
  clipTitle(true);
  // Settles layout that is still pending, which would otherwise be animated along with the fade.
  layoutIfNeeded();
  auto transform = CGAffineTransform::scale(fadedScale, fadedScale);
  if (fadeOutStyle == FadeUpdateStyle::rotateAndScale)
    transform = CGAffineTransform::rotation(std::numbers::pi / 2).concatenating(transform);
  using Options = UIViewAnimationOptions;
  UIView::animate(
      fadeDuration, 0, Options::beginFromCurrentState | Options::curveEaseIn,
      [&] {
        showContent(0, transform);
        // Hiding it within the animation lets the stack, and the button with it, shrink smoothly.
        if (titleView_) titleView_->setHidden(true);
        layoutIfNeeded();
      },
      weakly(this, [](GlyphButton& self) { self.completeFadeOut(); }));
}

void GlyphButton::completeFadeOut() {
  // Cleared before the change runs, so that an updateWithFade from inside it starts a fade of its
  // own. Were it still set, that call would store its change and nothing would come to make it.
  isFadingOut_ = false;
  if (const auto change = std::exchange(fadeUpdate_, nullptr)) change();  // which may start the next fade
  // The change began another fade out, whose end will do the fading in.
  if (isFadingOut_) return;
  // Sets the start of the way back at once: small, clear and no longer rotated. The change may
  // have brought a new overlay or shown the title, so both are put into that state again.
  UIView::performWithoutAnimation([&] {
    showContent(0, CGAffineTransform::scale(fadedScale, fadedScale));
    if (titleView_) titleView_->setHidden(true);
    layoutIfNeeded();
  });
  using Options = UIViewAnimationOptions;
  UIView::animate(
      fadeDuration, 0, Options::beginFromCurrentState | Options::curveEaseOut,
      [&] {
        showContent(1, {});
        if (titleView_) titleView_->setHidden(!titleView_->text());
        layoutIfNeeded();
      },
      weakly(this, [](GlyphButton& self) {
        // Another fade out may have begun during this fading in, and it still needs the title
        // clipped.
        if (!self.isFadingOut_) self.clipTitle(false);
      }));
}

// While its width changes, it shows as much of its letters as there is room for, without dots.
void GlyphButton::clipTitle(bool clips) {
  if (!titleView_) return;
  titleView_->setClipsToBounds(clips);
  titleView_->setLineBreakMode(clips ? NSLineBreakMode::byClipping : NSLineBreakMode::byTruncatingTail);
}

void GlyphButton::showContent(CGFloat alpha, const CGAffineTransform& transform) {
  for (const auto& view : {Ref<UIView>(glyphView_), customOverlay_}) {
    if (!view) continue;
    view->setAlpha(alpha);
    view->setTransform(transform);
  }
  if (titleView_) titleView_->setAlpha(alpha);
}

}
