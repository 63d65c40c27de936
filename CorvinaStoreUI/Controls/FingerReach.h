#pragma once

#include "Platform/Graphics/CGGeometry.h"

class UIView;

namespace CorvinaStoreUI {

// Whether a finger at this point means the view, which may be small: 44 points square around its middle. A pointer on
// the Mac has to be inside.
bool isInReachOfFinger(const UIView& view, CGPoint point);

}
