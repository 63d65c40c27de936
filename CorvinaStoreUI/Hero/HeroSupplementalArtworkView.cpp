/*
 * Draws the picture that stands in front of the background: the show's small icon for an episode
 * with its own picture, the cover for a plain card, and nothing where a large picture of the show
 * already fills the background. heroCard() places it in the room above the chin.
 */
#include "CorvinaStoreUI/Hero/HeroSupplementalArtworkView.h"

#include <algorithm>

#include "CorvinaStoreUI/Artwork/Artwork.h"
#include "CorvinaStoreUI/Artwork/ArtworkStyleModifier.h"
#include "CorvinaStoreUI/Hero/HeroMetrics.h"
#include "Platform/Vellum/Vellum.h"

namespace CorvinaKit::CorvinaStoreUI {

using namespace Vellum;

static View heroFrontArtwork(const ArtworkModel& artwork, CGSize fittingImageSize, bool isResizable) {
  return View(Artwork({.model = artwork, .fittingImageSize = fittingImageSize, .isResizable = isResizable}))
      .modifier(artworkStyle(RoundedRectangle(5), Color::white(0, 0.12), 16, 2));
}

View HeroSupplementalArtworkView::body() const {
  constexpr CGFloat iconSide = 48, above = 28, below = 18;
  return match(
      variant.artwork,
      [&](const HeroBackgroundVariant::EpisodeArtwork& episode) {
        // Raised above its siblings, because the chin's fade reaches up into this area and would
        // cover the icon.
        return heroFrontArtwork(episode.showArtwork, {iconSide, iconSide}, false)
            .padding({0, heroInset, 10, 0})
            .zIndex(1);
      },
      [](const HeroBackgroundVariant::ShowUberArtwork&) { return View(); },
      [&](const HeroBackgroundVariant::ShowArtwork& show) {
        if (!show.artwork) return View();
        // A cell 300 wide gives a cover of 254. This is the size asked for; being resizable, the
        // cover can shrink when the chin leaves less height.
        const auto side = std::max<CGFloat>(cellSize().width - above - below, 0);
        return heroFrontArtwork(*show.artwork, {side, side}, true)
            .aspectRatio({}, ContentMode::fit)
            .padding({above, 0, below, 0})
            .frame({.maxWidth = infinity, .maxHeight = infinity});
      });
}

}
