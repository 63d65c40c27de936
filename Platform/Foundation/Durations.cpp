/*
 * Writes lengths of time as clock digits or as amounts with units in the words of the locale. What
 * usable refuses gets no text. Lengths are rounded before they are split into units, so that a
 * carry reaches the larger unit; only paddedMinuteSecondText cuts fractions off instead.
 */
#include "Platform/Foundation/Durations.h"

#include <unicode/errorcode.h>
#include <unicode/listformatter.h>
#include <unicode/measunit.h>
#include <unicode/numberformatter.h>

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <memory>
#include <vector>

#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/Numbers.h"

namespace CorvinaKit {

namespace {
std::optional<double> usable(double seconds) {
  constexpr double longest = 1e15;
  // NaN fails the comparison and gives nothing, as do infinity and lengths beyond 1e15; -5 becomes
  // 0. What passes fits a 64-bit integer.
  return std::abs(seconds) <= longest ? std::optional(std::max(seconds, 0.0)) : std::nullopt;
}

std::int64_t secondsIn(DurationUnit unit) {
  switch (unit) {
    case DurationUnit::hour:
      return 3600;
    case DurationUnit::minute:
      return 60;
    case DurationUnit::second:
      break;
  }
  return 1;
}

icu::UnicodeString amountText(std::int64_t amount, DurationUnit unit, UnitWidth width) {
  icu::ErrorCode status;
  const auto& format = keptForLocale(std::pair(unit, width), [&](const char* locale) {
    // The enum's value is the index, so the order here must match DurationUnit, and that of the
    // widths UnitWidth.
    const icu::MeasureUnit units[] = {icu::MeasureUnit::getHour(), icu::MeasureUnit::getMinute(),
                                      icu::MeasureUnit::getSecond()};
    constexpr UNumberUnitWidth widths[] = {UNUM_UNIT_WIDTH_NARROW, UNUM_UNIT_WIDTH_SHORT, UNUM_UNIT_WIDTH_FULL_NAME};
    return icu::number::NumberFormatter::withLocale(locale)
        .unit(units[std::size_t(unit)])
        .unitWidth(widths[std::size_t(width)])
        .grouping(UNUM_GROUPING_OFF);
  });
  return format.formatInt(amount, status).toString(status);
}

std::string listText(const std::vector<icu::UnicodeString>& amounts, UnitWidth width) {
  icu::ErrorCode status;
  const auto& format = keptForLocale(width, [&](const char* locale) {
    constexpr UListFormatterWidth widths[] = {ULISTFMT_WIDTH_NARROW, ULISTFMT_WIDTH_SHORT, ULISTFMT_WIDTH_WIDE};
    return std::unique_ptr<icu::ListFormatter>(
        icu::ListFormatter::createInstance(locale, ULISTFMT_TYPE_UNITS, widths[std::size_t(width)], status));
  });
  icu::UnicodeString text;
  std::string result;
  return format->format(amounts.data(), int(amounts.size()), text, status).toUTF8String(result);
}
}

std::optional<std::string> minuteSecondText(double seconds) {
  auto length = usable(seconds);
  if (!length) return std::nullopt;
  // 59.5 becomes 60 and so 1 minute and no seconds. Hours aren't split off: 3600 gives 60 minutes.
  auto whole = std::llround(*length);
  return digitsText(whole / 60) + ":" + digitsText(whole % 60, 2);
}

std::optional<std::string> paddedMinuteSecondText(double seconds) {
  auto length = usable(seconds);
  if (!length) return std::nullopt;
  // A running second isn't counted yet: 59.9 stays at 59.
  auto whole = std::int64_t(*length);
  return digitsText(whole / 60, 2) + ":" + digitsText(whole % 60, 2);
}

std::optional<std::string> unitsText(double seconds, const std::set<DurationUnit>& allowed, UnitWidth width) {
  auto length = usable(seconds);
  if (!length || allowed.empty()) return std::nullopt;
  auto smallest = *allowed.rbegin();
  // Rounded to the smallest unit first: in hours and minutes, 3599 seconds become 3600 and so 1
  // hour, not 59 minutes.
  auto rest = std::llround(*length / double(secondsIn(smallest))) * secondsIn(smallest);
  std::vector<icu::UnicodeString> amounts;
  for (auto unit : allowed) {
    auto amount = rest / secondsIn(unit);
    rest %= secondsIn(unit);
    // Zero amounts are left out, except for the smallest unit when nothing stands before it: 20
    // seconds in hours and minutes give 0 minutes.
    if (amount > 0 || (unit == smallest && amounts.empty())) amounts.push_back(amountText(amount, unit, width));
  }
  return listText(amounts, width);
}

std::optional<std::string> lengthText(double seconds, UnitWidth width) {
  using enum DurationUnit;
  // Rounded here as well, so that 59.6 becomes 1 minute and not 60 seconds.
  return unitsText(seconds, std::round(seconds) < 60 ? std::set{second} : std::set{hour, minute}, width);
}

}
