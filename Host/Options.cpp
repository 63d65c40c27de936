/*
 * Turns the words of the command line into Options, or into an error that names the first wrong
 * one. parseOptions() walks the words once, and number() and windowSize() check the values. Size,
 * style and direction are gathered on the way and put on the device only after the last word.
 */
#include "Host/Options.h"

#include <charconv>
#include <utility>

namespace Host {
namespace {

constexpr int shortestSide = 200, longestSide = 8000;

// The whole text has to be a number in the range. from_chars stops at the first other character,
// so "12a" ends early and is refused, as is an empty text.
std::optional<int> number(std::string_view text, int from, int to) {
  int value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || value < from || value > to) return std::nullopt;
  return value;
}

// "700x900" is split at the x into 700 and 900. For "12x" the second half is empty, so there is no
// size.
std::optional<CGSize> windowSize(std::string_view text) {
  const auto cross = text.find('x');
  if (cross == text.npos) return std::nullopt;
  const auto width = number(text.substr(0, cross), shortestSide, longestSide);
  const auto height = number(text.substr(cross + 1), shortestSide, longestSide);
  if (!width || !height) return std::nullopt;
  return CGSize{CGFloat(*width), CGFloat(*height)};
}

Ref<Error> wrong(const std::string& message) { return make<Error>(message); }

}

bool isWindowSize(CGSize size) {
  // Both comparisons are false for NaN, so it is refused as well.
  const auto isSide = [](CGFloat side) { return side >= shortestSide && side <= longestSide; };
  return isSide(size.width) && isSide(size.height);
}

Result<Options> parseOptions(std::span<const std::string> arguments) {
  using CorvinaFoundation::Device;
  Options options;
  // Kept aside because a later device word replaces the whole device: "--size 700x900 phone" still
  // ends with 700 by 900.
  std::optional<CGSize> ownSize;
  bool isDark = false, isRightToLeft = false;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const auto& name = arguments[i];
    if (name == "phone") {
      options.device = Device::phone();
    } else if (name == "tablet") {
      options.device = Device::tablet();
    } else if (name == "mac") {
      options.device = Device::mac();
    } else if (name == "--dark") {
      isDark = true;
    } else if (name == "--rtl") {
      isRightToLeft = true;
    } else if (name == "--large-text") {
      options.hasLargeText = true;
    } else if (name == "--help") {
      options.isHelpWanted = true;
    } else if (name == "--size" || name == "--page" || name == "--url" || name == "--picture" || name == "--scroll") {
      // Steps on to the value, so the loop doesn't take it for an option. Whatever follows counts
      // as the value, even "--dark".
      if (++i == arguments.size()) return wrong(name + " needs a value");
      const auto& value = arguments[i];
      if (name == "--size" && !(ownSize = windowSize(value))) return wrong("No size of a window: " + value);
      if (name == "--page") options.page = value;
      if (name == "--url" && !(options.url = URL::parse(value))) return wrong("No address: " + value);
      if (name == "--picture") options.picture = value;
      if (name == "--scroll") {
        const auto points = number(value, 0, 1'000'000);
        if (!points) return wrong("No distance: " + value);
        options.scroll = *points;
      }
    } else {
      return wrong("Unknown option: " + name);
    }
  }
  options.hasOwnSize = ownSize.has_value();
  if (ownSize) options.device.size = *ownSize;
  if (isDark) options.device.style = UIUserInterfaceStyle::dark;
  if (isRightToLeft) options.device.direction = UIUserInterfaceLayoutDirection::rightToLeft;
  return options;
}

}
