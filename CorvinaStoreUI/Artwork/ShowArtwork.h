// Puts artwork into a view. For headers, offers and cells that show other artwork than that of their item; that of the
// item comes by way of LegacyCellWithArtwork.
#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "CorvinaStoreUI/Artwork/ArtworkView.h"

namespace CorvinaKit {

namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class LegacyCachingArtworkView;

// The picture and the look that it brings. The loader may be none.
void showArtwork(const ArtworkModel& artwork, CGSize size, UIView::ContentMode mode, const Ref<ArtworkView>& in,
                 const Ref<ArtworkLoader>& artworkLoader, bool checkCacheSynchronously = true);
void forgetArtwork(ArtworkView& view, const Ref<ArtworkLoader>& artworkLoader);

// A picture that keeps its own shape and lies at one edge of the view: logos, wordmarks and covers of offers.
void showAlignedArtwork(const ArtworkModel& artwork, CGSize size, ArtworkAlignment alignment, ArtworkAspectRule rule,
                        const Ref<ArtworkView>& in, ArtworkLoader& artworkLoader, bool checkCacheSynchronously = false);

// The artwork that a header names: the library's, by its key, else fetched. Nothing stays of the one before.
void showPrimaryArtwork(const HeaderModel::PrimaryArtwork& artwork, CGSize size, std::optional<ArtworkStyle> style,
                        const Ref<LegacyCachingArtworkView>& in, const Ref<ArtworkLoader>& artworkLoader);

Ref<ArtworkView> makeTileArtworkView();  // with the narrow corners and the hairline of cards
UIView::ContentMode tileContentMode(const ArtworkCrop& crop);  // whole pictures hang from the top
std::optional<ArtworkModel> artworkOfAction(const Ref<ExpressibleByJSON>& item);

}

}
