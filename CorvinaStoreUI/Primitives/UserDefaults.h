// What the system remembers between two starts. All of it stands in the standard defaults; the functions work on any.
#pragma once

#include <optional>
#include <string>

#include "AppFamily/MercatorKit/Base/Support.h"
#include "AppFamily/Names.h"
#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

class NSUserDefaults;

namespace CorvinaStoreUI {

// These texts are the names under which values are already stored. Changing one makes the old
// value unreachable, and the setting starts from its default again.
struct DefaultsKeys {
  static inline const std::string debugNotificationsEnabled = "debugNotificationsEnabled";
  static inline const std::string debugNetworkErrorOnDownload = "debugNetworkErrorOnDownload";
  static inline const std::string debugGestureEnabled = "debugGestureEnabled";
  static inline const std::string demoScrollTabsToTop = "demoScrollTabsToTop";
  static inline const std::string demoMode = "demoMode";
  static inline const std::string showButtonTouchInsets = "showButtonTouchInsets";
  static inline const std::string mostRecentTabIdentifier = "mostRecentTabIdentifier";
  static inline const std::string sidebarColumnWidth = "sidebarColumnWidth";
  static inline const std::string lastMainWindowFrame = "lastMainWindowFrame";
};

// None as well when the stored text isn't exactly the name of a tab.
std::optional<StoreTab::Identifier> mostRecentTabIdentifier(const NSUserDefaults& defaults);
void setMostRecentTabIdentifier(NSUserDefaults& defaults, std::optional<StoreTab::Identifier> tab);  // none: no change
// Text doesn't count as a width: a stored "301" also gives 220.
CGFloat sidebarColumnWidth(const NSUserDefaults& defaults);  // 220 at first
// Stored as it is, without limits; a caller that needs a smallest or largest width has to apply
// it.
void setSidebarColumnWidth(NSUserDefaults& defaults, CGFloat width);
// None if nothing is stored or the text can't be read as a rectangle.
std::optional<CGRect> lastMainWindowFrame(const NSUserDefaults& defaults);
void setLastMainWindowFrame(NSUserDefaults& defaults, std::optional<CGRect> frame);  // none: forgets it

constexpr bool debugFeaturesEnabledByDefault = false;
// Also reads a stored text such as "YES", which the others don't.
bool debugNotificationsEnabled(const NSUserDefaults& defaults);
void setDebugNotificationsEnabled(NSUserDefaults& defaults, bool isEnabled);
// Its key is debugNetworkErrorOnDownload, which differs from the function's name. Like the three
// readers below, it is on for a number other than 0 and off for a missing entry or a text.
bool episodeDownloadErrorEnabled(const NSUserDefaults& defaults);
bool debugGestureEnabled(const NSUserDefaults& defaults);
bool demoScrollTabsToTop(const NSUserDefaults& defaults);
// Stores a boolean, which the reader sees as a nonzero number when it is true.
void setDemoScrollTabsToTop(NSUserDefaults& defaults, bool scrolls);
bool demoMode(const NSUserDefaults& defaults);
void setDemoMode(NSUserDefaults& defaults, bool isOn);

}

}
