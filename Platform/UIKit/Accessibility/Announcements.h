// What is only said, as nobody looks for it.
#pragma once

#include <optional>
#include <string>

#include "Platform/UIKit/UIAccessible.h"

namespace CorvinaKit {

// Tells screen readers that UIAccessibility has posted something: the last entry of its list.
inline const std::string UIAccessibilityDidPostNotification = "UIAccessibilityDidPostNotification";

inline void announce(const std::string& title, const std::optional<std::string>& details) {
  const bool areBoth = !title.empty() && !details.value_or("").empty();
  UIAccessibility::post(UIAccessibility::Notification::announcement,
                        title + (areBoth ? ", " : "") + details.value_or(""));
}

}
