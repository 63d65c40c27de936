#pragma once

#include <cstdint>

namespace CorvinaKit::CorvinaStoreUI {

enum class ModelViewLayoutAxis : std::uint8_t { vertical, horizontal };  // along which a model is laid out

}
