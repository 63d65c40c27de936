/*
 * Builds the medium and large glyph sets from one template, which expects the same static glyph
 * names in both families; the sets differ in their glyphs and in the download ring.
 */
#include "CorvinaStoreUI/Playback/PlayControlsStyle.h"

namespace CorvinaKit::CorvinaStoreUI {

template <class Glyphs> static PlayControlsIconsSet iconsSet(CircularProgressStyle ring) {
  return {.bookmarked = Glyphs::bookmarked,
          .notBookmarked = Glyphs::notBookmarked,
          .downloadButtonStyle = {.notDownloadedGlyph = Glyphs::notDownloaded,
                                  .progressStyle = std::move(ring),
                                  .downloadedGlyph = Glyphs::downloaded},
          .more = Glyphs::more};
}

const PlayControlsIconsSet& PlayControlsIconsSet::medium() {
  // Made at first use and never destroyed, so references to the set stay valid while the program
  // exits.
  static const auto& icons = *new auto(
      iconsSet<Glyph::PlayControls::Medium>({.size = CGSize{12, 12}, .lineWidth = 2, .fontMetrics = UIFontMetrics{}}));
  return icons;
}
const PlayControlsIconsSet& PlayControlsIconsSet::large() {
  static const auto& icons = *new auto(iconsSet<Glyph::PlayControls::Large>(
      {.size = CGSize{13, 13}, .lineWidth = 1.5, .stopGlyphSize = CGSize{4.5, 4.5}, .stopGlyphCornerRadius = 0.5}));
  return icons;
}

}
