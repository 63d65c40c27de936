#pragma once

#include <optional>

#include "AppFamily/MercatorKit/Models/Headers.h"
#include "AppFamily/Names.h"
#include "Platform/UIKit/UIView.h"

namespace CorvinaKit {

class NSLayoutConstraint;

namespace KestrelEngine {
class BaseObjectGraph;
}
namespace MercatorKit {
class ArtworkLoader;
}

namespace CorvinaStoreUI {

class ArtworkView;
class ArtworkWithPlaybackStatusView;
class LegacyArtworkWithPlaybackStatusView;
struct Shadow;

// The artwork in the header of an episode, with how far it has been played. With modern artwork loading the episode's
// own stands out by its size. It is a square, and smaller where there is no room.
class EpisodeHeaderArtworkView : public UIView {
 public:
  struct Sides {
    CGFloat show = 0, episode = 0;
  };
  void init(Sides sides, const Shadow& shadow, const Ref<BaseObjectGraph>& asPartOf);
  // Shows that artwork unless the episode's own stands out.
  void apply(const Ref<EpisodeHeader>& episodeHeader, HeaderModel::PrimaryArtwork artwork);
  bool showsEpisodeArtwork() const { return showsEpisodeArtwork_; }
  const HeaderModel::PrimaryArtwork& artwork() const { return artwork_; }  // what it shows
  CGSize size() const;  // with enough room

 private:
  void loadArtwork();

  Sides sides_{};
  Ref<ArtworkLoader> artworkLoader_{};
  Ref<LegacyArtworkWithPlaybackStatusView> legacyArtworkView_{};  // this one or the next, by the feature flag
  Ref<ArtworkWithPlaybackStatusView> artworkView_{};
  Ref<NSLayoutConstraint> widthConstraint_{};
  HeaderModel::PrimaryArtwork artwork_{};
  bool showsEpisodeArtwork_ = false;
};

}

}
