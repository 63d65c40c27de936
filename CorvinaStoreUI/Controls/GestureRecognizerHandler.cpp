/*
 * Wraps a closure in an object that a recogniser can call as its target, and ties that object to
 * the recogniser.
 */
#include "CorvinaStoreUI/Controls/GestureRecognizerHandler.h"

#include <utility>

#include "Platform/UIKit/Controls/UIGestureRecognizer.h"

namespace CorvinaStoreUI {

void GestureRecognizerHandler::init(Handler handler) { handler_ = std::move(handler); }
void GestureRecognizerHandler::handleAction(UIGestureRecognizer* sender) { handler_(*sender); }

void addHandler(UIGestureRecognizer& recognizer, GestureRecognizerHandler::Handler handler) {
  const auto target = make<GestureRecognizerHandler>(std::move(handler));
  recognizer.addTarget({target.get(), &GestureRecognizerHandler::handleAction});
  // The target's own address is the key, so a second handler doesn't push out the first.
  recognizer.setAssociatedObject(target.get(), target);
}

}
