/*
 * Reads a value that is either an action or a text and lets the JSON decide: an object is an
 * action, everything else is tried as text.
 */
#include "AppFamily/MercatorKit/Models/TextOrAction.h"

#include "AppFamily/MercatorKit/Actions/Action.h"
#include "AppFamily/MercatorKit/Base/ModelReader.h"

namespace CorvinaKit::MercatorKit {

bool readValue(ModelReader& in, TextOrAction& value) {
  if (in.json().isObject()) {
    Ref<Action> action;
    // Reading into a local leaves the value as it was on failure.
    if (!in.take(action)) return false;
    value = std::move(action);
  } else {
    std::string text;
    // The wrapper fills the text behind it, which is moved out below.
    auto shown = asLines(text);
    if (!in.take(shown)) return false;
    value = std::move(text);
  }
  return true;
}

Ref<Action> actionIn(const TextOrAction& value) {
  const auto* action = std::get_if<Ref<Action>>(&value);
  return action ? *action : nullptr;
}

}
