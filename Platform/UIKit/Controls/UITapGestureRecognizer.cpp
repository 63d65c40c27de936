/*
 * Recognizes one or more taps near each other. Each touch that ends without moving too far adds to
 * taps_, and reaching the required number ends the gesture. Between taps a timer waits for the
 * next touch, and pause_ tells it whether it still matters.
 */
#include "Platform/UIKit/Controls/UITapGestureRecognizer.h"

#include <cmath>

#include "Platform/UIKit/Controls/InputTime.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

bool UITapGestureRecognizer::hasMoved(CGPoint from, CGPoint to) {
  constexpr CGFloat allowed = 10;
  // Exactly 10 is still allowed: a shift by 6 and 8 has not moved.
  return std::hypot(to.x - from.x, to.y - from.y) > allowed;
}

int UITapGestureRecognizer::numberOfTapsRequired() const { return numberOfTapsRequired_; }
void UITapGestureRecognizer::setNumberOfTapsRequired(int number) { numberOfTapsRequired_ = number; }
bool UITapGestureRecognizer::waitsForAnotherTouch() const { return taps_ > 0; }
bool UITapGestureRecognizer::yieldsToControls() const { return true; }

void UITapGestureRecognizer::touchesBegan(UITouch& touch, UIEvent&) {
  // Makes the timer of the previous pause stale, as another touch has come in time.
  pause_++;
  auto location = touch.location(nullptr);
  // A further tap must begin near the start of the one before; if it does, it becomes the new
  // point of reference.
  if (taps_ > 0 && std::hypot(location.x - start_.x, location.y - start_.y) > allowedDistance) {
    setState(State::failed);
  } else {
    start_ = location;
  }
}

void UITapGestureRecognizer::touchesMoved(UITouch& touch, UIEvent&) {
  if (hasMoved(start_, touch.location(nullptr))) setState(State::failed);
}

void UITapGestureRecognizer::touchesEnded(UITouch&, UIEvent&) {
  if (++taps_ >= numberOfTapsRequired_) return setState(State::ended);
  performInInputTime(weakly(this,
                            [pause = pause_](UITapGestureRecognizer& self) {
                              // Fails the gesture if pause_ hasn't changed since, that is, neither
                              // a touch nor a reset came meanwhile.
                              if (self.pause_ == pause && self.isUndecided()) self.setState(State::failed);
                            }),
                     longestPause);
}

void UITapGestureRecognizer::touchesCancelled(UITouch&, UIEvent&) { setState(State::failed); }

void UITapGestureRecognizer::reset() {
  taps_ = 0;
  // A timer left from the finished gesture must not fail the next one.
  pause_++;
}

}
