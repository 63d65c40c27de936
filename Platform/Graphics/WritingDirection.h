#pragma once

#include <cstdint>
#include <span>
#include <string_view>

#include "Platform/Graphics/CGGeometry.h"

namespace CorvinaKit {

// Of the first letter that has one and isn't isolated; unspecified without such a letter.
UIUserInterfaceLayoutDirection writingDirection(std::string_view text);
UIUserInterfaceLayoutDirection writingDirection(
    std::span<const std::uint32_t> types);  // as FriBidi calls each letter's

}
