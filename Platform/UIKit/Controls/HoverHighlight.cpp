/*
 * Shows a soft field behind whatever the pointer is over. follow() climbs from the view under the
 * pointer to the nearest one that has a field, which comes from its hover style, its pointer
 * interaction or the look of a button, in that order. A single layer is the current field: it is
 * adjusted while the view stays the same, and fades out when the view changes as a new one fades
 * in.
 */
#include "Platform/UIKit/Controls/HoverHighlight.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UIPointerInteraction.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

namespace {
constexpr CGFloat roomAroundButtons = 5, leastRadius = 6, fieldLevel = -1;  // behind the view's content
constexpr double fieldFadeDuration = 0.15;

// The frame is in the coordinates of the view that gets the layer. The radius may be too large for
// it, as follow() limits it.
struct HoverField {
  CGRect frame{};
  CGFloat radius = leastRadius;
};

// The insets are negated, so positive ones make the field larger than the view.
std::optional<HoverField> fieldOfStyle(const UIView& view) {
  const auto style = view.hoverStyle();
  if (!style) return {};
  const auto [top, left, bottom, right] = style->shape.insets;
  const auto frame = view.bounds().inset({-top, -left, -bottom, -right});
  if (style->shape.kind == UIShape::Kind::capsule) return HoverField{frame, frame.height()};
  return HoverField{frame, std::max(style->shape.cornerRadius, leastRadius)};
}

std::optional<HoverField> fieldOfInteraction(const UIView& view) {
  const auto interaction = UIPointerInteraction::styledIn(view);
  if (interaction) interaction->updateStyle();  // the view may have another size
  const auto style = interaction ? interaction->currentStyle() : std::nullopt;
  const auto shown = style && style->preview ? style->preview->view() : nullptr;
  if (!shown) return {};
  // Without a shape the field is the previewed view with some room around it. A given shape is in
  // the coordinates of that view's superview and has to be converted from there.
  if (!style->shape)
    return HoverField{shown->convertTo(shown->bounds().insetBy(-roomAroundButtons, -roomAroundButtons), &view)};
  const auto around = shown->superview();
  return HoverField{around ? around->convertTo(style->shape->rect, &view) : style->shape->rect,
                    style->shape->cornerRadius};
}

// On its own plate if it has one, else around what it shows.
std::optional<HoverField> fieldOfButton(const UIButton& button) {
  const auto look = button.configuration();
  if (look && (look->baseBackgroundColor || look->background.backgroundColor)) {
    const bool isCapsule = look->cornerStyle == UIButtonConfiguration::CornerStyle::capsule;
    return HoverField{button.bounds(), isCapsule ? button.bounds().height() : look->background.cornerRadius};
  }
  if (button.backgroundColor()) return HoverField{button.bounds(), button.cornerRadius()};
  CGRect content;
  // The first part is taken as it is, since joining it with the empty rectangle could stretch the
  // field to the origin. A single title at {40, 10} of 60 by 20 gives a field at {35, 5} of 70 by
  // 30.
  for (const auto& part : button.subviews())
    if (!part->isHidden() && !part->frame().isEmpty())
      content = content.isEmpty() ? part->frame() : content.united(part->frame());
  if (content.isEmpty()) return {};
  return HoverField{content.insetBy(-roomAroundButtons, -roomAroundButtons)};
}

// Some buttons show by themselves that the pointer is there.
Ref<UIButton> buttonThatAsks(const Ref<UIView>& view) {
  const auto button = as<UIButton>(view);
  const auto watches = [](auto& recognizer) { return as<UIHoverGestureRecognizer>(recognizer) != nullptr; };
  return button && button->isPointerInteractionEnabled() && std::ranges::none_of(button->gestureRecognizers(), watches)
             ? button
             : nullptr;
}

// A control may leave its look to a button inside that takes no touches.
std::optional<HoverField> fieldOfButtonIn(const Ref<UIView>& view) {
  auto button = buttonThatAsks(view);
  if (!button && as<UIControl>(view))
    for (const auto& inside : view->subviews())
      if (!button && !inside->isHidden() && !inside->isUserInteractionEnabled()) button = buttonThatAsks(inside);
  auto field = button ? fieldOfButton(*button) : std::nullopt;
  // The field was measured in the inner button, but the layer goes into the control.
  if (field) field->frame = button->convertTo(field->frame, view.get());
  return field;
}

// A disabled control has no field, so follow() goes on to its superview.
std::optional<HoverField> fieldOf(const Ref<UIView>& view) {
  if (const auto control = as<UIControl>(view); control && !control->isEnabled()) return {};
  if (const auto field = fieldOfStyle(*view)) return field;
  if (const auto field = fieldOfInteraction(*view)) return field;
  return fieldOfButtonIn(view);
}
}

void HoverHighlight::follow(Ref<UIView> underPointer) {
  std::optional<HoverField> field;
  auto view = std::move(underPointer);
  if (view && view->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::phone) view = nullptr;
  while (view && !(field = fieldOf(view))) view = view->superview();

  // The second test matters when the old view is gone: both sides are then null and equal, yet its
  // field still has to be let go.
  if (view != view_.lock() || !view) {
    // Taken out first so that field_ is free for the next view at once. The closure holds the old
    // layer until it has faded and can be removed.
    if (const auto old = std::exchange(field_, nullptr))
      UIView::animate(
          fieldFadeDuration, [&] { old->setOpacity(0); }, [old](bool) { old->removeFromSuperlayer(); });
    view_ = view;
  }
  if (!view) return;
  const bool isNew = !field_;
  if (isNew) {
    field_ = make<CALayer>();
    field_->setZPosition(fieldLevel);
    field_->setBackgroundColor(UIColor::tertiarySystemFill());
    field_->setOpacity(0);
    view->layer()->addSublayer(field_);
  }
  // Set on every call, as the view may have changed its size, and outside the animation, so that a
  // new field fades in at its place.
  field_->setFrame(field->frame);
  // At most half the shorter side: a capsule of 120 by 40 comes with a radius of 40 and gets 20.
  field_->setCornerRadius(std::min(field->radius, std::min(field->frame.width(), field->frame.height()) / 2));
  if (isNew) UIView::animate(fieldFadeDuration, [&] { field_->setOpacity(1); });
}

}
