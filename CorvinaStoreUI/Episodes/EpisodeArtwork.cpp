/*
 * Gives episode artwork its rounded corners and shadow, and chooses how a picture sits in its
 * frame.
 */
#include "CorvinaStoreUI/Episodes/EpisodeArtwork.h"

#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Headers/Shadow.h"

namespace CorvinaStoreUI {

Ref<LegacyCachingArtworkView> makeEpisodeArtworkView(const Ref<BaseObjectGraph>& asPartOf) {
  const auto view = make<LegacyCachingArtworkView>(asPartOf);
  view->setStyle(ArtworkStyle::roundedRect);
  view->setShadow(Shadow::artwork());
  return view;
}

UIView::ContentMode episodeArtworkContentMode(const ArtworkCrop& crop) {
  // Only the bounding box is treated specially; other crops keep the mode they prefer.
  return crop == ArtworkCrop::boundingBox ? UIView::ContentMode::bottom : crop.preferredContentMode();
}

}
