/*
 * Shows an episode header's square artwork through one of two views, chosen once in init by a
 * feature flag. Applying a header first decides whose artwork is shown; the side length, the width
 * constraint and the size of the image asked for all follow from that.
 */
#include "CorvinaStoreUI/Headers/EpisodeHeaderArtworkView.h"

#include <utility>

#include "AppFamily/CorvinaFoundation/Platform.h"
#include "AppFamily/CorvinaUI/Layout.h"
#include "AppFamily/KestrelEngine/BaseObjectGraph.h"
#include "CorvinaStoreUI/Artwork/ArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Artwork/ShowArtwork.h"
#include "CorvinaStoreUI/Headers/LowPageHeader.h"

namespace CorvinaKit::CorvinaStoreUI {

void EpisodeHeaderArtworkView::init(Sides sides, const Shadow& shadow, const Ref<BaseObjectGraph>& asPartOf) {
  sides_ = sides;
  UIView::init();
  Ref<ArtworkView> view;
  if (isFeatureEnabled(Corvina::modernArtworkLoading)) {
    view = artworkView_ = make<ArtworkWithPlaybackStatusView>(asPartOf);
  } else {
    view = legacyArtworkView_ = make<LegacyArtworkWithPlaybackStatusView>();
    // Needed by the legacy view only; the modern one is given the object graph itself.
    artworkLoader_ = asPartOf->inject<ArtworkLoader>();
  }
  view->setShadow(shadow);
  constrainFullSizeSubview(*this, view);
  // The width is set at a priority of LowPageHeader's so that it can yield on a low page; the
  // height follows it and keeps the square.
  widthConstraint_ = withPriority(widthAnchor().constraintEqualToConstant(sides_.show), LowPageHeader::usualSize);
  NSLayoutConstraint::activate({widthConstraint_, heightAnchor().constraintEqualTo(widthAnchor())});
}

CGSize EpisodeHeaderArtworkView::size() const {
  const auto side = showsEpisodeArtwork_ ? sides_.episode : sides_.show;
  return {side, side};
}

void EpisodeHeaderArtworkView::apply(const Ref<EpisodeHeader>& episodeHeader, HeaderModel::PrimaryArtwork artwork) {
  const auto& own = episodeHeader->episodeArtwork();
  // Under the legacy view this is always false, even if the episode prefers its own artwork.
  showsEpisodeArtwork_ = artworkView_ && episodeHeader->prefersEpisodeArtwork() && own && own->artwork;
  artwork_ = showsEpisodeArtwork_ ? *own : std::move(artwork);
  // Relies on showsEpisodeArtwork_ being set above, as size() reads it.
  widthConstraint_->setConstant(size().width);
  if (artworkView_) {
    artworkView_->apply(episodeHeader);
    return loadArtwork();
  }
  legacyArtworkView_->apply(episodeHeader);
  showPrimaryArtwork(artwork_, size(), ArtworkStyle::roundedRect, legacyArtworkView_, artworkLoader_);
}

void EpisodeHeaderArtworkView::loadArtwork() {
  // Unloading keeps an earlier episode's picture from staying in a view that is used again.
  if (!artwork_.artwork) return artworkView_->unload();
  artworkView_->setBackgroundColor(artwork_.artwork->backgroundColor);
  artworkView_->load(
      {.model = *artwork_.artwork, .targetSize = size(), .displayScale = traitCollection().displayScale});
}

}
