/*
 * Turns a tab into the forms that others keep or show, and back: a number for the tab bar, a name,
 * words and an activity that restores it. Number and name carry only the kind, so a station loses
 * its detail on that way. Equality and activities tell stations apart by uuid.
 */
#include "AppFamily/MercatorKit/Navigation/NavigationTab.h"

#include <algorithm>
#include <array>
#include <utility>

#include "AppFamily/MercatorKit/Models/StationDetail.h"
#include "Platform/Foundation/Describe.h"
#include "Platform/Foundation/NSUserActivity.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit::MercatorKit {

using Kind = NavigationTab::Kind;

// The tags of the tab bar, in the order of the cases.
constexpr std::array<NSInteger, 17> tags{13, 7, 8, 9, 11, 12, 5, 4, 6, 2, 1, 3, NSNotFound, 14, 15, 16, 17};

// Empty for a tab without a detail, so callers needn't test for null.
static std::string uuidOf(const NavigationTab& tab) { return tab.stationDetail ? tab.stationDetail->uuid() : ""; }

NavigationTab::NavigationTab(Kind kind, Ref<StationDetail> stationDetail)
    : kind(kind), stationDetail(std::move(stationDetail)) {}

// The position of the tag is the value of the case: 7 stands at index 1 and gives the second case.
// A number that isn't listed, such as 10, gives none.
std::optional<NavigationTab> NavigationTab::fromIntValue(NSInteger tag) {
  const auto found = std::find(tags.begin(), tags.end(), tag);
  return found == tags.end() ? std::nullopt : std::optional(NavigationTab(Kind(found - tags.begin())));
}

// Unlike an unknown number, an unknown or empty name still gives a tab: listen.
NavigationTab NavigationTab::fromStringValue(const std::string& text) {
  const auto& names = caseNames<Kind>();
  const auto found = std::find(names.begin(), names.end(), text);
  return text.empty() || found == names.end() ? Kind::listen : Kind(found - names.begin());
}

// Needs an entry in the table for each case, at the index of its value.
NSInteger NavigationTab::intValue() const { return tags[std::size_t(kind)]; }
std::string NavigationTab::stringValue() const { return caseName(kind); }

std::string NavigationTab::description() const {
  std::string words;
  for (const char letter : stringValue()) {
    const bool startsWord = letter >= 'A' && letter <= 'Z';
    if (startsWord) words += ' ';
    // "recentlyUpdated" becomes "recently updated": each capital turns into a space and its small
    // letter.
    words += startsWord ? char(letter - 'A' + 'a') : letter;
  }
  return words;
}

// For a station the uuid counts, not the detail object or its title; for other kinds the detail is
// ignored.
bool NavigationTab::operator==(const NavigationTab& other) const {
  return kind == other.kind && (kind != Kind::station || uuidOf(*this) == uuidOf(other));
}

// Null for the kinds that name no place to return to. Otherwise "corvina.tab.shows", or
// "corvina.tab.station.s" for the station with uuid "s".
Ref<NSUserActivity> stateRestorationActivity(const NavigationTab& tab) {
  switch (tab.kind) {
    case Kind::current:
    case Kind::unspecified:
    case Kind::loading:
    case Kind::none:
      return nullptr;
    case Kind::station:
      return make<NSUserActivity>("corvina.tab.station." + uuidOf(tab));
    default:
      return make<NSUserActivity>("corvina.tab." + tab.stringValue());
  }
}

}

std::size_t std::hash<CorvinaKit::MercatorKit::NavigationTab>::operator()(
    const CorvinaKit::MercatorKit::NavigationTab& tab) const {
  return CorvinaKit::hashOf(int(tab.kind), CorvinaKit::MercatorKit::uuidOf(tab));
}
