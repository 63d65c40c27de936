#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "Platform/Foundation/NSRange.h"
#include "Platform/Foundation/URL.h"

namespace CorvinaKit {

// Finds web addresses and phone numbers in a plain text, so that they can be tapped.
struct DetectedLink {
  NSRange range{};
  URL url{};
};

// In order, without overlaps.
std::vector<DetectedLink> detectWebAddresses(std::string_view text);  // with a scheme, "www.", a path or a known ending
std::vector<DetectedLink> detectPhoneNumbers(std::string_view text);  // international ones, and ten digits in groups

// What the whole text leads to where an address is meant, as "show.audio". None if it names a file.
std::optional<URL> webAddress(std::string_view text);

}
