/*
 * Attaches closures to a gesture recogniser as targets and ties their lifetime to it through an
 * associated list. Firing reaches the handler object, which passes the sender, and for addHandler
 * its state, to the closure.
 */
#include "CorvinaStoreUI/Primitives/GestureRecognizerHandler.h"

#include <vector>

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct HandlerList : Object {  // what a recogniser keeps alive
  std::vector<Ref<GestureRecognizerHandler>> handlers;
};
// Only its address counts, as the key of the association.
constexpr char handlersKey = 0;

}

void GestureRecognizerHandler::init(Weak<UIGestureRecognizer> recognizer, Handler handler) {
  // Weak, because the recogniser already owns the handler through its list; a strong reference
  // would close a cycle.
  recognizer_ = std::move(recognizer);
  handler_ = std::move(handler);
}

void GestureRecognizerHandler::handleActionFromGestureRecognizer(UIGestureRecognizer* recognizer) {
  if (recognizer) handler_(*recognizer);
}

Ref<GestureRecognizerHandler> addHandler(
    UIGestureRecognizer& recognizer, std::function<void(UIGestureRecognizer&, UIGestureRecognizer::State)> handler) {
  const auto added = make<GestureRecognizerHandler>(
      weak(&recognizer),
      [handler = std::move(handler)](UIGestureRecognizer& sender) { handler(sender, sender.state()); });
  recognizer.addTarget({added.get(), &GestureRecognizerHandler::handleActionFromGestureRecognizer});
  auto list = as<HandlerList>(recognizer.associatedObject(&handlersKey));
  // Made once and then extended: a new list would release the earlier handlers.
  if (!list) recognizer.setAssociatedObject(&handlersKey, list = make<HandlerList>());
  list->handlers.push_back(added);
  return added;
}

}
