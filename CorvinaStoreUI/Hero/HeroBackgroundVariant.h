// Which pictures a hero is made of, and the colour of the rest. All its layers go by one such value.
#pragma once

#include <optional>
#include <variant>

#include "AppFamily/CorvinaUI/ArtworkModel.h"
#include "AppFamily/Names.h"
#include "Platform/Vellum/Drawing/Color.h"

namespace CorvinaKit {

namespace MercatorKit {
class LegacyEpisodeLockup;
class ShowHero;
}

namespace CorvinaStoreUI {

struct HeroBackgroundVariant {
  struct EpisodeArtwork {  // the episode's own picture, with the show's as a small icon in front
    ArtworkModel artwork{}, showArtwork{};
    bool operator==(const EpisodeArtwork&) const = default;
  };
  struct ShowUberArtwork {  // a large picture of the show
    ArtworkModel artwork{};
    bool operator==(const ShowUberArtwork&) const = default;
  };
  struct ShowArtwork {  // the show's cover on plain colour
    std::optional<ArtworkModel> artwork{};
    bool operator==(const ShowArtwork&) const = default;
  };
  explicit HeroBackgroundVariant(const ShowHero& showHero);
  explicit HeroBackgroundVariant(const LegacyEpisodeLockup& episode);
  bool hasPicture() const;  // with the name of the show in it

  std::variant<ShowArtwork, ShowUberArtwork, EpisodeArtwork> artwork;
  Vellum::Color ivoColor;  // dark enough for white text

 private:
  HeroBackgroundVariant(const std::optional<ArtworkModel>& uberArtwork, const std::optional<ArtworkModel>& showArtwork);
};

}

}
