/*
 * Shows a visual effect behind a content view. The view hands the steps of its effect to its
 * layer, which photographs what has been painted behind it, changes saturation and blur, and keeps
 * the result until the picture behind or the steps change. Tints are laid on at each draw.
 * willPaint() has to run before draw(), since it sets the visible area and the result that draw()
 * uses. The content view is kept at the size of the whole view and takes its opacity from the
 * effect.
 */
#include "Platform/UIKit/UIVisualEffectView.h"

#include <algorithm>
#include <vector>

#include "Platform/Graphics/CGContext.h"
#include "Platform/Graphics/CGImage.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/Graphics/UIImage.h"
#include "Platform/UIKit/Layout/NSLayoutAnchor.h"
#include "Platform/UIKit/UIImageView.h"
#include "Platform/UIKit/UIScreen.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIWindow.h"

namespace CorvinaKit {

namespace {

// Takes the picture behind the view before the view paints anything.
class EffectLayer : public CALayer {
 public:
  void setSteps(std::vector<UIVisualEffect::Step> steps) {
    change(steps_, std::move(steps));
    // The kept result was made with the old steps. If it stayed, willPaint() would find the same
    // picture behind and go on using it.
    behind_ = result_ = nullptr;
  }

  // Steps that merely tint need no picture; draw() then fills the bounds with their colours.
  bool showsWhatLiesBehind() const override {
    return std::ranges::any_of(
        steps_, [](const UIVisualEffect::Step& step) { return step.blurRadius > 0 || step.saturation != 1; });
  }

  void willPaint(CGContext& context) override {
    visible_ = bounds().intersection(context.clipBounds());
    if (!showsWhatLiesBehind() || visible_.isEmpty()) {
      behind_ = result_ = nullptr;
      return;
    }
    // Blurred pictures hold no detail, so they are made small and enlarged.
    CGFloat strongest = 0;
    for (auto& step : steps_) strongest = std::max(strongest, step.blurRadius);
    constexpr CGFloat mostPixels = 2, sharpestBlur = 3;
    // A radius of 30 gives 3 / 30 = 0.1, so an area 300 wide is taken 30 pixels wide and blurred
    // by 30 * 0.1 = 3 pixels. A radius of 1 would allow 3, but is held at 2, which also serves for
    // saturation without blur.
    auto scale = strongest > 0 ? std::min(mostPixels, sharpestBlur / strongest) : mostPixels;
    auto behind = context.snapshot(visible_, scale);
    // Comparing pixels costs far less than blurring them again. The result still fits, even if the
    // visible area has moved, because it is drawn into the new one.
    if (behind_ && behind_->width() == behind->width() && std::ranges::equal(behind_->pixels(), behind->pixels()))
      return;
    behind_ = result_ = behind;
    // The steps build on each other in order, and within a step saturation comes before blur.
    for (auto& step : steps_) {
      if (step.saturation != 1) result_ = result_->saturated(step.saturation);
      if (step.blurRadius > 0) result_ = result_->blurred(step.blurRadius * scale);
    }
  }

  void draw(CGContext& context) override {
    if (result_) {
      tintedResult()->draw(visible_);
    } else {
      fillWithTints(context, bounds());
    }
    CALayer::draw(context);
  }

 private:
  // Works in the small picture's own pixels at scale 1. The new context is current until the end
  // of the function, as UIImage draws into the current one. The tints go onto this copy, so the
  // kept result stays untinted and can be used again when a dynamic colour changes.
  Ref<UIImage> tintedResult() const {  // before it is enlarged: then there are few pixels to colour
    const CGRect pixels(0, 0, result_->width(), result_->height());
    const auto context = make<CGContext>(pixels.size, 1);
    CurrentContext current(*context);
    make<UIImage>(result_, 1)->draw(pixels);
    fillWithTints(*context, pixels);
    return make<UIImage>(context->image(), 1);
  }
  void fillWithTints(CGContext& context, const CGRect& rect) const {
    for (auto& step : steps_) {
      if (!step.tint) continue;
      auto color = step.tint->cgColor();
      // The two alphas multiply: a colour at 0.5 in a step at 0.8 covers with 0.4.
      color.alpha *= step.alpha;
      context.setFillColor(color);
      context.fill(rect);
    }
  }

  std::vector<UIVisualEffect::Step> steps_{};
  Ref<CGImage> behind_{}, result_{};  // kept while what lies behind stays the same
  CGRect visible_{};
};

}

void UIVisualEffectView::init(CGRect frame) {
  UIView::init(frame);
  contentView_ = make<UIView>();
  // Otherwise constraints made from its frame would compete with the four below.
  contentView_->setTranslatesAutoresizingMaskIntoConstraints(false);
  addSubview(contentView_);
  NSLayoutConstraint::activate({contentView_->topAnchor().constraintEqualTo(topAnchor()),
                                contentView_->leadingAnchor().constraintEqualTo(leadingAnchor()),
                                contentView_->trailingAnchor().constraintEqualTo(trailingAnchor()),
                                contentView_->bottomAnchor().constraintEqualTo(bottomAnchor())});
  // Gives the content view its size at once, without waiting for a layout pass.
  sizeContentView();
}

void UIVisualEffectView::init(Ref<UIVisualEffect> effect) {
  // Has to come first: setEffect() needs the content view.
  init(CGRect());
  setEffect(std::move(effect));
}

Ref<CALayer> UIVisualEffectView::makeLayer() { return make<EffectLayer>(); }

void UIVisualEffectView::setFrame(CGRect frame) {
  UIView::setFrame(frame);
  sizeContentView();
}
void UIVisualEffectView::setBounds(CGRect bounds) {
  UIView::setBounds(bounds);
  sizeContentView();
}
void UIVisualEffectView::sizeContentView() {
  // The content view may not exist yet if the frame is set while UIView::init() runs.
  if (contentView_) contentView_->setFrame(bounds());
}

Ref<UIVisualEffect> UIVisualEffectView::effect() const { return effect_; }
// For an animated change the picture of the old look must be taken before the layer gets its new
// steps. A null effect clears the steps and makes the content fully opaque.
void UIVisualEffectView::setEffect(Ref<UIVisualEffect> effect) {
  // An effect is made of what lies behind, so its old look is cut out of the window.
  if (auto behind = window(); behind && effect != effect_ && inheritedAnimationDuration() > 0)
    layer()->fadeWhileAnimating(behind->layer()->picture(convertTo(bounds(), nullptr), UIScreen::main()->scale()));
  effect_ = std::move(effect);
  if (auto changed = as<EffectLayer>(layer()))
    changed->setSteps(effect_ ? effect_->steps() : std::vector<UIVisualEffect::Step>());
  contentView_->setAlpha(effect_ ? effect_->contentOpacity() : 1);
}

std::optional<std::string> UIVisualEffectView::groupName() const { return groupName_; }
void UIVisualEffectView::setGroupName(std::optional<std::string> name) { groupName_ = std::move(name); }
Ref<UIView> UIVisualEffectView::contentView() const { return contentView_; }

// An image view takes the colour as its tint, which can colour the image itself; other views take
// it as their background. The normal filter is passed on as none.
void applyLook(UIView& view, Ref<UIColor> color, CGFloat opacity, CAFilter filter) {
  if (dynamic_cast<UIImageView*>(&view)) {
    view.setTintColor(std::move(color));
  } else {
    view.setBackgroundColor(std::move(color));
  }
  view.setAlpha(opacity);
  view.layer()->setCompositingFilter(filter == CAFilter::normal ? std::nullopt : std::optional(filter));
}

}
