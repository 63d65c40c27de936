// Which columns a shelf uses; GridSpec knows their numbers and widths.
#pragma once

#include <cstdint>

namespace CorvinaKit::CorvinaStoreUI {

enum class GridSpecType : std::uint8_t { gridA, gridB, gridC, gridD, gridG, gridH, storeContent, always3 };

}
