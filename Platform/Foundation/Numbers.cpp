#include "Platform/Foundation/Numbers.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <iterator>
#include <string_view>

#include "Platform/Foundation/Locale.h"

namespace CorvinaKit {

std::optional<std::string> decimalText(double value, DecimalStyle style) {
  if (!std::isfinite(value)) return std::nullopt;
  int minimum = std::clamp(style.minimumFractionDigits, 0, 15);
  int maximum = std::clamp(style.maximumFractionDigits, minimum, 15);
  // Halves are those of the decimal number, which the binary one often misses by a little. Adding 0 makes -0 into 0.
  double scale = std::pow(10, maximum), scaled = std::nearbyint(value * scale);
  if (std::abs(scaled) < 1e15) value = scaled / scale + 0.0;

  char digits[512];
  auto end = std::to_chars(std::begin(digits), std::end(digits), value, std::chars_format::fixed, maximum);
  std::string text(digits, end.ptr);
  for (int count = maximum; count > minimum && text.ends_with('0'); --count) text.pop_back();
  if (text.ends_with('.')) text.pop_back();
  return withSeparators(text);
}

std::string compactText(std::int64_t value) {
  constexpr std::string_view units[] = {"", "K", "M", "B", "T"};
  double amount = double(value);
  std::size_t unit = 0;
  while (unit + 1 < std::size(units) && std::nearbyint(std::abs(amount)) >= 1000) {
    amount /= 1000;
    ++unit;
  }
  return *decimalText(amount, {0, std::abs(amount) < 10 ? 1 : 0}) + std::string(units[unit]);
}

}
