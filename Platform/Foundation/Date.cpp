#include "Platform/Foundation/Date.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>
#include <ctime>

#include "Platform/Foundation/RunLoop.h"

namespace CorvinaKit {

namespace {

constexpr std::array months{"January", "February", "March",     "April",   "May",      "June",
                            "July",    "August",   "September", "October", "November", "December"};
constexpr std::array weekdays{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

double wholeSeconds(Date date) {
  constexpr double year1 = -62135596800, year9999 = 253402300799;
  return std::isnan(date.secondsSince1970) ? 0 : std::clamp(std::floor(date.secondsSince1970), year1, year9999);
}

std::string padded(int number, std::size_t width) {
  const auto digits = std::to_string(number);
  return digits.size() < width ? std::string(width - digits.size(), '0') + digits : digits;
}

std::string name(std::string_view name, std::size_t width) { return std::string(width < 4 ? name.substr(0, 3) : name); }

std::string fraction(Date date, std::size_t digits) {
  const double rest = date.secondsSince1970 - wholeSeconds(date);
  // A date has microseconds at best: without rounding there, 0.28 would be cut off to 27 hundredths.
  const int microseconds = rest > 0 && rest < 1 ? std::min(static_cast<int>(std::round(rest * 1e6)), 999'999) : 0;
  auto text = padded(microseconds, 6);
  text.resize(digits, '0');
  return text;
}

std::string field(char letter, std::size_t width, const DateComponents& parts, Date date) {
  switch (letter) {
    case 'y':
      return padded(parts.year, width);
    case 'M':
      return width < 3 ? padded(parts.month, width) : name(months[parts.month - 1], width);
    case 'd':
      return padded(parts.day, width);
    case 'E':
      return name(weekdays[parts.weekday - 1], width);
    case 'H':
      return padded(parts.hour, width);
    case 'h':
      return padded((parts.hour + 11) % 12 + 1, width);
    case 'a':
      return parts.hour < 12 ? "AM" : "PM";
    case 'm':
      return padded(parts.minute, width);
    case 's':
      return padded(parts.second, width);
    case 'S':
      return fraction(date, width);
    default:
      return std::string(width, letter);
  }
}

}

Date Date::now() { return RunLoop::main().date(); }

DateComponents dateComponents(Date date) {
  const auto seconds = static_cast<std::time_t>(wholeSeconds(date));
  std::tm parts{};
  localtime_r(&seconds, &parts);
  return {.year = parts.tm_year + 1900,
          .month = parts.tm_mon + 1,
          .day = parts.tm_mday,
          .weekday = parts.tm_wday + 1,
          .hour = parts.tm_hour,
          .minute = parts.tm_min,
          .second = parts.tm_sec};
}

std::string dateText(Date date, std::string_view pattern) {
  const auto parts = dateComponents(date);
  std::string text;
  while (!pattern.empty()) {
    const char letter = pattern.front();
    std::size_t width = std::min(pattern.find_first_not_of(letter), pattern.size());
    if (letter == '\'') {
      const auto end = std::min(pattern.find('\'', 1), pattern.size());
      text += pattern.substr(1, end - 1);
      width = std::min(end + 1, pattern.size());
    } else {
      text += field(letter, width, parts, date);
    }
    pattern.remove_prefix(width);
  }
  return text;
}

}
