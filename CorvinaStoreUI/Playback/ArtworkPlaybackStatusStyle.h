#pragma once

#include <cstdint>

namespace CorvinaStoreUI {

enum class ArtworkPlaybackStatusStyle : std::uint8_t { none, progressBar, checkmark };  // what lies over the artwork
using LegacyArtworkPlaybackStatusStyle = ArtworkPlaybackStatusStyle;

}
