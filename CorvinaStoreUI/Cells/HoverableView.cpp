#include "CorvinaStoreUI/Cells/HoverableView.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Cells/CellWithBackground.h"
#include "CorvinaStoreUI/Controls/GestureRecognizerHandler.h"
#include "CorvinaStoreUI/Shelves/UnpreventableHoverGestureRecognizer.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaStoreUI {
namespace {

void apply(HoverableView& view, bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer) {
  if (view.isHovering() != isHovering) {
    view.setHovering(isHovering);
    if (auto* cell = dynamic_cast<CellWithBackground*>(&view)) cell->updateBackground();
  }
  view.updateMouseHover(isHovering, recognizer);
  view.didUpdateMouseHover(isHovering, animated, recognizer);
}

void change(HoverableView& view, bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer) {
  if (!animated || !view.animateHoverChanges()) return apply(view, isHovering, false, recognizer);
  using Options = UIViewAnimationOptions;
  constexpr auto options = Options::allowUserInteraction | Options::beginFromCurrentState |
                           Options::overrideInheritedDuration | Options::curveEaseIn;
  UIView::animate(0.12, 0, options, [&] { apply(view, isHovering, true, recognizer); });
}

Ref<UIHoverGestureRecognizer> hoverGestureRecognizer(const HoverableView& view) {
  for (const auto& recognizer : dynamic_cast<const UIView&>(view).gestureRecognizers())
    if (auto hover = as<UIHoverGestureRecognizer>(recognizer)) return hover;
  return nullptr;
}

}

void HoverableView::updateMouseHover(bool, UIHoverGestureRecognizer&) {}
void HoverableView::didUpdateMouseHover(bool, bool, UIHoverGestureRecognizer&) {}

void installHoverGestureRecognizer(HoverableView& view) {
  if (!Platform::current().supportsPointer) return;
  const auto hover = make<UnpreventableHoverGestureRecognizer>();
  addHandler(*hover, weakly(&view, [](HoverableView& view, UIGestureRecognizer& recognizer) {
    using State = UIGestureRecognizer::State;
    const bool isHovering = recognizer.state() == State::began || recognizer.state() == State::changed;
    change(view, isHovering, true, dynamic_cast<UIHoverGestureRecognizer&>(recognizer));
  }));
  dynamic_cast<UIView&>(view).addGestureRecognizer(hover);
}

void setHoverState(HoverableView& view, bool isHovering, bool animated) {
  if (isHovering == view.isHovering()) return;
  if (const auto hover = hoverGestureRecognizer(view)) change(view, isHovering, animated, *hover);
}

void updateHoverStateRecursively(UIView& view, bool animated) {
  if (auto* hoverable = dynamic_cast<HoverableView*>(&view); hoverable && hoverable->isHovering()) {
    const auto hover = hoverGestureRecognizer(*hoverable);
    if (hover && !view.bounds().contains(hover->location(&view))) change(*hoverable, false, animated, *hover);
  }
  for (const auto& subview : view.subviews()) updateHoverStateRecursively(*subview, animated);
}

}
