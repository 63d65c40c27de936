// What a row shows as its value: a text, or an action whose title it shows.
#pragma once

#include <string>
#include <variant>

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit::MercatorKit {

class Action;
class ModelReader;

using TextOrAction = std::variant<std::string, Ref<Action>>;
bool readValue(ModelReader& in, TextOrAction& value);
Ref<Action> actionIn(const TextOrAction& value);  // null for a text

}
