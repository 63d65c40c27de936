/*
 * Pointer movement becomes a gesture without touches: entering begins it, moving inside changes
 * it, and leaving ends it and readies it for the next entry.
 */
#include "Platform/UIKit/Controls/UIHoverGestureRecognizer.h"

#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

bool UIHoverGestureRecognizer::takesTouches() const { return false; }

void UIHoverGestureRecognizer::pointerMoved(const Ref<UITouch>& pointer, bool isInside) {
  auto self = strong(this);
  setTouch(pointer);
  bool wasInside = state() == State::began || state() == State::changed;
  if (isInside) {
    setState(wasInside ? State::changed : State::began);
  } else if (wasInside) {
    setState(State::ended);
    startAgain();
  }
}

}
