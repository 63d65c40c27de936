#pragma once

#include "AppFamily/Names.h"
#include "Platform/Foundation/Object.h"

namespace CorvinaKit {

class UIResponder;

namespace MercatorKit {
class ActionRunner;
}

namespace CorvinaStoreUI {

// Makes the runner for the actions of a container. It is defined in `Actions/`, since what actions do builds on
// navigation.
Ref<ActionRunner> makeActionRunner(const Weak<UIResponder>& target);

}

}
