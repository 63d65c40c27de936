/*
 * Reads and writes single settings in the defaults it is given and keeps no copy, so a read sees
 * what was last stored there. Readers expect missing or unusable values and answer with none, off
 * or a default width instead of failing. Keys come from one shared list, so that a setter and its
 * reader meet at the same entry.
 */
#include "CorvinaStoreUI/Primitives/UserDefaults.h"

#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/NSUserDefaults.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

// Missing entries and texts give no number and count as 0, hence as off.
bool isNonzeroNumber(const NSUserDefaults& defaults, const std::string& key) {
  return defaults.number(key).value_or(0) != 0;
}

}

std::optional<StoreTab::Identifier> mostRecentTabIdentifier(const NSUserDefaults& defaults) {
  const auto name = defaults.string(DefaultsKeys::mostRecentTabIdentifier);
  // Compares with the names of the known tabs, so an unknown name, or none stored, ends in no tab.
  // Renaming a case makes names stored earlier unreadable.
  for (const auto tab : allCases<StoreTab::Identifier>())
    if (caseName(tab) == name) return tab;
  return std::nullopt;
}

void setMostRecentTabIdentifier(NSUserDefaults& defaults, std::optional<StoreTab::Identifier> tab) {
  // Without a tab the earlier entry stays, so the last named tab is still found.
  if (tab) defaults.set(DefaultsKeys::mostRecentTabIdentifier, caseName(*tab));
}

CGFloat sidebarColumnWidth(const NSUserDefaults& defaults) {
  // The default only stands in for a missing number; a stored 0 comes back as 0.
  return defaults.number(DefaultsKeys::sidebarColumnWidth).value_or(220);
}

void setSidebarColumnWidth(NSUserDefaults& defaults, CGFloat width) {
  defaults.set(DefaultsKeys::sidebarColumnWidth, width);
}

std::optional<CGRect> lastMainWindowFrame(const NSUserDefaults& defaults) {
  const auto text = defaults.string(DefaultsKeys::lastMainWindowFrame);
  if (!text) return std::nullopt;
  const auto frame = NSRectFromString(*text);
  // An unreadable text turns into the zero rectangle, which could also have been stored on
  // purpose. Writing it out again tells them apart: "{{10, 20}, {1200" differs from the zero
  // rectangle's text and is damaged, while that text itself is accepted.
  const auto isDamaged = frame == CGRect() && *text != NSStringFromRect(frame);
  return isDamaged ? std::nullopt : std::optional(frame);
}

void setLastMainWindowFrame(NSUserDefaults& defaults, std::optional<CGRect> frame) {
  if (frame) {
    defaults.set(DefaultsKeys::lastMainWindowFrame, NSStringFromRect(*frame));
  } else {
    defaults.remove(DefaultsKeys::lastMainWindowFrame);
  }
}

bool debugNotificationsEnabled(const NSUserDefaults& defaults) {
  // Goes through the boolean reader, which also understands texts, rather than the number test of
  // the other switches.
  return defaults.boolForKey(DefaultsKeys::debugNotificationsEnabled);
}
void setDebugNotificationsEnabled(NSUserDefaults& defaults, bool isEnabled) {
  defaults.set(DefaultsKeys::debugNotificationsEnabled, isEnabled);
}

bool episodeDownloadErrorEnabled(const NSUserDefaults& defaults) {
  return isNonzeroNumber(defaults, DefaultsKeys::debugNetworkErrorOnDownload);
}
bool debugGestureEnabled(const NSUserDefaults& defaults) {
  return isNonzeroNumber(defaults, DefaultsKeys::debugGestureEnabled);
}

bool demoScrollTabsToTop(const NSUserDefaults& defaults) {
  return isNonzeroNumber(defaults, DefaultsKeys::demoScrollTabsToTop);
}
void setDemoScrollTabsToTop(NSUserDefaults& defaults, bool scrolls) {
  defaults.set(DefaultsKeys::demoScrollTabsToTop, scrolls);
}

bool demoMode(const NSUserDefaults& defaults) { return isNonzeroNumber(defaults, DefaultsKeys::demoMode); }
void setDemoMode(NSUserDefaults& defaults, bool isOn) { defaults.set(DefaultsKeys::demoMode, isOn); }

}
