// The options of the command line.
#pragma once

#include <optional>
#include <span>
#include <string>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "Host/Names.h"
#include "Platform/Foundation/Error.h"
#include "Platform/Foundation/URL.h"

namespace Host {

struct Options {
  CorvinaFoundation::Device device = CorvinaFoundation::Device::tablet();  // made narrow it looks like a phone
  bool hasOwnSize = false, hasLargeText = false;
  std::optional<std::string> page{}, picture{};
  std::optional<URL> url{};
  double scroll = 0;  // points, for a picture
  bool isHelpWanted = false;
};
bool isWindowSize(CGSize size);  // not too small for any page, nor larger than any screen
Result<Options> parseOptions(std::span<const std::string> arguments);  // the error says what is wrong with them

}
