#pragma once

#include "AppFamily/Names.h"

namespace CorvinaKit::MercatorKit {

enum class PlayButtonState { play, pause, document };

}
