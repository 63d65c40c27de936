// All that a screen reader or the keyboard finds on screen, in reading order.
#pragma once

#include <vector>

#include "Platform/UIKit/Accessibility/AccessibleElement.h"

namespace CorvinaKit {

std::vector<AccessibleElement> accessibleElements();  // of the open menu, else of what covers the rest, else of all

}
