/*
 * Adds an episode's play state to artwork that is fetched by key. Configuring the view sets which
 * episode playbackStatus_ follows and which picture is shown; changes of either just ask for
 * layout. The overlay is made and given its picture in layoutSubviews, so it is up to date only
 * after a layout pass.
 */
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"

#include <utility>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"
#include "CorvinaStoreUI/Artwork/PlaybackStatusOverlays.h"

namespace CorvinaKit::CorvinaStoreUI {

void LegacyArtworkWithPlaybackStatusView::init(CGRect frame) {
  ArtworkView::init(frame);
  setAccessibilityIdentifier(automationIdentifier(ShelfItemSubcomponentID::artworkWithPlaybackStatusView));
}

void LegacyArtworkWithPlaybackStatusView::apply(const Ref<EpisodeHeader>& episodeHeader) {
  playbackStatus_.follow(episodeStateIdentifier(*episodeHeader), weak(this));
  const auto artwork = episodeHeader->primaryArtwork();
  setImageSource({artwork.artworkKey});
  setAccessibilityTitle(artwork.artwork ? artwork.artwork->accessibilityTitle : std::nullopt);
  setNeedsLayout();
}

// A lockup that isn't a library episode follows nothing, which also ends the following of the last
// episode in a reused row.
void LegacyArtworkWithPlaybackStatusView::configure(const Ref<LegacyLockup>& lockup) {
  playbackStatus_.follow(as<LibraryEpisodeLockup>(lockup) ? episodeStateIdentifier(*lockup) : std::nullopt, weak(this));
  LegacyCachingArtworkView::configure(lockup);
}

void LegacyArtworkWithPlaybackStatusView::setImageSource(CachingImageSource source) {
  LegacyCachingArtworkView::setImageSource(std::move(source));
  setNeedsLayout();  // it is the overlay's, too
}

void LegacyArtworkWithPlaybackStatusView::playStateDidChange(const EpisodePlayState& state) {
  playbackStatus_.setPlayState(state);
  setNeedsLayout();
}

void LegacyArtworkWithPlaybackStatusView::layoutSubviews() {
  LegacyCachingArtworkView::layoutSubviews();
  playbackStatus_.layOut(*this, [this](ArtworkPlaybackStatusStyle style) -> Ref<ArtworkPlaybackStatusOverlay> {
    // Called with the style that needs an overlay; whatever isn't a checkmark gets the bar.
    if (style == ArtworkPlaybackStatusStyle::checkmark)
      return make<LegacyArtworkCheckmarkProgressOverlay>(dataProvider(), imageStoreProvider());
    return make<LegacyArtworkProgressBarOverlay>(dataProvider(), imageStoreProvider());
  });
  // Done in each pass, since the source can change while the overlay stays the same.
  if (const auto& overlay = playbackStatus_.overlay()) overlay->setImageSource(imageSource());
}

}
