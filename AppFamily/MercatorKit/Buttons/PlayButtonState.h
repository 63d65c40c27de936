#pragma once

#include "AppFamily/Names.h"

namespace MercatorKit {

enum class PlayButtonState { play, pause, document };

}
