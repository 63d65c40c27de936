#pragma once

#include "AppFamily/Names.h"

class Logger;

namespace CorvinaStoreUI {

const Logger& MXLogCategoryDefaultLogger();  // the app's, category "CorvinaUI"

}
