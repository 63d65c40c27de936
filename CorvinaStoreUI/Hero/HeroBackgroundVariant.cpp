/*
 * Chooses the picture and the colour of a hero once, so that its layers needn't decide again. Both
 * public constructors start from the private one, which takes the cover unless there is a large
 * picture with a background colour. An episode may then replace that choice with its own picture.
 */
#include "CorvinaStoreUI/Hero/HeroBackgroundVariant.h"

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/MercatorKit/Models/Lockups.h"

namespace CorvinaKit::CorvinaStoreUI {
namespace {

Vellum::Color heroColorOf(const std::optional<ArtworkModel>& artwork, CGFloat fallbackGrey) {
  const auto color = artwork ? artwork->ivoColor(IvoColorCandidates::all) : nullptr;
  return color ? Vellum::Color(color) : Vellum::Color::white(fallbackGrey);
}

bool standsForItself(const ArtworkModel& episodeArtwork, const ArtworkModel& showArtwork) {
  // Both sides must exceed this: 201 by 201 passes, 200 by 600 doesn't.
  constexpr CGFloat smallest = 200;
  return episodeArtwork.urlTemplate != showArtwork.urlTemplate && episodeArtwork.width > smallest &&
         episodeArtwork.height > smallest;
}

}

// A large picture without a colour would end in a hard edge.
HeroBackgroundVariant::HeroBackgroundVariant(const std::optional<ArtworkModel>& uberArtwork,
                                             const std::optional<ArtworkModel>& showArtwork)
    : artwork(ShowArtwork{showArtwork}), ivoColor(heroColorOf(showArtwork, 1.0 / 3)) {
  const auto uberColor = uberArtwork ? uberArtwork->ivoColor(IvoColorCandidates::background) : nullptr;
  // The cover and its colour, set by the initializers, stay in force.
  if (!uberColor) return;
  artwork = ShowUberArtwork{*uberArtwork};
  ivoColor = Vellum::Color(uberColor);
}

HeroBackgroundVariant::HeroBackgroundVariant(const ShowHero& showHero)
    : HeroBackgroundVariant(showHero.uberArtwork(), showHero.artwork()) {}

HeroBackgroundVariant::HeroBackgroundVariant(const LegacyEpisodeLockup& episode)
    : HeroBackgroundVariant(episode.showUberArtwork(), episode.icon()) {
  const auto &own = episode.dedupedEpisodeArtwork(), &icon = episode.icon();
  // The show's icon is required too, because EpisodeArtwork holds both pictures.
  if (!own || !icon || !standsForItself(*own, *icon)) return;
  artwork = EpisodeArtwork{*own, *icon};
  // The colour must change along with the picture; without one of its own the episode gets a grey
  // of 0.2, not the show's colour.
  ivoColor = heroColorOf(own, 0.2);
}

bool HeroBackgroundVariant::hasPicture() const {
  const auto* cover = std::get_if<ShowArtwork>(&artwork);
  // The two large kinds count as pictures in any case, a cover only if there is one. Otherwise
  // heroCard() writes the name.
  return !cover || cover->artwork;
}

}
