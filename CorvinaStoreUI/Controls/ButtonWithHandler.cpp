/*
 * Gives a UIButton one replaceable handler, held by a target object that is associated with the
 * button. setHandler unregisters the last target before it adds another, and handlerOf reads the
 * function back through the same association.
 */
#include "CorvinaStoreUI/Controls/ButtonWithHandler.h"

#include "Platform/UIKit/Controls/UIButton.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

struct UIButtonActionHandler : Object {  // a target that the button owns
  ButtonHandler handler;
  void handleAction(UIView* sender) { handler(*sender); }
};
// Only the address counts, as the key of the association.
constexpr char key = 0;

}

ButtonHandler handlerOf(const UIButton& button) {
  const auto target = as<UIButtonActionHandler>(button.associatedObject(&key));
  return target ? target->handler : nullptr;
}

void setHandler(UIButton& button, ButtonHandler handler) {
  // Removes just the target added here, so other targets and actions of the button stay.
  if (const auto last = button.associatedObject(&key))
    button.removeTarget(last.get(), UIControl::Event::primaryActionTriggered);
  if (!handler) return button.setAssociatedObject(&key, nullptr);
  const auto target = make<UIButtonActionHandler>();
  target->handler = std::move(handler);
  button.addTarget({target.get(), &UIButtonActionHandler::handleAction}, UIControl::Event::primaryActionTriggered);
  // addTarget gets a bare pointer, so this association is what keeps the target alive.
  button.setAssociatedObject(&key, target);
}

}
