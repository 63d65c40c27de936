/*
 * Turns dates into calendar fields and into text, as the local clock shows them. The C library
 * finds the offset from GMT for the given moment; textOf adds it to the seconds and lets ICU
 * format the sum as GMT, so that both kinds of result agree. dateText takes a fixed pattern with
 * US English names, localizedDateText a set of fields that the locale arranges.
 */
#include "Platform/Foundation/Date.h"

#include <unicode/errorcode.h>
#include <unicode/smpdtfmt.h>
#include <unicode/timezone.h>

#include <algorithm>
#include <cmath>
#include <ctime>
#include <memory>

#include "Platform/Foundation/Locale.h"
#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

namespace {

double wholeSeconds(Date date) {
  constexpr double year1 = -62135596800, year9999 = 253402300799;
  // NaN becomes 0, and the rest is held between the years 1 and 9999 in GMT. Rounding down makes
  // -0.5 the second -1, with 0.5 left over for the milliseconds.
  return std::isnan(date.secondsSince1970) ? 0 : std::clamp(std::floor(date.secondsSince1970), year1, year9999);
}

std::tm localParts(Date date) {
  const auto seconds = static_cast<std::time_t>(wholeSeconds(date));
  std::tm parts{};
  localtime_r(&seconds, &parts);
  return parts;
}

std::string textOf(Date date, icu::DateFormat& format) {
  // For NaN or a date beyond the limits the rest isn't between 0 and 1 and counts as no
  // milliseconds. A rest of 0.9999997 rounds up to 1000 and is held at 999.
  const double seconds = wholeSeconds(date), rest = date.secondsSince1970 - seconds;
  // A date has microseconds at best: without rounding there, 0.28 would be cut off to 27 hundredths.
  const double milliseconds = rest > 0 && rest < 1 ? std::min(std::floor(std::round(rest * 1e6) / 1e3), 999.0) : 0;
  format.setTimeZone(*icu::TimeZone::getGMT());  // what the clock shows here is known already
  icu::UnicodeString text;
  std::string result;
  return format.format((seconds + localParts(date).tm_gmtoff) * 1e3 + milliseconds, text).toUTF8String(result);
}

}

Date Date::now() { return RunLoop::main().date(); }

DateComponents dateComponents(Date date) {
  const auto parts = localParts(date);
  return {.year = parts.tm_year + 1900,
          .month = parts.tm_mon + 1,
          .day = parts.tm_mday,
          .weekday = parts.tm_wday + 1,
          .hour = parts.tm_hour,
          .minute = parts.tm_min,
          .second = parts.tm_sec};
}

std::string dateText(Date date, const std::string& pattern) {
  icu::ErrorCode status;
  icu::SimpleDateFormat format(icu::UnicodeString::fromUTF8(pattern), icu::Locale::getUS(), status);
  return textOf(date, format);
}

std::string localizedDateText(Date date, const std::string& fields) {
  return textOf(date, *keptForLocale(fields, [&](const char* locale) {
                  icu::ErrorCode status;
                  return std::unique_ptr<icu::DateFormat>(
                      icu::DateFormat::createInstanceForSkeleton(icu::UnicodeString::fromUTF8(fields), locale, status));
                }));
}

}
