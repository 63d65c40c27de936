#include "Platform/UIKit/Controls/HoverHighlight.h"

#include <algorithm>
#include <optional>
#include <utility>

#include "Platform/Graphics/UIColor.h"
#include "Platform/UIKit/Controls/UIButton.h"
#include "Platform/UIKit/Controls/UIPointerInteraction.h"
#include "Platform/UIKit/Layers/CALayer.h"
#include "Platform/UIKit/UIView.h"

namespace {
constexpr CGFloat roomAroundButtons = 5, leastRadius = 6, fieldLevel = -1;  // behind the view's content
constexpr double fieldFadeDuration = 0.15;

struct Field {
  CGRect frame{};
  CGFloat radius = leastRadius;
};

std::optional<Field> fieldOfStyle(const UIView& view) {
  const auto style = view.hoverStyle();
  if (!style) return {};
  const auto [top, left, bottom, right] = style->shape.insets;
  const auto frame = view.bounds().inset({-top, -left, -bottom, -right});
  if (style->shape.kind == UIShape::Kind::capsule) return Field{frame, frame.height()};
  return Field{frame, std::max(style->shape.cornerRadius, leastRadius)};
}

std::optional<Field> fieldOfInteraction(const UIView& view) {
  const auto interaction = UIPointerInteraction::styledIn(view);
  const auto style = interaction ? interaction->currentStyle() : std::nullopt;
  const auto shown = style && style->preview ? style->preview->view() : nullptr;
  if (!shown) return {};
  if (!style->shape)
    return Field{shown->convertTo(shown->bounds().insetBy(-roomAroundButtons, -roomAroundButtons), &view)};
  const auto around = shown->superview();
  return Field{around ? around->convertTo(style->shape->rect, &view) : style->shape->rect, style->shape->cornerRadius};
}

// A control may leave its look to a button inside that takes no touches.
std::optional<Field> fieldOfButton(const Ref<UIView>& view) {
  const auto asks = [](const Ref<UIView>& each) {
    const auto button = as<UIButton>(each);
    return button && button->isPointerInteractionEnabled();
  };
  auto button = asks(view) ? view : nullptr;
  for (const auto& inside : view->subviews())
    if (!button && !inside->isUserInteractionEnabled() && asks(inside)) button = inside;
  if (!button) return {};
  return Field{button->convertTo(button->bounds(), view.get()).insetBy(-roomAroundButtons, -roomAroundButtons)};
}

std::optional<Field> fieldOf(const Ref<UIView>& view) {
  if (const auto control = as<UIControl>(view); control && !control->isEnabled()) return {};
  if (const auto field = fieldOfStyle(*view)) return field;
  if (const auto field = fieldOfInteraction(*view)) return field;
  return fieldOfButton(view);
}
}

void HoverHighlight::follow(Ref<UIView> underPointer) {
  std::optional<Field> field;
  auto view = std::move(underPointer);
  if (view && view->traitCollection().userInterfaceIdiom == UIUserInterfaceIdiom::phone) view = nullptr;
  while (view && !(field = fieldOf(view))) view = view->superview();

  if (view != view_.lock() || !view) {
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
  field_->setFrame(field->frame);
  field_->setCornerRadius(std::min(field->radius, std::min(field->frame.width(), field->frame.height()) / 2));
  if (isNew) UIView::animate(fieldFadeDuration, [&] { field_->setOpacity(1); });
}
