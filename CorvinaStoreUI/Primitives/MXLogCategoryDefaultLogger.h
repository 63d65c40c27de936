#pragma once

#include "AppFamily/Names.h"

namespace CorvinaKit {

class Logger;

namespace CorvinaStoreUI {

const Logger& MXLogCategoryDefaultLogger();  // the app's, category "CorvinaUI"

}

}
