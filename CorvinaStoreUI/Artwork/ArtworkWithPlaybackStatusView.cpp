/*
 * Shows how far an episode has been played on top of its artwork. apply() makes the playback
 * status follow the episode and takes over the artwork's title, but loads no picture. Both it and
 * a change of play state ask for layout, which brings the overlay up to date.
 */
#include "CorvinaStoreUI/Artwork/ArtworkWithPlaybackStatusView.h"

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "CorvinaStoreUI/Artwork/PlaybackStatusOverlays.h"

namespace CorvinaKit::CorvinaStoreUI {

void ArtworkWithPlaybackStatusView::init(const Ref<BaseObjectGraph>& asPartOf) {
  CachingArtworkView::init(asPartOf);
  setStyle(ArtworkStyle::roundedRect);
  setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::artworkWithPlaybackStatusView));
}

void ArtworkWithPlaybackStatusView::apply(const Ref<EpisodeHeader>& episodeHeader) {
  // The status is a member of this view, so it gets a weak reference back.
  playbackStatus_.follow(episodeStateIdentifier(*episodeHeader), weak(this));
  const auto artwork = episodeHeader->primaryArtwork().artwork;
  setAccessibilityTitle(artwork ? artwork->accessibilityTitle : std::nullopt);
  setNeedsLayout();
}

void ArtworkWithPlaybackStatusView::playStateDidChange(const EpisodePlayState& state) {
  if (state.isPending()) return;
  playbackStatus_.setPlayState(state);
  setNeedsLayout();
}

void ArtworkWithPlaybackStatusView::layoutSubviews() {
  // Goes first, so the picture has its place before the overlay is laid out.
  CachingArtworkView::layoutSubviews();
  playbackStatus_.layOut(*this, [](ArtworkPlaybackStatusStyle style) -> Ref<ArtworkPlaybackStatusOverlay> {
    if (style == ArtworkPlaybackStatusStyle::checkmark) return make<ArtworkCheckmarkProgressOverlay>();
    return make<ArtworkProgressBarOverlay>();
  });
}

}
