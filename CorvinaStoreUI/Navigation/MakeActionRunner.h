#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

class UIResponder;

namespace MercatorKit {
class ActionRunner;
}

namespace CorvinaStoreUI {

// Runs the actions of a container. What an action does builds on navigation, so the definition stands in `Actions/`.
Ref<ActionRunner> makeActionRunner(const Weak<UIResponder>& target);

}
