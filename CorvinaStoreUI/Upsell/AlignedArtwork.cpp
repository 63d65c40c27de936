/*
 * Asks the loader for a picture in the wanted size and sets up the view to scale and align it by
 * the same rule.
 */
#include "CorvinaStoreUI/Upsell/AlignedArtwork.h"

#include "Platform/UIKit/UIImageView.h"

namespace CorvinaStoreUI {

void fetchAlignedArtwork(const ArtworkModel& artwork, CGSize size, ArtworkAlignment alignment, ArtworkAspectRule rule,
                         const Ref<ArtworkView>& into, ArtworkLoader& artworkLoader, bool checkCacheSynchronously) {
  const auto mode =
      rule == ArtworkAspectRule::aspectFit ? UIView::ContentMode::scaleAspectFit : UIView::ContentMode::scaleAspectFill;
  artworkLoader.fetchArtwork(artwork.config(size, mode, ArtworkFormat::png), MCRResourceLoadReason::onScreen, true,
                             into, checkCacheSynchronously);
  into->imageView()->setContentMode(mode);  // for pictures of another shape than they said
  // This is the size that the artwork states for itself, not the one asked for above.
  into->setImageSize(artwork.size());
  into->setAlignment(alignment, rule);
}

}
