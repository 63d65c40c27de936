#include "Platform/Foundation/Durations.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <string_view>
#include <vector>

#include "Platform/Foundation/Format.h"
#include "Platform/Foundation/Text.h"

namespace CorvinaKit {

namespace {
std::optional<double> usable(double seconds) {
  constexpr double longest = 1e15;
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

std::string amountText(std::int64_t amount, DurationUnit unit, UnitWidth width) {
  constexpr std::string_view narrow[] = {"h", "m", "s"}, abbreviated[] = {" hr", " min", " sec"},
                             wide[] = {" hour", " minute", " second"};
  auto index = std::size_t(unit);
  auto text = std::to_string(amount);
  switch (width) {
    case UnitWidth::narrow:
      return text.append(narrow[index]);
    case UnitWidth::abbreviated:
      return text.append(abbreviated[index]);
    case UnitWidth::wide:
      break;
  }
  return text.append(wide[index]).append(amount == 1 ? "" : "s");
}
}

std::optional<std::string> minuteSecondText(double seconds) {
  auto length = usable(seconds);
  if (!length) return std::nullopt;
  auto whole = std::llround(*length);
  return formatted("%d:%02d", whole / 60, whole % 60);
}

std::optional<std::string> paddedMinuteSecondText(double seconds) {
  auto length = usable(seconds);
  if (!length) return std::nullopt;
  auto whole = std::int64_t(*length);
  return formatted("%02d:%02d", whole / 60, whole % 60);
}

std::optional<std::string> unitsText(double seconds, const std::set<DurationUnit>& allowed, UnitWidth width) {
  auto length = usable(seconds);
  if (!length || allowed.empty()) return std::nullopt;
  auto smallest = *allowed.rbegin();
  auto rest = std::llround(*length / double(secondsIn(smallest))) * secondsIn(smallest);
  std::vector<std::string> parts;
  for (auto unit : allowed) {
    auto amount = rest / secondsIn(unit);
    rest %= secondsIn(unit);
    if (amount > 0 || (unit == smallest && parts.empty())) parts.push_back(amountText(amount, unit, width));
  }
  return joined(parts, width == UnitWidth::narrow ? " " : ", ");
}

std::optional<std::string> lengthText(double seconds, UnitWidth width) {
  using enum DurationUnit;
  return unitsText(seconds, std::round(seconds) < 60 ? std::set{second} : std::set{hour, minute}, width);
}

}
