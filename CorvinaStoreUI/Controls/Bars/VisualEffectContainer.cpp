/*
 * Nests a content view in a vibrancy view and that in a blur view, and derives the size and style
 * of the whole. The content is constrained to the container's layout margins, which therefore also
 * count in the intrinsic size. The light or dark choice goes onto the blur view as an override,
 * reaches the content from there, and is worked out again when the container's traits or window
 * change.
 */
#include "CorvinaStoreUI/Controls/Bars/VisualEffectContainer.h"

#include "AppFamily/CorvinaUI/Layout.h"
#include "Platform/UIKit/UIVisualEffect.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

BlurAndVibrancyViews makeBlurAndVibrancyViews(Ref<UIVisualEffect> blurEffect, Ref<UIVisualEffect> vibrancyEffect) {
  BlurAndVibrancyViews views{make<UIVisualEffectView>(std::move(blurEffect)),
                             make<UIVisualEffectView>(std::move(vibrancyEffect))};
  constrainFullSizeSubview(*views.blur->contentView(), views.vibrancy);
  return views;
}

void setBlurEffect(UIVisualEffectView& of, Ref<UIVisualEffect> effect, bool animated) {
  const auto old = of.effect();
  // An equal effect is left in place, which spares an animation without a visible change. Two
  // nulls are caught by the first comparison.
  if (old == effect || (old && effect && old->isEqual(*effect))) return;
  if (!animated) return of.setEffect(std::move(effect));
  UIView::animate(0.15, [&] { of.setEffect(std::move(effect)); });
}

void VisualEffectContainerBase::init(Ref<UIView> content, BlurAndVibrancyViews views) {
  // Both members are stored before anything else, as the sizing and styling methods dereference
  // them without a check.
  content_ = std::move(content);
  views_ = std::move(views);
  UIView::init();
  // Starting from zero, the margins are just what a caller sets; the safe area must not add to
  // them.
  setLayoutMargins({});
  setInsetsLayoutMarginsFromSafeArea(false);
  constrainFullSizeSubview(*this, views_.blur);
  addConstrainedSubviews(*views_.vibrancy->contentView(), {content_});
  NSLayoutConstraint::activate(layoutMarginsSubviewConstraints(*this, content_, {}, UIRectEdge::all));
}

void VisualEffectContainerBase::setInterfaceStyleBehavior(InterfaceStyleBehavior behavior) {
  interfaceStyleBehavior_ = behavior;
  applyInterfaceStyleBehavior();
}

void VisualEffectContainerBase::applyInterfaceStyleBehavior() {
  // The override is set on the blur view and not on the container, because Inverted reads the
  // container's own traits. Set on the container, it would feed back into that reading and flip at
  // each call. In dark surroundings the container stays dark and its content turns light.
  views_.blur->setOverrideUserInterfaceStyle(match(
      interfaceStyleBehavior_, [](UIUserInterfaceStyle style) { return style; },
      [&](Inverted) {
        return traitCollection().userInterfaceStyle == UIUserInterfaceStyle::dark ? UIUserInterfaceStyle::light
                                                                                  : UIUserInterfaceStyle::dark;
      }));
}

void VisualEffectContainerBase::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  UIView::traitCollectionDidChange(previous);
  applyInterfaceStyleBehavior();
}
void VisualEffectContainerBase::didMoveToWindow() {
  UIView::didMoveToWindow();
  applyInterfaceStyleBehavior();
}

CGSize VisualEffectContainerBase::intrinsicContentSize() const {
  const auto size = content_->intrinsicContentSize();
  const auto margins = layoutMargins();
  // A negative length means that there is no intrinsic size and must stay so: -1 with margins of 8
  // and 8 would otherwise turn into a length of 15.
  const auto with = [](CGFloat length, CGFloat both) { return length < 0 ? noIntrinsicMetric : length + both; };
  return {with(size.width, margins.left + margins.right), with(size.height, margins.top + margins.bottom)};
}
void VisualEffectContainerBase::subviewDidInvalidateIntrinsicContentSize(UIView& subview) {
  UIView::subviewDidInvalidateIntrinsicContentSize(subview);
  // The container's size is derived from the content alone, so other subviews don't matter here.
  if (&subview == content_.get()) invalidateIntrinsicContentSize();
}

Ref<UIView> VisualEffectContainerBase::viewForFirstBaselineLayout() {
  return usesLabelForBaseline_ ? content_ : UIView::viewForFirstBaselineLayout();
}
Ref<UIView> VisualEffectContainerBase::viewForLastBaselineLayout() {
  return usesLabelForBaseline_ ? content_ : UIView::viewForLastBaselineLayout();
}

}
