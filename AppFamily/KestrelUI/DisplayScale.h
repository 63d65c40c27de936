#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

struct UITraitCollection;

namespace KestrelUI {

CGFloat safeDisplayScale(const UITraitCollection& traits);  // the scale of the main screen if the traits have none

}

}
