#pragma once

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"

namespace CorvinaStoreUI {

// Fetches a picture that keeps its own shape and lies at one edge of the view: logos, wordmarks and covers of offers.
void fetchAlignedArtwork(const ArtworkModel& artwork, CGSize size, ArtworkAlignment alignment, ArtworkAspectRule rule,
                         const Ref<ArtworkView>& into, ArtworkLoader& artworkLoader,
                         bool checkCacheSynchronously = false);

}
