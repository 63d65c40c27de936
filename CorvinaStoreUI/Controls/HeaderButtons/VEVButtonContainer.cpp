/*
 * Wraps a dynamic type button in blur and vibrancy views and lets the container stand in for it as
 * an IntermediateButton. The spinner goes into the vibrancy view and not into the button, so the
 * button can be hidden whole while an action runs. init has to come first, because the other
 * methods rely on the button and the style that it stores. Changed traits update the button's
 * header layout, and every layout pass sets the corners again.
 */
#include "CorvinaStoreUI/Controls/HeaderButtons/VEVButtonContainer.h"

#include <utility>

#include "AppFamily/CorvinaUI/Layout.h"
#include "CorvinaStoreUI/Controls/HeaderButtons/HeaderButtonLayout.h"
#include "CorvinaStoreUI/Primitives/Geometry.h"
#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/UIVisualEffectView.h"

namespace CorvinaKit::CorvinaStoreUI {

void VEVButtonContainer::init(Style style) {
  // The parameter is moved from here, so everything below reads style_ instead.
  style_ = std::move(style);
  const auto button = make<DynamicTypeButton>(style_.fontUseCase);
  const auto blur = make<UIBlurEffect>(style_.blurStyle);
  // Vibrancy is made from the same blur effect that lies under it, since the two have to match.
  VisualEffectContainerView::init(
      button, makeBlurAndVibrancyViews(blur, make<UIVibrancyEffect>(blur, UIVibrancyEffectStyle::label)));
  setUsesLabelForBaseline(false);
  setInterfaceStyleBehavior(Inverted());
  setClipsToBounds(true);
  setHasFingerReach(true);
  button->setHasFingerReach(true);
  layOutHeaderButton(*button, style_.buttonInset);
  button->setTitleColor(UIColor::label(), UIControl::State::normal);
  button->setTintColor(UIColor::label());
  button->setImage(style_.glyph ? style_.glyph->image() : nullptr, UIControl::State::normal);
}

// A spinner inside the button would vanish with it in setContentHidden.
Ref<UIView> VEVButtonContainer::progressContainerView() { return vibrancyView()->contentView(); }

CGSize VEVButtonContainer::spinnerSize() { return style_.spinnerSize.value_or(IntermediateButton::spinnerSize()); }

void VEVButtonContainer::setContentHidden(bool isHidden) {
  content()->setHidden(isHidden);
  setAccessibilityElement(isHidden);  // speaks for its button meanwhile
  // Copied at each switch, so the container speaks the title that the button has at that moment.
  setAccessibilityLabel(content()->accessibilityLabel());
}

// Its platter ends at its edges, the reach of a finger doesn't.
Ref<UIView> VEVButtonContainer::hitTest(CGPoint point, UIEvent* event) {
  const auto hit = VisualEffectContainerView::hitTest(point, event);
  // A touch that hits the container beside the button counts for the button. While the button is
  // hidden the container keeps the touch, so a second tap doesn't start the action again.
  return hit.get() == this && !content()->isHidden() ? content() : hit;
}

void VEVButtonContainer::traitCollectionDidChange(const std::optional<UITraitCollection>& previous) {
  VisualEffectContainerView::traitCollectionDidChange(previous);
  updateHeaderButtonLayout(*content(), previous);
}

void VEVButtonContainer::layoutSubviews() {
  VisualEffectContainerView::layoutSubviews();
  // The radius depends on the height, hence the place in layout. Rounding down keeps it from
  // exceeding half the height: 45 points give 22.5 at two pixels per point, but 22 at one.
  setCornerRadius(style_.rounded ? roundedToScaleOf(bounds().height() / 2, *this, FloatingPointRoundingRule::down)
                  : isMac(traitCollection()) ? 4
                                             : 12);
}

}
