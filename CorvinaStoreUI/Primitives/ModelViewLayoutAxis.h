#pragma once

#include <cstdint>

namespace CorvinaStoreUI {

enum class ModelViewLayoutAxis : std::uint8_t { vertical, horizontal };  // along which a model is laid out

}
