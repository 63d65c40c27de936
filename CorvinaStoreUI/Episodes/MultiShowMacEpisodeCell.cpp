/*
 * Puts artwork in front of the text of a Mac episode row. The overrides for setup, model and
 * layout each call the base's version and add the artwork's share, while textInset keeps 94 + 10 =
 * 104 free for it.
 */
#include "CorvinaStoreUI/Episodes/MultiShowMacEpisodeCell.h"

#include "CorvinaStoreUI/Artwork/ArtworkContainer.h"
#include "CorvinaStoreUI/Artwork/LegacyArtworkWithPlaybackStatusView.h"
#include "CorvinaStoreUI/Episodes/EpisodeRowParts.h"

namespace CorvinaKit::CorvinaStoreUI {

static constexpr CGFloat artworkSide = 94, spacing = 10;

void MultiShowMacEpisodeCell::setUpViews(const Ref<BaseObjectGraph>& objectGraph) {
  artworkView_ = makeEpisodeArtworkView<LegacyArtworkWithPlaybackStatusView>(objectGraph);
  // The container wraps the artwork view, and it alone goes into the content view and gets a frame
  // in rowLayout.
  artworkContainer_ =
      make<ArtworkContainer>(ArtworkContainer::Style::immediatePlaySmall, artworkView_, HoverStyle::episodeCell());
  contentView()->addSubview(artworkContainer_);
  MacEpisodeCell::setUpViews(objectGraph);
}

void MultiShowMacEpisodeCell::applyModel(const Ref<LegacyEpisodeLockup>& model) {
  MacEpisodeCell::applyModel(model);
  artworkView_->configure(model);
  artworkContainer_->configure(model);
}

CGFloat MultiShowMacEpisodeCell::textInset() const { return artworkSide + spacing; }
CellLayout MultiShowMacEpisodeCell::rowLayout() {
  auto layout = MacEpisodeCell::rowLayout();
  const auto x = directionalLayoutMargins().leading;
  layout.places.push_back({artworkContainer_, {x, spaceAboveAndBelow, artworkSide, artworkSide}});
  // A short text must not cut the artwork off, so the row is at least 94 plus the space above and
  // below.
  layout.height = std::max(layout.height, artworkSide + 2 * spaceAboveAndBelow);
  return layout;
}

Ref<ArtworkView> MultiShowMacEpisodeCell::artworkView() const { return artworkView_; }
CGSize MultiShowMacEpisodeCell::preferredArtworkSize() const { return {artworkSide, artworkSide}; }
UIView::ContentMode MultiShowMacEpisodeCell::contentMode(const ArtworkCrop& crop) const {
  return episodeArtworkContentMode(crop);
}

}
