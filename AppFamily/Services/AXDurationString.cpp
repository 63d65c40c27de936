/*
 * Words durations and fractions for being read out: 3905 seconds become "1 hour, 5 minutes", with
 * ", 5 seconds" added if seconds are wanted, and 0.42 becomes "42%".
 */
#include "AppFamily/Services/AXDurationString.h"

#include <set>

#include "Platform/Foundation/Durations.h"
#include "Platform/Foundation/Numbers.h"

namespace CorvinaKit::Services {

std::optional<std::string> AXDurationStringForDurationWithSeconds(double seconds, bool withSeconds) {
  std::set units{DurationUnit::hour, DurationUnit::minute};
  if (withSeconds) units.insert(DurationUnit::second);
  return unitsText(seconds, units, UnitWidth::wide);
}

std::string UIAXFormatFloatWithPercentage(double fraction) { return percentText(fraction); }

}
