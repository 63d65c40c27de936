// What lies over an episode's artwork to show how far it was played.
#pragma once

#include <cstdint>

namespace CorvinaKit::CorvinaStoreUI {

enum class ArtworkPlaybackStatusStyle : std::uint8_t { none, progressBar, checkmark };
using LegacyArtworkPlaybackStatusStyle = ArtworkPlaybackStatusStyle;

}
