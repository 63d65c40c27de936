#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

struct UITraitCollection;

namespace KestrelUI {

CGFloat safeDisplayScale(const UITraitCollection& traits);  // the scale of the main screen if the traits have none

}
