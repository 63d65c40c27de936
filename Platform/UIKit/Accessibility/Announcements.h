// For those who read out what UIAccessibility posts. It is the last of what that keeps.
#pragma once

#include <string>

inline const std::string UIAccessibilityDidPostNotification = "UIAccessibilityDidPostNotification";
