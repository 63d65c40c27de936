#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class LegacyCachingArtworkView;

// The artwork that a header names: the library's, by its key, else fetched. Nothing stays of the one before.
void showPrimaryArtwork(const HeaderModel::PrimaryArtwork& artwork, CGSize size, std::optional<ArtworkStyle> style,
                        const Ref<LegacyCachingArtworkView>& in, const Ref<ArtworkLoader>& artworkLoader);

}
