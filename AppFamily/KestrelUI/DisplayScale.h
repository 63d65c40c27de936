#pragma once

#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

struct UITraitCollection;

namespace KestrelUI {

CGFloat safeDisplayScale(const UITraitCollection& traits);  // the main screen's where it is 0

}
