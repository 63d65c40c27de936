/*
 * Attaches automation semantics to an object as an associated object, so its class needs no field
 * for them.
 */
#include "AppFamily/KestrelUI/Automation.h"

#include "Platform/Foundation/Object.h"

namespace CorvinaKit::KestrelUI {

// Its address is the key, so the value does not matter. Setter and getter must use this same
// variable.
static const char key = 0;

struct Semantics : Object {
  void init(AutomationSemantics value) { this->value = std::move(value); }
  AutomationSemantics value;
};

void setAutomationSemantics(Object& of, AutomationSemantics semantics) {
  of.setAssociatedObject(&key, make<Semantics>(std::move(semantics)));
}

AutomationSemantics automationSemantics(const Object& of) {
  const auto semantics = as<Semantics>(of.associatedObject(&key));
  return semantics ? semantics->value : AutomationSemantics();
}

}
