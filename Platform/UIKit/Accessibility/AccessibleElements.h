// All that a screen reader or the keyboard finds on screen, in reading order.
#pragma once

#include <string>
#include <vector>

#include "Platform/UIKit/Accessibility/AccessibleElement.h"

namespace CorvinaKit {

std::vector<AccessibleElement> accessibleElements();  // of the open menu, else of what covers the rest, else of all

bool isPressedAsOne(const Ref<UIView>& view);  // it is such an element, whatever buttons stand in it

std::string nameOnScreen(const Ref<UIView>& of);  // what such an element is called; empty if there is none

}
