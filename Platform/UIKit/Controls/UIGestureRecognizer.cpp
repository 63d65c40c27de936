/*
 * This is the state machine that concrete recognizers build on. receive() keeps the touch and
 * passes its phase to one of the touches hooks, which do nothing by default; an override answers
 * by calling setState(). That asks the dispatcher whether the gesture may begin, ends competing
 * ones, tells the targets and finally lets the dispatcher deliver. A recognizer leaves its final
 * state only through startAgain().
 */
#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

#include <utility>

#include "Platform/UIKit/Controls/InputDispatcher.h"
#include "Platform/UIKit/Controls/UITouch.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

bool UIGestureRecognizerDelegate::gestureRecognizerShouldBegin(UIGestureRecognizer&) { return true; }
bool UIGestureRecognizerDelegate::gestureRecognizerShouldReceive(UIGestureRecognizer&, UITouch&) { return true; }

void UIGestureRecognizer::init() { Object::init(); }
void UIGestureRecognizer::init(TargetAction action) {
  init();
  addTarget(std::move(action));
}

void UIGestureRecognizer::addTarget(TargetAction action) {
  // Actions whose target has gone are swept out at each addition, and an equal action is taken out
  // first, so adding the same one twice still sends it once.
  std::erase_if(targets_, [&](auto& each) { return !each.target() || each == action; });
  targets_.push_back(std::move(action));
}
void UIGestureRecognizer::removeTarget(const Object* target) {
  std::erase_if(targets_, [&](auto& each) { return each.target().get() == target; });
}

UIGestureRecognizer::State UIGestureRecognizer::state() const { return state_; }
bool UIGestureRecognizer::isUndecided() const { return state_ == State::possible; }

void UIGestureRecognizer::setState(State state) {
  // An action or the dispatcher may drop the last other reference, and members are still used
  // after those calls.
  auto self = strong(this);
  auto& dispatcher = InputDispatcher::shared();
  // Only the first decision of a followed recognizer is negotiated; later changes go straight
  // through.
  if (isUndecided() && dispatcher.isFollowedBy(*this)) {
    // Nothing has begun yet, so there is nothing to cancel. As a failure it stays unknown to the
    // targets.
    if (state == State::cancelled) state = State::failed;
    bool begins = state == State::began || state == State::changed || state == State::ended;
    if (begins && !dispatcher.mayBegin(*this)) {
      state = State::failed;
    } else if (begins) {
      dispatcher.endForOthers(*this);
    }
    if (!isUndecided()) return;  // one of those has stopped it
  }
  state_ = state;
  if (state != State::possible && state != State::failed)
    performWithTraits(view(), [&] {
      // The loop runs over a copy because an action may add or remove targets.
      for (auto& target : std::vector(targets_)) target.send(this);
    });
  // The dispatcher hears of a failure too, although the targets don't, and it hears after them.
  if (state != State::possible) dispatcher.deliver();
}

// A gesture under way is cancelled, which its targets hear; an undecided one that is being
// followed fails silently. One that has already ended, failed or been cancelled keeps its state.
void UIGestureRecognizer::stop() {
  if (state_ == State::began || state_ == State::changed) {
    setState(State::cancelled);
  } else if (isUndecided() && InputDispatcher::shared().isFollowedBy(*this)) {
    setState(State::failed);
  }
}

void UIGestureRecognizer::startAgain() {
  // The state is set directly, since setState() would involve the dispatcher. It comes before
  // reset(), so an override already finds the recognizer undecided.
  state_ = State::possible;
  reset();
}

Ref<UIView> UIGestureRecognizer::view() const { return view_.lock(); }
void UIGestureRecognizer::setView(Weak<UIView> view) {
  // Stopping comes before the view is replaced, so that targets told of the cancellation can still
  // ask for the old view if it is alive.
  if (!view.lock()) stop();
  view_ = std::move(view);
}

void UIGestureRecognizer::receive(const Ref<UITouch>& touch, UITouchPhase phase, UIEvent& event) {
  auto self = strong(this);
  touch_ = touch;
  performWithTraits(view(), [&] {
    switch (phase) {
      case UITouchPhase::began:
        return touchesBegan(*touch, event);
      case UITouchPhase::moved:
        return touchesMoved(*touch, event);
      case UITouchPhase::ended:
        return touchesEnded(*touch, event);
      case UITouchPhase::cancelled:
        return touchesCancelled(*touch, event);
    }
  });
}

Ref<UITouch> UIGestureRecognizer::touch() const { return touch_; }
void UIGestureRecognizer::setTouch(Ref<UITouch> touch) { touch_ = std::move(touch); }
CGPoint UIGestureRecognizer::location(UIView* in) const { return touch_ ? touch_->location(in) : CGPoint(); }

bool UIGestureRecognizer::canPrevent(UIGestureRecognizer&) { return true; }
bool UIGestureRecognizer::canBePrevented(UIGestureRecognizer&) { return true; }
bool UIGestureRecognizer::takesTouches() const { return true; }
bool UIGestureRecognizer::waitsForAnotherTouch() const { return false; }
bool UIGestureRecognizer::yieldsToControls() const { return false; }
bool UIGestureRecognizer::takeSecondaryClick(const Ref<UITouch>&) { return false; }
void UIGestureRecognizer::wheelTurned(const UIView&) {}
void UIGestureRecognizer::touchesBegan(UITouch&, UIEvent&) {}
void UIGestureRecognizer::touchesMoved(UITouch&, UIEvent&) {}
void UIGestureRecognizer::touchesEnded(UITouch&, UIEvent&) {}
void UIGestureRecognizer::touchesCancelled(UITouch&, UIEvent&) {}
void UIGestureRecognizer::reset() {}

bool UIGestureRecognizer::isEnabled() const { return isEnabled_; }
void UIGestureRecognizer::setEnabled(bool isEnabled) {
  isEnabled_ = isEnabled;
  // Switching off in the middle of a gesture ends it at once; switching on again doesn't resume
  // it.
  if (!isEnabled) stop();
}
bool UIGestureRecognizer::cancelsTouchesInView() const { return cancelsTouchesInView_; }
void UIGestureRecognizer::setCancelsTouchesInView(bool cancels) { cancelsTouchesInView_ = cancels; }
bool UIGestureRecognizer::delaysTouchesEnded() const { return delaysTouchesEnded_; }
void UIGestureRecognizer::setDelaysTouchesEnded(bool delays) { delaysTouchesEnded_ = delays; }
Ref<UIGestureRecognizerDelegate> UIGestureRecognizer::delegate() const { return delegate_.lock(); }
void UIGestureRecognizer::setDelegate(Weak<UIGestureRecognizerDelegate> delegate) { delegate_ = std::move(delegate); }

}
