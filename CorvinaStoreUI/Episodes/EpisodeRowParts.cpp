#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "CorvinaStoreUI/Artwork/LegacyCachingArtworkView.h"
#include "CorvinaStoreUI/Headers/Shadow.h"
#include "CorvinaStoreUI/Playback/PlayControlsPresenter.h"

namespace CorvinaStoreUI {

Ref<LegacyCachingArtworkView> makeEpisodeArtworkView(const Ref<BaseObjectGraph>& asPartOf) {
  const auto view = make<LegacyCachingArtworkView>(asPartOf);
  view->setStyle(ArtworkStyle::roundedRect);
  view->setShadow(Shadow::artwork());
  return view;
}

UIView::ContentMode episodeArtworkContentMode(const ArtworkCrop& crop) {
  return crop == ArtworkCrop::boundingBox ? UIView::ContentMode::bottom : crop.preferredContentMode();
}

Ref<PlayControlsPresenter> makePlayControlsPresenter(const Ref<BaseObjectGraph>& asPartOf) {
  const auto style = isFeatureEnabled(Corvina::newPlayButton) ? PlayControlsStyle::full : PlayControlsStyle::oldFull;
  return make<PlayControlsPresenter>(style, PlayControlsIconsSet::medium(), asPartOf);
}

}
