// All that is on screen for people who don't see or don't point, in reading order.
#pragma once

#include <vector>

#include "Platform/UIKit/Accessibility/AccessibleElement.h"

std::vector<AccessibleElement> accessibleElements();  // of the open menu, else of what covers the rest, else of all
