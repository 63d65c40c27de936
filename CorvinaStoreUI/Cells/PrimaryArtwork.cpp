/*
 * Hands the view a style and key on each call, so a key left from before is overwritten, then
 * fetches only if there is no key, or calls forgetArtwork if there is no artwork either.
 */
#include "CorvinaStoreUI/Cells/PrimaryArtwork.h"

#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Cells/CellArtwork.h"

namespace CorvinaStoreUI {

void showPrimaryArtwork(const HeaderModel::PrimaryArtwork& artwork, CGSize size, std::optional<ArtworkStyle> style,
                        const Ref<LegacyCachingArtworkView>& in, const Ref<ArtworkLoader>& artworkLoader) {
  in->setStyle(style);
  in->setImageSource({artwork.artworkKey});
  if (artwork.artworkKey) return;
  if (!artwork.artwork) return forgetArtwork(*in, artworkLoader);
  showArtwork(*artwork.artwork, size, UIView::ContentMode::scaleAspectFit, in, artworkLoader, true);
  in->setStyle(style);  // in place of the artwork's
}

}
