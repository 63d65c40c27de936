// A screen as a picture, for where there is no desktop.
#pragma once

#include <filesystem>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "Platform/Foundation/Error.h"

namespace CorvinaKit::Desktop {

Result<bool> writePicture(const std::filesystem::path& file, const CorvinaFoundation::Device& device,
                          double scroll = 0);  // taken once everything has loaded and come to rest
Result<bool> writeScreen(const std::filesystem::path& file, const CorvinaFoundation::Device& device);  // as it is now

}
