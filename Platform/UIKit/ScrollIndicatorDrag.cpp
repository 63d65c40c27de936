/*
 * Turns a press on the bar into scrolling, and makes the bar thick while the pointer is beside it.
 * touchesBegan() decides whether the gesture begins at all and keeps the point where the bar is
 * held; touchesMoved() asks the indicator which content distance belongs to the new bar position
 * and scrolls the page by what is missing.
 */
#include "Platform/UIKit/ScrollIndicatorDrag.h"

#include <utility>

#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/ScrollIndicator.h"
#include "Platform/UIKit/UIScrollView.h"

namespace CorvinaKit {

// Nobody has to hit the thin bar itself.
static bool isBeside(const ScrollIndicator& indicator, CGPoint place) {
  constexpr CGFloat room = 5;
  const auto bar = indicator.frame().insetBy(-room, 0);
  return indicator.isVisible() && place.x >= bar.minX() && place.x < bar.maxX();
}

void ScrollIndicatorDrag::init(Ref<ScrollIndicator> indicator) {
  UIGestureRecognizer::init();
  indicator_ = std::move(indicator);
}

void ScrollIndicatorDrag::pointerMoved(UIHoverGestureRecognizer* pointer) {
  const auto page = as<UIScrollView>(view());
  // During a drag the hover is ignored, so the bar stays thick when the pointer strays sideways;
  // touchesEnded() looks again where it is.
  if (!page || state() == State::began || state() == State::changed) return;
  const bool isInside = pointer->state() == State::began || pointer->state() == State::changed;
  indicator_->setUnderPointer(isInside && isBeside(*indicator_, pointer->location(page.get())));
  // Comes after setUnderPointer(), because the thickness in the new frame depends on it.
  indicator_->follow(*page);
}

void ScrollIndicatorDrag::touchesBegan(UITouch& touch, UIEvent&) {
  const auto place = touch.location(view().get());
  const auto bar = indicator_->frame();
  const bool isOnBar = isBeside(*indicator_, place) && place.y >= bar.minY() && place.y < bar.maxY();
  // Pressed at 130 on a bar whose top is at 100, this is 30; a move to 150 then asks for a top of
  // 120, so the bar doesn't jump to the pointer.
  heldAt_ = place.y - bar.minY();
  setState(isOnBar ? State::began : State::failed);
}

void ScrollIndicatorDrag::touchesMoved(UITouch& touch, UIEvent&) {
  const auto page = as<UIScrollView>(view());
  if (!page) return;
  const auto distance = indicator_->distanceFromTop(touch.location(page.get()).y - heldAt_);
  page->scrollBy({0, roundToViewScale(distance - page->distanceFromTop(), *page)});
  setState(State::changed);
}

void ScrollIndicatorDrag::touchesEnded(UITouch& touch, UIEvent&) {
  indicator_->setUnderPointer(isBeside(*indicator_, touch.location(view().get())));
  setState(State::ended);
}
void ScrollIndicatorDrag::touchesCancelled(UITouch&, UIEvent&) { setState(State::cancelled); }

}
