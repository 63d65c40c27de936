// Tells screen readers that UIAccessibility has posted something: the last entry of its list.
#pragma once

#include <string>

inline const std::string UIAccessibilityDidPostNotification = "UIAccessibilityDidPostNotification";
