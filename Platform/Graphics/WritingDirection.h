#pragma once

#include <string_view>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

// Of the first letter that has one; unspecified without such a letter.
UIUserInterfaceLayoutDirection writingDirection(std::string_view text);

}
