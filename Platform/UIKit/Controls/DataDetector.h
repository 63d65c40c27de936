#pragma once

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
// With a scheme, or "www.", or a known ending; where addresses are meant, with any that files don't have.
std::vector<DetectedLink> detectWebAddresses(std::string_view text, bool areMeant = false);
std::vector<DetectedLink> detectPhoneNumbers(std::string_view text);  // international ones, and ten digits in groups

}
