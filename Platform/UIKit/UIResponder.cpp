/*
 * Keeps the one first responder of the process and passes touches and key presses up the chain of
 * next(). The first responder is held weakly, so it vanishes with its object. By default a
 * responder refuses to become first, agrees to resign, and performs no actions; subclasses
 * override what they need.
 */
#include "Platform/UIKit/UIResponder.h"

#include "Platform/UIKit/Controls/UIMenuSystem.h"
#include "Platform/UIKit/Controls/UITouch.h"

namespace CorvinaKit {

namespace {
Weak<UIResponder>& current() {
  static auto& shared = *new Weak<UIResponder>;
  return shared;
}
}

Ref<UIResponder> UIResponder::next() const { return nullptr; }
Ref<UIResponder> UIResponder::firstResponder() { return current().lock(); }
// Asks nobody, unlike resignFirstResponder(), so canResignFirstResponder() can't prevent it.
void UIResponder::dropFirstResponder() { current().reset(); }
bool UIResponder::isFirstResponder() const { return firstResponder().get() == this; }
bool UIResponder::canBecomeFirstResponder() const { return false; }
bool UIResponder::canResignFirstResponder() const { return true; }

bool UIResponder::becomeFirstResponder() {
  if (isFirstResponder()) return true;
  if (!canBecomeFirstResponder()) return false;
  // If the old responder refuses, nothing has changed yet and it stays first.
  if (auto old = firstResponder(); old && !old->resignFirstResponder()) return false;
  // Must follow the old one's resignation, which empties current().
  current() = weak(this);
  return true;
}

bool UIResponder::resignFirstResponder() {
  // Whoever isn't first has nothing to give up, which counts as success.
  if (!isFirstResponder()) return true;
  if (!canResignFirstResponder()) return false;
  current().reset();
  return true;
}

void UIResponder::touchesBegan(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  // This and the handlers below pass the event on until next() is null. An override that doesn't
  // call its base ends the journey there.
  if (auto responder = next()) responder->touchesBegan(touches, event);
}
void UIResponder::touchesMoved(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  if (auto responder = next()) responder->touchesMoved(touches, event);
}
void UIResponder::touchesEnded(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  if (auto responder = next()) responder->touchesEnded(touches, event);
}
void UIResponder::touchesCancelled(const std::vector<Ref<UITouch>>& touches, UIEvent* event) {
  if (auto responder = next()) responder->touchesCancelled(touches, event);
}

void UIResponder::pressesBegan(const KeyPress& press) {
  if (auto responder = next()) responder->pressesBegan(press);
}

bool UIResponder::canPerformAction(const Selector&, Object*) { return false; }
void UIResponder::performAction(const Selector&, Object*) {}
void UIResponder::validate(UICommand&) {}
std::vector<UIKeyCommand> UIResponder::keyCommands() { return {}; }

}
