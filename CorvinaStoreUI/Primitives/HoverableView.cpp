/*
 * Keeps a view's hover state in step with the pointer. Recogniser events, setHovering and the
 * recursive update all pass through change, which decides on animation and calls applyHoverState.
 * That stores the state and then tells the view. A recogniser is passed along all the way, so
 * without one no state is applied.
 */
#include "CorvinaStoreUI/Primitives/HoverableView.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Primitives/GestureRecognizerHandler.h"
#include "CorvinaStoreUI/Primitives/UnpreventableHoverGestureRecognizer.h"
#include "Platform/UIKit/UIView.h"
#include "Platform/UIKit/UIViewAnimation.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

using State = UIGestureRecognizer::State;

// The hoverable object must also be a UIView; otherwise the cast throws.
UIView& viewOf(HoverableView& hoverable) { return dynamic_cast<UIView&>(hoverable); }

void change(HoverableView& view, bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer) {
  using Options = UIViewAnimationOptions;
  // The view can refuse animation even when the caller asks for it.
  if (!animated || !view.animateHoverChanges()) return view.applyHoverState(isHovering, false, recognizer);
  // Starting from the current state lets a pointer that leaves quickly reverse a running change
  // without a jump.
  UIView::animate(0.12, 0,
                  Options::allowUserInteraction | Options::beginFromCurrentState | Options::overrideInheritedDuration |
                      Options::curveEaseIn,
                  [&] { view.applyHoverState(isHovering, true, recognizer); });
}

}

Ref<UIView> HoverableView::hoverView() { return strong(&viewOf(*this)); }
Ref<UIHoverGestureRecognizer> HoverableView::hoverGestureRecognizer() {
  return firstHoverGestureRecognizer(viewOf(*this));
}
void HoverableView::updateMouseHover(bool, UIHoverGestureRecognizer&) {}
void HoverableView::didApplyHover(bool, bool, UIHoverGestureRecognizer&) {}

void HoverableView::installHoverGestureRecognizer(HoverHandler handler) {
  // With no recogniser of its own, such a view also ignores setHovering, unless another hover
  // recogniser was added to it.
  if (!Platform::current().supportsPointer) return;
  const auto recognizer = make<UnpreventableHoverGestureRecognizer>();
  // Holds the view weakly: the view owns the recogniser, which owns this closure, so a strong
  // reference would keep all three alive.
  addHandler(*recognizer,
             weakly(this, [handler = std::move(handler)](HoverableView& view, UIGestureRecognizer& recognizer) {
               // Sound because this closure is attached only to the hover recogniser made above.
               handler(view, static_cast<UIHoverGestureRecognizer&>(recognizer));
             }));
  viewOf(*this).addGestureRecognizer(recognizer);
}

void HoverableView::hoverGestureChanged(UIHoverGestureRecognizer& recognizer) {
  const auto state = recognizer.state();
  // Any other state, such as ended or cancelled, counts as leaving.
  change(*this, state == State::began || state == State::changed, true, recognizer);
}

void HoverableView::applyHoverState(bool isHovering, bool animated, UIHoverGestureRecognizer& recognizer) {
  // didChangeHover is called only on a real change, and after the new state is stored. The two
  // calls below also run for each move of the pointer within the view.
  if (isHovering != this->isHovering()) {
    setHovering(isHovering);
    didChangeHover();
  }
  updateMouseHover(isHovering, recognizer);
  didApplyHover(isHovering, animated, recognizer);
}

void setHovering(HoverableView& view, bool isHovering, bool animated) {
  if (isHovering == view.isHovering()) return;
  if (const auto recognizer = view.hoverGestureRecognizer()) change(view, isHovering, animated, *recognizer);
}

Ref<UIHoverGestureRecognizer> firstHoverGestureRecognizer(const UIView& view) {
  for (const auto& recognizer : view.gestureRecognizers())
    if (auto hover = as<UIHoverGestureRecognizer>(recognizer)) return hover;
  return nullptr;
}

// Clears the hover of views that the pointer is no longer over, for instance after they moved; it
// never turns hover on. The view must not be null.
void updateHoverStateRecursively(const Ref<UIView>& view, bool animated) {
  const auto hoverable = as<HoverableView>(view);
  if (hoverable && hoverable->isHovering()) {
    const auto recognizer = hoverable->hoverGestureRecognizer();
    const auto place = hoverable->hoverView();
    // Both sides are in the view's own coordinates.
    if (recognizer && !place->bounds().contains(recognizer->location(place.get())))
      change(*hoverable, false, animated, *recognizer);
  }
  // Goes on below plain views and below those still hovering, as a subview may have lost the
  // pointer by itself.
  for (const auto& subview : view->subviews()) updateHoverStateRecursively(subview, animated);
}

}
